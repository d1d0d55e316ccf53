using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What a visual shows now, part by part: a number that differs whenever the part's picture would, wherever the node stands, and the
/// reach of all that is drawn, as on its canvas. What is the same as in the frame before need not be drawn again.
/// </summary>
internal sealed class Look
{
    private readonly List<(int Number, SKRect Reach)> _parts = [];
    private int _unsure;

    public ReadOnlySpan<(int Number, SKRect Reach)> Parts => CollectionsMarshal.AsSpan(_parts);

    public void Clear() => _parts.Clear();

    public void Add(int number, SKRect reach) => _parts.Add((number, reach));

    /// <summary>For what can't tell whether it has changed: it is drawn in every frame.</summary>
    public void AddUnsure(SKRect reach) => Add(++_unsure, reach);
}

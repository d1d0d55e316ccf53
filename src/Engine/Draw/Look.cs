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
    private int _alwaysRedrawnCount;

    public ReadOnlySpan<(int Number, SKRect Reach)> Parts => CollectionsMarshal.AsSpan(_parts);

    public void Clear() => _parts.Clear();

    public void AddPart(int hash, SKRect area) => _parts.Add((hash, area));

    /// <summary>For what can't tell whether it has changed: it is drawn in every frame.</summary>
    public void AddAlwaysRedrawnPart(SKRect area) => AddPart(++_alwaysRedrawnCount, area);
}

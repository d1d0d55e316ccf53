using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Describes the current look of a visual, so that unchanged parts need not be drawn again. Each part has its area on the canvas, and a
/// hash that changes whenever the part would be drawn differently.
/// </summary>
internal sealed class VisualFingerprint
{
    private readonly List<(int Hash, SKRect Area)> _parts = [];
    private int _alwaysRedrawnPartCount;

    public ReadOnlySpan<(int Hash, SKRect Area)> Parts => CollectionsMarshal.AsSpan(_parts);

    public void Clear() => _parts.Clear();

    public void AddPart(int hash, SKRect area) => _parts.Add((hash, area));

    /// <summary>Adds a part that cannot detect its own changes, so it is drawn in every frame.</summary>
    public void AddAlwaysRedrawnPart(SKRect area) => AddPart(++_alwaysRedrawnPartCount, area);
}

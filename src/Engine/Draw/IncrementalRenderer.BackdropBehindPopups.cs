using SkiaSharp;

namespace Engine;

// Draws what lies behind a veil once, and reuses this picture, the backdrop, in later frames. A veil is a plain rectangle that covers the
// whole window, such as the dim behind a popup.
internal sealed partial class IncrementalRenderer
{
    private const float MinVeilAlphaToStopAnimations = 0.6f;

    private readonly InMemoryPicture _backdrop = new();
    private Visual? _veilAboveBackdrop;
    private bool _usesBackdrop,
        _isBackdropDrawn;

    // The damage of the backdrop. If there is no veil, it contains all damage.
    private readonly DamagedTiles _damagedBackdropTiles;

    /// <summary>
    /// The picture in memory that shows the scene. Null if a graphics card draws the scene, because a backdrop would then not save time.
    /// </summary>
    public InMemoryPicture? InMemoryPicture { get; init; }

    private int BackdropVisualCount => _orderedVisuals.FindLastIndex(static place => place.IsInBackdrop) + 1;

    private int ChooseVeilAndCountBackdropNodes(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        var (veilIndex, isAppearingOrFading) = FindVeilAboveBackdrop(sortedNodes);
        if (veilIndex < 0)
            return 0;
        if (!isAppearingOrFading)
            return CountNodesBehindFirstFigure(sortedNodes, veilIndex);
        _veilAboveBackdrop = sortedNodes[veilIndex].Visual;
        var nodeCountBehindVeil = veilIndex;
        return nodeCountBehindVeil;
    }

    /// <summary>
    /// Returns the index of the lowest veil that is appearing or fading. If there is none, prefers the previous veil to the lowest one,
    /// because a new backdrop would have to be drawn completely. Returns -1 if there is no veil.
    /// </summary>
    private (int Index, bool IsAppearingOrFading) FindVeilAboveBackdrop(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        var firstVeilIndex = -1;
        var veilAboveBackdropIndex = -1;
        for (var i = 0; i < sortedNodes.Length; i++)
        {
            if (!IsVeil(sortedNodes[i]))
                continue;
            var veil = sortedNodes[i].Visual!;
            if (IsVeilAppearingOrFading(veil, sortedNodes[i].Alpha))
                return (i, IsAppearingOrFading: true);
            if (firstVeilIndex < 0)
                firstVeilIndex = i;
            if (veil == _veilAboveBackdrop)
                veilAboveBackdropIndex = i;
        }
        return (veilAboveBackdropIndex >= 0 ? veilAboveBackdropIndex : firstVeilIndex, IsAppearingOrFading: false);
    }

    private static int CountNodesBehindFirstFigure(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes, int veilIndex)
    {
        // The backdrop ends just behind the first figure in front of the veil. The figure is not part of it, because figures never stop
        // moving.
        for (var i = veilIndex + 1; i < sortedNodes.Length; i++)
            if (sortedNodes[i].Visual is Figure)
                return i;
        return veilIndex;
    }

    private bool IsVeilAppearingOrFading(Visual veil, float groupAlpha) =>
        !_trackedVisualsByVisual.TryGetValue(veil, out var drawnVeil) || drawnVeil.Alpha != groupAlpha * veil.Alpha;

    /// <summary>Updates the backdrop. Returns null if there is no veil.</summary>
    private SKImage? DrawBackdrop()
    {
        if (!_usesBackdrop)
        {
            _damagedBackdropTiles.Clear();
            _isBackdropDrawn = false;
            return null;
        }
        UpdateBackdropPixels();
        var pixels = _backdrop.Pixels;
        var opaqueFormat = pixels.Info.WithAlphaType(SKAlphaType.Opaque);
        return SKImage.FromPixels(opaqueFormat, pixels.GetPixels(), pixels.RowBytes);
    }

    private void UpdateBackdropPixels()
    {
        if (!_isBackdropDrawn)
        {
            // The picture in memory still shows what lies behind the new veil, so it becomes the backdrop.
            var previousFrame = InMemoryPicture!;
            _backdrop.CopyFrom(previousFrame);
            _isBackdropDrawn = true;
        }
        if (_damagedBackdropTiles.HasDamagedTiles)
            _backdrop.DrawDamagedTiles(
                canvas => Draw(canvas, _damagedBackdropTiles, firstVisualIndex: 0, visualEndIndex: BackdropVisualCount, backdrop: null),
                _damagedBackdropTiles
            );
        _damagedBackdropTiles.Clear();
    }

    private int FindTopmostVeilIndex(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        for (var i = sortedNodes.Length - 1; i > 0; i--)
            if (IsVeil(sortedNodes[i]) && sortedNodes[i].Alpha * sortedNodes[i].Visual!.Alpha > MinVeilAlphaToStopAnimations)
                return i;
        return 0;
    }

    private bool IsVeil(in DrawOrder.SortedNode sortedNode)
    {
        if (sortedNode is not { Visual: Picture { IsPlainRectangle: true } picture, ClipIndex: < 0 })
            return false;
        var toPixels = Renderer.GetMatrixToPixels(sortedNode.Node, _worldToPixels).ToSkia();
        var coveredArea = toPixels.MapRect(picture.Node.Rect.ToCanvasRect());
        return coveredArea.Contains(SKRect.Inflate(_targetArea, -1, -1));
    }
}

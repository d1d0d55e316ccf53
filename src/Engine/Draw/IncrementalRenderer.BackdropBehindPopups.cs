using SkiaSharp;

namespace Engine;

// Draws what lies behind an overlay once, and reuses this picture, the backdrop, in later frames. An overlay is a plain rectangle that
// covers the whole window, such as the dim behind a popup.
internal sealed partial class IncrementalRenderer
{
    private const float MinScreenOverlayAlphaToStopAnimations = 0.6f;

    private readonly InMemoryPicture _backdrop = new();
    private Visual? _screenOverlayAboveBackdrop;
    private bool _usesBackdrop,
        _isBackdropDrawn;

    // The tiles of the backdrop that must be redrawn. If there is no overlay, these are all tiles that must be redrawn.
    private readonly ScreenTilesToRedraw _backdropTilesToRedraw;

    /// <summary>
    /// The picture in memory that shows the scene. Null if a graphics card draws the scene, because a backdrop would then not save time.
    /// </summary>
    public InMemoryPicture? InMemoryPicture { get; init; }

    private int BackdropVisualCount => _orderedVisuals.FindLastIndex(static place => place.IsInBackdrop) + 1;

    private int ChooseScreenOverlayAndCountBackdropNodes(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        var (overlayIndex, isAppearingOrFading) = FindScreenOverlayAboveBackdrop(sortedNodes);
        if (overlayIndex < 0)
            return 0;
        if (!isAppearingOrFading)
            return CountNodesBehindFirstFigure(sortedNodes, overlayIndex);
        _screenOverlayAboveBackdrop = sortedNodes[overlayIndex].Visual;
        var nodeCountBehindOverlay = overlayIndex;
        return nodeCountBehindOverlay;
    }

    /// <summary>
    /// Returns the index of the lowest overlay that is appearing or fading. If there is none, prefers the previous overlay to the lowest
    /// one, because a new backdrop would have to be drawn completely. Returns -1 if there is no overlay.
    /// </summary>
    private (int Index, bool IsAppearingOrFading) FindScreenOverlayAboveBackdrop(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        var firstOverlayIndex = -1;
        var overlayAboveBackdropIndex = -1;
        for (var i = 0; i < sortedNodes.Length; i++)
        {
            if (!IsScreenOverlay(sortedNodes[i]))
                continue;
            var overlay = sortedNodes[i].Visual!;
            if (IsScreenOverlayAppearingOrFading(overlay, sortedNodes[i].Alpha))
                return (i, IsAppearingOrFading: true);
            if (firstOverlayIndex < 0)
                firstOverlayIndex = i;
            if (overlay == _screenOverlayAboveBackdrop)
                overlayAboveBackdropIndex = i;
        }
        return (overlayAboveBackdropIndex >= 0 ? overlayAboveBackdropIndex : firstOverlayIndex, IsAppearingOrFading: false);
    }

    private static int CountNodesBehindFirstFigure(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes, int screenOverlayIndex)
    {
        // The backdrop ends just behind the first figure in front of the overlay. The figure is not part of it, because figures never stop
        // moving.
        for (var i = screenOverlayIndex + 1; i < sortedNodes.Length; i++)
            if (sortedNodes[i].Visual is Figure)
                return i;
        return screenOverlayIndex;
    }

    private bool IsScreenOverlayAppearingOrFading(Visual screenOverlay, float groupAlpha) =>
        !_trackedVisualsByVisual.TryGetValue(screenOverlay, out var drawnOverlay) || drawnOverlay.Alpha != groupAlpha * screenOverlay.Alpha;

    /// <summary>Updates the backdrop. Returns null if there is no overlay.</summary>
    private SKImage? DrawBackdrop()
    {
        if (!_usesBackdrop)
        {
            _backdropTilesToRedraw.Clear();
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
            // The picture in memory still shows what lies behind the new overlay, so it becomes the backdrop.
            var previousFrame = InMemoryPicture!;
            _backdrop.CopyFrom(previousFrame);
            _isBackdropDrawn = true;
        }
        if (_backdropTilesToRedraw.HasTilesToRedraw)
            _backdrop.RedrawMarkedTiles(
                canvas => Draw(canvas, _backdropTilesToRedraw, firstVisualIndex: 0, visualEndIndex: BackdropVisualCount, backdrop: null),
                _backdropTilesToRedraw
            );
        _backdropTilesToRedraw.Clear();
    }

    private int FindTopmostScreenOverlayIndex(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        for (var i = sortedNodes.Length - 1; i > 0; i--)
            if (
                IsScreenOverlay(sortedNodes[i])
                && sortedNodes[i].Alpha * sortedNodes[i].Visual!.Alpha > MinScreenOverlayAlphaToStopAnimations
            )
                return i;
        return 0;
    }

    private bool IsScreenOverlay(in DrawOrder.SortedNode sortedNode)
    {
        if (sortedNode is not { Visual: Picture { IsPlainRectangle: true } picture, ClipAreaIndex: < 0 })
            return false;
        var toPixels = Renderer.GetMatrixToPixels(sortedNode.Node, _worldToPixels).ToSkia();
        var coveredArea = toPixels.MapRect(picture.Node.Rect.ToCanvasRect());
        return coveredArea.Contains(SKRect.Inflate(_targetArea, -1, -1));
    }
}

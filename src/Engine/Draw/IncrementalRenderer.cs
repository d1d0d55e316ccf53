using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Draws the scene for a window. All positions are calculated in each frame, but only changed areas are drawn again.</summary>
internal sealed partial class IncrementalRenderer
{
    private const int MaxRasterJobsOnOneCore = 4;

    private readonly DrawOrder _drawOrder = new();
    private readonly VisualFingerprint _fingerprint = new();
    private readonly Dictionary<Visual, TrackedVisual> _trackedVisualsByVisual = [];
    private readonly List<(SKRectI Area, SKRectI Inner, int Look)> _clipAreas = [];
    private readonly List<(Sprite Sprite, Action Make)> _rasterJobs = [];
    private List<TrackedVisual> _orderedVisuals = [],
        _previousVisuals = [];
    private SKRect _targetArea;
    private Matrix3x2 _worldToPixels;
    private int _changeDetectionRound;

    public IncrementalRenderer() => _backdropTilesToRedraw = new(ScreenTilesToRedraw);

    public ScreenTilesToRedraw ScreenTilesToRedraw { get; } = new();

    /// <summary>
    /// The largest movement of a visual that the last call of <see cref="DetectChanges"/> has found, in pixels. Fades count as movements.
    /// </summary>
    public float LargestMovementPixels { get; private set; }

    /// <summary>Finds what has changed since the last call. The scene fills the target area of the picture.</summary>
    public void DetectChanges(SKSizeI pictureSize, SKRect targetArea)
    {
        _backdropTilesToRedraw.PictureSize = pictureSize;
        ScreenTilesToRedraw.PictureSize = pictureSize;
        if (_targetArea != targetArea)
            ForceFullRedraw();
        _targetArea = targetArea;

        LargestMovementPixels = 0;
        // If a sprite was rasterized at a higher resolution meanwhile, all visuals that use it look different, so the search is repeated.
        bool haveSpritesChangedMeanwhile;
        do
        {
            var previousIncreaseCount = Sprite.ResolutionIncreaseCount;
            DetectChangesOfAllVisuals();
            haveSpritesChangedMeanwhile = Sprite.ResolutionIncreaseCount != previousIncreaseCount;
        } while (haveSpritesChangedMeanwhile);
        PixelPreloader.ContinuePendingRequests(_worldToPixels, targetArea.Height / Screen.Height);
    }

    public void ForceFullRedraw() => _backdropTilesToRedraw.MarkAllForRedraw();

    /// <summary>Draws the areas that have changed.</summary>
    /// <param name="canvas">A canvas with the size of the last call of DetectChanges.</param>
    /// <param name="includeHiddenVisuals">
    /// True to draw also the visuals that are hidden behind opaque pictures. Tests use this to check that leaving them out makes no
    /// difference.
    /// </param>
    public void Draw(SKCanvas canvas, bool includeHiddenVisuals = false)
    {
        using var backdrop = includeHiddenVisuals ? null : DrawBackdrop();
        Draw(
            canvas,
            ScreenTilesToRedraw,
            backdrop is null ? 0 : BackdropVisualCount,
            _orderedVisuals.Count,
            backdrop,
            includeHiddenVisuals
        );
    }

    /// <param name="canvasOfTilesToRedraw">
    /// A canvas that is clipped to the tiles that must be redrawn, now or when its recording is played.
    /// </param>
    private void Draw(
        SKCanvas canvasOfTilesToRedraw,
        ScreenTilesToRedraw tilesToRedraw,
        int firstVisualIndex,
        int visualEndIndex,
        SKImage? backdrop,
        bool includeHiddenVisuals = false
    )
    {
        var unclipped = canvasOfTilesToRedraw.Save();
        canvasOfTilesToRedraw.ClipRect(_targetArea);
        canvasOfTilesToRedraw.Clear(Renderer.BackgroundColor);
        if (backdrop is not null)
            canvasOfTilesToRedraw.DrawImage(backdrop, 0, 0, SKSamplingOptions.Default);

        var visuals = CollectionsMarshal.AsSpan(_orderedVisuals)[firstVisualIndex..visualEndIndex];
        tilesToRedraw.RemoveAllOpaqueAreas();
        if (!includeHiddenVisuals)
            AddOpaqueAreas(visuals, tilesToRedraw);
        DrawVisualsToRedraw(canvasOfTilesToRedraw, visuals, tilesToRedraw);
        canvasOfTilesToRedraw.RestoreToCount(unclipped);
    }

    private void DrawVisualsToRedraw(SKCanvas canvas, ReadOnlySpan<TrackedVisual> visuals, ScreenTilesToRedraw tilesToRedraw)
    {
        var canvasArea = canvas.DeviceClipBounds;
        var clipAreaIndex = -1;
        var clippedToTarget = canvas.Save();
        foreach (var drawn in visuals)
        {
            if (!drawn.PixelBounds.IntersectsWith(canvasArea))
                continue;
            var visibleAreaToRedraw = tilesToRedraw.GetVisibleAreaToRedraw(drawn.PixelBounds, drawn.DrawOrderIndex);
            if (visibleAreaToRedraw.Width <= 0)
                continue;
            if (drawn.ClipAreaIndex != clipAreaIndex)
            {
                clipAreaIndex = drawn.ClipAreaIndex;
                canvas.RestoreToCount(clippedToTarget);
                canvas.Save();
                Renderer.ClipCanvas(canvas, _drawOrder, clipAreaIndex, _worldToPixels);
            }
            DrawVisual(canvas, drawn, visibleAreaToRedraw);
        }
    }

    private static void DrawVisual(SKCanvas canvas, TrackedVisual trackedVisual, SKRectI visibleAreaToRedraw)
    {
        var isPartlyHidden = !visibleAreaToRedraw.Contains(trackedVisual.PixelBounds);
        if (isPartlyHidden)
        {
            canvas.Save();
            canvas.ResetMatrix();
            canvas.ClipRect(visibleAreaToRedraw);
        }
        canvas.SetMatrix(trackedVisual.DrawnMatrix.ToSkia());
        trackedVisual.Visual.Draw(canvas, trackedVisual.DrawState);
        if (isPartlyHidden)
            canvas.Restore();
    }

    /// <summary>Returns the visuals that are drawn on a pixel, from back to front.</summary>
    public IEnumerable<Visual> FindVisualsAt(int x, int y) =>
        _orderedVisuals.Where(place => place.PixelBounds.Contains(x, y)).Select(place => place.Visual);

    private void DetectChangesOfAllVisuals()
    {
        _changeDetectionRound++;
        (_previousVisuals, _orderedVisuals) = (_orderedVisuals, _previousVisuals);
        _orderedVisuals.Clear();
        var view = Camera.CurrentVisibleArea;
        _worldToPixels = Renderer.GetMatrixToPixels(view, _targetArea);
        var entries = _drawOrder.CollectSortedNodes(Node.Root, forHitTest: false);
        UpdateClipAreas();
        entries = entries[FindFirstVisibleNodeIndex(entries)..];
        RasterizeSpritesInParallelIfManyAreNew(entries, view);
        DetectChangesOfVisualsInView(entries, view);
        RemoveHiddenVisuals();
    }

    private void DetectChangesOfVisualsInView(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes, Rect view)
    {
        var lastOverlayIndex = FindTopmostScreenOverlayIndex(sortedNodes);
        var backdropNodeCount = InMemoryPicture is null ? 0 : ChooseScreenOverlayAndCountBackdropNodes(sortedNodes);
        _usesBackdrop = backdropNodeCount > 0;
        // While no backdrop is used, all visuals count as part of it, because the next backdrop starts as a copy of the whole previous
        // frame.
        var isWholeSceneNextBackdrop = !_usesBackdrop;
        var maxPreviousIndex = -1;
        for (var i = 0; i < sortedNodes.Length; i++)
        {
            ref readonly var entry = ref sortedNodes[i];
            entry.Visual!.IsBehindScreenOverlay = i < lastOverlayIndex;
            var matrix = Renderer.GetMatrixToPixels(entry.Node, _worldToPixels);
            if (Renderer.IsInView(entry.Visual!, view, matrix))
                DetectChangesOfVisual(entry, matrix, isInBackdrop: isWholeSceneNextBackdrop || i < backdropNodeCount, ref maxPreviousIndex);
        }
    }

    /// <summary>Rasterizes new pictures on all cores. If there are only a few, each one is rasterized when it is drawn.</summary>
    private void RasterizeSpritesInParallelIfManyAreNew(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes, Rect view)
    {
        _rasterJobs.Clear();
        foreach (ref readonly var entry in sortedNodes)
        {
            var visual = entry.Visual!;
            var usesSprites = visual is Picture { Sprite: not null } or Figure;
            if (!usesSprites || _trackedVisualsByVisual.ContainsKey(visual))
                continue;
            var matrix = Renderer.GetMatrixToPixels(entry.Node, _worldToPixels);
            if (Renderer.IsInView(visual, view, matrix))
                _rasterJobs.AddRange(visual.GetRasterJobs(GetDrawState(entry, matrix)));
        }
        var isWorthSeveralCores = _rasterJobs.Count > MaxRasterJobsOnOneCore;
        if (isWorthSeveralCores)
            Sprite.RunRasterJobs(_rasterJobs);
    }

    private DrawState GetDrawState(in DrawOrder.SortedNode sortedNode, in Matrix3x2 matrix) =>
        new(sortedNode.Alpha, matrix.GetLargestAxisScale(), _targetArea.Height / Screen.Height);

    private void AddToOrderedVisuals(TrackedVisual trackedVisual, int clipAreaIndex)
    {
        trackedVisual.ClipAreaIndex = clipAreaIndex;
        trackedVisual.LastChangeDetectionRound = _changeDetectionRound;
        trackedVisual.DrawOrderIndex = _orderedVisuals.Count;
        trackedVisual.OpaqueArea = trackedVisual.Visual is Picture picture
            ? GetOpaqueArea(picture, trackedVisual, GetClipArea(clipAreaIndex).Inner)
            : SKRectI.Empty;
        _orderedVisuals.Add(trackedVisual);
    }

    private void UpdateClipAreas()
    {
        _clipAreas.Clear();
        for (var i = 0; i < _drawOrder.ClipAreaCount; i++)
        {
            var (clip, outerIndex) = _drawOrder.GetClipAreaAndOuterIndex(i);
            var outer = GetClipArea(outerIndex);
            var matrix = Renderer.GetMatrixToPixels(clip.Node, _worldToPixels);
            var visibleArea = matrix.ToSkia().MapRect(clip.VisibleArea.ToCanvasRect());
            var areaWithoutCorners = GetClipAreaWithoutCorners(visibleArea, clip.Radius, matrix);
            _clipAreas.Add(
                (
                    Area: SKRectI.Intersect(outer.Area, visibleArea.RoundOutwards()),
                    Inner: SKRectI.Intersect(outer.Inner, areaWithoutCorners),
                    Look: HashCode.Combine(outer.Look, matrix, clip.VisibleArea, clip.Radius)
                )
            );
        }
    }

    private static SKRectI GetClipAreaWithoutCorners(SKRect visibleArea, float cornerRadius, in Matrix3x2 matrix)
    {
        var isRotated = matrix is not { M12: 0, M21: 0 };
        if (isRotated)
            return SKRectI.Empty;
        var radius = cornerRadius * matrix.GetLargestAxisScale();
        return Picture.ExcludeCorners(visibleArea, radius, Picture.SoftEdgePixels).RoundInwards();
    }

    /// <summary>Returns the area of a clip, the part of it that has no soft or round edges, and a hash of its look.</summary>
    private (SKRectI Area, SKRectI Inner, int Look) GetClipArea(int clipAreaIndex) =>
        clipAreaIndex < 0 ? (SKRectI.Round(_targetArea), SKRectI.Round(_targetArea), 0) : _clipAreas[clipAreaIndex];
}

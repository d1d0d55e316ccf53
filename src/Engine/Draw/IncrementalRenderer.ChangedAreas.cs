using SkiaSharp;

namespace Engine;

internal sealed partial class IncrementalRenderer
{
    // The distance that a slow visual must move before it is drawn again.
    private const float MinMovementPixelsToRedraw = 0.25f;

    // A complete fade counts as a movement of this many pixels when the speed of changes is measured.
    private const float MovementPixelsEqualToFullFade = 16;

    private void DetectChangesOfVisual(in DrawOrder.SortedNode sortedNode, in Matrix3x2 matrix, bool isInBackdrop, ref int maxPreviousIndex)
    {
        var drawn = UpdateTrackedVisual(sortedNode, matrix);
        // A visual that was behind another one and is now in front of it must be drawn again, even if it looks the same.
        var hasMovedForward = drawn.DrawOrderIndex < maxPreviousIndex;
        maxPreviousIndex = Math.Max(maxPreviousIndex, drawn.DrawOrderIndex);
        MarkChangedPartsForRedraw(drawn, sortedNode, isInBackdrop, hasMovedForward);
        AddToOrderedVisuals(drawn, sortedNode.ClipAreaIndex);
    }

    private TrackedVisual UpdateTrackedVisual(in DrawOrder.SortedNode sortedNode, in Matrix3x2 matrix)
    {
        var visual = sortedNode.Visual!;
        var isNew = !_trackedVisualsByVisual.TryGetValue(visual, out var drawn);
        if (drawn is null)
        {
            drawn = new TrackedVisual(visual);
            _trackedVisualsByVisual[visual] = drawn;
        }
        // Particles need the exact position of their node, because particles that stay behind when the node moves are drawn relative to the
        // node.
        drawn.UpdateMatrix(matrix, forceExactPosition: isNew || visual is Particles);
        drawn.DrawState = GetDrawState(sortedNode, drawn.DrawnMatrix);
        return drawn;
    }

    private void MarkChangedPartsForRedraw(TrackedVisual drawn, in DrawOrder.SortedNode sortedNode, bool isInBackdrop, bool hasMovedForward)
    {
        _fingerprint.Clear();
        drawn.Visual.AddPartsToFingerprint(drawn.DrawState, _fingerprint);

        // A visual that enters or leaves the backdrop changes both the backdrop and the whole picture. The tiles of the backdrop that must
        // be redrawn are also added to the whole picture.
        var entersOrLeavesBackdrop = drawn.IsInBackdrop != isInBackdrop;
        drawn.IsInBackdrop = isInBackdrop;
        var changesBackdrop = isInBackdrop || entersOrLeavesBackdrop;
        var tilesToRedraw = changesBackdrop ? _backdropTilesToRedraw : ScreenTilesToRedraw;

        var (clipArea, _, clipLook) = GetClipArea(sortedNode.ClipAreaIndex);
        var contextHash = HashCode.Combine(drawn.DrawnMatrix, sortedNode.Alpha, clipLook);
        var movedPixels = drawn.UpdatePartsAndMeasureMovement(
            _fingerprint,
            contextHash,
            clipArea,
            tilesToRedraw,
            redrawsAllParts: entersOrLeavesBackdrop || hasMovedForward
        );
        LargestMovementPixels = MathF.Max(LargestMovementPixels, movedPixels);
    }

    private void RemoveHiddenVisuals()
    {
        foreach (var previous in _previousVisuals)
        {
            if (previous.LastChangeDetectionRound == _changeDetectionRound)
                continue;
            previous.MarkAreasForRedraw(previous.IsInBackdrop ? _backdropTilesToRedraw : ScreenTilesToRedraw);
            _trackedVisualsByVisual.Remove(previous.Visual);
            if (previous.Visual == _screenOverlayAboveBackdrop)
                _screenOverlayAboveBackdrop = null;
        }
    }

    /// <summary>The position and look of a visual when it was last drawn.</summary>
    private sealed class TrackedVisual(Visual visual)
    {
        private Matrix3x2 _currentMatrix;
        private List<(int Look, SKRectI Area, SKRect Exact)> _drawnParts = [],
            _previouslyDrawnParts = [];

        public Visual Visual => visual;
        public Matrix3x2 DrawnMatrix { get; private set; }
        public DrawState DrawState { get; set; }
        public float Alpha { get; private set; }
        public int ClipAreaIndex { get; set; }
        public int DrawOrderIndex { get; set; }
        public int LastChangeDetectionRound { get; set; }
        public bool IsInBackdrop { get; set; }

        /// <summary>The area in which the visual hides everything behind it.</summary>
        public SKRectI OpaqueArea { get; set; }

        public SKRectI PixelBounds { get; private set; }

        /// <summary>Updates the position at which the visual is drawn. Small movements are ignored until the visual stops.</summary>
        public void UpdateMatrix(in Matrix3x2 matrix, bool forceExactPosition)
        {
            if (forceExactPosition || matrix == _currentMatrix || !HasNearlySameMatrix(matrix))
                DrawnMatrix = matrix;
            _currentMatrix = matrix;
        }

        /// <param name="contextHash">A hash of the values that affect all parts.</param>
        /// <returns>How many pixels any part has moved at most.</returns>
        public float UpdatePartsAndMeasureMovement(
            VisualFingerprint fingerprint,
            int contextHash,
            SKRectI clip,
            ScreenTilesToRedraw tilesToRedraw,
            bool redrawsAllParts
        )
        {
            (_previouslyDrawnParts, _drawnParts) = (_drawnParts, _previouslyDrawnParts);
            UpdateDrawnParts(fingerprint, contextHash, clip);
            var alpha = DrawState.GroupAlpha * visual.Alpha;
            var fadeMovement = MovementPixelsEqualToFullFade * MathF.Abs(alpha - Alpha);
            Alpha = alpha;
            var partMovement = MarkChangedPartsAndMeasureMovement(tilesToRedraw, redrawsAllParts);
            return MathF.Max(fadeMovement, partMovement);
        }

        public void MarkAreasForRedraw(ScreenTilesToRedraw tilesToRedraw)
        {
            foreach (var (_, area, _) in _drawnParts)
                tilesToRedraw.MarkAreaForRedraw(area);
        }

        private void UpdateDrawnParts(VisualFingerprint fingerprint, int contextHash, SKRectI clip)
        {
            _drawnParts.Clear();
            PixelBounds = SKRectI.Empty;
            var toPixels = DrawnMatrix.ToSkia();
            foreach (var (partHash, partArea) in fingerprint.Parts)
            {
                var exactArea = toPixels.MapRect(partArea);
                var area = SKRectI.Intersect(exactArea.RoundOutwards(), clip);
                if (area.Width <= 0 || area.Height <= 0)
                    continue;
                PixelBounds = _drawnParts.Count == 0 ? area : SKRectI.Union(PixelBounds, area);
                _drawnParts.Add((HashCode.Combine(partHash, contextHash), area, exactArea));
            }
        }

        /// <summary>
        /// Marks the old and new areas of changed parts for redrawing, and returns the largest movement of a part, in pixels.
        /// </summary>
        private float MarkChangedPartsAndMeasureMovement(ScreenTilesToRedraw tilesToRedraw, bool redrawsAllParts)
        {
            var maxMovement = 0f;
            for (var i = 0; i < Math.Max(_drawnParts.Count, _previouslyDrawnParts.Count); i++)
            {
                if (i >= _previouslyDrawnParts.Count)
                {
                    tilesToRedraw.MarkAreaForRedraw(_drawnParts[i].Area);
                }
                else if (i >= _drawnParts.Count)
                {
                    tilesToRedraw.MarkAreaForRedraw(_previouslyDrawnParts[i].Area);
                }
                else if (redrawsAllParts || _drawnParts[i] != _previouslyDrawnParts[i])
                {
                    tilesToRedraw.MarkAreaForRedraw(_previouslyDrawnParts[i].Area);
                    tilesToRedraw.MarkAreaForRedraw(_drawnParts[i].Area);
                    maxMovement = MathF.Max(maxMovement, GetLargestEdgeMovement(_previouslyDrawnParts[i].Exact, _drawnParts[i].Exact));
                }
            }
            return maxMovement;
        }

        private static float GetLargestEdgeMovement(SKRect from, SKRect to) =>
            MathF.Max(
                MathF.Max(MathF.Abs(to.Left - from.Left), MathF.Abs(to.Right - from.Right)),
                MathF.Max(MathF.Abs(to.Top - from.Top), MathF.Abs(to.Bottom - from.Bottom))
            );

        private bool HasNearlySameMatrix(in Matrix3x2 matrix)
        {
            var rect = visual.Node.Rect;
            var change = matrix - DrawnMatrix;
            var reach = Vector2.Max(Vector2.Abs(rect.Min), Vector2.Abs(rect.Max));
            var movementX = MathF.Abs(change.M11) * reach.X + MathF.Abs(change.M21) * reach.Y + MathF.Abs(change.M31);
            var movementY = MathF.Abs(change.M12) * reach.X + MathF.Abs(change.M22) * reach.Y + MathF.Abs(change.M32);
            return movementX < MinMovementPixelsToRedraw && movementY < MinMovementPixelsToRedraw;
        }
    }
}

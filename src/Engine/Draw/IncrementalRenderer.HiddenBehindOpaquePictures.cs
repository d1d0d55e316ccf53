/*
 * Leaves out what opaque pictures hide, in two stages. During change detection, nodes behind a
 * picture that covers the whole target area are cut off before they are tracked. For the remaining
 * pictures, the opaque area is stored with the visual and passed to the tiles at each drawing.
 */
using SkiaSharp;

namespace Engine;

internal sealed partial class IncrementalRenderer
{
    /// <summary>Returns the index of the last opaque picture that fills the window, because everything behind it is hidden.</summary>
    private int FindFirstVisibleNodeIndex(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes)
    {
        // Index 0 needs no test, because it is also the result when nothing is found or the span
        // is empty.
        for (var i = sortedNodes.Length - 1; i > 0; i--)
            if (HidesEverythingBehind(sortedNodes[i]))
                return i;
        return 0;
    }

    private bool HidesEverythingBehind(in DrawOrder.SortedNode sortedNode)
    {
        if (sortedNode is not { Visual: Picture picture, ClipAreaIndex: < 0 })
            return false;
        var matrix = Renderer.GetMatrixToPixels(sortedNode.Node, _worldToPixels);
        if (!IsPictureLargerThan(picture, matrix, _targetArea.Width, _targetArea.Height))
            return false;
        var opaquePixels = picture.GetOpaqueAreaInPixels(matrix, GetDrawState(sortedNode, matrix));
        return opaquePixels.Contains(SKRectI.Round(_targetArea));
    }

    private static void AddOpaqueAreas(ReadOnlySpan<TrackedVisual> visuals, ScreenTilesToRedraw tilesToRedraw)
    {
        foreach (var drawn in visuals)
            if (!drawn.OpaqueArea.IsEmpty)
                tilesToRedraw.AddOpaqueArea(drawn.OpaqueArea, drawn.DrawOrderIndex);
    }

    /// <summary>
    /// The clip must exclude soft and round edges, because what lies behind shows through there.
    /// </summary>
    private SKRectI GetOpaqueArea(Picture picture, TrackedVisual trackedVisual, SKRectI clip)
    {
        var canHideTile = IsPictureLargerThan(
            picture,
            trackedVisual.DrawnMatrix,
            ScreenTilesToRedraw.TileSize,
            ScreenTilesToRedraw.TileSize
        );
        return canHideTile
            ? SKRectI.Intersect(picture.GetOpaqueAreaInPixels(trackedVisual.DrawnMatrix, trackedVisual.DrawState), clip)
            : SKRectI.Empty;
    }

    /// <summary>
    /// Allows one missing pixel: a width of 800 accepts 799. A picture turned by 90 degrees has M11
    /// = 0 and fails.
    /// </summary>
    private static bool IsPictureLargerThan(Picture picture, in Matrix3x2 matrix, float width, float height) =>
        picture.Node.Size.X * MathF.Abs(matrix.M11) >= width - 1 && picture.Node.Size.Y * MathF.Abs(matrix.M22) >= height - 1;
}

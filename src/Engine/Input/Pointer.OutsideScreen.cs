namespace Engine;

// Handles the pointer in the margins of a wide window. Nodes that cover the whole screen, such as the dim behind a popup, also react in the
// margins, and so do lists in front of them that reach from edge to edge.
public static partial class Pointer
{
    // A node counts as covering the screen even if it is smaller by this margin.
    private static readonly Vector2 ScreenEdgeMargin = Screen.Size * new Vector2(0.065f, 0.03f);

    private static bool IsOnScreen(Vector2 screenPosition) => new Rect(Vector2.Zero, Screen.Size).Contains(screenPosition);

    private static (Node? Node, bool Interactable) FindTargetForPointerInWindowMargin(
        ReadOnlySpan<DrawOrder.SortedNode> sortedNodes,
        float screenY
    )
    {
        var lowerEdge = ScreenEdgeMargin.Y;
        var upperEdge = Screen.Height - ScreenEdgeMargin.Y;
        var nearestHeightOnScreen = Math.Clamp(screenY, lowerEdge, upperEdge);
        (Node? Node, bool Interactable) topScrollView = default;
        for (var i = sortedNodes.Length - 1; i >= 0; i--)
        {
            var target = (sortedNodes[i].Node, sortedNodes[i].IsInteractable);
            var coversScreen = SpansScreenWidthAt(sortedNodes[i], lowerEdge) && SpansScreenWidthAt(sortedNodes[i], upperEdge);
            if (coversScreen)
                return topScrollView.Node is null ? target : topScrollView;
            var isFirstScrollView = topScrollView.Node is null && target.Node.GetComponent<ScrollView>() is not null;
            if (isFirstScrollView && SpansScreenWidthAt(sortedNodes[i], nearestHeightOnScreen))
                topScrollView = target;
        }
        return default;
    }

    private static bool SpansScreenWidthAt(in DrawOrder.SortedNode sortedNode, float screenY) =>
        ContainsPoint(sortedNode, Camera.ScreenToWorld(new(ScreenEdgeMargin.X, screenY)))
        && ContainsPoint(sortedNode, Camera.ScreenToWorld(new(Screen.Width - ScreenEdgeMargin.X, screenY)));
}

namespace Engine;

// Handles the pointer in the margins of a wide window. Nodes that cover the whole screen, such as the dim behind a popup, also react in the
// margins, and so do lists in front of them that reach from edge to edge.
public static partial class Pointer
{
    // A node counts as covering the screen even if it is smaller by this margin.
    private static readonly Vector2 ScreenEdgeMargin = Screen.Size * new Vector2(0.065f, 0.03f);

    private static float LowerScreenEdge => ScreenEdgeMargin.Y;
    private static float UpperScreenEdge => Screen.Height - ScreenEdgeMargin.Y;

    private static bool IsOnScreen(Vector2 screenPosition) => new Rect(Vector2.Zero, Screen.Size).Contains(screenPosition);

    private static (Node? Node, bool Interactable) FindTargetForPointerInWindowMargin(
        ReadOnlySpan<DrawOrder.SortedNode> sortedNodes,
        float screenY
    )
    {
        var coveringIndex = sortedNodes.Length - 1;
        while (coveringIndex >= 0 && !CoversScreen(sortedNodes[coveringIndex]))
            coveringIndex--;
        if (coveringIndex < 0)
            return default;

        var nearestHeightOnScreen = Math.Clamp(screenY, LowerScreenEdge, UpperScreenEdge);
        for (var i = sortedNodes.Length - 1; i > coveringIndex; i--)
        {
            var isScrollView = sortedNodes[i].Node.GetComponent<ScrollView>() is not null;
            if (isScrollView && SpansScreenWidthAt(sortedNodes[i], nearestHeightOnScreen))
                return (sortedNodes[i].Node, sortedNodes[i].IsInteractable);
        }
        return (sortedNodes[coveringIndex].Node, sortedNodes[coveringIndex].IsInteractable);
    }

    private static bool CoversScreen(in DrawOrder.SortedNode sortedNode) =>
        SpansScreenWidthAt(sortedNode, LowerScreenEdge) && SpansScreenWidthAt(sortedNode, UpperScreenEdge);

    private static bool SpansScreenWidthAt(in DrawOrder.SortedNode sortedNode, float screenY) =>
        ContainsPoint(sortedNode, Camera.ScreenToWorld(new(ScreenEdgeMargin.X, screenY)))
        && ContainsPoint(sortedNode, Camera.ScreenToWorld(new(Screen.Width - ScreenEdgeMargin.X, screenY)));
}

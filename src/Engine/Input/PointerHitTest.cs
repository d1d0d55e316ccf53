namespace Engine;

/// <summary>Finds the node that catches the pointer at a position.</summary>
internal static class PointerHitTest
{
    private static readonly DrawOrder DrawOrder = new();

    // A node counts as covering the screen even if it is smaller by this margin.
    private static readonly Vector2 ScreenEdgeMargin = Screen.Size * new Vector2(0.065f, 0.03f);

    private static float LowerScreenEdge => ScreenEdgeMargin.Y;
    private static float UpperScreenEdge => Screen.Height - ScreenEdgeMargin.Y;

    public static bool IsOnScreen(Vector2 screenPosition) => new Rect(Vector2.Zero, Screen.Size).Contains(screenPosition);

    /// <summary>Returns the topmost node that catches the pointer, and whether it may react to the player.</summary>
    public static (Node? Node, bool IsInteractable) FindTopTarget(Node root, Vector2 screenPosition)
    {
        var entries = DrawOrder.CollectSortedNodes(root, forHitTest: true);
        var top = IsOnScreen(screenPosition)
            ? FindTopTarget(entries, Camera.ScreenToWorld(screenPosition))
            : FindTargetForPointerInWindowMargin(entries, screenPosition.Y);
        DrawOrder.Clear();
        return top;
    }

    private static (Node? Node, bool IsInteractable) FindTopTarget(ReadOnlySpan<DrawOrder.SortedNode> sortedNodes, Vector2 worldPosition)
    {
        for (var i = sortedNodes.Length - 1; i >= 0; i--)
            if (ContainsPoint(sortedNodes[i], worldPosition))
                return (sortedNodes[i].Node, sortedNodes[i].IsInteractable);
        return default;
    }

    private static bool ContainsPoint(in DrawOrder.SortedNode sortedNode, Vector2 worldPosition)
    {
        var node = sortedNode.Node;
        var isInNode =
            node.Size == Vector2.Zero
                ? node.GetComponent<OverlapTrigger>()?.Contains(worldPosition) == true
                : node.ContainsWorldPoint(worldPosition, node.HitPadding);
        return isInNode && IsInsideAllClipAreas(sortedNode.ClipAreaIndex, worldPosition);
    }

    private static bool IsInsideAllClipAreas(int clipIndex, Vector2 worldPosition)
    {
        while (clipIndex >= 0)
        {
            var (clip, outerIndex) = DrawOrder.GetClipAreaAndOuterIndex(clipIndex);
            if (!clip.VisibleArea.Contains(clip.Node.WorldToLocal(worldPosition)))
                return false;
            clipIndex = outerIndex;
        }
        return true;
    }

    /// <summary>
    /// Handles the pointer in the margins of a wide window. Nodes that cover the whole screen, such as the dim behind a popup, also react
    /// in the margins, and so do lists in front of them that reach from edge to edge.
    /// </summary>
    private static (Node? Node, bool IsInteractable) FindTargetForPointerInWindowMargin(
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

namespace Engine;

// Handles the pointer in the margins of a wide window. Nodes that cover the whole screen, such as the dim behind a popup, also react in the
// margins, and so do lists in front of them that reach from edge to edge. Smaller nodes do not.
public static partial class Pointer
{
    // A node counts as covering the screen even if it is smaller by this margin, such as a pressed button or the album with its cover.
    private static readonly Vector2 ScreenEdgeMargin = Screen.Size * new Vector2(0.065f, 0.03f);

    private static bool IsOnScreen(Vector2 screen) => new Rect(Vector2.Zero, Screen.Size).Contains(screen);

    private static (Node? Node, bool Interactable) FindTargetForWindowMargin(ReadOnlySpan<DrawOrder.SortedNode> entries, float height)
    {
        var lowerEdge = ScreenEdgeMargin.Y;
        var upperEdge = Screen.Height - ScreenEdgeMargin.Y;
        var nearestHeightOnScreen = Math.Clamp(height, lowerEdge, upperEdge);
        (Node? Node, bool Interactable) topScrollView = default;
        for (var i = entries.Length - 1; i >= 0; i--)
        {
            var target = (entries[i].Node, entries[i].IsInteractable);
            var coversScreen = CoversScreenWidthAtHeight(entries[i], lowerEdge) && CoversScreenWidthAtHeight(entries[i], upperEdge);
            if (coversScreen)
                return topScrollView.Node is null ? target : topScrollView;
            var isFirstScrollView = topScrollView.Node is null && target.Node.GetComponent<ScrollView>() is not null;
            if (isFirstScrollView && CoversScreenWidthAtHeight(entries[i], nearestHeightOnScreen))
                topScrollView = target;
        }
        return default;
    }

    private static bool CoversScreenWidthAtHeight(in DrawOrder.SortedNode entry, float height) =>
        ContainsPoint(entry, Camera.ScreenToWorld(new(ScreenEdgeMargin.X, height)))
        && ContainsPoint(entry, Camera.ScreenToWorld(new(Screen.Width - ScreenEdgeMargin.X, height)));
}

namespace Engine;

// A window that fills the screen is mostly margin. What covers the whole surface, such as a popup's dim, answers there as well, and so does a
// list upon it that reaches from edge to edge. Anything smaller stays where it is.
public static partial class Pointer
{
    // A pressed button is a little smaller, and a book has a cover.
    private static readonly Vector2 ScreenEdgeMargin = Screen.Size * new Vector2(0.065f, 0.03f);

    private static bool IsOnScreen(Vector2 screen) => new Rect(Vector2.Zero, Screen.Size).Contains(screen);

    private static (Node? Node, bool Interactable) FindTargetBesideScreen(ReadOnlySpan<DrawOrder.Entry> entries, float height)
    {
        var lowerEdge = ScreenEdgeMargin.Y;
        var upperEdge = Screen.Height - ScreenEdgeMargin.Y;
        (Node? Node, bool Interactable) scrollView = default;
        for (var i = entries.Length - 1; i >= 0; i--)
        {
            var target = (entries[i].Node, entries[i].IsInteractable);
            var coversScreen = SpansScreenWidth(entries[i], lowerEdge) && SpansScreenWidth(entries[i], upperEdge);
            if (coversScreen)
                return scrollView.Node is null ? target : scrollView;
            if (scrollView.Node is not null || target.Node.GetComponent<ScrollView>() is null)
                continue;
            if (SpansScreenWidth(entries[i], Math.Clamp(height, lowerEdge, upperEdge)))
                scrollView = target;
        }
        return default;
    }

    private static bool SpansScreenWidth(in DrawOrder.Entry entry, float height) =>
        ContainsPoint(entry, Camera.ScreenToWorld(new(ScreenEdgeMargin.X, height)))
        && ContainsPoint(entry, Camera.ScreenToWorld(new(Screen.Width - ScreenEdgeMargin.X, height)));
}

/*
 * Arranges one column of home icons, scrolls it, and shrinks the icons close to its ends. SetIcons
 * stores the sorted list on which the rest depends: its length decides whether the column scrolls
 * at all. In a shorter column, the scroll methods leave the position alone and LateUpdate leaves
 * the scales alone.
 */
namespace RibbonRoom;

public class HomeIconColumn : Component
{
    public const float IconScale = 0.4845f;
    private const int MinIconsToScroll = 7;
    private const float ScrollSeconds = 0.3f;
    private const float IconScaleAtColumnEdge = 0.75f;

    public ScrollView IconScrollView = null!;
    public Node IconParent = null!;
    public Node ScrollArrow = null!;

    private List<BaseHomeIcon> _icons = [];
    private Tween? _scrollTween;

    public bool HasEnoughIconsToScroll => _icons.Count >= MinIconsToScroll;

    /// <summary>The scroll position from 0 at the bottom to 1 at the top.</summary>
    public float ScrollPosition
    {
        get => IconScrollView.NormalizedVerticalPosition;
        set => IconScrollView.NormalizedVerticalPosition = value;
    }

    /// <summary>Returns the scroll position that centers the icon, assuming that half of the column is visible at a time.</summary>
    public static float GetScrollPositionToShowIcon(int iconIndex, int iconCount) =>
        iconCount == 0 ? 1 : Maths.Clamp01(2f / iconCount * (iconCount - iconIndex) - 0.5f - 1f / iconCount);

    public void SetIcons(IEnumerable<BaseHomeIcon> icons)
    {
        // Copies the sequence before any icon is moved. The sort is stable, so icons with an equal
        // SortOrder keep the caller's order.
        _icons = [.. icons.OrderBy(icon => icon.SortOrder)];
        foreach (var icon in _icons)
        {
            icon.Node.SetParent(IconParent, keepWorldTransform: false);
            icon.Node.MoveToFront();
            // Also removes the shrinking at the edges, which LateUpdate no longer corrects once
            // the column has too few icons to scroll.
            icon.Node.SetScale(IconScale);
        }

        IconScrollView.Vertical = HasEnoughIconsToScroll;
        ScrollArrow.SetActive(HasEnoughIconsToScroll);
        // A short column has to return to the top here, because the scroll methods won't move it.
        // A long one keeps its position across layout updates.
        if (!HasEnoughIconsToScroll)
            ScrollPosition = 1;
    }

    /// <summary>
    /// Writes only X onto the current position, so a Y set by a layout update during the slide is
    /// kept.
    /// </summary>
    public Tween SlideToX(float x, float seconds) =>
        Tween.AnimateValue(() => Node.AnchoredPosition.X, at => Node.AnchoredPosition = Node.AnchoredPosition.WithX(at), x, seconds, Node);

    public void ScrollToIcon(BaseHomeIcon icon)
    {
        // With 8 icons, index 0 gives 1.375, clamped to 1; index 4 gives 0.375; index 7 gives
        // -0.375, clamped to 0. An icon that isn't in the list has index -1 and also ends at 1.
        if (IsIconOutsideView(icon))
            ScrollPosition = GetScrollPositionToShowIcon(_icons.IndexOf(icon), _icons.Count);
    }

    /// <summary>
    /// Scrolls to the icon and then calls <paramref name="onFinished"/>. The callback is called even if another scroll animation interrupts
    /// this one.
    /// </summary>
    public void ScrollToIconAnimated(BaseHomeIcon icon, Action? onFinished)
    {
        if (!IsIconOutsideView(icon))
        {
            // Without a scroll, the callback runs immediately, before this method returns.
            onFinished?.Invoke();
            return;
        }

        // Stops the earlier scroll so that two tweens don't write the position together.
        _scrollTween?.Kill();
        _scrollTween = Tween
            .AnimateValue(
                ScrollPosition,
                GetScrollPositionToShowIcon(_icons.IndexOf(icon), _icons.Count),
                ScrollSeconds,
                position => ScrollPosition = position,
                Node
            )
            .OnKill(onFinished);
    }

    protected override void LateUpdate()
    {
        if (!HasEnoughIconsToScroll)
            return;
        var view = IconScrollView.Node.WorldRect;
        // Half the distance between two neighbors. The check above guarantees that the first two
        // icons exist.
        var halfSpacing = Math.Abs(_icons[0].Node.WorldPosition.Y - _icons[1].Node.WorldPosition.Y) / 2;
        foreach (var icon in _icons)
        {
            var y = icon.Node.WorldPosition.Y;
            var distanceToEdge = Math.Min(view.Max.Y - y, y - view.Min.Y);
            // The factor is 0.75 for an icon centered on the edge, 0.875 a quarter of the spacing
            // inside, and 1 at half the spacing.
            var scaleFactor = Maths.Lerp(IconScaleAtColumnEdge, 1, Maths.InverseLerp(0, halfSpacing, distanceToEdge));
            icon.Node.SetScale(IconScale * scaleFactor);
        }
    }

    private bool IsIconOutsideView(BaseHomeIcon icon)
    {
        if (!HasEnoughIconsToScroll)
            return false;
        var button = icon.ButtonNode.WorldRect;
        var view = IconScrollView.Node.WorldRect;
        var margin = button.Height / 2;
        // In a view from 0 to 600, a button 100 high must lie strictly between 50 and 550 to count
        // as visible.
        var isInView = button.Min.Y > view.Min.Y + margin && button.Max.Y < view.Max.Y - margin;
        return !isInView;
    }
}

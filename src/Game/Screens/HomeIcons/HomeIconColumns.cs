/*
 * Distributes the home icons over the left column, the right column and a parent for hidden icons,
 * and passes scroll requests to the column on the icon's side. The columns keep the lists they
 * were given, so UpdateLayout must run again after an icon's visibility changes.
 */
namespace RibbonRoom;

/// <summary>The two columns of feature icons at the edges of the home screen.</summary>
public class HomeIconColumns : Component
{
    private const float DefaultColumnY = -405;
    private const float ScrollableColumnY = -450;

    public HomeIconColumn LeftColumn = null!;
    public HomeIconColumn RightColumn = null!;
    public Node HiddenIconsParent = null!;

    public void UpdateLayout(IReadOnlyList<BaseHomeIcon> icons)
    {
        foreach (var icon in icons)
        {
            icon.IconColumns = this;
            // SetIcons only takes icons in, so hidden ones must be moved out of their old column
            // here.
            if (!IsIconVisible(icon))
                icon.Node.SetParent(HiddenIconsParent, keepWorldTransform: false);
        }

        LeftColumn.SetIcons(icons.Where(icon => IsIconVisible(icon) && icon.IsInLeftColumn));
        RightColumn.SetIcons(icons.Where(icon => IsIconVisible(icon) && !icon.IsInLeftColumn));
        // One long column is enough to move both, which keeps them at the same height.
        var y = LeftColumn.HasEnoughIconsToScroll || RightColumn.HasEnoughIconsToScroll ? ScrollableColumnY : DefaultColumnY;
        LeftColumn.Node.AnchoredPosition = LeftColumn.Node.AnchoredPosition.WithY(y);
        RightColumn.Node.AnchoredPosition = RightColumn.Node.AnchoredPosition.WithY(y);
    }

    public void SlideColumns(bool isSlidingOut, float delaySeconds, int offScreenMargin, float durationSeconds)
    {
        // A width of 200 and a margin of 20 give 120: the left column slides to -120 and the right
        // one to 120. Sliding in returns both to 0.
        var away = isSlidingOut ? offScreenMargin + LeftColumn.Node.Size.X / 2 : 0;
        LeftColumn.SlideToX(-away, durationSeconds).SetDelay(delaySeconds);
        RightColumn.SlideToX(away, durationSeconds).SetDelay(delaySeconds);
    }

    public void ScrollToIcon(BaseHomeIcon icon) => GetColumn(icon).ScrollToIcon(icon);

    public void ScrollToIconAnimated(BaseHomeIcon icon, Action? onFinished) => GetColumn(icon).ScrollToIconAnimated(icon, onFinished);

    /// <summary>
    /// An icon with hidden content counts as invisible even while its own button is active, so it
    /// goes to the hidden parent.
    /// </summary>
    private static bool IsIconVisible(BaseHomeIcon icon) =>
        icon.IsVisible() && !(icon is HomeIconWithHideableContent outer && outer.IsContentHidden());

    private HomeIconColumn GetColumn(BaseHomeIcon icon) => icon.IsInLeftColumn ? LeftColumn : RightColumn;
}

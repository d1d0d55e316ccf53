/*
 * Sorts the home icons into a left and a right column and moves both aside when the home page
 * changes. Arrange must run again after an icon's visibility changes, because the columns hold
 * only the icons shown at that moment. Focus requests go to the column picked by the icon's
 * LeftAligned flag.
 */
namespace RibbonRoom;

/// <summary>The two columns of feature icons at the edges of the home screen.</summary>
public class HomeIconGridController : Component
{
    private const float ScrollViewUpPos = -405;
    private const float ScrollViewDownPos = -450;

    public HomeIconColumn Left = null!;
    public HomeIconColumn Right = null!;
    public Node DisabledIconsParent = null!;

    public void Arrange(IReadOnlyList<BaseHomeIcon> icons)
    {
        foreach (var icon in icons)
        {
            icon.HomeIconGridController = this;
            // Hidden icons leave the grids, since Fill only adds icons and removes none.
            if (!IsShown(icon))
                icon.Node.SetParent(DisabledIconsParent, keepWorld: false);
        }

        Left.Fill(icons.Where(icon => IsShown(icon) && icon.LeftAligned));
        Right.Fill(icons.Where(icon => IsShown(icon) && !icon.LeftAligned));
        // Read after both Fill calls, which settle whether a column scrolls. If either does, both
        // move to the lower position and stay level.
        var y = Left.IsScrollable || Right.IsScrollable ? ScrollViewDownPos : ScrollViewUpPos;
        Left.Node.AnchoredPosition = Left.Node.AnchoredPosition.WithY(y);
        Right.Node.AnchoredPosition = Right.Node.AnchoredPosition.WithY(y);
    }

    public void IconMainMenuPageAnimation(bool hide, float delay, int diff, float duration)
    {
        // With a diff of 100 and a width of 200, the left column slides to -200 and the right one
        // to 200; showing brings both back to 0.
        var away = hide ? diff + Left.Node.Size.X / 2 : 0;
        Left.SlideTo(-away, duration).Delay(delay);
        Right.SlideTo(away, duration).Delay(delay);
    }

    public void FocusToIcon(BaseHomeIcon icon) => ColumnOf(icon).Focus(icon);

    public void FocusWithAnimation(BaseHomeIcon icon, Action? callback) => ColumnOf(icon).FocusWithAnimation(icon, callback);

    /// <summary>
    /// A disabled two-part icon counts as hidden even while its button is active.
    /// </summary>
    private static bool IsShown(BaseHomeIcon icon) =>
        icon.IsButtonComponentEnabled() && !(icon is BaseHomeIconOuter outer && outer.IsDisabled());

    private HomeIconColumn ColumnOf(BaseHomeIcon icon) => icon.LeftAligned ? Left : Right;
}

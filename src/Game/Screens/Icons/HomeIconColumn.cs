/*
 * Lays out one column of icons in sort order and scrolls it once it holds seven or more. Fill
 * decides whether the column scrolls, and the focus methods and LateUpdate depend on that: a short
 * column rests at the top, needs no focus and keeps its icons at full scale. In a long one,
 * LateUpdate rescales the icons every frame by their distance from the edges of the view.
 */
namespace RibbonRoom;

/// <summary>One column of home icons; when it grows too long it scrolls, and shrinks the icons at its edges.</summary>
public class HomeIconColumn : Component
{
    public const float IconScale = 0.4845f;
    private const int IconCountToEnableScroll = 7;
    private const float FocusDuration = 0.3f;
    private const float ScaleDownRate = 0.75f;

    public ScrollView Scroll = null!;
    public Node Grid = null!;
    public Node ScrollImages = null!;

    private List<BaseHomeIcon> _icons = [];
    private Tween? _focus;

    public bool IsScrollable => _icons.Count >= IconCountToEnableScroll;

    /// <summary>From 0 at the bottom to 1 at the top.</summary>
    public float Position
    {
        get => Scroll.VerticalPosition;
        set => Scroll.VerticalPosition = value;
    }

    /// <summary>
    /// Aims the icon's centre at the middle of the view, moving twice as fast as the icon's own
    /// place in the list and clamped at the ends. With 8 icons, index 3 gives 0.25 * 5 - 0.5 -
    /// 0.125 = 0.625, while index 0 reaches 1.375 and becomes 1.
    /// </summary>
    public static float GetFocusValue(int index, int count) =>
        count == 0 ? 1 : Maths.Clamp01(2f / count * (count - index) - 0.5f - 1f / count);

    public void Fill(IEnumerable<BaseHomeIcon> icons)
    {
        // The sort is stable, so icons with equal SortOrder keep the order they came in.
        _icons = [.. icons.OrderBy(icon => icon.SortOrder)];
        foreach (var icon in _icons)
        {
            icon.Node.SetParent(Grid, keepWorld: false);
            icon.Node.MoveToFront();
            // Undoes any shrinking left from LateUpdate, which no longer touches the icons once
            // the column is short.
            icon.Node.SetScale(IconScale);
        }

        Scroll.Vertical = IsScrollable;
        ScrollImages.SetActive(IsScrollable);
        // Scrolling is off now, so a leftover offset could not be dragged back. A long column
        // keeps its position when refilled.
        if (!IsScrollable)
            Position = 1;
    }

    public Tween SlideTo(float x, float seconds) =>
        Tween.Value(() => Node.AnchoredPosition.X, at => Node.AnchoredPosition = Node.AnchoredPosition.WithX(at), x, seconds, Node);

    public void Focus(BaseHomeIcon icon)
    {
        if (NeedsFocus(icon))
            Position = GetFocusValue(_icons.IndexOf(icon), _icons.Count);
    }

    /// <summary>Calls back also when a newer focus takes over: the caller may be holding the input.</summary>
    public void FocusWithAnimation(BaseHomeIcon icon, Action? callback)
    {
        if (!NeedsFocus(icon))
        {
            callback?.Invoke();
            return;
        }

        // Two running tweens would both write Position.
        _focus?.Kill();
        _focus = Tween
            .Value(Position, GetFocusValue(_icons.IndexOf(icon), _icons.Count), FocusDuration, at => Position = at, Node)
            .OnKill(callback);
    }

    protected override void LateUpdate()
    {
        if (!IsScrollable)
            return;
        var view = Scroll.Node.WorldRect;
        // Reading the first two icons is possible because a scrollable column has at least seven;
        // their gap stands for the spacing of the whole column.
        var halfSpacing = Math.Abs(_icons[0].Node.WorldPosition.Y - _icons[1].Node.WorldPosition.Y) / 2;
        foreach (var icon in _icons)
        {
            var y = icon.Node.WorldPosition.Y;
            var inside = Math.Min(view.Max.Y - y, y - view.Min.Y);
            // An icon centred on the edge gets 0.4845 * 0.75, about 0.363, and one half a spacing
            // inside gets the full 0.4845. This overwrites any other scaling of the icon's node.
            icon.Node.SetScale(IconScale * Maths.Lerp(ScaleDownRate, 1, Maths.InverseLerp(0, halfSpacing, inside)));
        }
    }

    private bool NeedsFocus(BaseHomeIcon icon)
    {
        var (button, view) = (icon.ButtonRectTransform.WorldRect, Scroll.Node.WorldRect);
        // The button must clear both edges by half its height: at height 100 in a view from 0 to
        // 800, it has to lie between 50 and 750.
        return IsScrollable && !(button.Min.Y > view.Min.Y + button.Height / 2 && button.Max.Y < view.Max.Y - button.Height / 2);
    }
}

/*
 * Keeps the icons of the bar in order and makes them share a fixed height. A FeatureIcons updater,
 * polled every frame, is given AddIcon and RemoveIcon as callbacks, and both end in
 * UpdateIconLayout, which counts the fixed collection icon along with the added ones.
 */
namespace RibbonRoom;

/// <summary>The bottom bar of the home screen, with two large buttons and a column of icons between them.</summary>
public class HomeBottomBar : GameComponent
{
    private const float MaxIconHeight = 162,
        IconColumnHeight = 282,
        IconSpacing = 8;

    public PlayButtonView PlayButtonView = null!;
    public MakeoverTaskButton MakeoverButton = null!;
    public Node IconContainer = null!;
    public BaseHomeIcon ItemCollectionIcon = null!;

    private FeatureIcons<BaseHomeIcon> _featureIconUpdater = null!;

    /// <summary>The icons that features have added.</summary>
    public List<BaseHomeIcon> FeatureIcons { get; } = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        _featureIconUpdater = new(FeatureIconPosition.HomeBottom, IconContainer, AddIcon, RemoveIcon);
    }

    protected override void OnStart()
    {
        base.OnStart();
        ItemCollectionIcon.Show();
    }

    protected override void UpdateEveryFrame() => _featureIconUpdater.UpdateIconsIfDue();

    private void AddIcon(BaseHomeIcon icon)
    {
        icon.Show();
        FeatureIcons.Add(icon);
        UpdateIconLayout();
    }

    private void RemoveIcon(BaseHomeIcon icon)
    {
        FeatureIcons.Remove(icon);
        icon.Node.Destroy();
        UpdateIconLayout();
    }

    private void UpdateIconLayout()
    {
        var icons = FeatureIcons.Append(ItemCollectionIcon).OrderBy(icon => icon.SortOrder).ToList();
        // The spacing is added once because n icons have only n - 1 gaps. Two icons get 290 / 2 -
        // 8 = 137 each, while a lone one would get 282 and is capped at 162. The count is at least
        // one.
        var height = Math.Min(MaxIconHeight, (IconColumnHeight + IconSpacing) / icons.Count - IconSpacing);
        foreach (var icon in icons)
        {
            icon.Node.MoveToFront();
            icon.Node.Size = icon.Node.Size with { Y = height };
        }
    }
}

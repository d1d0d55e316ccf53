/*
 * Lays out the icons between the two buttons, sharing a fixed height among them. Each frame it
 * calls Watch on the feature icons, whose callbacks Add and Remove keep the FeatureIcons list up
 * to date and then rearrange everything, the fixed collection button included.
 */
namespace RibbonRoom;

/// <summary>The home screen's bottom bar: the two big buttons and the row of icons between them.</summary>
public class HomeUIBottomViewController : BaseSubscriber
{
    private const float LoneHeight = 162,
        Room = 282,
        Gap = 8;

    public PlayButtonView PlayButtonView = null!;
    public MetaTaskButtonController MetaTaskButtonController = null!;
    public Node IconContainer = null!;
    public BaseHomeIcon StaticItemCollectionButton = null!;

    private FeatureIcons<BaseHomeIcon> _featureIcons = null!;

    /// <summary>The icons that features have put into the row.</summary>
    public List<BaseHomeIcon> FeatureIcons { get; } = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        _featureIcons = new(FeatureIconPosition.HomeBottom, IconContainer, Add, Remove);
    }

    protected override void OnStart()
    {
        base.OnStart();
        StaticItemCollectionButton.EnableButtonComponent();
    }

    protected override void UpdateTick() => _featureIcons.Watch();

    private void Add(BaseHomeIcon icon)
    {
        icon.EnableButtonComponent();
        FeatureIcons.Add(icon);
        ArrangeIcons();
    }

    private void Remove(BaseHomeIcon icon)
    {
        FeatureIcons.Remove(icon);
        icon.Node.Destroy();
        ArrangeIcons();
    }

    private void ArrangeIcons()
    {
        // OrderBy is stable: icons with equal SortOrder keep the order they were added in, and the
        // fixed button comes after its equals.
        var icons = FeatureIcons.Append(StaticItemCollectionButton).OrderBy(icon => icon.SortOrder).ToList();
        // Three icons get (282 + 8) / 3 - 8, about 88.7 each, so with two gaps of 8 they fill 282.
        // A single icon is held to 162.
        var height = Math.Min(LoneHeight, (Room + Gap) / icons.Count - Gap);
        foreach (var icon in icons)
        {
            icon.Node.MoveToFront();
            icon.Node.Size = icon.Node.Size with { Y = height };
        }
    }
}

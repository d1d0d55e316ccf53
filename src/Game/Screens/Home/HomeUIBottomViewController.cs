namespace VevazAzovaz.Screens;

/// <summary>A feature whose icon sits in the home screen's bottom row.</summary>
public interface IBottomViewFeature
{
    int FeatureID { get; }

    /// <summary>The name of the icon's view.</summary>
    string? GetHomeIconPrefab();
}

/// <summary>The home screen's bottom bar: the two big buttons and the row of icons between them.</summary>
public class HomeUIBottomViewController : BaseSubscriber
{
    private const int StaticButtonFeatureId = -999;

    public PlayButtonView PlayButtonView = null!;
    public MetaTaskButtonController MetaTaskButtonController = null!;
    public Node IconContainer = null!;
    public BaseHomeIcon StaticItemCollectionButton = null!;

    private readonly Dictionary<int, BaseHomeIcon> _activeIcons = [];

    public IReadOnlyDictionary<int, BaseHomeIcon> GetActiveBottomIcons() => _activeIcons;

    public BaseHomeIcon? GetFeatureIcon(int featureId) => _activeIcons.GetValueOrDefault(featureId);

    public void SetStaticButtonVisible(bool visible)
    {
        StaticItemCollectionButton.Node.SetActive(visible);
        StaticItemCollectionButton.EnableButtonComponent();
        if (visible)
            _activeIcons[StaticButtonFeatureId] = StaticItemCollectionButton;
        else
            _activeIcons.Remove(StaticButtonFeatureId);
        RefreshIconOrder();
    }

    public void AddFeature(IBottomViewFeature? feature)
    {
        if (feature?.GetHomeIconPrefab() is not { } view)
            LogManager.LogWarning("Cannot add null feature or feature without prefab");
        else if (_activeIcons.ContainsKey(feature.FeatureID))
            LogManager.Log($"Feature {feature.FeatureID} already exists in bottom view");
        else
            _activeIcons[feature.FeatureID] = Views.Create<BaseHomeIcon>(view, IconContainer);
        RefreshIconOrder();
    }

    public void RemoveFeature(int featureId)
    {
        if (_activeIcons.Remove(featureId, out var icon))
            icon.Node.Destroy();
        else
            LogManager.Log($"Feature {featureId} not found in bottom view");
    }

    public bool IsFeatureActive(int featureId) => _activeIcons.ContainsKey(featureId);

    public List<int> GetActiveFeatureIds() => [.. _activeIcons.Keys];

    public void ClearAllFeatures() => GetActiveFeatureIds().ForEach(RemoveFeature);

    /// <summary>Puts the named features first; an id without an icon takes no place.</summary>
    public void ReorderFeatures(List<int> newOrder)
    {
        foreach (var (place, icon) in newOrder.Select(GetFeatureIcon).Where(icon => icon.IsAlive()).Index())
            icon!.Node.SiblingIndex = place;
    }

    public void UpdateFeatureNotification(int featureId, bool hasNotification, string notificationText) =>
        GetFeatureIcon(featureId)?.ArrangeNotification(hasNotification, notificationText, notificationText != "");

    public void UpdateStaticButtonNotification(bool hasNotification, string notificationText) =>
        UpdateFeatureNotification(StaticButtonFeatureId, hasNotification, notificationText);

    protected override void OnStart()
    {
        base.OnStart();
        SetStaticButtonVisible(true);
    }

    private void RefreshIconOrder()
    {
        var icons = _activeIcons.Values.Where(icon => icon.IsAlive());
        foreach (var icon in icons.OrderBy(icon => icon.SortOrder).ThenBy(icon => icon.Node.Name))
            icon.Node.MoveToFront();
    }
}

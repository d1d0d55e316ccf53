namespace RibbonRoom;

public partial class HomeUIController : IEventReceiver<MetaEvent.MetaEnabled>, IEventReceiver<MetaEvent.FirstAdPlayed>
{
    public HomeIconGridController HomeIconGridController = null!;

    private readonly List<BaseHomeIcon> _allHomeIcons = [];

    private FeatureIcons<BaseHomeIcon>[] _featureIcons = [];

    public T? GetHomeIcon<T>()
        where T : class => GetHomeIcons<T>().FirstOrDefault();

    public List<T> GetHomeIcons<T>() => [.. _allHomeIcons.Concat(HomeUIBottomViewController.FeatureIcons).OfType<T>()];

    /// <summary>The icon of that feature, wherever it stands.</summary>
    public BaseHomeIcon? GetFeatureIcon(int featureID) => GetHomeIcons<BaseHomeIcon>().Find(icon => icon.Feature?.ID == featureID);

    public void DisableHomeIcon<T>()
        where T : BaseHomeIcon => GetHomeIcon<T>()?.DisableButtonComponent();

    public void FocusToHomeIcon(BaseHomeIcon icon) => HomeIconGridController.FocusToIcon(icon);

    public void OnEvent(MetaEvent.MetaEnabled e)
    {
        if (e.IsEnable)
            ArrangeHomeIconPositions();
    }

    public void OnEvent(MetaEvent.FirstAdPlayed e)
    {
        if (_boardEntity == null)
            return;
        ArrangeNoAdsButton(hasSeenAd: true);
        ArrangeHomeIconPositions();
    }

    private FeatureIcons<BaseHomeIcon> ColumnIcons(FeatureIconPosition place) =>
        new(
            place,
            HomeIconGridController.DisabledIconsParent,
            icon =>
            {
                icon.LeftAligned = place == FeatureIconPosition.HomeLeft;
                icon.EnableButtonComponent();
                _allHomeIcons.Add(icon);
            },
            icon => icon.Node.Destroy()
        );

    private void WatchFeatureIcons()
    {
        var hasChanged = false;
        foreach (var icons in _featureIcons)
            hasChanged |= icons.Watch();
        if (hasChanged)
            ArrangeHomeIconPositions();
    }

    private void UpdateMetaButtonVisibilityStatues()
    {
        GetHomeIcon<CalendarHomeIcon>()?.Initialize();
        ArrangeHomeIconPositions();
    }

    private void ArrangeNoAdsButton(bool hasSeenAd) =>
        ShowIcon<NoAdsButtonController>(hasSeenAd && !User.NoAds && SDKController.Instance?.IsInterstitialDisabled() == false);

    private void ShowIcon<T>(bool show)
        where T : BaseHomeIcon
    {
        if (show)
            GetHomeIcon<T>()?.EnableButtonComponent();
        else
            DisableHomeIcon<T>();
    }

    public void ArrangeHomeIconPositions()
    {
        if (_boardEntity == null)
            return;
        _allHomeIcons.RemoveAll(icon => !icon.IsAlive());
        HomeIconGridController.Arrange(_allHomeIcons);
    }
}

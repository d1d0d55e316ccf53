/*
 * Tracks the home icons in two groups, a list for the columns and the bottom bar's own list, and
 * answers searches over both. OnCreate collects the icons already in the view and sets up one
 * updater for each side; UpdateEveryFrame polls these and lays the columns out again when
 * something has changed. BoardInitialized supplies the player's save, and until then no column is
 * updated or laid out. Events also refresh the calendar and no-ads icons.
 */
namespace RibbonRoom;

/// <summary>The icons of the home screen: those of its view, and those that features add.</summary>
public sealed class HomeIcons
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<HomeScreenEvents.HomeScreenToggled>,
        IEventReceiver<HomeScreenEvents.FirstInterstitialShown>
{
    public HomeIconColumns IconColumns = null!;
    public HomeBottomBar BottomBar = null!;

    private readonly List<BaseHomeIcon> _iconsInColumns = [];

    private FeatureIcons<BaseHomeIcon>[] _featureIconColumns = [];
    private PlayerSave? _playerSave;

    public T? FindHomeIcon<T>()
        where T : class => GetHomeIcons<T>().FirstOrDefault();

    /// <summary>
    /// Builds a new list on each call, column icons first, so FindHomeIcon prefers those. The bar's
    /// fixed collection icon is kept outside BottomBar.FeatureIcons, so it isn't added from there.
    /// </summary>
    public List<T> GetHomeIcons<T>() => [.. _iconsInColumns.Concat(BottomBar.FeatureIcons).OfType<T>()];

    /// <summary>Returns the home icon of a feature, in any column or in the bottom bar.</summary>
    public BaseHomeIcon? FindFeatureIcon(int featureID) => GetHomeIcons<BaseHomeIcon>().Find(icon => icon.Feature?.ID == featureID);

    public void UpdateLayout()
    {
        if (_playerSave == null)
            return;
        // Removing a feature icon only destroys its node. This is where it leaves the list, before
        // the columns are laid out.
        _iconsInColumns.RemoveAll(icon => !icon.IsAlive());
        IconColumns.UpdateLayout(_iconsInColumns);
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _playerSave = e.PlayerSave;
        UpdateNoAdsIcon(hasSeenAd: e.PlayerSave.User.SeenFirstAd);
        UpdateCalendarIconAndLayout();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateCalendarIconAndLayout();

    public void OnEvent(HomeScreenEvents.HomeScreenToggled e)
    {
        if (e.IsHomeScreenOpen)
            UpdateLayout();
    }

    public void OnEvent(HomeScreenEvents.FirstInterstitialShown e)
    {
        UpdateNoAdsIcon(hasSeenAd: true);
        UpdateLayout();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _iconsInColumns.AddRange(IconColumns.Node.GetComponentsInChildren<BaseHomeIcon>());
        _featureIconColumns =
        [
            CreateFeatureIconColumn(FeatureIconPosition.HomeLeft),
            CreateFeatureIconColumn(FeatureIconPosition.HomeRight),
        ];
    }

    protected override void UpdateEveryFrame()
    {
        if (_playerSave == null)
            return;
        var hasChanged = false;
        // The |= operator makes the call even when hasChanged is already true, so a change on the
        // left doesn't keep the right column from updating in the same frame.
        foreach (var icons in _featureIconColumns)
            hasChanged |= icons.UpdateIconsIfDue();
        if (hasChanged)
            UpdateLayout();
    }

    private FeatureIcons<BaseHomeIcon> CreateFeatureIconColumn(FeatureIconPosition iconPosition) =>
        new(
            iconPosition,
            IconColumns.HiddenIconsParent,
            icon =>
            {
                icon.IsInLeftColumn = iconPosition == FeatureIconPosition.HomeLeft;
                icon.Show();
                _iconsInColumns.Add(icon);
            },
            icon => icon.Node.Destroy()
        );

    private void UpdateCalendarIconAndLayout()
    {
        FindHomeIcon<CalendarHomeIcon>()?.Initialize();
        UpdateLayout();
    }

    private void UpdateNoAdsIcon(bool hasSeenAd)
    {
        // A missing save or ad controller makes the comparison with false fail, so the icon is
        // hidden, as it is for a player with NoAds or with interstitials disabled.
        var areAdsShown = _playerSave?.User.NoAds == false && AdsAndAnalyticsController.Instance?.AreInterstitialsDisabled() == false;
        if (hasSeenAd && areAdsShown)
            FindHomeIcon<NoAdsHomeIcon>()?.Show();
        else
            FindHomeIcon<NoAdsHomeIcon>()?.Hide();
    }
}

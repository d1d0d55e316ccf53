/*
 * Keeps the list of home icons and passes it to the columns for layout. Icons made for a feature
 * column join _allHomeIcons, and the lookups search that list together with the bottom bar's
 * icons. Whatever changes an icon's presence must be followed by UpdateIconLayout, which drops
 * dead icons first and does nothing while _playerSave is null.
 */
namespace RibbonRoom;

public partial class HomeUIController
    : IEventReceiver<HomeScreenEvents.HomeScreenToggled>,
        IEventReceiver<HomeScreenEvents.FirstInterstitialShown>
{
    public HomeIconColumns IconColumns = null!;

    /// <summary>
    /// Holds no bottom bar icons. A destroyed icon stays here until UpdateIconLayout removes it.
    /// </summary>
    private readonly List<BaseHomeIcon> _allHomeIcons = [];

    private FeatureIcons<BaseHomeIcon>[] _featureIconColumns = [];

    /// <summary>
    /// Column icons come before those of the bottom bar, so the first match may hide a later one.
    /// Returns null if there is none.
    /// </summary>
    public T? FindHomeIcon<T>()
        where T : class => GetHomeIcons<T>().FirstOrDefault();

    public List<T> GetHomeIcons<T>() => [.. _allHomeIcons.Concat(BottomBar.FeatureIcons).OfType<T>()];

    /// <summary>Returns the home icon of a feature, in any column or in the bottom bar.</summary>
    public BaseHomeIcon? FindFeatureIcon(int featureID) => GetHomeIcons<BaseHomeIcon>().Find(icon => icon.Feature?.ID == featureID);

    public void HideHomeIcon<T>()
        where T : BaseHomeIcon => FindHomeIcon<T>()?.Hide();

    public void ScrollToHomeIcon(BaseHomeIcon icon) => IconColumns.ScrollToIcon(icon);

    public void OnEvent(HomeScreenEvents.HomeScreenToggled e)
    {
        if (e.IsHomeScreenOpen)
            UpdateIconLayout();
    }

    public void OnEvent(HomeScreenEvents.FirstInterstitialShown e)
    {
        if (_playerSave == null)
            return;
        UpdateNoAdsIcon(hasSeenAd: true);
        UpdateIconLayout();
    }

    /// <summary>
    /// The last callback destroys only the node. The icon leaves _allHomeIcons later, when
    /// UpdateIconLayout finds it dead.
    /// </summary>
    private FeatureIcons<BaseHomeIcon> CreateFeatureIconColumn(FeatureIconPosition iconPosition) =>
        new(
            iconPosition,
            IconColumns.HiddenIconsParent,
            icon =>
            {
                icon.IsInLeftColumn = iconPosition == FeatureIconPosition.HomeLeft;
                icon.Show();
                _allHomeIcons.Add(icon);
            },
            icon => icon.Node.Destroy()
        );

    private void UpdateFeatureIcons()
    {
        var hasChanged = false;
        // The |= operator always evaluates its right side, so a change in one column does not keep
        // the later ones from updating.
        foreach (var icons in _featureIconColumns)
            hasChanged |= icons.UpdateIconsIfDue();
        if (hasChanged)
            UpdateIconLayout();
    }

    private void UpdateCalendarIconAndLayout()
    {
        FindHomeIcon<CalendarHomeIcon>()?.Initialize();
        UpdateIconLayout();
    }

    /// <summary>
    /// Without an ads controller the comparison gives null == false, which is false, so the icon is
    /// hidden.
    /// </summary>
    private void UpdateNoAdsIcon(bool hasSeenAd) =>
        SetIconVisible<NoAdsHomeIcon>(hasSeenAd && !User.NoAds && AdsAndAnalyticsController.Instance?.AreInterstitialsDisabled() == false);

    /// <summary>
    /// Does not arrange the columns; the caller runs UpdateIconLayout afterwards.
    /// </summary>
    private void SetIconVisible<T>(bool isVisible)
        where T : BaseHomeIcon
    {
        if (isVisible)
            FindHomeIcon<T>()?.Show();
        else
            HideHomeIcon<T>();
    }

    public void UpdateIconLayout()
    {
        if (_playerSave == null)
            return;
        _allHomeIcons.RemoveAll(icon => !icon.IsAlive());
        IconColumns.UpdateLayout(_allHomeIcons);
    }
}

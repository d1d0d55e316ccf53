namespace RibbonRoom;

/// <summary>
/// The ad units for one kind of ad, with the most expensive first. The waterfall decides which unit loads an ad next. If it is disabled in
/// the config, only the default unit is used.
/// </summary>
public sealed class AdWaterfall
{
    private const string DefaultUnitName = "Default";

    private readonly WaterfallConfig _config;
    private readonly AdKind _kind;
    private long _lastRequestTimeMs;

    public AdWaterfall(AdKind kind, WaterfallConfig? config, string defaultUnit)
    {
        _kind = kind;
        _config = config is { WaterfallEnabled: true } ? config : new();
        foreach (var unit in _config.GetAdUnitsOfPlatform(kind).Where(unit => unit.Enabled))
        {
            AddUnit(new(unit.AdUnitId, unit.AdUnitName, unit.MaxLoadFailCountPerSession));
            if (unit.DisableAutoRetry)
                AdController.AdNetwork.TryCallPlugin(ads => ads.DisableAutomaticLoadRetries(kind, unit.AdUnitId));
        }
        if (FindUnit(defaultUnit) is null)
            AddUnit(new(defaultUnit, DefaultUnitName, int.MaxValue));
    }

    public List<AdUnit> AdUnitsSortedByPrice { get; } = [];

    /// <summary>The ad unit whose loaded ad earns the most revenue, or null if no ad is loaded.</summary>
    public AdUnit? BestReadyUnit => AdUnitsSortedByPrice.Where(IsAdUnitReady).MaxBy(unit => unit.CurrentAd?.Revenue ?? 0);

    private long RequestIntervalMs => (long)(_config.RequestDelay * 1000);

    public AdUnit? FindUnit(string id) => AdUnitsSortedByPrice.Find(unit => unit.UnitId == id);

    /// <summary>Schedules the first request of each unit. The requests follow each other at the configured interval.</summary>
    public void ScheduleFirstRequests(long firstRequestTimeMs)
    {
        foreach (var (place, unit) in AdUnitsSortedByPrice.Index())
            unit.EarliestNextRequestTimeMs = firstRequestTimeMs + place * RequestIntervalMs;
    }

    /// <summary>Returns the ad unit that should load an ad now, and marks it as loading. Returns null if none should.</summary>
    public AdUnit? MarkNextUnitAsLoading()
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        if (now < _lastRequestTimeMs + RequestIntervalMs)
            return null;
        ResetUnitsWithExpiredAds(now);
        if (FindNextUnitToLoad(now) is not { } next)
            return null;
        next.Status = AdUnitStatus.Loading;
        _lastRequestTimeMs = now;
        return next;
    }

    private AdUnit? FindNextUnitToLoad(long nowMs)
    {
        if (_config.WaterfallEnabled && AdUnitsSortedByPrice.Count(IsLoadedOrLoading) >= _config.GetMaxLoadedAdUnits(_kind))
            return null;
        foreach (var unit in AdUnitsSortedByPrice)
        {
            if (CanLoadUnitNow(unit, nowMs))
                return unit;
            if (MustNextUnitsWaitFor(unit))
                return null;
        }
        return null;
    }

    private bool CanLoadUnitNow(AdUnit unit, long nowMs)
    {
        if (nowMs < unit.EarliestNextRequestTimeMs)
            return false;
        return unit.Status switch
        {
            AdUnitStatus.NotRequested or AdUnitStatus.Hidden or AdUnitStatus.DisplayFailed => true,
            AdUnitStatus.LoadFailed => Device.IsOnline && (!_config.WaterfallEnabled || unit.CanRetryLoading),
            _ => false,
        };
    }

    // True if this unit may still load an ad. The units after it must then wait, because their ads earn less.
    private bool MustNextUnitsWaitFor(AdUnit unit)
    {
        if (!_config.WaterfallEnabled)
            return false;
        return unit.Status switch
        {
            AdUnitStatus.NotRequested or AdUnitStatus.Hidden => true,
            AdUnitStatus.Loading or AdUnitStatus.ShowRequested or AdUnitStatus.Showed => _config.BackToBackAdRequest,
            _ => false,
        };
    }

    private static bool IsLoadedOrLoading(AdUnit unit) =>
        unit.Status is AdUnitStatus.Loading or AdUnitStatus.Ready or AdUnitStatus.ShowRequested or AdUnitStatus.Showed;

    private void AddUnit(AdUnit unit)
    {
        if (FindUnit(unit.UnitId) is null)
            AdUnitsSortedByPrice.Add(unit);
        else
            LogManager.LogError("AdLog: Duplicate adUnitId in waterfall. Skipping.");
    }

    private void ResetUnitsWithExpiredAds(long nowMs)
    {
        long timeoutMs = (long)(_config.AdReloadTimeout * 1000);
        foreach (var unit in AdUnitsSortedByPrice)
        {
            bool isOld = unit.Status == AdUnitStatus.Ready && unit.LastAdLoadedAtMs + timeoutMs < nowMs;
            if (isOld && !IsAdUnitReady(unit))
                unit.Status = AdUnitStatus.NotRequested;
        }
    }

    private bool IsAdUnitReady(AdUnit unit) =>
        unit.Status == AdUnitStatus.Ready && AdController.AdNetwork.CallPluginAndLogErrors(ads => ads.IsAdReady(_kind, unit.UnitId));
}

namespace RibbonRoom;

/// <summary>
/// The units for one kind of ad, the dearest first, and who is asked for an ad next. With the waterfall switched off there is only the
/// default unit, which is asked for ever.
/// </summary>
public sealed class AdWaterfall
{
    private const string DefaultName = "Default";

    private readonly WaterfallConfig _config;
    private readonly AdKind _kind;
    private long _lastRequestTime;

    public AdWaterfall(AdKind kind, WaterfallConfig? config, string defaultUnit)
    {
        (_kind, _config) = (kind, config is { WaterfallEnabled: true } ? config : new());
        foreach (var unit in _config.UnitsOf(kind).Where(unit => unit.Enabled))
        {
            Add(new(unit.AdUnitId, unit.AdUnitName, unit.MaxLoadFailCountPerSession));
            if (unit.DisableAutoRetry)
                AdController.Ads.Tell(ads => ads.ForbidRetries(kind, unit.AdUnitId));
        }
        if (Find(defaultUnit) is null)
            Add(new(defaultUnit, DefaultName, int.MaxValue));
    }

    public List<AdUnitItem> Units { get; } = [];

    /// <summary>The ready unit whose ad pays most.</summary>
    public AdUnitItem? Best => Units.Where(IsAdUnitReady).MaxBy(unit => unit.AdInfo?.Revenue ?? 0);

    private long StepMs => (long)(_config.RequestDelay * 1000);

    public AdUnitItem? Find(string id) => Units.Find(unit => unit.Id == id);

    /// <summary>The units are asked one after the other from then on.</summary>
    public void SetRequestTimeAll(long requestTime)
    {
        foreach (var (place, unit) in Units.Index())
            unit.RequestTime = requestTime + place * StepMs;
    }

    /// <summary>The unit that is to load an ad now. It counts as loading from here on.</summary>
    public AdUnitItem? TakeNext()
    {
        long now = DateUtils.CurrentMillisecond();
        if (now < _lastRequestTime + StepMs)
            return null;
        ForgetExpiredAds(now);
        if (FindNext(now) is not { } next)
            return null;
        next.Status = AdUnitStatus.Loading;
        _lastRequestTime = now;
        return next;
    }

    private AdUnitItem? FindNext(long now)
    {
        bool isOn = _config.WaterfallEnabled;
        if (isOn && Units.Count(HoldsAd) >= _config.RoomFor(_kind))
            return null;
        foreach (var unit in Units)
        {
            bool isDue = now >= unit.RequestTime;
            switch (unit.Status)
            {
                case AdUnitStatus.NotRequested or AdUnitStatus.Hidden when isDue:
                case AdUnitStatus.DisplayFailed when isDue:
                case AdUnitStatus.LoadFailed when isDue && Device.IsOnline && (!isOn || unit.MayTryAgain):
                    return unit;
                // Nobody is asked before those who may pay more.
                case AdUnitStatus.NotRequested or AdUnitStatus.Hidden when isOn:
                case AdUnitStatus.Loading or AdUnitStatus.ShowRequested or AdUnitStatus.Showed when isOn && _config.BackToBackAdRequest:
                    return null;
            }
        }
        return null;
    }

    private static bool HoldsAd(AdUnitItem unit) =>
        unit.Status is AdUnitStatus.Loading or AdUnitStatus.Ready or AdUnitStatus.ShowRequested or AdUnitStatus.Showed;

    private void Add(AdUnitItem unit)
    {
        if (Find(unit.Id) is null)
            Units.Add(unit);
        else
            LogManager.LogError("AdLog: Duplicate adUnitId in waterfall. Skipping.");
    }

    /// <summary>The network drops ads that have waited too long.</summary>
    private void ForgetExpiredAds(long now)
    {
        foreach (var unit in Units)
            if (unit.Status == AdUnitStatus.Ready && unit.LoadTime + (long)(_config.AdReloadTimeout * 1000) < now && !IsAdUnitReady(unit))
                unit.Status = AdUnitStatus.NotRequested;
    }

    private bool IsAdUnitReady(AdUnitItem unit) =>
        unit.Status == AdUnitStatus.Ready && AdController.Ads.Ask(ads => ads.IsReady(_kind, unit.Id));
}

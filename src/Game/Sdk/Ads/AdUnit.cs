namespace RibbonRoom;

/// <summary>One of the network's units, each of which holds an ad at most, and how it stands.</summary>
public sealed class AdUnit(string id, string adUnitName, int maxLoadFailCountPerSession)
{
    private const int MaxRetryDelayDoublings = 6;

    public string Id => id;

    /// <summary>In reports.</summary>
    public string AdUnitName => adUnitName;

    public AdUnitStatus Status { get; set; }

    /// <summary>Of the last ad.</summary>
    public AdInfo? LastAd { get; private set; }

    /// <summary>Only those that are not the connection's fault.</summary>
    public int FailedLoadCount { get; private set; }

    /// <summary>It may not be asked for an ad before.</summary>
    public long EarliestRequestTimeMs { get; set; }

    public long LoadedTimeMs { get; private set; }

    public bool CanRetryLoading => FailedLoadCount < maxLoadFailCountPerSession;

    /// <param name="reloadDelayMs">How long after its ad has been shown the next may be asked for.</param>
    public void UpdateStatus(AdEvent adEvent, long reloadDelayMs)
    {
        long now = DateUtils.GetCurrentMilliseconds();
        switch (adEvent.EventType)
        {
            case AdEventType.Loaded:
                (Status, LoadedTimeMs, FailedLoadCount) = (AdUnitStatus.Ready, now, 0);
                break;
            case AdEventType.LoadFailed:
                Status = AdUnitStatus.LoadFailed;
                if (Device.IsOnline)
                    FailedLoadCount++;
                EarliestRequestTimeMs = now + (1000L << Math.Min(MaxRetryDelayDoublings, FailedLoadCount));
                break;
            case AdEventType.Displayed:
                Status = AdUnitStatus.Showed;
                break;
            case AdEventType.DisplayFailed:
                (Status, EarliestRequestTimeMs) = (AdUnitStatus.DisplayFailed, now + WaterfallAdController.ReloadDelayMs);
                break;
            case AdEventType.Hidden:
                (Status, EarliestRequestTimeMs) = (AdUnitStatus.Hidden, now + reloadDelayMs);
                break;
            default:
                return;
        }
        LastAd = adEvent.Ad;
    }
}

/// <summary>The life of a unit's ad.</summary>
public enum AdUnitStatus
{
    NotRequested,
    Loading,
    Ready,
    LoadFailed,
    DisplayFailed,
    ShowRequested,
    Showed,
    Hidden,
}

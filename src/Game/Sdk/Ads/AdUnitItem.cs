namespace RibbonRoom;

/// <summary>One of the network's units, each of which holds an ad at most, and how it stands.</summary>
public sealed class AdUnitItem(string id, string adUnitName, int maxLoadFailCountPerSession)
{
    private const int LongestDelayPower = 6;

    public string Id => id;

    /// <summary>In reports.</summary>
    public string AdUnitName => adUnitName;

    public AdUnitStatus Status { get; set; }

    /// <summary>Of the last ad.</summary>
    public AdInfo? AdInfo { get; private set; }

    /// <summary>Only those that are not the connection's fault.</summary>
    public int LoadFailRetryAttemptCount { get; private set; }

    /// <summary>It may not be asked for an ad before.</summary>
    public long RequestTime { get; set; }

    public long LoadTime { get; private set; }

    public bool MayTryAgain => LoadFailRetryAttemptCount < maxLoadFailCountPerSession;

    /// <param name="reloadDelayMs">How long after its ad has been shown the next may be asked for.</param>
    public void Follow(AdEvent notice, long reloadDelayMs)
    {
        long now = DateUtils.CurrentMillisecond();
        switch (notice.Moment)
        {
            case AdEventType.Loaded:
                (Status, LoadTime, LoadFailRetryAttemptCount) = (AdUnitStatus.Ready, now, 0);
                break;
            case AdEventType.LoadFailed:
                Status = AdUnitStatus.LoadFailed;
                if (Device.IsOnline)
                    LoadFailRetryAttemptCount++;
                RequestTime = now + (1000L << Math.Min(LongestDelayPower, LoadFailRetryAttemptCount));
                break;
            case AdEventType.Displayed:
                Status = AdUnitStatus.Showed;
                break;
            case AdEventType.DisplayFailed:
                (Status, RequestTime) = (AdUnitStatus.DisplayFailed, now + WaterfallAdController.ReloadDelayMs);
                break;
            case AdEventType.Hidden:
                (Status, RequestTime) = (AdUnitStatus.Hidden, now + reloadDelayMs);
                break;
            default:
                return;
        }
        AdInfo = notice.Ad;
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

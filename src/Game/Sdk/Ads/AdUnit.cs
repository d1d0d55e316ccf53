namespace RibbonRoom;

/// <summary>An ad unit of the ad network, with its current status. An ad unit is a slot that can hold one loaded ad.</summary>
public sealed class AdUnit(string id, string adUnitName, int maxLoadFailCountPerSession)
{
    private const int MaxRetryDelayDoublings = 6;

    public string UnitId => id;

    /// <summary>The unit's name in reports.</summary>
    public string UnitName => adUnitName;

    public AdUnitStatus Status { get; set; }

    /// <summary>The ad that is loaded, is shown or was just closed. Null if no ad was loaded.</summary>
    public AdInfo? CurrentAd { get; private set; }

    /// <summary>How often loading an ad has failed. Failures without an internet connection are not counted.</summary>
    public int FailedLoadCount { get; private set; }

    public long EarliestNextRequestTimeMs { get; set; }

    public long LastAdLoadedAtMs { get; private set; }

    public bool CanRetryLoading => FailedLoadCount < maxLoadFailCountPerSession;

    /// <param name="delayAfterClosedAdMs">The time between closing this unit's ad and requesting the next one.</param>
    public void UpdateStatus(AdEvent adEvent, long delayAfterClosedAdMs)
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        switch (adEvent.EventType)
        {
            case AdEventType.Loaded:
                Status = AdUnitStatus.Ready;
                LastAdLoadedAtMs = now;
                FailedLoadCount = 0;
                break;
            case AdEventType.LoadFailed:
                Status = AdUnitStatus.LoadFailed;
                if (Device.IsOnline)
                    FailedLoadCount++;
                long retryDelayMs = 1000L << Math.Min(MaxRetryDelayDoublings, FailedLoadCount);
                EarliestNextRequestTimeMs = now + retryDelayMs;
                break;
            case AdEventType.Displayed:
                Status = AdUnitStatus.Showed;
                break;
            case AdEventType.DisplayFailed:
                Status = AdUnitStatus.DisplayFailed;
                EarliestNextRequestTimeMs = now + HighestRevenueAdController.DelayBeforeNextAdRequestMs;
                break;
            case AdEventType.Hidden:
                Status = AdUnitStatus.Hidden;
                EarliestNextRequestTimeMs = now + delayAfterClosedAdMs;
                break;
            default:
                return;
        }
        CurrentAd = adEvent.Ad;
    }
}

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

namespace RibbonRoom;

/// <summary>When a feature's content is fetched.</summary>
public enum ContentDownloadType
{
    /// <summary>At the request's trigger.</summary>
    Background,

    /// <summary>Beside the splash screen, without keeping the player waiting.</summary>
    SplashBackground,

    /// <summary>Before the game opens.</summary>
    SplashForce,

    /// <summary>As soon as it is asked for.</summary>
    Immediately,
}

/// <summary>Whose content comes first; the lower value wins.</summary>
public enum ContentDownloadPriority
{
    CardCollectionFirst = 70,
    RecurringEventFirst = 80,
    DailyChallengeFirst = 90,
    Unimportant = 100,
}

/// <summary>A feature asks for its content.</summary>
public sealed class ContentRequest(int featureID, string contentLabel) : IComparable<ContentRequest>
{
    private bool _isCompleted;

    public int FeatureID => featureID;
    public string ContentLabel => contentLabel;
    public ContentDownloadType ContentDownloadType { get; init; }
    public ContentDownloadPriority Priority { get; init; }

    /// <summary>The change of screen that starts the download; empty for none.</summary>
    public string DownloadTrigger { get; init; } = "";

    /// <summary>From when on the content is needed, in Unix milliseconds.</summary>
    public long ContentNeededTime { get; init; }

    /// <summary>Whether the feature finds its content. One that no host offers yet, or none that could be reached, is asked for again.</summary>
    public Func<bool> IsContentAvailable { get; init; } = () => true;

    /// <summary>Called once, when the content is here.</summary>
    public Action? OnCompleted { get; set; }

    /// <summary>
    /// From far off the content comes when there is nothing better to do, from near ahead of its time, and who has begun waits for it.
    /// </summary>
    /// <param name="featurePriority">The feature's place among those that the player is near to.</param>
    public static (ContentDownloadType, ContentDownloadPriority) PlanDownload(
        ContentDownloadPriority featurePriority,
        int nearLevel,
        int playLevel,
        bool isStarted,
        bool isWithinEventTime
    ) =>
        isStarted ? (ContentDownloadType.SplashForce, featurePriority)
        : CurrentGame.PlayerLevel < nearLevel ? (ContentDownloadType.Background, ContentDownloadPriority.Unimportant)
        : CurrentGame.PlayerLevel < playLevel || !isWithinEventTime ? (ContentDownloadType.SplashBackground, featurePriority)
        : (ContentDownloadType.Immediately, featurePriority);

    /// <summary>However many roads bring the content, the feature hears of it once.</summary>
    public void Complete(ContentDownloader downloader)
    {
        if (_isCompleted)
            return;
        _isCompleted = true;
        downloader.MarkDownloaded(ContentLabel);
        OnCompleted?.Invoke();
    }

    public int CompareTo(ContentRequest? other) =>
        other is null ? 1
        : Priority != other.Priority ? Priority.CompareTo(other.Priority)
        : ContentNeededTime.CompareTo(other.ContentNeededTime);

    public override string ToString() =>
        $"FeatureKey: {FeatureID}, AddressableNeededTime: {ContentNeededTime}, Priority: {Priority}, "
        + $"AddressableLabel: {ContentLabel}, AddressableDownloadType: {ContentDownloadType}, "
        + $"IEventTrigger: {DownloadTrigger}, AutoLoad: {OnCompleted != null}";
}

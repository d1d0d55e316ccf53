namespace RibbonRoom;

/// <summary>The time at which a feature's content is downloaded.</summary>
public enum ContentDownloadTiming
{
    /// <summary>Downloaded when the event named in the request's DownloadTrigger occurs.</summary>
    Background,

    /// <summary>Downloaded during the splash screen, which doesn't wait for it.</summary>
    SplashBackground,

    /// <summary>Downloaded during the splash screen, which waits for it.</summary>
    SplashForce,

    /// <summary>Downloaded as soon as the request is added.</summary>
    Immediately,
}

/// <summary>The order of downloads. Lower values come first.</summary>
public enum ContentDownloadPriority
{
    CardCollectionFirst = 70,
    RecurringEventFirst = 80,
    DailyChallengeFirst = 90,
    Unimportant = 100,
}

/// <summary>A feature's request for downloadable content. It stays open until the content is available.</summary>
public sealed class ContentDownloadRequest(int featureID, string contentPackLabel) : IComparable<ContentDownloadRequest>
{
    private bool _isCompleted;

    public int FeatureID => featureID;
    public string ContentPackLabel => contentPackLabel;
    public ContentDownloadTiming DownloadTiming { get; init; }
    public ContentDownloadPriority Priority { get; init; }

    /// <summary>The name of the event that starts the download, or empty.</summary>
    public string DownloadTrigger { get; init; } = "";

    /// <summary>The time from which the content is needed, in Unix milliseconds.</summary>
    public long ContentNeededFromMs { get; init; }

    /// <summary>Returns true if the feature can find its content. Otherwise the request stays open.</summary>
    public Func<bool> IsContentAvailable { get; init; } = () => true;

    /// <summary>Called once, when the content is available.</summary>
    public Action? CompletedCallback { get; set; }

    /// <summary>
    /// Returns when to download a feature's content. The game waits for the download if the player has already started the feature.
    /// Otherwise, the content is downloaded in the background below <paramref name="minPlayerLevelToPreload"/>, and from this level on
    /// during the splash screen. From <paramref name="minPlayerLevelToStartFeature"/> on, it may be downloaded immediately.
    /// </summary>
    /// <param name="featurePriority">The priority from <paramref name="minPlayerLevelToPreload"/> on.</param>
    public static (ContentDownloadTiming, ContentDownloadPriority) GetDownloadTimingAndPriority(
        ContentDownloadPriority featurePriority,
        int minPlayerLevelToPreload,
        int minPlayerLevelToStartFeature,
        bool hasPlayerStartedFeature,
        bool mayDownloadImmediately
    ) =>
        hasPlayerStartedFeature ? (ContentDownloadTiming.SplashForce, featurePriority)
        : CurrentGame.PlayerLevel < minPlayerLevelToPreload ? (ContentDownloadTiming.Background, ContentDownloadPriority.Unimportant)
        : CurrentGame.PlayerLevel < minPlayerLevelToStartFeature || !mayDownloadImmediately
            ? (ContentDownloadTiming.SplashBackground, featurePriority)
        : (ContentDownloadTiming.Immediately, featurePriority);

    /// <summary>Completes the request. The feature is notified only once.</summary>
    public void Complete(ContentDownloader downloader)
    {
        if (_isCompleted)
            return;
        _isCompleted = true;
        downloader.MarkContentDownloaded(ContentPackLabel);
        CompletedCallback?.Invoke();
    }

    public int CompareTo(ContentDownloadRequest? other) =>
        other is null ? 1
        : Priority != other.Priority ? Priority.CompareTo(other.Priority)
        : ContentNeededFromMs.CompareTo(other.ContentNeededFromMs);

    public override string ToString() =>
        $"FeatureKey: {FeatureID}, AddressableNeededTime: {ContentNeededFromMs}, Priority: {Priority}, "
        + $"AddressableLabel: {ContentPackLabel}, AddressableDownloadType: {DownloadTiming}, "
        + $"IEventTrigger: {DownloadTrigger}, AutoLoad: {CompletedCallback != null}";
}

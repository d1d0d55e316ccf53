namespace RibbonRoom;

// Downloads the event's content and loads it.
public abstract partial class RecurringEventHandlerBase
{
    public string GetConfiguredContentPackLabel() => ScheduledRun.ContentLabel;

    private string ContentPackLabel =>
        GetConfiguredContentPackLabel() is { Length: > 0 } label ? label : ContentDownloader.GetFeaturePackLabel(ID);

    /// <summary>Downloads the content in advance, because the player may be offline when the event begins.</summary>
    private void DownloadContentPackInAdvance()
    {
        var isLevelTooLow = User.Level < Config.MinimumLevelForTeaserShow;
        GameRoot.Instance?.ContentDownloader.AddContentRequest(
            new(ID, ContentPackLabel)
            {
                DownloadTiming = isLevelTooLow ? ContentDownloadTiming.Background : ContentDownloadTiming.SplashBackground,
                DownloadTrigger = ContentDownloader.PlayerLevel2DownloadTrigger,
                Priority = isLevelTooLow ? ContentDownloadPriority.Unimportant : ContentDownloadPriority.RecurringEventFirst,
                ContentNeededFromMs = ScheduledRun.TeaserStartMs,
            }
        );
    }

    private void RequestContentPack()
    {
        var label = ContentPackLabel;
        var downloader = GameRoot.Instance.ContentDownloader;
        downloader.AddContentRequest(
            new(ID, label)
            {
                // After the start of the event, its items may lie on the board, which can't show them without the event's content. The
                // splash screen therefore waits for the download.
                DownloadTiming = HasEventStarted ? ContentDownloadTiming.SplashForce : ContentDownloadTiming.Immediately,
                DownloadTrigger = ContentDownloader.PlayerLevel2DownloadTrigger,
                Priority = ContentDownloadPriority.RecurringEventFirst,
                ContentNeededFromMs = ScheduledRun.TeaserStartMs,
                CompletedCallback = OnContentDownloaded,
            }
        );
        var mustWaitForDownload = !downloader.IsContentDownloaded(label);
        if (mustWaitForDownload)
            DeactivateEvent();
    }

    private void OnContentDownloaded()
    {
        var isLoaded = TryLoadContent();
        if (isLoaded)
            OnContentLoaded();
        else
            DeactivateEvent();
    }

    /// <summary>Loads the event's content if necessary, also between event runs. Returns true if the content is available.</summary>
    public bool EnsureContentLoaded() => _content != null || TryLoadContent();

    // The sprite is part of the event's content, which may not be loaded yet if the event is inactive.
    public Sprite? FindCurrencySprite() => EnsureContentLoaded() ? (this as IEventWithOwnCurrency)?.GetEventCurrencySprite() : null;

    private bool TryLoadContent()
    {
        _content = ReadEventContent(GetConfiguredContentPackLabel());
        return _content != null;
    }
}

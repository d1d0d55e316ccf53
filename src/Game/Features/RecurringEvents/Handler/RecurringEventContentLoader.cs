namespace RibbonRoom;

/// <summary>Downloads and reads the pictures, texts and items of a recurring event.</summary>
/// <param name="eventId">The event's id.</param>
/// <param name="readContent">Reads the content with the given label, or returns null if it is not downloaded.</param>
internal sealed class RecurringEventContentLoader(int eventId, Func<string, RecurringEventContentBase?> readContent)
{
    private RecurringEventContentBase? _content;

    public bool IsLoaded => _content != null;

    public RecurringEventContentBase Content =>
        _content ?? throw new InvalidOperationException($"The content of event {eventId} is not loaded");

    /// <summary>Reads the content that is available now, and returns true if there is any.</summary>
    public bool TryLoad(ScheduledRecurringEvent eventRun)
    {
        _content = readContent(eventRun.ContentLabel);
        return IsLoaded;
    }

    /// <summary>Downloads the pack in advance, because the player may be offline when the event begins.</summary>
    public void DownloadInAdvance(ScheduledRecurringEvent eventRun, bool isPlayerLevelTooLow) =>
        CurrentGame.ContentDownloader.AddContentRequest(
            new(eventId, GetPackLabel(eventRun))
            {
                DownloadTiming = isPlayerLevelTooLow ? ContentDownloadTiming.Background : ContentDownloadTiming.SplashBackground,
                DownloadTrigger = ContentDownloader.PlayerLevel2DownloadTrigger,
                Priority = isPlayerLevelTooLow ? ContentDownloadPriority.Unimportant : ContentDownloadPriority.RecurringEventFirst,
                ContentNeededFromMs = eventRun.TeaserStartMs,
            }
        );

    /// <summary>Requests the pack for an event that is announced or active.</summary>
    /// <param name="onDownloaded">Called immediately if the pack is already available.</param>
    public void RequestPack(ScheduledRecurringEvent eventRun, bool hasPlayerStartedEvent, Action onDownloaded) =>
        CurrentGame.ContentDownloader.AddContentRequest(
            new(eventId, GetPackLabel(eventRun))
            {
                // After the start of the event, its items may lie on the board, which can't show them without the event's content. The
                // splash screen therefore waits for the download.
                DownloadTiming = hasPlayerStartedEvent ? ContentDownloadTiming.SplashForce : ContentDownloadTiming.Immediately,
                DownloadTrigger = ContentDownloader.PlayerLevel2DownloadTrigger,
                Priority = ContentDownloadPriority.RecurringEventFirst,
                ContentNeededFromMs = eventRun.TeaserStartMs,
                CompletedCallback = onDownloaded,
            }
        );

    private string GetPackLabel(ScheduledRecurringEvent eventRun) =>
        string.IsNullOrEmpty(eventRun.ContentLabel) ? ContentDownloader.GetFeaturePackLabel(eventId) : eventRun.ContentLabel;
}

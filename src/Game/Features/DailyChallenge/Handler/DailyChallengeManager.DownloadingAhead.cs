namespace RibbonRoom;

// Requests the content packs of challenges some days in advance. If the player has started a challenge, the game does not open without its
// content.
public sealed partial class DailyChallengeManager
{
    private const int DaysToDownloadAhead = 7;

    /// <summary>The content of today's challenge, if it was not installed when the day started.</summary>
    private DownloadablePackContent<DailyChallengeContent>? _contentToDownload;

    private void DownloadContentOfNextDays()
    {
        if (Config.Disable)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        for (var daysAhead = 0; daysAhead < DaysToDownloadAhead; daysAhead++)
        {
            var time = now + daysAhead * DateUtils.MsPerDay;
            var conceptId = Config.GetDayConfig(time)?.ConceptID ?? 0;
            if (conceptId > 0)
                DownloadContentIfMissing(conceptId, Config.GetDayStartMs(time), now);
        }
    }

    private void DownloadContentIfMissing(int conceptId, long dayStartMs, long nowMs)
    {
        var (type, priority) = ContentDownloadRequest.GetDownloadTimingAndPriority(
            ContentDownloadPriority.DailyChallengeFirst,
            Config.ContentDownloadLevel,
            Config.UnlockLevel,
            hasPlayerStartedFeature: SavedChallenges.DailyChallengeDayEntityList.Exists(day =>
                day.ConceptID == conceptId && IsSameDay(day.StartUnix, dayStartMs)
            ),
            mayDownloadImmediately: dayStartMs <= nowMs
        );
        CurrentGame.ContentDownloader.AddContentRequest(
            new(conceptId, ContentDownloader.GetFeaturePackLabel(conceptId))
            {
                DownloadTiming = type,
                Priority = priority,
                ContentNeededFromMs = dayStartMs,
                DownloadTrigger = ContentDownloader.DailyChallengeDownloadTrigger,
                IsContentAvailable = () => DailyChallengeContent.IsChallengeInstalled(conceptId),
            }
        );
    }
}

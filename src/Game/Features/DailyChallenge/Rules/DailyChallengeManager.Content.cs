namespace RibbonRoom;

// The concepts of challenges may come in content packs, which are requested some days in advance. If the player has started a challenge,
// the game does not open without its content.
public sealed partial class DailyChallengeManager
{
    private const int DaysToDownloadAhead = 7;

    /// <summary>The concept of today's challenge, while it is not installed.</summary>
    private DownloadablePackContent<DailyChallengeConcept>? _conceptToDownload;

    private void DownloadContentOfNextDays()
    {
        if (Config.Disable)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        for (var daysAhead = 0; daysAhead < DaysToDownloadAhead; daysAhead++)
        {
            var time = now + daysAhead * FeatureCalendar.MsPerDay;
            var conceptId = Config.GetDayConfig(time)?.ConceptID ?? 0;
            if (conceptId > 0)
                DownloadConceptIfMissing(conceptId, Config.GetDayStartTime(time), now);
        }
    }

    private void DownloadConceptIfMissing(int id, long startTime, long now)
    {
        var (type, priority) = ContentRequest.GetDownloadTypeAndPriority(
            ContentDownloadPriority.DailyChallengeFirst,
            Config.ContentDownloadLevel,
            Config.UnlockLevel,
            isStarted: SavedChallenges.DailyChallengeDayEntityList.Exists(day =>
                day.ConceptID == id && IsSameDay(day.StartUnix, startTime)
            ),
            isWithinEventTime: startTime <= now
        );
        MasterController.Instance.ContentDownloader.AddContentRequest(
            new(id, ContentDownloader.GetFeatureContentLabel(id))
            {
                ContentDownloadType = type,
                Priority = priority,
                ContentNeededFromMs = startTime,
                DownloadTrigger = ContentDownloader.DailyChallengeCameraRequest,
                IsContentAvailable = () => DailyChallengeConcept.IsAvailable(id),
            }
        );
    }
}

namespace RibbonRoom;

// The concepts of challenges may come in content packs, which are requested some days in advance. If the player has started a challenge,
// the game does not open without its content.
public sealed partial class DailyChallengeManager
{
    private const int DownloadDaysAhead = 7;

    /// <summary>The concept of today's challenge, while it is not installed.</summary>
    private PackContent<DailyChallengeConcept>? _missingConcept;

    private void RequestContent()
    {
        if (Config.Disable)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        for (var daysAhead = 0; daysAhead < DownloadDaysAhead; daysAhead++)
        {
            var time = now + daysAhead * FeatureCalendarResolver.MsPerDay;
            var conceptId = Config.GetDayConfig(time)?.ConceptID ?? 0;
            if (conceptId > 0)
                RequestConceptContent(conceptId, Config.GetDayStartTime(time), now);
        }
    }

    private void RequestConceptContent(int id, long startTime, long now)
    {
        var (type, priority) = ContentRequest.GetDownloadTypeAndPriority(
            ContentDownloadPriority.DailyChallengeFirst,
            Config.ContentDownloadLevel,
            Config.UnlockLevel,
            isStarted: ChallengeEntity.DailyChallengeDayEntityList.Exists(day =>
                day.ConceptID == id && IsSameDay(day.StartUnix, startTime)
            ),
            isWithinEventTime: startTime <= now
        );
        MasterController.Instance.ContentDownloader.AddRequest(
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

/*
 * Asks the content downloader for the concepts of the current and coming days. RequestContent is
 * run by Initialize, and by Turn once a day has been set, and passes each party it finds to
 * RequestParty, which queues one request. CreateDay sets _awaited when a concept is missing,
 * Process polls it and OpenDay clears it.
 */
namespace RibbonRoom;

// Parties may come in packs. They are fetched some days ahead, and who is in the middle of one waits for it.
public sealed partial class DailyChallengeHandlerManager
{
    private const int DaysAhead = 7;

    /// <summary>Today's party, while it is not here.</summary>
    private PackContent<DailyChallengeConcept>? _awaited;

    private void RequestContent()
    {
        if (Config.Disable)
            return;
        var now = DateUtils.CurrentMillisecond();
        // Counts from 0 to 6, so today and the six days after it. Days without a config or a
        // positive ID are skipped.
        for (var ahead = 0; ahead < DaysAhead; ahead++)
            if (Config.GetDay(now + ahead * FeatureCalendarResolver.MsPerDay) is { ConceptID: > 0 and var id })
                RequestParty(id, Config.GetDayStartTime(now + ahead * FeatureCalendarResolver.MsPerDay), now);
    }

    private void RequestParty(int id, long startTime, long now)
    {
        // isTime is true for a day that has begun and false for the later ones.
        var (type, priority) = ContentRequest.Plan(
            ContentDownloadPriority.DailyChallengeFirst,
            Config.ContentDownloadLevel,
            Config.UnlockLevel,
            Record.DailyChallengeDayEntityList.Exists(day => day.ConceptID == id && IsSameDay(day.StartUnix, startTime)),
            isTime: startTime <= now
        );
        MasterController.Instance.ContentDownloader.AddRequest(
            new(id, ContentDownloader.FeatureLabel(id))
            {
                ContentDownloadType = type,
                Priority = priority,
                ContentNeededTime = startTime,
                IEventTrigger = ContentDownloader.DailyChallengeCameraRequest,
                IsHere = () => DailyChallengeConcept.IsHere(id),
            }
        );
    }
}

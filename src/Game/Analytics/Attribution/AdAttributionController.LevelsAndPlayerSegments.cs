/*
 * Turns level-ups, A/B test assignments, retention days and segment conditions into named reports
 * for the attribution service. The reports go through SendOrQueueReport, which stores them while
 * _pendingReports exists and afterwards sends or drops them depending on _isServiceConnected.
 * Initialize and RequestAttributionData end the queueing through SendPendingReports. Retention
 * days and segments that were already reported are remembered in AnalyticsSave, while level
 * reports have no such record and follow the level-up event directly.
 */
namespace RibbonRoom;

// Reports the player's levels, days of play and segments (players who pay or progress fast).
public sealed partial class AdAttributionController
    : IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<AnalyticsEvents.ABTestGroupAssigned>
{
    private const float SecondsBetweenPlayerSegmentReports = 0.2f;
    private const int MaxReportedPlayerLevel = 500;

    /// <summary>
    /// Counted in full days since the first session, so day 1 lasts from 24 hours to just under 48
    /// hours after it.
    /// </summary>
    private static readonly int[] ReportedRetentionDays = [1, 2, 3, 4, 5, 6, 7, 14, 30];

    /// <summary>
    /// The periods for which player segments are reported, in hours since the first session. Each period that has not ended yet gets one
    /// report.
    /// </summary>
    private static readonly int[] SegmentPeriodHoursSinceFirstSession = [18, 24, 30, 36, 48];

    /// <summary>Milestones for reaching a level within some days. Only the first one that the player fulfills is reported.</summary>
    private static readonly (int Level, int WithinDays, string Name)[] FastProgressMilestonesFastestFirst =
    [
        (15, 2, "level_completed_15_1day"),
        (15, 4, "level_completed_15_3days"),
        (30, 11, "level_completed_30_10days"),
        (30, 15, "level_completed_30_14days"),
        (45, 26, "level_completed_45_25days"),
        (45, 31, "level_completed_45_30days"),
    ];

    /// <summary>
    /// The order must match the segment numbers, because segment 1 reads index 0 and segment 2
    /// reads index 1.
    /// </summary>
    public static IReadOnlyList<string> PlayerSegmentNames { get; } = ["segment_level5_int35_purchase", "segment_level7_int150_purchase"];

    private static long MsSinceFirstSession => DateUtils.GetCurrentUnixMilliseconds() - AnalyticsSave.FirstSessionStart;

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        // Levels of an event board are not the player's level and must not trigger level or
        // segment reports.
        if (e.IsOnEventBoard)
            return;
        int level = e.UserEntity.Level;
        SendOrQueueReport("af_level_achieved", ("af_level", $"{level}"));
        if (level <= MaxReportedPlayerLevel)
            ReportReachedPlayerLevel(level);
        ReportReachedPlayerSegments();
    }

    public void OnEvent(AnalyticsEvents.ABTestGroupAssigned e) =>
        SendOrQueueReport(
            "ab_test",
            ("country", TechnicalReports.PlayerCountry),
            ("variant_id", $"{e.TestVariantId}"),
            ("is_new_user", TechnicalReports.HighestCompletedTaskNumber < 1 ? "1" : "0"),
            ("item_task_max", $"{TechnicalReports.HighestCompletedTaskNumber}"),
            ("level", $"{CurrentGame.PlayerLevel}"),
            ("is_tester", $"{e.IsTester}"),
            ("name", e.TestName),
            ("group", e.TestGroup),
            ("event_timestamp", $"{DateUtils.GetCurrentUnixMilliseconds()}")
        );

    private static string IsFirstSessionAsText => AnalyticsSave.IsFirstSession ? "1" : "0";

    private void ReportReachedPlayerLevel(int playerLevel)
    {
        // The break makes the order of the array matter. Level 15 after 30 hours is within both
        // the 2-day and the 4-day limit, but sends only level_completed_15_1day. After 60 hours
        // the 2-day limit has passed, so level_completed_15_3days is sent instead.
        foreach (var (fastLevel, withinDays, name) in FastProgressMilestonesFastestFirst)
        {
            if (fastLevel == playerLevel && MsSinceFirstSession < withinDays * DateUtils.MsPerDay)
            {
                SendOrQueueReport(name);
                break;
            }
        }
        // Levels below 100 are reported one by one, higher ones in steps of ten: 99, 100 and 110
        // are sent, 105 is not. The caller stops this at MaxReportedPlayerLevel.
        if (playerLevel < 100 || playerLevel % 10 == 0)
            SendOrQueueReport($"level_completed_{playerLevel}");
    }

    private void SendOrQueueReport(string reportName, params (string Key, string Value)[] values)
    {
        // The stored action calls this method again, so whether to send or drop is decided when
        // the queue is emptied. The values are already text by then, so a queued report keeps the
        // level and time of the moment it was made.
        if (_pendingReports != null)
        {
            _pendingReports.Add(() => SendOrQueueReport(reportName, values));
            return;
        }
        // Without a connection the report is dropped, including queued ones that
        // SendPendingReports runs after a failed connection.
        if (!_isServiceConnected)
            return;
        SaveChanges.RunWhenComplete(() =>
        {
            _attributionService.TryCallPlugin(service =>
                service.Send(reportName, [.. values.Select(value => new AnalyticsController.ReportValue(value.Key, value.Value))])
            );
            LogManager.Log("AppsFlyer event triggered: " + reportName);
        });
    }

    /// <summary>
    /// A second call finds null and does nothing. Initialize relies on this, because
    /// RequestAttributionData has already emptied the queue if the service connected.
    /// </summary>
    private void SendPendingReports()
    {
        var pendingReports = _pendingReports;
        // While this list exists, <c>SendOrQueueReport</c> adds reports to it. Once it is null, reports are sent directly.
        _pendingReports = null;
        // Each action re-enters SendOrQueueReport. If the field still held this list, the action
        // would add to it during ForEach, which throws.
        pendingReports?.ForEach(send => send());
    }

    private void ReportReachedRetentionDays()
    {
        // Integer division drops the started day: 71 hours give day 2. Day 0 is not in the
        // reported days, so nothing is sent on it.
        long day = MsSinceFirstSession / DateUtils.MsPerDay;
        var sentDays = AnalyticsSave.RetentionSentDayList;
        if (!ReportedRetentionDays.Contains((int)day) || sentDays.Contains(day))
            return;
        SendOrQueueReport($"retention_day_{day}");
        sentDays.Add(day);
        // The current day must be added before this check, since the range includes it. On day 3
        // returning_day_3 needs 1, 2 and 3 in the list; if day 2 was missed, only retention_day_3
        // is sent.
        bool wereAllDaysSent = Enumerable.Range(1, (int)day).All(pastDay => sentDays.Contains(pastDay));
        if (day > 1 && wereAllDaysSent)
            SendOrQueueReport($"returning_day_{day}");
        AnalyticsSave.Save();
    }

    private void ReportReachedPlayerSegments()
    {
        // Leaves before a segment is marked as reported when nobody would get it, so it can still
        // be reported later. An event receiver alone is enough to continue, even without the
        // service.
        if (!CanSendReports && !EventBus<AnalyticsEvents.PlayerSegmentReached>.HasReceivers)
            return;
        ReportPlayerSegmentIfReached(segmentNumber: 1, minLevel: 5, minAdRevenueUsd: 0.35);
        ReportPlayerSegmentIfReached(segmentNumber: 2, minLevel: 7, minAdRevenueUsd: 1.5);
    }

    private void ReportPlayerSegmentIfReached(int segmentNumber, int minLevel, double minAdRevenueUsd)
    {
        var reportedSegments = AnalyticsSave.Segments ??= [];
        if (reportedSegments.Contains(segmentNumber))
            return;
        // One of the three conditions is enough. The level limit is inclusive, while the ad
        // revenue must exceed its minimum and counts interstitials only.
        bool isReached =
            CurrentGame.PlayerLevel >= minLevel
            || CurrentGame.Player?.Meta.HasAnyPurchase() == true
            || AnalyticsSave.IntersitialRevenueUsd > minAdRevenueUsd;
        if (!isReached)
            return;
        int shortestPeriodHours = DateUtils.FindLengthInHoursOfFirstUnfinishedPeriod(
            SegmentPeriodHoursSinceFirstSession,
            AnalyticsSave.FirstSessionStart
        );
        bool isOutsideAllPeriods = shortestPeriodHours < 0;
        if (isOutsideAllPeriods)
            return;
        // Marked and saved before the slow sending starts, so another level-up, ad or purchase in
        // the meantime does not start the same segment again.
        reportedSegments.Add(segmentNumber);
        AnalyticsSave.Save();
        ReportPlayerSegmentForEachPeriod(PlayerSegmentNames[segmentNumber - 1], shortestPeriodHours).FireAndForget();
    }

    private async Task ReportPlayerSegmentForEachPeriod(string segmentName, int minPeriodHours)
    {
        // Sends the first unfinished period and the longer ones. With a minimum of 30, the reports
        // carry the intervals 30, 36 and 48.
        foreach (int hours in SegmentPeriodHoursSinceFirstSession.Where(hours => hours >= minPeriodHours))
        {
            SendOrQueueReport(segmentName, ("is_first_session", IsFirstSessionAsText), ("interval", $"{hours}"));
            EventBus<AnalyticsEvents.PlayerSegmentReached>.Raise(new(IsFirstSessionAsText, hours, segmentName));
            LogManager.Log($"Segment Event Sent {segmentName} interval {hours}");
            await Async.Delay(SecondsBetweenPlayerSegmentReports, DestroyToken);
        }
    }
}

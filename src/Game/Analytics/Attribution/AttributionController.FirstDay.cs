/*
 * Checks the player's progress about once a second during the first day and sends a report for
 * each milestone newly reached. WatchFirstDay runs the loop, and ReportMilestones takes a FirstDay
 * snapshot and tests it against the Milestones table. SentDay0EventKeys in the save holds the
 * names already sent, so milestones are not repeated after a restart.
 */
namespace RibbonRoom;

// The first 24 hours, in which an advertisement's worth shows soonest. Each milestone is told once.
public sealed partial class AttributionController
{
    private const float SecondsBetweenLooks = 1;

    /// <summary>
    /// Seconds is the play time of all sessions: 7200 is 120 minutes and 5400 is 90. Interstitials
    /// and Clips hold the saved revenue totals of the two ad types, not numbers of views. The names
    /// are also the keys in the save, so renaming one would send it again.
    /// </summary>
    private static readonly (string Name, Func<FirstDay, bool> IsReached)[] Milestones =
    [
        ("d0_level_completed_8", day => day.Level >= 8),
        ("d0_sessioncount_5", day => day.Sessions >= 5),
        ("d0_playtime_120", day => day.Seconds >= 7200),
        ("d0_isrev_50", day => day.Interstitials >= 50),
        ("d0_rvrev_50", day => day.Clips >= 50),
        ("d0_isrev_30_and_rvrev_40", day => day is { Interstitials: >= 30, Clips: >= 40 }),
        ("d0_playtime_90_and_sessioncount_4", day => day is { Seconds: >= 5400, Sessions: >= 4 }),
        ("d0_lvl_completed_6_and_rvrev_30", day => day is { Level: >= 6, Clips: >= 30 }),
        ("d0_isrev_80_rvrev_80_lvl_completed_10", day => day.Interstitials >= 80 || day.Clips >= 80 || day.Level >= 10),
        // Seconds here, though minutes everywhere else: those who compare the days count on it.
        ("d0_playtime_150_purchase", day => day.Seconds >= 150 || day.IsPayer),
    ];

    /// <summary>Also during the lessons: who leaves in the middle of one has played, too.</summary>
    private async Task WatchFirstDay()
    {
        while (Age < DateUtils.OneDayInMilliSeconds)
        {
            // There may be no player yet. The loop then just tries again after the delay.
            if (CurrentGame.Player is { } player)
                ReportMilestones(player);
            await Async.Delay(SecondsBetweenLooks, Life);
        }
    }

    private void ReportMilestones(BoardEntity player)
    {
        // Estimates the time of the earlier sessions, leaving out the current one, whose real
        // length is added below. With an average of 600 seconds in session 4, that is 1800; in the
        // first session it is 0.
        long earlier = Analytics.AvgSessionLength * (Analytics.SessionCount - 1);
        var today = new FirstDay(
            player.User.Level,
            Analytics.SessionCount,
            MasterController.Instance.GetSessionDurationSeconds() + earlier,
            Analytics.IntersitialRevenueUsd,
            Analytics.RewardedRevenueUsd,
            player.Meta.IsPayer()
        );
        // ToList fixes the selection before the loop below adds to the key list that the filter
        // reads.
        var reached = Milestones.Where(each => !Analytics.SentDay0EventKeys.Contains(each.Name) && each.IsReached(today)).ToList();
        if (reached.Count == 0)
            return;
        foreach (var (name, _) in reached)
        {
            Send(name);
            Analytics.SentDay0EventKeys.Add(name);
        }
        // Reached only if something was sent, so most looks do not write the save.
        Analytics.Save();
    }

    private sealed record FirstDay(int Level, int Sessions, long Seconds, double Interstitials, double Clips, bool IsPayer);
}

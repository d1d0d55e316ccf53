/*
 * Checks about once per second during the player's first 24 hours which milestones are reached,
 * and reports them by name. ReportFirstDayMilestones runs the loop, and
 * ReportReachedFirstDayMilestones collects the current numbers in a FirstDayProgress, on which the
 * conditions in FirstDayMilestones are tested. Reported names are kept in AnalyticsSave, which
 * excludes them from later checks.
 */
namespace RibbonRoom;

// Reports milestones that the player reaches in the first 24 hours, each of them once.
public sealed partial class AdAttributionController
{
    private const float SecondsBetweenFirstDayMilestoneChecks = 1;

    /// <summary>
    /// The name is both the report name and the key in SentDay0EventKeys, so a renamed milestone
    /// counts as not reported. Conditions are tested independently, and one check can report
    /// several: level 10 meets both the first and the ninth.
    /// </summary>
    private static readonly (string Name, Func<FirstDayProgress, bool> IsReached)[] FirstDayMilestones =
    [
        ("d0_level_completed_8", day => day.PlayerLevel >= 8),
        ("d0_sessioncount_5", day => day.SessionCount >= 5),
        ("d0_playtime_120", day => day.PlayedSeconds >= 7200),
        ("d0_isrev_50", day => day.InterstitialRevenueUsd >= 50),
        ("d0_rvrev_50", day => day.RewardedAdRevenueUsd >= 50),
        ("d0_isrev_30_and_rvrev_40", day => day is { InterstitialRevenueUsd: >= 30, RewardedAdRevenueUsd: >= 40 }),
        ("d0_playtime_90_and_sessioncount_4", day => day is { PlayedSeconds: >= 5400, SessionCount: >= 4 }),
        ("d0_lvl_completed_6_and_rvrev_30", day => day is { PlayerLevel: >= 6, RewardedAdRevenueUsd: >= 30 }),
        ("d0_isrev_80_rvrev_80_lvl_completed_10", day =>
            day.InterstitialRevenueUsd >= 80 || day.RewardedAdRevenueUsd >= 80 || day.PlayerLevel >= 10
        ),
        // The 150 in this name means seconds, not minutes as in the other names. The name is kept, so that reports remain comparable.
        ("d0_playtime_150_purchase", day => day.PlayedSeconds >= 150 || day.HasMadePurchase),
    ];

    /// <summary>Reports each milestone as soon as it is reached, also during tutorials.</summary>
    private async Task ReportFirstDayMilestones()
    {
        while (MsSinceFirstSession < DateUtils.MsPerDay)
        {
            if (CurrentGame.Player is { } player)
                ReportReachedFirstDayMilestones(player);
            await Async.Delay(SecondsBetweenFirstDayMilestoneChecks, DestroyToken);
        }
    }

    private void ReportReachedFirstDayMilestones(PlayerSave player)
    {
        // Earlier play time is estimated as average length times the number of earlier sessions.
        // With an average of 600 seconds in session 3, this is 600 * 2 = 1200, and 300 seconds in
        // the current session make 1500. In the first session it is 0.
        long secondsInEarlierSessions = AnalyticsSave.AvgSessionLength * (AnalyticsSave.SessionCount - 1);
        var progress = new FirstDayProgress(
            player.User.Level,
            AnalyticsSave.SessionCount,
            CurrentGame.ProgramSession.DurationSeconds + secondsInEarlierSessions,
            AnalyticsSave.IntersitialRevenueUsd,
            AnalyticsSave.RewardedRevenueUsd,
            player.Meta.HasAnyPurchase()
        );
        var reachedMilestones = FirstDayMilestones
            .Where(milestone => !AnalyticsSave.SentDay0EventKeys.Contains(milestone.Name) && milestone.IsReached(progress))
            .ToList();
        // Most checks find nothing new, and returning here avoids writing the save every second.
        if (reachedMilestones.Count == 0)
            return;
        foreach (var (name, _) in reachedMilestones)
        {
            SendOrQueueReport(name);
            AnalyticsSave.SentDay0EventKeys.Add(name);
        }
        AnalyticsSave.Save();
    }

    private sealed record FirstDayProgress(
        int PlayerLevel,
        int SessionCount,
        long PlayedSeconds,
        double InterstitialRevenueUsd,
        double RewardedAdRevenueUsd,
        bool HasMadePurchase
    );
}

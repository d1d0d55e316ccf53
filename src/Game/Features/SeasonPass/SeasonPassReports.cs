/*
 * Defines two analytics reports for the season pass: one for points gained from tasks and one for
 * claimed rewards. The constructor only registers them; the lambdas read their values from the
 * event when a report is built.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class SeasonPassReports : AnalyticsReportGroup
{
    public SeasonPassReports()
    {
        // The condition lets the later columns read CustomerTask without a null check, so keep it
        // when adding task values. The badge_reward column is 0 when the current season can't gain
        // points, even if the task itself carries some.
        AddReport<SeasonPointsGained>("season_point_get")
            .SendOnlyIf(e => e.CustomerTask is not null)
            .AddWholeNumber("amount", e => e.Amount)
            .AddText("trigger", e => e.Reason)
            .AddPlayerValues("coin_balance")
            .AddWholeNumber("coin_reward", e => e.CustomerTask!.CoinReward)
            .AddPlayerValues("energy_balance gem_balance")
            .AddWholeNumber("item_task_index", e => e.CustomerTask!.TaskNo)
            .AddPlayerValues("item_task_max level meta_level level_balance meta_task_max total_level_balance is_tester")
            .AddWholeNumber("badge_reward", e =>
                CurrentGame.Season is { CanGainPoints: true } ? e.CustomerTask!.GetSeasonPointsWithMultiplier() : 0
            )
            .AddSeasonPassValues();

        // Points and season ID come from the event and not from CurrentGame.Season, so a claim is
        // reported under the season that the event names.
        AddReport<SeasonPassRewardClaimed>("pass_claim")
            .AddBoolAsZeroOrOne("is_afterseason", e => e.IsGrantedAtSeasonEnd)
            .AddWholeNumber("pass_rank", e => e.PhaseNumber)
            .AddBoolAsZeroOrOne("is_paid", e => e.IsPaidPassReward)
            .AddPlayerValues(
                "level level_balance coin_balance gem_balance booster_balance energy_balance item_task_max meta_level meta_task_max"
            )
            .AddPlayerValues("is_tester")
            .AddWholeNumber("badge_balance", e => e.SeasonPointsAndId.Points)
            .AddWholeNumber("season_id", e => e.SeasonPointsAndId.ID);
    }
}

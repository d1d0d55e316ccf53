using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>The badges of the season, and the presents that were taken.</summary>
internal sealed class SeasonPassReports : ReportTable
{
    public SeasonPassReports()
    {
        Row<SeasonPointGet>("season_point_get")
            .Of(e => e.BoardEntity)
            .If(e => e.BoardTaskItem is not null)
            .Whole("amount", e => e.Amount)
            .Text("trigger", e => e.Trigger)
            .Player("coin_balance")
            .Whole("coin_reward", e => e.BoardTaskItem!.CoinReward)
            .Player("energy_balance gem_balance")
            .Whole("item_task_index", e => e.BoardTaskItem!.TaskNo)
            .Player("item_task_max level meta_level level_balance meta_task_max total_level_balance is_tester")
            .Whole("badge_reward", e => CurrentGame.Season is { TakesPoints: true } ? e.BoardTaskItem!.GetSeasonPoint() : 0)
            .Season();

        Row<SeasonPassClaimClicked>("pass_claim")
            .Flag("is_afterseason", e => e.IsAfterSeason)
            .Whole("pass_rank", e => e.PassRank)
            .Flag("is_paid", e => e.IsPaid)
            .Player("level level_balance coin_balance gem_balance booster_balance energy_balance item_task_max meta_level meta_task_max")
            .Player("is_tester")
            .Whole("badge_balance", e => e.Season.Points)
            .Whole("season_id", e => e.Season.ID);
    }
}

/*
 * Declares how a claimed calendar reward becomes a "calendar_claim" row, by pairing each column
 * name with the event property that fills it.
 */
using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the days of the calendar give.</summary>
internal sealed class CalendarReports : ReportTable
{
    /// <summary>
    /// Column and property names don't always match: "reward_type" comes from AmountType, while
    /// RewardType fills "claim_type".
    /// </summary>
    public CalendarReports() =>
        Row<CalendarRewardClaimed>("calendar_claim")
            .Text("amount", e => e.AmountString)
            .Text("reward_type", e => e.AmountType)
            .Whole("calendar_progress", e => e.CalendarTotalProgress)
            .Text("claim_type", e => e.RewardType)
            .Whole("calendar_type", e => e.CalendarType)
            .Flag("rewarded_available", e => e.RewardedAvailable)
            .Flag("rewarded_shown", e => e.RewardedAdShown)
            .Whole("reward_day", e => e.RewardDay)
            .Player("meta_level level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance")
            .Player("meta_task_max item_task_max")
            .Season();
}

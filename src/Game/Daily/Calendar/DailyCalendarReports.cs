/*
 * Describes the report sent for a claimed calendar reward: values read from the claim event come
 * first, then player values and season pass values.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class DailyCalendarReports : AnalyticsReportGroup
{
    /// <summary>
    /// The sent names differ from the properties they read: calendar_type carries WeekIndex, and
    /// claim_type carries RewardSource. A renamed property leaves the report unchanged.
    /// </summary>
    public DailyCalendarReports() =>
        AddReport<CalendarRewardClaimed>("calendar_claim")
            .AddText("amount", e => e.AmountText)
            .AddText("reward_type", e => e.RewardName)
            .AddWholeNumber("calendar_progress", e => e.CheckedInDayCount)
            .AddText("claim_type", e => e.RewardSource)
            .AddWholeNumber("calendar_type", e => e.WeekIndex)
            .AddBoolAsZeroOrOne("rewarded_available", e => e.CanBeDoubledByAdClip)
            .AddBoolAsZeroOrOne("rewarded_shown", e => e.WasDoubledByAdClip)
            .AddWholeNumber("reward_day", e => e.RewardDay)
            .AddPlayerValues("meta_level level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance")
            .AddPlayerValues("meta_task_max item_task_max")
            .AddSeasonPassValues();
}

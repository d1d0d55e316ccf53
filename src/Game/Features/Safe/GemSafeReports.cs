/*
 * Registers two reports in the constructor, one per event type, each with functions that read its
 * values from the event.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports when the safe reaches a new state, and when it is opened.</summary>
internal sealed class GemSafeReports : AnalyticsReportGroup
{
    /// <summary>
    /// Names are separated by spaces, so a name appended to them needs a leading space.
    /// </summary>
    private const string ReportedPlayerValueNames =
        "level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level";

    public GemSafeReports()
    {
        // The gem count comes with the event, because the safe is emptied after the event is
        // raised.
        AddReport<GemSafeOpened>("safe_open")
            .AddWholeNumber("gem_amount", e => e.GemAmount)
            .AddWholeNumber("item_task_index", e => e.IndexOfNextGemReward)
            .AddPlayerValues(ReportedPlayerValueNames)
            .AddSeasonPassValues();
        AddReport<GemSafeFilled>("safe_info")
            .AddWholeNumber("gem_amount", e => e.PlayerSave.User.PiggyBankEntity.PiggyBankTotalGemCount)
            .AddWholeNumber("item_task_index", e => e.PlayerSave.User.PiggyBankEntity.PiggyBankLastTaskId)
            .AddPlayerValues(ReportedPlayerValueNames + " is_tester")
            .AddSeasonPassValues();
    }
}

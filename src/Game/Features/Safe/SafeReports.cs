/*
 * Registers two reports in the constructor, each bound to an event type whose values fill its
 * columns.
 */
using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>Reports when the safe reaches a new state, and when it is opened.</summary>
internal sealed class SafeReports : ReportTable
{
    /// <summary>
    /// Names are separated by spaces, so an addition needs a leading space, as in the second
    /// report.
    /// </summary>
    private const string PlayerColumns =
        "level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level";

    public SafeReports()
    {
        // The gem amount comes from the event, since the safe may hold a different number than was
        // paid for.
        AddReport<SafeOpened>("safe_open")
            .SetPlayer(e => e.BoardEntity)
            .AddWholeNumber("gem_amount", e => e.GemAmount)
            .AddWholeNumber("item_task_index", e => e.LastTaskId)
            .AddPlayerValues(PlayerColumns)
            .AddSeasonValues();
        AddReport<SafeFilled>("safe_info")
            .SetPlayer(e => e.BoardEntity)
            .AddWholeNumber("gem_amount", e => e.BoardEntity.User.PiggyBankEntity.PiggyBankTotalGemCount)
            .AddWholeNumber("item_task_index", e => e.BoardEntity.User.PiggyBankEntity.PiggyBankLastTaskId)
            .AddPlayerValues(PlayerColumns + " is_tester")
            .AddSeasonValues();
    }
}

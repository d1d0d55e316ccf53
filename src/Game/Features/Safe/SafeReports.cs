using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>How the safe fills, and that it was opened.</summary>
internal sealed class SafeReports : ReportTable
{
    private const string Balances = "level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level";

    public SafeReports()
    {
        Row<SafeOpen>("safe_open")
            .Of(e => e.BoardEntity)
            .Whole("gem_amount", e => e.GemAmount)
            .Whole("item_task_index", e => e.LastTaskId)
            .Player(Balances)
            .Season();
        Row<SafeInfo>("safe_info")
            .Of(e => e.BoardEntity)
            .Whole("gem_amount", e => e.BoardEntity.User.PiggyBankEntity.PiggyBankTotalGemCount)
            .Whole("item_task_index", e => e.BoardEntity.User.PiggyBankEntity.PiggyBankLastTaskId)
            .Player(Balances + " is_tester")
            .Season();
    }
}

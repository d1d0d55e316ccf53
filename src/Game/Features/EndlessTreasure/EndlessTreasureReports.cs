using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

internal sealed class EndlessTreasureReports : ReportTable
{
    public EndlessTreasureReports() =>
        AddReport<EndlessOfferClaimed>("endless_claim")
            .SetPlayer(e => e.BoardEntity)
            .AddWholeNumber("gift_rank", e => e.OfferID)
            .AddWholeNumber("is_free", e => e.FreeFlag)
            .AddText("name", e => e.Reason)
            .AddPlayerValues(
                "level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level is_tester"
            )
            .AddSeasonValues();
}

using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>How far the player follows the trail.</summary>
internal sealed class EndlessTreasureReports : ReportTable
{
    public EndlessTreasureReports() =>
        Row<EndlessOfferClaim>("endless_claim")
            .Of(e => e.BoardEntity)
            .Whole("gift_rank", e => e.OfferID)
            .Whole("is_free", e => e.IsFree)
            .Text("name", e => e.Trigger)
            .Player("level level_balance meta_task_max coin_balance gem_balance booster_balance item_task_max meta_level is_tester")
            .Season();
}

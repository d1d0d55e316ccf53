using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the wheel gives.</summary>
internal sealed class PrizeWheelReports : ReportTable
{
    public PrizeWheelReports() =>
        Row<PrizeWheelEnter>("jackpot_enter")
            .Of(e => e.BoardEntity)
            .Whole("sort", e => e.Index)
            .Text("reward", e => e.Reward)
            .Common()
            .Season();
}

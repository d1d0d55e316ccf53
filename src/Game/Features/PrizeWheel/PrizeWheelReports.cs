using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

internal sealed class PrizeWheelReports : ReportTable
{
    public PrizeWheelReports() =>
        AddReport<PrizeWheelSpun>("jackpot_enter")
            .SetPlayer(e => e.BoardEntity)
            .AddWholeNumber("sort", e => e.SpinIndex)
            .AddText("reward", e => e.RewardName)
            .AddCommonPlayerValues()
            .AddSeasonValues();
}

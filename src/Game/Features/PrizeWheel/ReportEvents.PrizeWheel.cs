/*
 * Carries a spin's result to PrizeWheelReports; the handler raises it before granting.
 */
namespace RibbonRoom;

public static partial class ReportEvents
{
    public record struct PrizeWheelSpun(string RewardName, int SpinIndex, BoardEntity BoardEntity) : IEvent;
}

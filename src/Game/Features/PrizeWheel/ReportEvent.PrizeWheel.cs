/*
 * Defines an event that carries a reward as text, an index and a board.
 */
namespace RibbonRoom;

public static partial class ReportEvent
{
    public record struct PrizeWheelEnter(string Reward, int Index, BoardEntity BoardEntity) : IEvent;
}

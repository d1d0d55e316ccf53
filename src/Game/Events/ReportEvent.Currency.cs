/*
 * Adds the messages about gains and spending to the partial class ReportEvent. Gains and spending
 * have separate types, so the direction follows from the type. The raiser supplies the amounts;
 * nothing is computed here.
 */
namespace RibbonRoom;

// What the player gets and spends.
public static partial class ReportEvent
{
    /// <summary>
    /// EventEntity is null unless passed, so a handler has to test it.
    /// </summary>
    public record struct EnergyGet(BoardEntity BoardEntity, float Amount, string Trigger, EventEntity? EventEntity = null) : IEvent;

    public record struct GemGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    public record struct CoinGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    public record struct CoinSpend(BoardEntity BoardEntity, int Amount, string Trigger, string EventName = "") : IEvent;

    public record struct BoosterGet(int Id, int Amount, string Trigger) : IEvent;

    public record struct XPGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    /// <summary>
    /// BoardItemData may be null. Amount defaults to 0, which therefore can also mean that the
    /// raiser stated none.
    /// </summary>
    public record struct RewardSpawn(BoardEntity BoardEntity, BoardItemData? BoardItemData, string Trigger, int Amount = 0) : IEvent;

    public record struct RewardGet(BoardEntity BoardEntity, BoardItemData BoardItemData) : IEvent;

    public record struct MissingXPFix(BoardEntity BoardEntity, int MissingXP) : IEvent;

    public record struct GemSpend(BoardEntity BoardEntity, int Amount, string Trigger) : IEvent;

    public record struct BoosterUse(BoardEntity BoardEntity, BoardItemData BoardItemData, BoosterItemData BoosterItemData) : IEvent;

    public record struct EditClick(BoardEntity BoardEntity, string Trigger) : IEvent;
}

namespace RibbonRoom;

/// <summary>What recurring events, their icons and their popups tell one another.</summary>
public static partial class RecurringEvent
{
    /// <summary>The turn has ended; its farewell is still to come.</summary>
    public record struct FinishEventOnUpdateTick(FeatureEndType FeatureEndType, RecurringEventHandlerBase recurringEventHandlerBase)
        : IEvent;

    public record struct CloseInfoPopup : IEvent;

    /// <summary>An offer has brought currency or things for the event. They are in the record at once, and leap into its icon at home.</summary>
    public record struct GoodsBought(int ID, int Amount, Sprite? Picture) : IEvent;

    /// <summary>A race has woken up, or fallen asleep.</summary>
    public record struct RaceStatusChanged(int ID) : IEvent;

    /// <summary>The player has overtaken somebody, or was overtaken.</summary>
    public record struct RaceUpdateRank(int ID, int Rank) : IEvent;
}

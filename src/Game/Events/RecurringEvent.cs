namespace RibbonRoom;

/// <summary>What recurring events, their icons and their popups tell one another.</summary>
public static partial class RecurringEvent
{
    /// <summary>The turn has ended; its farewell is still to come.</summary>
    public record struct EventFinished(FeatureEndType FeatureEndType, RecurringEventHandlerBase EventHandler) : IEvent;

    public record struct CloseInfoPopup : IEvent;

    /// <summary>An offer has brought currency or things for the event. They are in the record at once, and leap into its icon at home.</summary>
    public record struct EventItemsBought(int EventId, int Amount, Sprite? ItemImage) : IEvent;

    /// <summary>A race has woken up, or fallen asleep.</summary>
    public record struct RaceStatusChanged(int EventId) : IEvent;

    /// <summary>The player has overtaken somebody, or was overtaken.</summary>
    public record struct PlayerRankChanged(int EventId, int Rank) : IEvent;
}

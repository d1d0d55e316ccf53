// Messages between recurring events, their icons and their popups.
namespace RibbonRoom.RecurringEvent;

/// <summary>The event run has ended, but its end popup was not shown yet.</summary>
public record struct EventFinished(EventEndReason EndReason, RecurringEventHandlerBase EventHandler) : IBusEvent;

public record struct CloseInfoPopup : IBusEvent;

/// <summary>
/// The player has bought an offer that contains currency or items for the event. They are already saved, and only their pictures still
/// have to fly to the event's icon.
/// </summary>
public record struct EventItemsBought(int EventId, int Amount, Sprite? ItemImage) : IBusEvent;

/// <summary>
/// A tap on a spawner has given the player currency or items of the event. They are already saved, and only their pictures still have to
/// fly from the spawner to the event's icon.
/// </summary>
public record struct EventItemsDroppedBySpawner(int EventId, int Amount, Coordinate SpawnerCoordinate) : IBusEvent;

/// <summary>The player has spent energy that fills the event's bar. It is already saved, and the event's icon still has to show it.</summary>
public record struct EnergyAddedToEventBar(int EventId, int Energy) : IBusEvent;

/// <summary>A race was activated or deactivated.</summary>
public record struct RaceStatusChanged(int EventId) : IBusEvent;

/// <summary>The player has overtaken another racer or was overtaken.</summary>
public record struct PlayerRankChanged(int EventId, int Rank) : IBusEvent;

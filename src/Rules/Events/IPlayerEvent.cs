namespace RibbonRoom;

/// <summary>An event with the save of its player, from which reports about the event take the player's values.</summary>
public interface IPlayerEvent : IBusEvent
{
    PlayerSave? PlayerSave { get; }
}

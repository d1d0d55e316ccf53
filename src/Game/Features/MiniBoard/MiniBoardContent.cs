namespace RibbonRoom;

public class MiniBoardContent : RecurringEventContentBase
{
    /// <summary>The sprite that represents the event's items on task cards, and when a spawner drops them.</summary>
    public Sprite? MiniBoardItemSprite;

    /// <summary>The picture of the box that covers a boxed item.</summary>
    public Sprite? BoxSprite;
    public BoardCellData Cells = new();

    /// <summary>Sounds that only this event uses.</summary>
    public List<SoundController.Sounds> Sounds = [];

    /// <summary>One theme for each room. Further rooms use the last theme.</summary>
    public List<MiniBoardRoomTheme> Rooms = [];

    public MiniBoardRoomTheme GetRoomTheme(int roomIndex) => Rooms[Math.Clamp(roomIndex, 0, Rooms.Count - 1)];
}

/// <summary>The pictures of one room and of the door that leads out of it.</summary>
public class MiniBoardRoomTheme
{
    public Sprite? Wall;

    /// <summary>The part of this room that is visible through the open door of the previous room.</summary>
    public Sprite? Glimpse;
    public Sprite? Key;
    public Sprite? Door;
}

namespace RibbonRoom;

/// <summary>What an event on a small board is made of.</summary>
public class MiniBoardContent : RecurringEventContentBase
{
    /// <summary>Stands for what spawners and tasks bring.</summary>
    public Sprite? MiniBoardItemSprite;

    /// <summary>What covers a boxed item.</summary>
    public Sprite? BoxSprite;
    public BoardCellData Cells = new();

    /// <summary>The sounds that only this event has.</summary>
    public List<SoundController.Sounds> Sounds = [];

    /// <summary>What tells the rooms apart; further ones look like the last.</summary>
    public List<MiniBoardRoomTheme> Rooms = [];

    public MiniBoardRoomTheme GetRoomTheme(int boardIndex) => Rooms[Math.Clamp(boardIndex, 0, Rooms.Count - 1)];
}

/// <summary>The look of one room, and of the door that leads out of it.</summary>
public class MiniBoardRoomTheme
{
    public Sprite? Wall;

    /// <summary>What can be seen of it through the door that leads in.</summary>
    public Sprite? Glimpse;
    public Sprite? Key;
    public Sprite? Door;
}

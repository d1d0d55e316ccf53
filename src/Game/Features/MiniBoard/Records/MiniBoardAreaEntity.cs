namespace RibbonRoom;

/// <summary>The saved room of an event on a small board.</summary>
public class MiniBoardAreaEntity
{
    /// <summary>Which of the event's rooms is played.</summary>
    public int BoardIndex;

    /// <summary>Column by column; empty until the room is first built.</summary>
    public List<MiniBoardPositionEntity> Positions = [];

    /// <summary>The room that was left may still be in view, so it keeps its own list.</summary>
    public void SwitchToBoard(int boardIndex)
    {
        BoardIndex = boardIndex;
        Positions = [];
    }

    public Coordinate GetItemCoordinate(MiniBoardItemEntity item) =>
        Positions.Find(position => position.Item == item)?.Index ?? Coordinate.empty;
}

/// <summary>One saved cell of a room.</summary>
public class MiniBoardPositionEntity
{
    public Coordinate Index;
    public CellEntity Cell = null!;
    public MiniBoardItemEntity? Item;
}

/// <summary>Something that waits in the bubble beside the board, or for a free cell.</summary>
public class MiniBoardRewardEntity
{
    public int SetID;
    public int Level;

    /// <summary>What a present holds.</summary>
    public GameMainReward? GameMainReward;

    /// <summary>The item as it stood on the board, with all that was left in it.</summary>
    public MiniBoardItemEntity? ItemEntity;

    public MiniBoardRewardEntity() { }

    public MiniBoardRewardEntity(ItemInfo kind, GameMainReward? reward = null, MiniBoardItemEntity? item = null) =>
        (SetID, Level, GameMainReward, ItemEntity) = (kind.SetID, kind.Level, reward, item);

    public ItemInfo ToItemInfo() => new(SetID, Level);

    /// <summary>The item to put on the board.</summary>
    public MiniBoardItemEntity ToItemEntity() =>
        GameMainReward == null && ItemEntity is { } kept ? kept : new(ToItemInfo(), boardIndex: default, GameMainReward);
}

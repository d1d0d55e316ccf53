namespace RibbonRoom;

/// <summary>The saved state of the current room of a mini-board event.</summary>
public class MiniBoardRoomEntity
{
    /// <summary>The index of the current room.</summary>
    public int BoardIndex;

    /// <summary>The cells, column by column. Empty until the room is built for the first time.</summary>
    public List<MiniBoardPositionEntity> Positions = [];

    /// <summary>
    /// Switches to an empty room. The list of positions is replaced and not cleared, because the old room may still be on the screen.
    /// </summary>
    public void SwitchToRoom(int roomIndex)
    {
        BoardIndex = roomIndex;
        Positions = [];
    }

    public Coordinate GetItemCoordinate(MiniBoardItemEntity item) =>
        Positions.Find(position => position.Item == item)?.Index ?? Coordinate.noPosition;
}

/// <summary>One saved cell of a room.</summary>
public class MiniBoardPositionEntity
{
    public Coordinate Index;
    public BoardCellEntity Cell = null!;
    public MiniBoardItemEntity? Item;
}

/// <summary>An item that waits in the reward bubble, or for a free cell.</summary>
public class MiniBoardRewardEntity
{
    public int SetID;
    public int Level;

    /// <summary>The rewards inside the item, if it is a present.</summary>
    public CombinedReward? GameMainReward;

    /// <summary>The saved state of an item that was on the board before.</summary>
    public MiniBoardItemEntity? ItemEntity;

    public MiniBoardRewardEntity() { }

    public MiniBoardRewardEntity(ItemInfo kind, CombinedReward? reward = null, MiniBoardItemEntity? item = null) =>
        (SetID, Level, GameMainReward, ItemEntity) = (kind.SetID, kind.Level, reward, item);

    public ItemInfo ToItemInfo() => new(SetID, Level);

    public MiniBoardItemEntity ToItemEntity() =>
        GameMainReward == null && ItemEntity is { } kept ? kept : new(ToItemInfo(), boardIndex: default, GameMainReward);
}

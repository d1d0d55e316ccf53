namespace RibbonRoom;

/// <summary>The save of a mini board: the current room, and the items that wait to be placed.</summary>
public abstract partial class MiniBoardEntity
{
    public MiniBoardRoomEntity MiniBoardAreaEntity = new();

    /// <summary>The items in the reward bubble. The last one is placed first.</summary>
    public List<MiniBoardRewardEntity> ActiveRewards = [];

    /// <summary>The rules of the crates, as they were when the event run began.</summary>
    public List<PerishableSpawnerEntity> PerishableSpawnerEntityList = [];

    /// <summary>The rewards of merges for which the board had no free cell yet.</summary>
    public Queue<MergeRewardsWaitingForCell> MergedRewardsQueue = new();

    /// <summary>Adds items to the reward bubble. They are placed on the board before the older ones.</summary>
    public void AddItemsToRewardBubble(ItemInfo itemInfo, int itemCount = 1, CombinedReward? reward = null)
    {
        for (var i = 0; i < itemCount; i++)
            ActiveRewards.Add(new(itemInfo, reward));
    }

    /// <summary>Adds an item to the reward bubble. It is placed on the board after the other ones.</summary>
    public void AddItemToEndOfRewardBubble(ItemInfo itemInfo, MiniBoardItemEntity? item = null) =>
        ActiveRewards.Insert(0, new(itemInfo, reward: null, item));
}

/// <summary>The rewards of one merge for which the board had no free cell yet.</summary>
public class MergeRewardsWaitingForCell
{
    /// <summary>The item near which the rewards will appear.</summary>
    public MiniBoardItemEntity? ItemEntity;
    public Queue<MiniBoardRewardEntity> MergedRewards = new();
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

/// <summary>The saved state of an item on a mini board.</summary>
public class MiniBoardItemEntity : ItemEntityBase
{
    /// <summary>The rewards inside the item if it is a present, otherwise null.</summary>
    public CombinedReward? GameMainReward;

    public MiniBoardItemEntity() { }

    public MiniBoardItemEntity(ItemInfo kind, Coordinate boardIndex = default, CombinedReward? reward = null) =>
        (SetID, Level, BoardIndex, GameMainReward) = (kind.SetID, kind.Level, boardIndex, reward);
}

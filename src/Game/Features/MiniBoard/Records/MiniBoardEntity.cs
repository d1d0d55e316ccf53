namespace RibbonRoom;

/// <summary>What is saved of a small board: the room in play, and all that waits to be put into it.</summary>
public abstract partial class MiniBoardEntity
{
    public MiniBoardAreaEntity MiniBoardAreaEntity = new();

    /// <summary>What waits in the bubble; the last is the next to be taken.</summary>
    public List<MiniBoardRewardEntity> ActiveRewards = [];

    /// <summary>The rules of the board's crates, as they were when the turn began.</summary>
    public List<PerishableSpawnerEntity> PerishableSpawnerEntityList = [];

    /// <summary>What merges gave while the board was full.</summary>
    public Queue<MiniBoardProgressionMergedRewards> MergedRewardsQueue = new();

    /// <summary>Lays so many on top of what waits.</summary>
    public void AddToRewardBubble(ItemInfo kind, int amount = 1, GameMainReward? reward = null)
    {
        for (var i = 0; i < amount; i++)
            ActiveRewards.Add(new(kind, reward));
    }

    /// <summary>Puts it under all that waits.</summary>
    public void AddToRewardBubbleBottom(ItemInfo kind, MiniBoardItemEntity? item = null) =>
        ActiveRewards.Insert(0, new(kind, reward: null, item));
}

/// <summary>What a merge gave and the board had no room for.</summary>
public class MiniBoardProgressionMergedRewards
{
    /// <summary>The item beside which it will appear.</summary>
    public MiniBoardItemEntity? ItemEntity;
    public Queue<MiniBoardRewardEntity> MergedRewards = new();
}

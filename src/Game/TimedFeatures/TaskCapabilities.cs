namespace RibbonRoom;

/// <summary>A feature that counts what the player does on the main board.</summary>
public partial interface ITaskProgressHandler
{
    void MergeItem() { }

    void CompleteTask(CompletedTaskData taskProgressData) { }

    /// <param name="addedPoint">The change of the balance, and so negative.</param>
    void SpendEnergy(int addedPoint) { }

    /// <param name="addedPoint">The change of the balance, and so negative.</param>
    void SpendGem(int addedPoint) { }

    void CollectCoin(int addedPoint) { }

    void UseBooster(int addedPoint) { }

    void SpinJackpot() { }

    /// <summary>The item in a bubble was freed for gems.</summary>
    void BuyBubble() { }
}

/// <summary>What a completed board task counts for.</summary>
public record struct CompletedTaskData(int AddedPoint);

/// <summary>A feature that adds an item of its own to the rewards of tasks.</summary>
public interface IExtraRewardItemOnBoardTaskHandler
{
    void TryAddExtraRewardItemToActiveTasks(List<BoardTaskItem> tasks);

    void TryAddExtraRewardItemToActiveTimeTask(BoardTaskItem task, GameItemReward itemReward);
}

/// <summary>A feature whose won items are opened in the rewards area instead of going onto the board.</summary>
public interface INonSpawnableBoardItemHandler
{
    void OnNonSpawnableBoardItemClick(ItemInfo itemInfo);
}

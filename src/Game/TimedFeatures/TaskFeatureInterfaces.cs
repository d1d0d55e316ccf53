namespace RibbonRoom;

/// <summary>A feature that counts what the player does on the main board.</summary>
public partial interface IPlayerActionHandler
{
    void OnItemMerged() { }

    void OnTaskCompleted(CompletedTaskData taskProgressData) { }

    /// <param name="amountChange">The change of the balance, and so negative.</param>
    void OnEnergySpent(int amountChange) { }

    /// <param name="amountChange">The change of the balance, and so negative.</param>
    void OnGemsSpent(int amountChange) { }

    void OnCoinsCollected(int amountChange) { }

    void OnBoosterUsed(int useCount) { }

    void OnJackpotSpun() { }

    /// <summary>The item in a bubble was freed for gems.</summary>
    void OnBubbleBought() { }
}

/// <summary>What a completed board task counts for.</summary>
public record struct CompletedTaskData(int AddedPoints);

/// <summary>A feature that adds an item of its own to the rewards of tasks.</summary>
public interface ITaskRewardItemHandler
{
    void AddRewardItemToTasks(List<BoardTaskItem> tasks);

    void AddRewardItemToTimedTask(BoardTaskItem task, GameItemReward itemReward);
}

/// <summary>A feature whose won items are opened in the rewards area instead of going onto the board.</summary>
public interface IRewardsAreaItemHandler
{
    void OnRewardsAreaItemClicked(ItemInfo itemInfo);
}

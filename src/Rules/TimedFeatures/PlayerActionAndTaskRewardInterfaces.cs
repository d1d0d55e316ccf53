namespace RibbonRoom;

/// <summary>A feature that counts the player's actions.</summary>
public interface IPlayerActionHandler
{
    /// <summary>Decides which features count a completed task first.</summary>
    TaskCountingOrder TaskCountingOrder => TaskCountingOrder.OtherFeatures;

    /// <summary>Called for each merge on the main board.</summary>
    void OnItemMerged() { }

    /// <summary>
    /// Called for each completed task: of every type, and on every board. The task's own rewards are not granted yet. What the feature
    /// changes in the save now is saved together with the completed task.
    /// </summary>
    void OnTaskCompleted(CompletedTask completed) { }

    /// <summary>Called when the player has spent energy of their own. The energy of board weeks does not count.</summary>
    void OnEnergySpent(int amount) { }

    void OnGemsSpent(int amount) { }

    /// <param name="reason">The reason in the report of the coins, which names their source.</param>
    void OnCoinsCollected(int amount, string reason) { }

    /// <summary>Called for each item that the player has won on the main board or at home. It is already in the rewards area.</summary>
    void OnItemWon(ItemInfo item) { }

    void OnBoosterUsed(int useCount) { }

    void OnJackpotSpun() { }

    /// <summary>Called when the player has paid gems for an item in a bubble.</summary>
    void OnBubbleBought() { }
}

/// <summary>
/// The order in which features count a completed task. The reports of events contain the season points, including those of this task.
/// </summary>
public enum TaskCountingOrder
{
    DailyChallenge,
    SeasonPass,
    OtherFeatures,
}

/// <summary>A feature that adds its own items to the rewards of tasks.</summary>
public interface IFeatureWithTaskRewardItems
{
    void AddRewardItemsToTasks(List<CustomerTask> tasks);

    void AddRewardItemToTimeLimitedTask(CustomerTask task, ConfiguredItemReward itemReward);
}

/// <summary>A feature whose items are opened in the rewards area instead of being placed on the board.</summary>
public interface IFeatureWithRewardsAreaItems
{
    void OnRewardsAreaItemClicked(ItemInfo itemInfo);
}

namespace RibbonRoom;

/// <summary>A feature that counts the player's actions on the main board.</summary>
public partial interface IPlayerActionHandler
{
    void OnItemMerged() { }

    void OnTaskCompleted(CompletedTaskPoints completedTask) { }

    /// <param name="amount">The change of the player's energy, which is negative.</param>
    void OnEnergySpent(int amount) { }

    /// <param name="amount">The change of the player's gems, which is negative.</param>
    void OnGemsSpent(int amount) { }

    void OnCoinsCollected(int amount) { }

    void OnBoosterUsed(int useCount) { }

    void OnJackpotSpun() { }

    /// <summary>Called when the player has paid gems for an item in a bubble.</summary>
    void OnBubbleBought() { }
}

/// <summary>The points that a feature adds for a completed task.</summary>
public record struct CompletedTaskPoints(int EventPoints);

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

namespace RibbonRoom;

/// <summary>The features that affect tasks.</summary>
internal static class FeaturesUsedByTasks
{
    private static IRunningFeatures? Features => CurrentGame.RunningFeatures;

    public static List<T> GetFeatureHandlers<T>()
        where T : class => Features?.GetHandlers<T>() ?? [];

    /// <summary>
    /// Returns the XP that this type of task grants for each coin, or null if the config of generated tasks does not define it.
    /// </summary>
    public static float? GetXpPerCoinOfTaskType(BoardTaskType type)
    {
        var handler = CurrentGame.GeneratedTasks;
        if (handler?.TaskGenerationConfig is not { Enabled: true } config || !handler.UsesXpRewardSettings())
            return null;
        return config.XpRewardSettings?.GetXpPerCoin(type);
    }

    public static void AddEventPoints(List<CustomerTask> tasks) =>
        Features?.NotifyFeatures<IEventWithTaskPoints>(nameof(AddEventPoints), feature => feature.AddMissingPointsToTasks(tasks));

    public static void AddExtraItems(List<CustomerTask> tasks) =>
        Features?.NotifyFeatures<IFeatureWithTaskRewardItems>(nameof(AddExtraItems), feature => feature.AddRewardItemsToTasks(tasks));

    public static void AddFeatureRewards(List<CustomerTask> tasks)
    {
        AddEventPoints(tasks);
        AddExtraItems(tasks);
    }

    /// <summary>Marks the required items as seen, so that the item collection shows them even if the player has never had them.</summary>
    public static void MarkRequiredItemsAsSeen(CustomerTask task)
    {
        if (Features?.GetHandler<IItemCollection>() is not { } collection)
            return;
        foreach (var goal in task.SplitIntoSingleItemGoals())
            collection.TryMarkSeenButNotObtained(new ItemInfo(ItemChainManager.GetSetIdBeforeArchiving(goal.ItemSet), goal.ItemLevel));
    }
}

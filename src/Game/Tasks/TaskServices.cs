namespace RibbonRoom;

/// <summary>Access to the handlers that the task code needs. Each of them may not exist yet.</summary>
internal static class TaskServices
{
    public static MasterFeatureHandler? Features => MasterController.Instance?.MasterFeatureHandler;

    public static GeneratedTaskHandler? GeneratedTaskHandler => Features?.GeneratedTaskHandler;

    public static List<T> GetFeatureHandlers<T>()
        where T : class => Features?.GetHandlers<T>() ?? [];

    /// <summary>Returns the XP that this type of task grants for each coin, or null if generated tasks do not define it.</summary>
    public static float? GetXpMultiplier(BoardTaskType type)
    {
        var handler = GeneratedTaskHandler;
        if (handler?.Config is not { Enabled: true } config || !handler.AreXpRewardSettingsActive())
            return null;
        return config.XpRewardSettings?.GetXpMultiplier(type);
    }

    public static void AddEventPoints(List<BoardTaskItem> tasks) =>
        Features?.NotifyFeatures<ITaskEventPointsHandler>(nameof(AddEventPoints), feature => feature.AddMissingPointsToTasks(tasks));

    public static void AddExtraItems(List<BoardTaskItem> tasks) =>
        Features?.NotifyFeatures<ITaskRewardItemHandler>(nameof(AddExtraItems), feature => feature.AddRewardItemToTasks(tasks));

    public static void AddFeatureRewards(List<BoardTaskItem> tasks)
    {
        AddEventPoints(tasks);
        AddExtraItems(tasks);
    }

    /// <summary>Marks the required items as seen, so that the item collection shows them even if the player has never had them.</summary>
    public static void MarkGoalsAsSeen(BoardTaskItem task)
    {
        if (ItemCollectionHandler.Current is not { } album)
            return;
        foreach (var goal in task.GetSingleItemGoals())
            album.TryMarkSeenElsewhere(new ItemInfo(ItemChainManager.GetSetIDFromArchivedID(goal.ItemSet), goal.ItemLevel));
    }
}

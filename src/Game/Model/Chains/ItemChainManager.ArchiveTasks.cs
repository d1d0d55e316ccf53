/*
 * Looks after the saved offers to exchange archived items, which are kept in the player's
 * inventory so that they outlast a session. An offer is first shown to the player, then either
 * marked as removed or ended once its time is up or its reward is gone. Ending or marking only
 * sets flags on the entry; RemoveExpiredArchiveTasks is the step that deletes entries and saves.
 */
namespace RibbonRoom;

public partial class ItemChainManager
{
    /// <summary>
    /// Creates the list on first access, so the result is null only without a player or an
    /// inventory, and anything added to it lands in the save.
    /// </summary>
    private List<InventoryEntity.ArchiveTaskEntity>? SavedArchiveTasks =>
        Player?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    /// <summary>
    /// Without a config the duration counts as 0, so the end time is the current second.
    /// </summary>
    public long GetEndTimeOfNewArchiveTask() => DateUtils.GetCurrentUnixSeconds() + (_config?.ArchiveTaskDurationSeconds ?? 0);

    /// <summary>The archived generations whose exchange for a reward the player has not been told about yet.</summary>
    public IEnumerable<ItemChainGeneration> GenerationsWithNewArchiveTask =>
        (SavedArchiveTasks ?? [])
            .Where(task => task.IsWaitingForActivation())
            .Select(task => GetGeneration(task.LinkId))
            .OfType<ItemChainGeneration>();

    /// <summary>Returns false while a task that can't be replaced still requires items of the generation.</summary>
    public bool CanArchiveGeneration(ItemChainGeneration generation)
    {
        var tasks = Player!.BoardTask;
        return !tasks.ActiveTasks.Exists(task => IsIrreplaceable(task) && task.RequiresItemOfGeneration(generation));

        // At player level 12, a GemIndex task created at level 11 blocks archiving, while one
        // created at level 12 or with level 0 does not.
        bool IsIrreplaceable(CustomerTask task) =>
            task.IsSweeperTask
            || (task.BoardTaskType == BoardTaskType.TimeLimited && tasks.TimeLimitedTaskEntity?.IsExpired() == false)
            || (task.BoardTaskType == BoardTaskType.GemIndex && task.CreatedAtLevel > 0 && task.CreatedAtLevel < Player.User.Level);
    }

    public void MarkArchiveTaskAsRemoved(ItemChainGenerationId generationId)
    {
        if (SavedArchiveTasks?.Find(candidate => candidate.LinkId == generationId.PackedChainAndGenerationIndex) is { } task)
            task.Activated = task.Removed = true;
        // Trades of the generation go even if no saved task was found.
        Player?.RunOut?.Trades.RemoveAll(trade => trade.LinkId == generationId.PackedChainAndGenerationIndex);
    }

    public void MakeArchiveTasksReadyForRemoval()
    {
        foreach (var task in SavedArchiveTasks?.FindAll(task => task.IsWaitingForRemoval()) ?? [])
            task.Activated = false;
    }

    /// <summary>
    /// Removes expired offers to exchange archived items. An offer does not expire before the player has been told about it.
    /// </summary>
    public void RemoveExpiredArchiveTasks()
    {
        if (SavedArchiveTasks is not { Count: > 0 } tasks)
            return;
        long now = DateUtils.GetCurrentUnixSeconds();
        for (int i = 0; i < tasks.Count; i++)
        {
            var task = tasks[i];
            // A reward saved with the task takes precedence over the configured one, so a config
            // change alone does not end an offer that has a valid saved reward.
            var hasReward = GetArchiveReward(task.LinkId) != null;
            // A task whose end time equals the current second has already expired.
            var isExpired = !task.IsWaitingForActivation() && task.EndTimeSeconds <= now;
            if (!hasReward || isExpired)
                EndArchiveTask(task);
        }
        // Deleting after the loop keeps its indexes valid, and also catches tasks that were made
        // ready earlier.
        var removedCount = tasks.RemoveAll(task => task.IsReadyForRemoval());
        if (removedCount > 0)
            EventBusRaiser.SavePlayerData();
    }

    private static void EndArchiveTask(InventoryEntity.ArchiveTaskEntity task)
    {
        task.Activated = false;
        task.Removed = true;
        PopupManager.Close<ArchivePopup>();
        EventBus<BoardEvents.RemoveArchiveTaskIcon>.Raise(new() { ItemChainLinkId = task.LinkId });
        EventBusRaiser.RequestRewardsAreaUpdate();
    }
}

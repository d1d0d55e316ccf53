/*
 * Tracks the saved offers to exchange archived items, from their end time to their removal from
 * the save. Completing an offer sets both Activated and Removed, and a later call clears
 * Activated. Expiry reaches the same pair of flags in one step and also raises events for the
 * board and the rewards area. The expiry pass then deletes the entries that report themselves as
 * removable.
 */
namespace RibbonRoom;

public partial class ItemChainManager
{
    /// <summary>
    /// Null only without a save or inventory. A missing list is created and stored in the
    /// inventory, so entries added through this property end up in the save.
    /// </summary>
    private List<InventoryEntity.ArchiveTaskEntity>? SavedArchiveTasks =>
        CurrentPlayerSave?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    /// <summary>
    /// Without a config the duration is 0, so the offer ends at the current second.
    /// </summary>
    public long GetEndUnixSecondsOfNewArchiveTask() => DateUtils.GetCurrentUnixSeconds() + (_config?.ArchiveTaskDurationSeconds ?? 0);

    /// <summary>The archived versions whose items the player can exchange for a reward, but has not been told about yet.</summary>
    public IEnumerable<ItemChainVersion> ArchivedChainVersionsWithUnshownTask =>
        (SavedArchiveTasks ?? [])
            .Where(task => task.IsWaitingToBeShown())
            .Select(task => GetChainVersion(task.LinkId))
            .OfType<ItemChainVersion>();

    /// <summary>Returns false while a task requires items of this version and will not switch to those of the next one.</summary>
    public bool CanArchiveChainVersion(ItemChainVersion chainVersion)
    {
        var tasks = CurrentPlayerSave!.BoardTask;
        return !tasks.ActiveTasks.Exists(task => KeepsRequiringOldItems(task) && task.RequiresItemOfChainVersion(chainVersion));

        bool KeepsRequiringOldItems(CustomerTask task)
        {
            // A CreatedAtLevel of 0 never counts as earlier. A task created at level 5 does once
            // the player reaches level 6.
            var isOfEarlierLevel = task.CreatedAtLevel > 0 && task.CreatedAtLevel < CurrentPlayerSave.User.Level;
            // A time-limited task without an entity doesn't block archiving, because null == false
            // is false.
            return task.IsSweeperTask
                || (task.BoardTaskType == BoardTaskType.TimeLimited && tasks.TimeLimitedTaskEntity?.IsExpired() == false)
                || (task.BoardTaskType == BoardTaskType.GemIndex && isOfEarlierLevel);
        }
    }

    public void MarkArchiveTaskAsCompleted(ItemChainVersionId versionId)
    {
        if (SavedArchiveTasks?.Find(candidate => candidate.LinkId == versionId.PackedChainAndVersionIndex) is { } task)
            task.Activated = task.Removed = true;
        // Runs even if no saved task was found.
        CurrentPlayerSave?.RunOut?.Trades.RemoveAll(trade => trade.LinkId == versionId.PackedChainAndVersionIndex);
    }

    public void MarkCompletedArchiveTasksAsRemovable()
    {
        foreach (var task in SavedArchiveTasks?.FindAll(task => task.IsCompletedButStillShown()) ?? [])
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
        // Ending a task raises events. Unlike foreach, an index loop doesn't throw if a handler
        // changes the list.
        for (int i = 0; i < tasks.Count; i++)
        {
            var task = tasks[i];
            // An offer without a valid reward ends even if the player hasn't seen it.
            var hasReward = GetRewardForArchivedItems(task.LinkId) != null;
            var isExpired = !task.IsWaitingToBeShown() && task.EndTimeSeconds <= now;
            if (!hasReward || isExpired)
                EndArchiveTask(task);
        }
        var removedCount = tasks.RemoveAll(task => task.CanBeRemovedFromSave());
        if (removedCount > 0)
            EventRaiser.RequestPlayerDataSave();
    }

    private static void EndArchiveTask(InventoryEntity.ArchiveTaskEntity task)
    {
        task.Activated = false;
        task.Removed = true;
        EventBus<BoardEvents.ArchiveTaskEnded>.Raise(new());
        EventBus<BoardEvents.RemoveArchiveTaskIcon>.Raise(new() { ItemChainVersionId = task.LinkId });
        EventRaiser.RequestRewardsAreaUpdate();
    }
}

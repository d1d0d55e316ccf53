namespace RibbonRoom;

/// <summary>The offers to exchange the items of an archived chain version for a reward.</summary>
public sealed class ArchivedItemExchange(ItemChainManager chains)
{
    private List<InventoryEntity.ArchiveTaskEntity>? SavedTasks =>
        chains.PlayerSave?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    /// <summary>The archived versions whose items the player can exchange for a reward, but has not been told about yet.</summary>
    public IEnumerable<ItemChainVersion> ChainVersionsWithUnshownTask =>
        (SavedTasks ?? [])
            .Where(task => task.IsWaitingToBeShown())
            .Select(task => chains.GetChainVersion(task.LinkId))
            .OfType<ItemChainVersion>();

    public long GetEndUnixSecondsOfNewTask() => DateUtils.GetCurrentUnixSeconds() + chains.ArchiveTaskDurationSeconds;

    /// <summary>
    /// Returns the reward for exchanging the items of an archived version: the promised one if the exchange was already offered,
    /// otherwise the configured one. Without a reward (null), the exchange is not offered.
    /// </summary>
    public RewardEntry? FindReward(ItemChainVersionId versionId)
    {
        var task = SavedTasks?.Find(task => task.LinkId == versionId.PackedChainAndVersionIndex);
        var reward = task is { RewardSet: > 0 }
            ? RewardEntry.CreateForItem(task.RewardSet, task.RewardLevel, 1)
            : chains.FindConfiguredRewardForArchivedItems(versionId);
        return reward.GetValidRewards().FirstOrDefault();
    }

    public void OfferReward(ItemChainVersionId versionId)
    {
        // Without a reward, the exchange is not offered to the player.
        var reward = FindReward(versionId);
        if (reward == null || SavedTasks!.Exists(task => task.LinkId == versionId))
            return;
        SavedTasks.Add(new(GetEndUnixSecondsOfNewTask(), versionId) { RewardSet = reward.Id, RewardLevel = reward.ItemLevel });
    }

    public void MarkTaskAsCompleted(ItemChainVersionId versionId)
    {
        if (SavedTasks?.Find(candidate => candidate.LinkId == versionId.PackedChainAndVersionIndex) is { } task)
            task.Activated = task.Removed = true;
        chains.PlayerSave?.ExpiryBackup?.Trades.RemoveAll(trade => trade.LinkId == versionId.PackedChainAndVersionIndex);
    }

    public void MarkCompletedTasksAsRemovable()
    {
        foreach (var task in SavedTasks?.FindAll(task => task.IsCompletedButStillShown()) ?? [])
            task.Activated = false;
    }

    /// <summary>
    /// Removes expired offers to exchange archived items. An offer does not expire before the player has been told about it.
    /// </summary>
    public void RemoveExpiredTasks()
    {
        if (SavedTasks is not { Count: > 0 } tasks)
            return;
        long now = DateUtils.GetCurrentUnixSeconds();
        for (int i = 0; i < tasks.Count; i++)
        {
            var task = tasks[i];
            var hasReward = FindReward(task.LinkId) != null;
            var isExpired = !task.IsWaitingToBeShown() && task.EndTimeSeconds <= now;
            if (!hasReward || isExpired)
                EndTask(task);
        }
        var removedCount = tasks.RemoveAll(task => task.CanBeRemovedFromSave());
        if (removedCount > 0)
            EventRaiser.RequestPlayerDataSave();
    }

    private static void EndTask(InventoryEntity.ArchiveTaskEntity task)
    {
        task.Activated = false;
        task.Removed = true;
        EventBus<BoardEvents.ArchiveTaskEnded>.Raise(new());
        EventBus<BoardEvents.RemoveArchiveTaskIcon>.Raise(new() { ItemChainVersionId = task.LinkId });
        EventRaiser.RequestRewardsAreaUpdate();
    }
}

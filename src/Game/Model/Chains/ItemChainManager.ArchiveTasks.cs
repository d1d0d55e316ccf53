namespace VevazAzovaz.Model;

public partial class ItemChainManager
{
    private List<InventoryEntity.ArchiveTaskEntity>? ArchiveTasks =>
        Player?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    public long GetArchiveTaskEndTime() => (long)DateUtils.CurrentSecond() + (_veskConfig?.ArchiveTaskDurationSeconds ?? 0);

    public void TryEnqueueArchivePopup()
    {
        foreach (var task in ArchiveTasks?.FindAll(task => task.IsWaitingForInitializing()) ?? [])
            if (GetItemLink(task.LinkId) is { } link)
                PopupManager.EnqueueArchivePopup(link);
    }

    public void SetArchiveTaskForRemoval(ItemLinkID linkID)
    {
        if (ArchiveTasks?.Find(candidate => candidate.LinkId == linkID.Value) is { } task)
            task.Activated = task.Removed = true;
    }

    public void SetWaitingArchiveTasksReadyForRemoval()
    {
        foreach (var task in ArchiveTasks?.FindAll(task => task.IsWaitingForRemoval()) ?? [])
            task.Activated = false;
    }

    /// <summary>Drops the trades whose time is over. One that the player has not been told of yet never runs out.</summary>
    public void UpdateArchiveTasks()
    {
        if (ArchiveTasks is not { Count: > 0 } tasks)
            return;
        long now = DateUtils.CurrentSecond();
        for (int i = 0; i < tasks.Count; i++)
        {
            var task = tasks[i];
            if (GetArchiveReward(task.LinkId) != null && (task.IsWaitingForInitializing() || task.EndTimeSeconds > now))
                continue;
            (task.Activated, task.Removed) = (false, true);
            PopupManager.TryForceDismissPopup<ArchivePopup>();
            EventBus<BoardEvent.RemoveArchiveTask>.Raise(new() { LinkID = task.LinkId });
            EventBusRaiser.RewardAreaUIUpdate();
        }
        if (tasks.RemoveAll(task => task.IsReadyForRemoval()) > 0)
            EventBusRaiser.SaveBoard(0);
    }
}

namespace RibbonRoom;

public partial class ItemChainManager
{
    private List<InventoryEntity.ArchiveTaskEntity>? ArchiveTasks =>
        Player?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    public long GetArchiveTaskEndTime() => DateUtils.CurrentSecond() + (_config?.ArchiveTaskDurationSeconds ?? 0);

    /// <summary>What the player may trade in and has not been told of yet.</summary>
    public IEnumerable<ItemLinkModel> UntoldLinks =>
        (ArchiveTasks ?? [])
            .Where(task => task.IsWaitingForInitializing())
            .Select(task => GetItemLink(task.LinkId))
            .OfType<ItemLinkModel>();

    /// <summary>Not while a task that cannot be replaced still asks for its items.</summary>
    public bool MayTradeIn(ItemLinkModel link)
    {
        var tasks = Player!.BoardTask;
        return !tasks.ActiveTasks.Exists(task => IsBinding(task) && task.AsksFor(link));

        bool IsBinding(BoardTaskItem task) =>
            task.IsSweeperTask
            || (task.BoardTaskType == BoardTaskType.TimeLimited && tasks.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() == false)
            || (task.BoardTaskType == BoardTaskType.GemIndex && task.CreatedAtLevel > 0 && task.CreatedAtLevel < Player.User.Level);
    }

    public void SetArchiveTaskForRemoval(ItemLinkID linkID)
    {
        if (ArchiveTasks?.Find(candidate => candidate.LinkId == linkID.Value) is { } task)
            task.Activated = task.Removed = true;
        Player?.RunOut?.Trades.RemoveAll(trade => trade.LinkId == linkID.Value);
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
            PopupManager.Close<ArchivePopup>();
            EventBus<BoardEvent.RemoveArchiveTask>.Raise(new() { LinkID = task.LinkId });
            EventBusRaiser.RewardAreaUIUpdate();
        }
        if (tasks.RemoveAll(task => task.IsReadyForRemoval()) > 0)
            EventBusRaiser.SaveBoard();
    }
}

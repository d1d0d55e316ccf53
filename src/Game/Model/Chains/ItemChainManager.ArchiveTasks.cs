namespace RibbonRoom.Model;

public partial class ItemChainManager : IPopupHandler
{
    private List<InventoryEntity.ArchiveTaskEntity>? ArchiveTasks =>
        Player?.Inventory is { } inventory ? inventory.ArchiveTaskItems ??= [] : null;

    public long GetArchiveTaskEndTime() => DateUtils.CurrentSecond() + (_config?.ArchiveTaskDurationSeconds ?? 0);

    /// <summary>The player has not been told yet that she may trade something in.</summary>
    public bool IsTradeInWaiting => UntoldLinks.Any();

    private IEnumerable<ItemLinkModel> UntoldLinks =>
        (ArchiveTasks ?? [])
            .Where(task => task.IsWaitingForInitializing())
            .Select(task => GetItemLink(task.LinkId))
            .OfType<ItemLinkModel>();

    /// <summary>A customer's rewards still fly, or the level that they completed has yet to be celebrated.</summary>
    private static bool IsDeliveryUnderway =>
        MasterController.Instance
            is { MasterAnimationController.Animating: true }
                or { BoardEntity.User.TempLevelUpPopupInfo.Set: true }
                or { WaitingLevelUpDismissEvent.NewLevelData: not null }
        || Live.ShownBoard is { BoardScrollableAreaController.BoardTaskController.IsDelivering: true };

    /// <summary>The trade is offered at the board, once for each link.</summary>
    public PopupRequest? GetPopup() =>
        !IsDeliveryUnderway && !Lessons.IsPending(TutorialIndex.ArchiveInfo) && UntoldLinks.FirstOrDefault(MayOffer) is { } link
            ? new(Rank.Hers, () => ArchivePopup.Open(link)) { Screen = ScreenType.Gameplay, Key = link.LinkID }
            : null;

    /// <summary>Not while a task that cannot be replaced still asks for its items.</summary>
    private bool MayOffer(ItemLinkModel link)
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
            PopupManager.TryForceDismissPopup<ArchivePopup>();
            EventBus<BoardEvent.RemoveArchiveTask>.Raise(new() { LinkID = task.LinkId });
            EventBusRaiser.RewardAreaUIUpdate();
        }
        if (tasks.RemoveAll(task => task.IsReadyForRemoval()) > 0)
            EventBusRaiser.SaveBoard();
    }
}

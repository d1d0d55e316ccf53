namespace RibbonRoom;

/// <summary>
/// Shows what the player can do with each item: deliver it, use it in a machine or open it. The marks follow from the state of the board in
/// every frame, so no other class has to update them when it changes an item.
/// </summary>
public sealed class ItemMarks(BoardSession session, BoardGrid grid)
{
    private readonly OwnedItemChanges _itemChanges = new();
    private readonly HashSet<ItemInfo> _itemsRequiredByTasks = [],
        _deliverableItems = [];
    private readonly HashSet<ItemController> _itemsUsableInMachines = [];

    private List<CustomerTask> _tasks = [];
    private bool _haveTasksChanged,
        _isLevelUpInProgress;

    /// <summary>During a level-up, no item is marked as required.</summary>
    public void SetLevelUpInProgress(bool isLevelingUp)
    {
        _isLevelUpInProgress = isLevelingUp;
        if (session.IsInitialized)
            UpdateItemsRequiredByTasks();
    }

    /// <summary>
    /// Must be called when the task cards show changed tasks. The marks wait for that, because the next tasks are already saved while the
    /// previous customer still leaves.
    /// </summary>
    public void UpdateItemsRequiredByTasks()
    {
        _tasks = [.. session.SavedTasks.ActiveTasks];
        _haveTasksChanged = true;
    }

    /// <summary>Called in every frame.</summary>
    public void Update()
    {
        FindMachinesAndItemsForThem();
        if (_itemChanges.HaveItemsChanged(session.SavedBoard) || _haveTasksChanged)
            FindItemsForTasks();
        foreach (var position in grid.Positions)
        {
            position.Cell.SetDeliverableItemHighlightShown(CanDeliverItem(position));
            if (position.Item is { } item)
                UpdateCheckMark(item);
        }
        UpdateUnopenedChestMarks();
    }

    private void FindMachinesAndItemsForThem()
    {
        _itemsUsableInMachines.Clear();
        foreach (var position in grid.Positions)
            if (position.Item is { Data: MachineBoardItem data } machine && machine.Entity.IsMovable())
                AddMachineIfAnyItemIsForIt(machine, data.GetWantedItem(machine.Entity));
    }

    private void AddMachineIfAnyItemIsForIt(ItemController machine, ItemInfo wantedItem)
    {
        foreach (var position in grid.Positions)
        {
            if (position.Item is not { Data: PlainBoardItem } item || item.ItemInfoBeforeArchiving != wantedItem)
                continue;
            if (item.Entity.IsInJellyOrBubbleOrBox())
                continue;
            _itemsUsableInMachines.Add(item);
            _itemsUsableInMachines.Add(machine);
        }
    }

    /// <summary>Shows a green mark if a task requires the item, even if a machine also wants it.</summary>
    private void UpdateCheckMark(ItemController item)
    {
        var data = item.ItemRuntimeData;
        var (wasWanted, wasWantedByTask) = (data.IsWanted, data.IsWantedByTask);
        data.IsWantedByTask = _itemsRequiredByTasks.Contains(item.Entity.ToItemInfo());
        data.IsWantedByMachine = _itemsUsableInMachines.Contains(item);

        var isMarked = item.Parts.Find<ItemCheckMarkView>() != null;
        var mustBeMarked = data.IsWanted && !_isLevelUpInProgress && !item.Entity.IsInJellyOrBubbleOrBox();
        if (!mustBeMarked)
            item.Parts.Hide<ItemCheckMarkView>();
        else if (!isMarked || data.IsWantedByTask != wasWantedByTask)
            item.Parts.Show<ItemCheckMarkView>().UpdateSprite();
        if (data.IsWanted && !wasWanted)
            EventBus<BoardEvents.CheckMarkAddedToItem>.Raise(new(item));
    }

    /// <summary>Finds the required items, and those of the open tasks for which the player has everything.</summary>
    private void FindItemsForTasks()
    {
        _haveTasksChanged = false;
        _itemsRequiredByTasks.Clear();
        _deliverableItems.Clear();
        foreach (var task in _tasks)
        {
            var requiredItems = task.GetRequiredItems();
            _itemsRequiredByTasks.UnionWith(requiredItems);
            if (session.SavedTasks.ActiveTasks.Exists(task.IsSameTaskAs) && task.CanBeCompleted(session.SavedBoard))
                _deliverableItems.UnionWith(requiredItems);
        }
    }

    private bool CanDeliverItem(BoardPosition position)
    {
        if (_isLevelUpInProgress || position.SavedPosition.Item is not { } item || item.IsInJellyOrBubbleOrBox())
            return false;
        var isDragged = position.Item?.Locks.IsDragged == true;
        return !isDragged && _deliverableItems.Contains(item.ToItemInfo());
    }

    /// <summary>
    /// Shows a mark on each chest that the player can start to open. No chest is marked while any chest is charging in the inventory, or
    /// while a chest that can be opened early for gems is charging on the board.
    /// </summary>
    private void UpdateUnopenedChestMarks()
    {
        var isBlockedByStoredChest = session.GetInventoryEntity().InventoryItems.Exists(ChestLock.IsCharging);
        var canStartCharging = !isBlockedByStoredChest && !grid.Positions.Exists(IsChargingChestWithGemPrice);
        foreach (var position in grid.Positions)
        {
            if (position.Item is not { Data: ChestBoardItem } chest)
                continue;
            if (canStartCharging && chest.Entity.ChestState == ChestState.WAITING)
                chest.Parts.Show<ItemUnopenedChestMarkView>(chest.SpawnerIndicatorsParent);
            else
                chest.Parts.Hide<ItemUnopenedChestMarkView>();
        }
    }

    // True if the player can pay gems to open this charging chest immediately.
    private static bool IsChargingChestWithGemPrice(BoardPosition position) =>
        position.Item is { Data: ChestBoardItem { Config.GemSkipAmount: > 0 } } chest && ChestLock.IsCharging(chest.Entity);
}

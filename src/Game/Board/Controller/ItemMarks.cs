namespace RibbonRoom;

/// <summary>Shows what the player can do with each item: deliver it, use it in a machine or open it.</summary>
public sealed class ItemMarks(BoardSession session, BoardGrid grid, BoardScreenParts screenParts)
{
    private bool _isLevelUpInProgress;

    /// <summary>The number of charging chests on the board and in the inventory.</summary>
    public int ChargingChestCount =>
        session.SavedPositions.Count(saved => IsChargingChest(saved.Item))
        + session.GetInventoryEntity().InventoryItems.Count(IsChargingChest);

    public void SetLevelUpInProgress(bool isLevelingUp)
    {
        _isLevelUpInProgress = isLevelingUp;
        if (!session.IsInitialized)
            return;
        UpdateItemCheckMarks();
        HighlightDeliverableItems();
    }

    /// <summary>
    /// Shows on the items and on the task cards which items the tasks still need. Must be called after every change of the items on the
    /// board.
    /// </summary>
    public void UpdateTaskProgress()
    {
        if (session.IsInitialized)
            Log.RunAndLogErrors(UpdateItemCheckMarks);
        EventBus<BoardEvents.BoardItemsChanged>.Raise(new());
    }

    public void UpdateItemCheckMarks()
    {
        var itemsForMachines = GetMachinesAndTheirWantedItems();
        foreach (var item in grid.Items)
        {
            var isWantedByTask = session.SavedTasks.ActiveTasks.Exists(task => task.RequiresItem(item.Entity));
            item.UpdateCheckMark(isWantedByTask, itemsForMachines.Contains(item), isShown: !_isLevelUpInProgress);
        }
    }

    private HashSet<ItemController> GetMachinesAndTheirWantedItems()
    {
        var plainItems = grid.Items.Where(item => item.Data is PlainBoardItem && !item.Entity.IsInJellyOrBubbleOrBox()).ToList();
        var machines = grid.Items.Where(item => item.Data is MachineBoardItem && item.Entity.IsMovable());
        HashSet<ItemController> result = [];
        foreach (var machine in machines)
        {
            var wantedItems = plainItems.FindAll(item => machine.IsMachineThatWantsItem(item.Entity));
            if (wantedItems.Count == 0)
                continue;
            result.UnionWith(wantedItems);
            result.Add(machine);
        }
        return result;
    }

    public void HighlightDeliverableItems()
    {
        if (!session.IsInitialized)
            return;
        var tasks = screenParts.GetCustomerTaskController();
        foreach (var position in grid.Positions)
        {
            var item = _isLevelUpInProgress ? null : FindHighlightableItem(position);
            var isDeliverable = item != null && tasks?.IsItemDeliverable(item) == true;
            position.Cell.SetDeliverableItemHighlightShown(isDeliverable);
        }
    }

    public void HighlightItemsForTask(TaskCardController taskCard)
    {
        foreach (var position in grid.Positions)
        {
            var item = FindHighlightableItem(position);
            if (item != null && taskCard.CustomerTask.RequiresItem(item))
                position.Cell.ShowDeliverableItemHighlight();
        }
    }

    private static ItemEntity? FindHighlightableItem(BoardPosition position)
    {
        var item = position.SavedPosition.Item;
        if (item == null || item.IsInJellyOrBubbleOrBox())
            return null;
        var isDragged = position.Item?.ItemRuntimeData.DragLock == true;
        return isDragged ? null : item;
    }

    /// <summary>
    /// Shows a mark on each chest that the player can start to open. No chest is marked while any chest is charging in the inventory, or
    /// while a chest that can be opened early for gems is charging on the board.
    /// </summary>
    /// <param name="newChest">A chest that is being created and is not on a position yet.</param>
    public void UpdateUnopenedChestMarks(ItemController? newChest = null)
    {
        var chests = grid.Items.Append(newChest).OfType<ItemController>().Where(item => item.Data is ChestBoardItem).ToList();
        var isBlockedByStoredChest = session.GetInventoryEntity().InventoryItems.Exists(IsChargingChest);
        var isBlockedByChestOnBoard = chests.Exists(IsChargingChestWithGemPrice);
        var canStartCharging = !isBlockedByStoredChest && !isBlockedByChestOnBoard;
        foreach (var chest in chests)
        {
            if (canStartCharging && chest.Entity.ChestState == ChestState.WAITING)
                chest.Parts.Show<ItemUnopenedChestMarkView>(chest.SpawnerIndicatorsParent);
            else
                chest.Parts.Hide<ItemUnopenedChestMarkView>();
        }
    }

    // True if the player can pay gems to open this charging chest immediately.
    private static bool IsChargingChestWithGemPrice(ItemController chest) =>
        IsChargingChest(chest.Entity) && ((ChestBoardItem)chest.Data).Config.GemSkipAmount > 0;

    private static bool IsChargingChest(ItemEntity? item) => item?.ChestState == ChestState.CHARGING;
}

namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>The player keeps this many cells free for spawned items.</summary>
    private const int MinFreeCellCount = 3;

    private int FreeCellCount => Board.Grid.GetFreePositions().Count();

    private IEnumerable<ItemController> PossibleMergeTargets =>
        Board.Items.Where(item => !item.GetCell().CellEntity.IsLocked && !item.Entity.IsInBubbleOrBox());

    private IEnumerable<ItemController> MovableItems => PossibleMergeTargets.Where(item => !item.Entity.IsJelly);

    private static IEnumerable<ItemInfo> GetRequiredItems(CustomerTask task) => task.GetRequiredItems();

    /// <summary>
    /// Returns the movable items that the player can spare. One item is kept for each goal of the open tasks and machines.
    /// </summary>
    private List<ItemController> GetUnneededItems()
    {
        var unneededItems = MovableItems.ToList();
        var machineGoals = unneededItems.Where(item => item.Data is MachineBoardItem).Select(GetItemWantedByMachine).ToList();
        foreach (var goal in UncompletedTasks.SelectMany(GetRequiredItems).Concat(machineGoals))
        {
            var neededItem = unneededItems.Find(item => item.ToItemInfo() == goal);
            if (neededItem != null)
                unneededItems.Remove(neededItem);
        }
        return unneededItems;
    }

    private bool TryMergeItems()
    {
        var unneededItems = GetUnneededItems();
        var reachableItems = PossibleMergeTargets.ToList();
        var pairs =
            from item in MovableItems
            from target in reachableItems
            where ShouldMerge(item, target, unneededItems)
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, Target: target);
        var (bestItem, bestTarget) = pairs.FirstOrDefault();
        if (bestItem == null)
            return false;
        MergeIfStillPossible(bestItem, bestTarget);
        return true;
    }

    private void MergeIfStillPossible(ItemController item, ItemController target)
    {
        var from = GetScreenPosition(item);
        var to = GetScreenPosition(target);
        Wait(SecondsToFindMergePair);
        var canDrag = CanPlayOnBoard && TryCloseSpeechBubbleOverItem(item);
        if (canDrag)
            Drag(from, to);
    }

    private static bool ShouldMerge(ItemController item, ItemController target, List<ItemController> unneededItems)
    {
        if (item.GetMergeOutcome(target) is not (MergeOutcome.Merge or MergeOutcome.Charge))
            return false;
        if (item.Entity.SetID != target.Entity.SetID)
            return true;
        return unneededItems.Contains(item) && (target.Entity.IsJelly || unneededItems.Contains(target));
    }

    /// <summary>Collects an item. Items of events are first merged up to the highest level, unless the board is nearly full.</summary>
    private bool TryCollectItem()
    {
        var item = MovableItems.FirstOrDefault(ShouldCollect);
        if (item == null)
            return false;
        SelectAndTapItem(item, maxTaps: 1);
        return true;
    }

    private bool ShouldCollect(ItemController item)
    {
        if (item.Data is CollectableBoardItem)
            return true;
        if (item.Data is not EventCurrencyBoardItem)
            return false;
        return FreeCellCount < MinFreeCellCount || Board.BoardData.IsItemAtMaxLevel(item.ToItemInfo());
    }

    /// <summary>Opens items that give other items without energy. Also starts to unlock a chest.</summary>
    private bool TryOpenBoxes()
    {
        var chests = MovableItems.Where(item => item.Data is ChestBoardItem).ToList();
        var lockedChest = chests.Find(chest => chest.Entity.ChestState == ChestState.WAITING);
        if (lockedChest != null && Board.ItemMarks.ChargingChestCount == 0)
            return TryStartUnlockingChest(lockedChest);
        var pickBox = MovableItems.FirstOrDefault(item => item.Data is PickBoxBoardItem);
        if (pickBox != null)
        {
            SelectAndTapItem(pickBox, maxTaps: 1);
            return true;
        }
        var openChest = chests.Find(chest => chest.Entity.ChestState == ChestState.CHARGED);
        var itemToEmpty = openChest ?? MovableItems.FirstOrDefault(ShouldTapUntilEmpty);
        if (itemToEmpty == null)
            return false;
        if (FreeCellCount == 0)
            return TryMakeRoomOnBoard();
        SelectAndTapItem(itemToEmpty, MaxTapsInARow);
        return true;
    }

    private bool ShouldTapUntilEmpty(ItemController item)
    {
        if (item.Data is TaskSupportChestBoardItem)
            return HasEnergy;
        return item.Data is PerishableSpawnerBoardItem { ChargeSetID: 0 } && !item.NeedsEnergyToSpawn() && !SpawnsMergeableItems(item);
    }

    private bool TrySelectItem(ItemController item)
    {
        Wait(SecondsToDecide);
        if (!CanPlayOnBoard)
            return false;
        if (Board.Selection.SelectedPosition?.Item == item)
            return true;
        if (TryCloseSpeechBubbleOverItem(item))
            Tap(GetScreenPosition(item));
        return CanPlayOnBoard && Board.Selection.SelectedPosition?.Item == item;
    }

    /// <summary>The speech bubble of a machine covers the cell above it until another item is selected.</summary>
    private bool TryCloseSpeechBubbleOverItem(ItemController item)
    {
        if (!CanTap(item))
        {
            var otherItem = MovableItems.FirstOrDefault(other => other.Data is PlainBoardItem && CanTap(other));
            if (otherItem != null)
                Tap(GetScreenPosition(otherItem));
        }
        return CanPlayOnBoard && CanTap(item);
    }

    private bool CanTap(ItemController item) =>
        item.IsOnBoard && Pointer.HitTest(GetScreenPosition(item))?.IsSelfOrDescendantOf(item.Node) == true;

    private void SelectAndTapItem(ItemController item, int maxTaps)
    {
        var entity = item.Entity;
        if (!TrySelectItem(item))
            return;
        Tap(GetScreenPosition(item));
        for (var tapCount = 1; tapCount < maxTaps && CanTapAgain(); tapCount++)
            Tap(GetScreenPosition(item));

        bool CanTapAgain() => CanPlayOnBoard && item.IsOnBoard && item.Entity == entity && FreeCellCount > 0 && CanSpawnItems(item);
    }

    private bool TryStartUnlockingChest(ItemController chest)
    {
        var mustTryAgain = !TrySelectItem(chest);
        return mustTryAgain || TapIfVisible("StartUnlockingButton");
    }

    /// <summary>Moves a valuable item that no task needs into the inventory, or else sells the least useful one.</summary>
    private bool TryMakeRoomOnBoard()
    {
        var spareItems = GetUnneededItems().FindAll(item => item.Data is PlainBoardItem or MachineChargeBoardItem);
        if (TryMoveItemToInventory(spareItems))
            return true;
        var itemToSell = FindItemToSell(spareItems);
        if (itemToSell == null)
            return false;
        SellItem(itemToSell);
        return true;
    }

    private bool TryMoveItemToInventory(List<ItemController> spareItems)
    {
        const int MinLevelToStore = 5;
        var itemToStore = spareItems.Where(item => !IsNeededFor(item, UncompletedTasks)).MaxBy(item => item.Entity.Level);
        var hasInventorySpace = User.Level > 1 && !Board.Session.GetInventoryEntity().IsFull();
        if (!hasInventorySpace || itemToStore is not { Entity.Level: >= MinLevelToStore })
            return false;
        Wait(SecondsToDecide);
        Drag(GetScreenPosition(itemToStore), game.GetScreenPosition("InventoryButton"));
        return true;
    }

    private void SellItem(ItemController item)
    {
        var isSold = TrySelectItem(item) && TapIfVisible("SellButtonController");
        if (isSold)
            PlayerLevelLog.CurrentEntry.SoldItemCount++;
    }

    private ItemController? FindItemToSell(List<ItemController> items)
    {
        var sellableItems = items.Where(item => item.IsSellable());
        if (FreeCellCount > 0)
            sellableItems = sellableItems.Where(item => !IsNeededFor(item, _currentTasks));
        return sellableItems
            .OrderBy(item => IsNeededFor(item, _currentTasks))
            .ThenBy(item => item.Entity.Level + (IsNeededFor(item, UncompletedTasks) ? 2 : 0))
            .FirstOrDefault();
    }

    /// <summary>True if the item can be merged into a goal of these tasks, or into the spawner of that goal.</summary>
    private static bool IsNeededFor(ItemController item, IEnumerable<CustomerTask> tasks) =>
        tasks.SelectMany(GetRequiredItems).Any(goal => IsNeededFor(item, goal));

    private static bool IsNeededFor(ItemController item, ItemInfo goal)
    {
        int itemSet = item.Entity.SetID;
        if (itemSet == goal.SetID)
            return item.Entity.Level <= goal.Level;
        int spawnerSet = GetSpawnerSetId(goal.SetID);
        if (itemSet == spawnerSet)
            return CurrentGame.ItemChains.GetSetIdOfSpawnerThatMakes(spawnerSet) != 0;
        int feederSet = CurrentGame.ItemChains.GetSetIdOfSpawnerMadeBy(spawnerSet);
        return feederSet != 0 && feederSet != itemSet && feederSet == GetSpawnerSetId(itemSet);
    }

    private bool TryTakeNeededItemFromInventory()
    {
        int index = FindIndexOfNeededInventoryItem();
        if (index < 0)
            return false;
        if (FreeCellCount == 0)
            return TryMakeRoomOnBoard();
        TakeItemFromInventory(index);
        return true;
    }

    private int FindIndexOfNeededInventoryItem()
    {
        var missingGoals = UncompletedTasks
            .SelectMany(GetRequiredItems)
            .Where(goal => !MovableItems.Any(item => item.ToItemInfo() == goal))
            .ToList();
        return Board
            .Session.GetInventoryEntity()
            .InventoryItems.FindIndex(item => missingGoals.Exists(goal => goal.SetID == item.SetID && goal.Level >= item.Level));
    }

    private void TakeItemFromInventory(int index)
    {
        Tap(game.GetScreenPosition("InventoryButton"), SecondsToDecide);
        var popup = PopupManager.FindPopupInTopLayer<InventoryPopup>();
        var cells = popup?.CellsParent.Node.Children.Select(node => node.GetComponent<InventoryCell>());
        var cellToTap = cells?.FirstOrDefault(cell => cell?.CellIndex == index);
        if (cellToTap != null)
            Tap(GetScreenPosition(cellToTap.Node));
    }
}

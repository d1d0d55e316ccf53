/*
 * Picks and performs the board moves that merge, collect, open, store and sell items.
 * PlayMoveOnBoard tries the moves in a fixed order and stops at the first that returns true; true
 * means that the turn is used, not that the game accepted the gesture. Candidates come from
 * _overview, and gestures go through _pointer, which lets game time pass, so the state is checked
 * again after waits and taps. Taps on items pass through TrySelectItem, which first uncovers the
 * item if needed. When a full board blocks a move, TryMakeRoomOnBoard takes the turn instead.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>The player keeps this many cells free for spawned items.</summary>
    private const int MinFreeCellCount = 3;

    private bool TryMergeItems()
    {
        var unneededItems = _overview.GetUnneededItems();
        var reachableItems = _overview.PossibleMergeTargets.ToList();
        // True sorts above false in descending order, so a level 2 item on a jelly target beats a
        // level 7 item on a target without jelly. The level only decides between pairs that are
        // equal in this.
        var pairs =
            from item in _overview.MovableItems
            from target in reachableItems
            where BoardOverview.ShouldMerge(item, target, unneededItems)
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, Target: target);
        // Without a pair this is a tuple of two nulls, so checking the item is enough.
        var (bestItem, bestTarget) = pairs.FirstOrDefault();
        if (bestItem == null)
            return false;
        MergeIfStillPossible(bestItem, bestTarget);
        return true;
    }

    private void MergeIfStillPossible(ItemController item, ItemController target)
    {
        // Both positions are read before the wait, so the drag follows the pair as it was when
        // chosen.
        var from = _pointer.GetItemPosition(item);
        var to = _pointer.GetItemPosition(target);
        _pointer.Wait(SimulatedPointer.SecondsToFindMergePair);
        // The game runs on during the wait: a popup may have opened, or the item may be gone or
        // covered.
        var canDrag = _pointer.CanPlayOnBoard && TryCloseSpeechBubbleOverItem(item);
        if (canDrag)
            _pointer.Drag(from, to);
    }

    /// <summary>Collects an item. Items of events are first merged up to the highest level, unless the board is nearly full.</summary>
    private bool TryCollectItem()
    {
        var item = _overview.MovableItems.FirstOrDefault(ShouldCollect);
        if (item == null)
            return false;
        SelectAndTapItem(item, maxTaps: 1);
        return true;
    }

    /// <summary>
    /// Event currency stays on the board to be merged while there is room. With 2 free cells it is
    /// collected at any level; with 3 or more, only at its highest level.
    /// </summary>
    private bool ShouldCollect(ItemController item)
    {
        if (item.Data is CollectableBoardItem)
            return true;
        if (item.Data is not EventCurrencyBoardItem)
            return false;
        return _overview.FreeCellCount < MinFreeCellCount || Board.BoardData.IsItemAtMaxLevel(item.ToItemInfo());
    }

    /// <summary>Opens items that give other items without energy. Also starts to unlock a chest.</summary>
    private bool TryOpenBoxes()
    {
        var chests = _overview.MovableItems.Where(item => item.Data is ChestBoardItem).ToList();
        var lockedChest = chests.Find(chest => chest.Entity.ChestState == ChestState.WAITING);
        // A waiting chest is only started while no other is charging. Otherwise the method goes on
        // to the pick boxes and to the items that can be emptied.
        if (lockedChest != null && ChestLock.CountChargingChests(Board.SavedBoard) == 0)
            return TryStartUnlockingChest(lockedChest);
        var pickBox = _overview.MovableItems.FirstOrDefault(item => item.Data is PickBoxBoardItem);
        if (pickBox != null)
        {
            SelectAndTapItem(pickBox, maxTaps: 1);
            return true;
        }
        var openChest = chests.Find(chest => chest.Entity.ChestState == ChestState.CHARGED);
        var itemToEmpty = openChest ?? _overview.MovableItems.FirstOrDefault(ShouldTapUntilEmpty);
        if (itemToEmpty == null)
            return false;
        // Emptying an item needs free cells. If no room can be made either, the false result lets
        // the later moves have their turn.
        if (_overview.FreeCellCount == 0)
            return TryMakeRoomOnBoard();
        SelectAndTapItem(itemToEmpty, MaxTapsInARow);
        return true;
    }

    /// <summary>
    /// A perishable spawner must pass all three conditions, so one that costs energy or gives
    /// mergeable items is not emptied here. The task support chest is the exception that does need
    /// energy.
    /// </summary>
    private bool ShouldTapUntilEmpty(ItemController item)
    {
        if (item.Data is TaskSupportChestBoardItem)
            return _overview.HasEnergy;
        return item.Data is PerishableSpawnerBoardItem { ChargeSetID: 0 }
            && !item.SpawnerTaps.NeedsEnergyToSpawn()
            && !BoardOverview.SpawnsMergeableItems(item);
    }

    /// <summary>
    /// Returns true only if the item is selected and the board can still be played on, so callers
    /// may tap the item or its buttons right away.
    /// </summary>
    private bool TrySelectItem(ItemController item)
    {
        _pointer.Wait(SimulatedPointer.SecondsToDecide);
        if (!_pointer.CanPlayOnBoard)
            return false;
        // A selected item must not be tapped here, because a second tap already uses it.
        if (Board.Selection.SelectedPosition?.Item == item)
            return true;
        if (TryCloseSpeechBubbleOverItem(item))
            _pointer.Tap(_pointer.GetItemPosition(item));
        return _pointer.CanPlayOnBoard && Board.Selection.SelectedPosition?.Item == item;
    }

    /// <summary>The speech bubble of a machine covers the cell above it until another item is selected.</summary>
    private bool TryCloseSpeechBubbleOverItem(ItemController item)
    {
        if (!CanTap(item))
        {
            // Any plain item within reach will do, as selecting it is what closes the bubble. If
            // there is none, nothing is tapped and the check below fails.
            var otherItem = _overview.MovableItems.FirstOrDefault(other => other.Data is PlainBoardItem && CanTap(other));
            if (otherItem != null)
                _pointer.Tap(_pointer.GetItemPosition(otherItem));
        }
        return _pointer.CanPlayOnBoard && CanTap(item);
    }

    /// <summary>
    /// The topmost node at the item's position must be the item's node or lie inside it. A bubble
    /// or popup above it, or no hit at all, gives false.
    /// </summary>
    private bool CanTap(ItemController item) =>
        item.IsOnBoard && Pointer.HitTest(_pointer.GetItemPosition(item))?.IsSelfOrDescendantOf(item.Node) == true;

    private void SelectAndTapItem(ItemController item, int maxTaps)
    {
        // Remembered before the first tap, so that tapping stops once the controller holds a
        // different entity.
        var entity = item.Entity;
        if (!TrySelectItem(item))
            return;
        _pointer.Tap(_pointer.GetItemPosition(item));
        // One tap is already done, so counting starts at 1: a maximum of 4 allows three more taps,
        // and a maximum of 1 allows none.
        for (var tapCount = 1; tapCount < maxTaps && CanTapAgain(); tapCount++)
            _pointer.Tap(_pointer.GetItemPosition(item));

        // Evaluated before each further tap, because the previous one may have filled the last
        // cell, used up the item or opened a popup.
        bool CanTapAgain() =>
            _pointer.CanPlayOnBoard
            && item.IsOnBoard
            && item.Entity == entity
            && _overview.FreeCellCount > 0
            && _overview.CanSpawnItems(item);
    }

    /// <summary>
    /// A failed selection counts as a move, so the chest is tried again on a later turn. Once it is
    /// selected, the result tells whether the unlock button could be tapped.
    /// </summary>
    private bool TryStartUnlockingChest(ItemController chest)
    {
        var mustTryAgain = !TrySelectItem(chest);
        return mustTryAgain || _pointer.TapIfVisible("StartUnlockingButton");
    }

    /// <summary>Moves a valuable item that no task needs into the inventory, or else sells the least useful one.</summary>
    private bool TryMakeRoomOnBoard()
    {
        // Only plain items and machine charges may leave the board. Storing is tried before
        // selling, because a stored item can be taken back.
        var spareItems = _overview.GetUnneededItems().FindAll(item => item.Data is PlainBoardItem or MachineChargeBoardItem);
        if (TryMoveItemToInventory(spareItems))
            return true;
        var itemToSell = _overview.FindItemToSell(spareItems);
        if (itemToSell == null)
            return false;
        SellItem(itemToSell);
        return true;
    }

    private bool TryMoveItemToInventory(List<ItemController> spareItems)
    {
        const int MinLevelToStore = 5;
        var itemToStore = spareItems
            .Where(item => !BoardOverview.IsNeededFor(item, _overview.UncompletedTasks))
            .MaxBy(item => item.Entity.Level);
        var hasInventorySpace = User.Level > 1 && !Board.SavedBoard.Inventory.IsFull();
        // MaxBy returns null for an empty list, and the pattern rejects that as well. If the best
        // spare item is only level 4, nothing is stored and the caller looks for one to sell.
        if (!hasInventorySpace || itemToStore is not { Entity.Level: >= MinLevelToStore })
            return false;
        _pointer.Wait(SimulatedPointer.SecondsToDecide);
        _pointer.Drag(_pointer.GetItemPosition(itemToStore), _game.GetScreenPosition("InventoryButton"));
        return true;
    }

    private void SellItem(ItemController item)
    {
        // The sell button acts on the selected item, so it is only tapped, and the sale counted,
        // after the selection succeeded.
        var isSold = TrySelectItem(item) && _pointer.TapIfVisible("SellButtonController");
        if (isSold)
            PlayerLevelLog.CurrentEntry.SoldItemCount++;
    }

    private bool TryTakeNeededItemFromInventory()
    {
        int index = _overview.FindIndexOfNeededInventoryItem();
        if (index < 0)
            return false;
        // The item needs a cell to land on. Making room takes this turn, and the item is fetched
        // on a later one.
        if (_overview.FreeCellCount == 0)
            return TryMakeRoomOnBoard();
        TakeItemFromInventory(index);
        return true;
    }

    private void TakeItemFromInventory(int index)
    {
        _pointer.Tap(_game.GetScreenPosition("InventoryButton"), SimulatedPointer.SecondsToDecide);
        var popup = PopupManager.FindPopupInTopLayer<InventoryPopup>();
        var cells = popup?.CellsParent.Node.Children.Select(node => node.GetComponent<InventoryCell>());
        // Cells are matched by their own index, not by their place among the children, of which
        // some may have no InventoryCell. If the popup did not open, the whole chain is null and
        // nothing is tapped.
        var cellToTap = cells?.FirstOrDefault(cell => cell?.CellIndex == index);
        if (cellToTap != null)
            _pointer.Tap(SimulatedPointer.GetScreenPosition(cellToTap.Node));
    }
}

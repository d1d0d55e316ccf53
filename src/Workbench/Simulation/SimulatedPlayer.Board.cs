namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>So many free cells are kept for spawning.</summary>
    private const int MinFreeCells = 3;

    private int FreeCellCount => Board.GetFreePositions().Count();

    private IEnumerable<ItemController> ReachableItems =>
        Board.Items.Where(item => !item.GetCell().CellEntity.IsLocked && !item.Entity.IsBubbledOrBoxed());

    private IEnumerable<ItemController> MovableItems => ReachableItems.Where(item => !item.Entity.IsJelly);

    private static IEnumerable<ItemInfo> GetGoals(BoardTaskItem task) => task.GetRequiredItems();

    /// <summary>The loose items, less one for every goal that is met.</summary>
    private List<ItemController> GetUnneededItems()
    {
        var spare = MovableItems.ToList();
        var wishes = spare.Where(item => item.Data is BoardItemProgressive).Select(GetCurrentGoal).ToList();
        foreach (var goal in OpenTasks.SelectMany(GetGoals).Concat(wishes))
            spare.Remove(spare.Find(item => item.ToItemInfo() == goal)!);
        return spare;
    }

    private bool TryMerge()
    {
        var (spare, reachable) = (GetUnneededItems(), ReachableItems.ToList());
        var pairs =
            from item in MovableItems
            from target in reachable
            where MergeRules.GetOutcome(item, target) is MergeOutcome.Merge or MergeOutcome.Charge
            where item.Entity.SetID != target.Entity.SetID || (spare.Contains(item) && (target.Entity.IsJelly || spare.Contains(target)))
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, From: GetScreenPosition(item), To: GetScreenPosition(target));
        if (pairs.Take(1).ToList() is not [var pair])
            return false;
        Wait(SecondsToFindAPair);
        if (CanPlayBoard && TryUncover(pair.Item))
            Drag(pair.From, pair.To);
        return true;
    }

    /// <summary>An event's things are merged as far as they go, unless they are in the way.</summary>
    private bool TryCollect() =>
        MovableItems.FirstOrDefault(item =>
            item.Data is BoardItemCollectable
            || (item.Data is BoardItemEventCurrency && (FreeCellCount < MinFreeCells || Board.BoardData.IsItemMaxLevel(item.ToItemInfo())))
        )
            is { } prize
        && TryUseItem(prize, 1);

    /// <summary>Empties whatever gives without energy, and starts a chest when none is on its way.</summary>
    private bool TryOpenBoxes()
    {
        var chests = MovableItems.Where(item => item.Data is BoardItemChestSpawner).ToList();
        if (Board.ChargingChestCount == 0 && chests.Find(chest => chest.Entity.ChestState == ChestState.WAITING) is { } locked)
            return !TrySelect(locked) || TapIfVisible("StartUnlockingButton");
        if (MovableItems.FirstOrDefault(item => item.Data is BoardItemPickBox) is { } wishes)
            return TryUseItem(wishes, 1);
        var box = chests.Find(chest => chest.Entity.ChestState == ChestState.CHARGED)
            ?? MovableItems.FirstOrDefault(item =>
                item.Data is BoardItemTaskSupportChest
                    ? HasEnergy
                    : item.Data is BoardItemPerishableSpawner { ChargeSetID: 0 } && !item.UsesEnergy() && !SpawnsMergeItems(item)
            );
        return box != null && (FreeCellCount > 0 ? TryUseItem(box, MaxTapsInARow) : TryFreeCell());
    }

    private bool TrySelect(ItemController item)
    {
        Wait(SecondsToDecide);
        if (CanPlayBoard && Board.SelectedPosition?.Item != item && TryUncover(item))
            Tap(GetScreenPosition(item));
        return CanPlayBoard && Board.SelectedPosition?.Item == item;
    }

    /// <summary>A machine's speech bubble hides the cell above it until something else is selected.</summary>
    private bool TryUncover(ItemController item)
    {
        bool IsInReach(ItemController each) =>
            each.IsOnBoard && Pointer.HitTest(GetScreenPosition(each))?.IsSelfOrDescendantOf(each.Node) == true;
        if (!IsInReach(item) && MovableItems.FirstOrDefault(other => other.Data is BoardItemPlain && IsInReach(other)) is { } harmless)
            Tap(GetScreenPosition(harmless));
        return CanPlayBoard && IsInReach(item);
    }

    private bool TryUseItem(ItemController item, int taps)
    {
        var entity = item.Entity;
        if (!TrySelect(item))
            return true;
        do Tap(GetScreenPosition(item));
        while (--taps > 0 && CanPlayBoard && item.IsOnBoard && item.Entity == entity && FreeCellCount > 0 && CanSpawn(item));
        return true;
    }

    /// <summary>Puts a valuable item that nobody asks for into the bag, or else sells the one that is missed least.</summary>
    private bool TryFreeCell()
    {
        var goods = GetUnneededItems().FindAll(item => item.Data is BoardItemPlain or BoardItemCharge);
        var keepsake = goods.Where(item => !IsNeededFor(item, OpenTasks)).MaxBy(item => item.Entity.Level);
        if (User.Level > 1 && !Board.GetInventoryEntity().IsFull() && keepsake is { Entity.Level: >= 5 })
        {
            Wait(SecondsToDecide);
            Drag(GetScreenPosition(keepsake), game.GetScreenPosition("InventoryButton"));
            return true;
        }
        var cheapest = goods
            .Where(item => item.IsSellable() && (FreeCellCount == 0 || !IsNeededFor(item, _currentTasks)))
            .MinBy(item => (IsNeededFor(item, _currentTasks), item.Entity.Level + (IsNeededFor(item, OpenTasks) ? 2 : 0)));
        if (cheapest == null)
            return false;
        if (TrySelect(cheapest) && TapIfVisible("SellButtonController"))
            LevelLog.CurrentEntry.SoldItemCount++;
        return true;
    }

    /// <summary>Whether an item is a step towards a goal of these tasks, or towards the machine that makes it.</summary>
    private static bool IsNeededFor(ItemController item, IEnumerable<BoardTaskItem> tasks) =>
        tasks
            .SelectMany(GetGoals)
            .Any(goal =>
            {
                if (goal.SetID == item.Entity.SetID)
                    return item.Entity.Level <= goal.Level;
                int spawnerSet = GetSpawnerSetId(goal.SetID),
                    feeder = CurrentGame.ItemChains.GetChildChainSpawnerSetId(spawnerSet);
                return item.Entity.SetID == spawnerSet
                    ? CurrentGame.ItemChains.GetParentChainSpawnerSetId(spawnerSet) != 0
                    : feeder != 0 && feeder != item.Entity.SetID && feeder == GetSpawnerSetId(item.Entity.SetID);
            });

    private bool TryTakeFromInventory()
    {
        var goals = OpenTasks.SelectMany(GetGoals).Where(goal => !MovableItems.Any(item => item.ToItemInfo() == goal)).ToList();
        int index = Board
            .GetInventoryEntity()
            .InventoryItems.FindIndex(item => goals.Exists(goal => goal.SetID == item.SetID && goal.Level >= item.Level));
        if (index < 0)
            return false;
        if (FreeCellCount == 0)
            return TryFreeCell();
        Tap(game.GetScreenPosition("InventoryButton"), SecondsToDecide);
        var cells = PopupManager
            .FindTopLayerPopup<InventoryPopup>()
            ?.CellsParent.Node.Children.Select(cell => cell.GetComponent<InventoryCell>());
        if (cells?.FirstOrDefault(cell => cell?.Index == index) is { } slot)
            Tap(GetScreenPosition(slot.Node));
        return true;
    }
}

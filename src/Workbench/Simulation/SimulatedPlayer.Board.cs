namespace Workbench;

public sealed partial class SimulatedPlayer
{
    /// <summary>So many free cells are kept for spawning.</summary>
    private const int Elbowroom = 3;

    private int FreeCells => Board.FreePositions().Count();

    private IEnumerable<ItemController> Reachable =>
        Board.Items.Where(item => !item.GetCell().CellEntity.IsLocked && !item.Entity.IsBubbledOrBoxed());

    private IEnumerable<ItemController> Loose => Reachable.Where(item => !item.Entity.IsJelly);

    private static IEnumerable<ItemInfo> GoalsOf(BoardTaskItem task) => task.GetTakenItems();

    /// <summary>The loose items, less one for every goal that is met.</summary>
    private List<ItemController> Spare()
    {
        var spare = Loose.ToList();
        var wishes = spare.Where(item => item.Data is BoardItemProgressive).Select(WishOf).ToList();
        foreach (var goal in OpenTasks.SelectMany(GoalsOf).Concat(wishes))
            spare.Remove(spare.Find(item => item.ToItemInfo() == goal)!);
        return spare;
    }

    private bool Merge()
    {
        var (spare, reachable) = (Spare(), Reachable.ToList());
        var pairs =
            from item in Loose
            from target in reachable
            where MergeRules.Judge(item, target) is MergeOutcome.Merge or MergeOutcome.Charge
            where item.Entity.SetID != target.Entity.SetID || (spare.Contains(item) && (target.Entity.IsJelly || spare.Contains(target)))
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, From: PlaceOf(item), To: PlaceOf(target));
        if (pairs.Take(1).ToList() is not [var pair])
            return false;
        Wait(SecondsToFindAPair);
        if (IsAtBoard && Uncover(pair.Item))
            Drag(pair.From, pair.To);
        return true;
    }

    /// <summary>An event's things are merged as far as they go, unless they are in the way.</summary>
    private bool Collect() =>
        Loose.FirstOrDefault(item =>
            item.Data is BoardItemCollectable
            || (item.Data is BoardItemEventCurrency && (FreeCells < Elbowroom || Board.BoardData.IsItemMaxLevel(item.ToItemInfo())))
        )
            is { } prize
        && Use(prize, 1);

    /// <summary>Empties whatever gives without energy, and starts a chest when none is on its way.</summary>
    private bool OpenBoxes()
    {
        var chests = Loose.Where(item => item.Data is BoardItemChestSpawner).ToList();
        if (Board.ChargingChestCount == 0 && chests.Find(chest => chest.Entity.ChestState == ChestState.WAITING) is { } locked)
            return !Select(locked) || TapIfVisible("ChestUnlockButtonView");
        if (Loose.FirstOrDefault(item => item.Data is BoardItemPickBox) is { } wishes)
            return Use(wishes, 1);
        var box = chests.Find(chest => chest.Entity.ChestState == ChestState.CHARGED)
            ?? Loose.FirstOrDefault(item =>
                item.Data is BoardItemTaskSupportChest
                    ? HasEnergy
                    : item.Data is BoardItemPerishableSpawner { ChargeSetID: 0 } && !item.UsesEnergy() && !MakesGoods(item)
            );
        return box != null && (FreeCells > 0 ? Use(box, TapsInARow) : MakeRoom());
    }

    private bool Select(ItemController item)
    {
        Wait(SecondsToDecide);
        if (IsAtBoard && Board.SelectedPosition?.Item != item && Uncover(item))
            Tap(PlaceOf(item));
        return IsAtBoard && Board.SelectedPosition?.Item == item;
    }

    /// <summary>A machine's speech bubble hides the cell above it until something else is selected.</summary>
    private bool Uncover(ItemController item)
    {
        bool IsInReach(ItemController each) => each.IsOnBoard && Pointer.HitTest(PlaceOf(each))?.IsWithin(each.Node) == true;
        if (!IsInReach(item) && Loose.FirstOrDefault(other => other.Data is BoardItemDefault && IsInReach(other)) is { } harmless)
            Tap(PlaceOf(harmless));
        return IsAtBoard && IsInReach(item);
    }

    private bool Use(ItemController item, int taps)
    {
        var entity = item.Entity;
        if (!Select(item))
            return true;
        do Tap(PlaceOf(item));
        while (--taps > 0 && IsAtBoard && item.IsOnBoard && item.Entity == entity && FreeCells > 0 && CanSpawn(item));
        return true;
    }

    /// <summary>Puts a valuable item that nobody asks for into the bag, or else sells the one that is missed least.</summary>
    private bool MakeRoom()
    {
        var goods = Spare().FindAll(item => item.Data is BoardItemDefault or BoardItemCharge);
        var keepsake = goods.Where(item => !LeadsTo(item, OpenTasks)).MaxBy(item => item.Entity.Level);
        if (User.Level > 1 && !Board.GetInventoryEntity().IsFull() && keepsake is { Entity.Level: >= 5 })
        {
            Wait(SecondsToDecide);
            Drag(PlaceOf(keepsake), game.Locate("InventoryButton"));
            return true;
        }
        var cheapest = goods
            .Where(item => item.IsSellable() && (FreeCells == 0 || !LeadsTo(item, _focus)))
            .MinBy(item => (LeadsTo(item, _focus), item.Entity.Level + (LeadsTo(item, OpenTasks) ? 2 : 0)));
        if (cheapest == null)
            return false;
        if (Select(cheapest) && TapIfVisible("SellButtonController"))
            Diary.Page.Sold++;
        return true;
    }

    /// <summary>Whether an item is a step towards a goal of these tasks, or towards the machine that makes it.</summary>
    private static bool LeadsTo(ItemController item, IEnumerable<BoardTaskItem> tasks) =>
        tasks
            .SelectMany(GoalsOf)
            .Any(goal =>
            {
                if (goal.SetID == item.Entity.SetID)
                    return item.Entity.Level <= goal.Level;
                int spawnerSet = SpawnerSetOf(goal.SetID),
                    feeder = CurrentGame.Chains.GetChildChainSpawnerSetId(spawnerSet);
                return item.Entity.SetID == spawnerSet
                    ? CurrentGame.Chains.GetParentChainSpawnerSetId(spawnerSet) != 0
                    : feeder != 0 && feeder != item.Entity.SetID && feeder == SpawnerSetOf(item.Entity.SetID);
            });

    private bool FetchFromBag()
    {
        var goals = OpenTasks.SelectMany(GoalsOf).Where(goal => !Loose.Any(item => item.ToItemInfo() == goal)).ToList();
        int index = Board
            .GetInventoryEntity()
            .InventoryItems.FindIndex(item => goals.Exists(goal => goal.SetID == item.SetID && goal.Level >= item.Level));
        if (index < 0)
            return false;
        if (FreeCells == 0)
            return MakeRoom();
        Tap(game.Locate("InventoryButton"), SecondsToDecide);
        var cells = PopupManager.GetLastActivePopup<InventoryPopup>()?.CellsParent.Node.Children.Select(cell => cell.Get<InventoryCell>());
        if (cells?.FirstOrDefault(cell => cell?.Index == index) is { } slot)
            Tap(PlaceOf(slot.Node));
        return true;
    }
}

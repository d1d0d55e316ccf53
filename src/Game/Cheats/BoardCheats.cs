/*
 * Changes the shown board for testers: it places, removes, charges and drains items, or queues
 * them among the won items above the board. PutItemOnCell fills a chosen cell and
 * ThrowItemToFreeCell a picked one, and both end in SaveAndShowItem, which links the item to its
 * position, shows it and saves. AddToRewardsArea serves the cheats that add whole groups of items,
 * while SpawnExactItem picks between the queue and a free cell by the kind of board. Requests that
 * cannot be met end in a CheatRefusedException, whose message testers see.
 */
namespace RibbonRoom;

public static partial class BoardCheats
{
    /// <summary>
    /// Looks up the shown board on each access and refuses the cheat if there is none. Methods that
    /// need it several times mostly keep it in a local variable.
    /// </summary>
    private static BoardController Board => CurrentGame.ShownBoard ?? throw new CheatRefusedException("No board is loaded");

    /// <inheritdoc cref="PutItemOnCell(ItemInfo, Coordinate, IReadOnlyCollection{string})"/>
    [Cheat("Puts an item such as 11_2 on a cell; State: jelly, boxed, bubbled, charged, full, empty or charging")]
    public static void PutItem(string item, int column, int row, string state = "")
    {
        var states = state.Split(' ', ',', StringSplitOptions.RemoveEmptyEntries);
        PutItemOnCell(ItemKeyConverter.ParseItemInfo(item), new Coordinate(column, row), states);
    }

    /// <summary>Puts an item on a cell, and replaces the item that was there.</summary>
    /// <param name="stateNames">Any of: jelly, boxed, bubbled, charged, full, empty, charging.</param>
    public static ItemController PutItemOnCell(ItemInfo itemInfo, Coordinate cell, IReadOnlyCollection<string> stateNames)
    {
        var board = Board;
        // The item and the cell are both checked before the old item is removed, so a refusal
        // leaves the cell as it was.
        if (board.FindItemData(itemInfo.SetID, itemInfo.Level) == null)
            throw new CheatRefusedException("Invalid item id or set");
        var position = board.Grid.GetBoardPosition(cell) ?? throw new CheatRefusedException("There is no such cell");
        var entity = CreateItemEntity(itemInfo, cell, stateNames);
        // The old item must go first, because SaveAndShowItem links the new one to the same saved
        // position.
        if (position.Item != null)
            board.Placer.RemoveItemAt(cell);
        var placed = SaveAndShowItem(entity, position, ItemOrigin.Loaded);
        // Scripts call this between two frames, and can then tap a done button at once.
        CurrentGame.TaskStrip?.CustomerTaskController.UpdateTaskCards(TaskStripSortTiming.WhenFree);
        // These states need the shown item's charging and parts, so they come last. Jelly, boxed
        // and bubbled were already set on the entity before it was shown.
        ApplyItemStates(placed, stateNames);
        return placed;
    }

    /// <summary>Throws an item to a free cell, like an item that the player has won. Returns null if the board is full.</summary>
    public static ItemController? ThrowItemToFreeCell(ItemEntity item)
    {
        var grid = Board.Grid;
        // A full board yields no free position, and the result is then null with nothing saved.
        // Callers must check for this or rule it out beforehand.
        return grid.PickFreePosition() is { } free ? SaveAndShowItem(item, grid.GetBoardPosition(free.Index)!, ItemOrigin.Won) : null;
    }

    /// <summary>
    /// The order matters: the start state is set first, then the item is linked to the saved
    /// position. ShowSavedItem receives only the position, so it depends on that link. The save
    /// comes last and includes the result.
    /// </summary>
    private static ItemController SaveAndShowItem(ItemEntity item, BoardPosition position, ItemOrigin origin)
    {
        var board = Board;
        ItemStartState.Initialize(item, board.BoardData);
        BoardPositionEntity.SetItems((position.SavedPosition, item));
        var shownItem = board.Placer.ShowSavedItem(position, origin)!;
        board.SavePlayerData();
        return shownItem;
    }

    /// <summary>
    /// Sets only the states that are stored on the entity itself; ApplyItemStates handles the
    /// remaining names after the item is shown.
    /// </summary>
    private static ItemEntity CreateItemEntity(ItemInfo itemInfo, Coordinate cell, IReadOnlyCollection<string> stateNames)
    {
        var entity = ItemEntityFactory.Create(itemInfo, "extra", cell);
        entity.IsJelly = stateNames.Contains("jelly");
        entity.IsBoxed = stateNames.Contains("boxed");
        // The bubble's end time is 60,000 milliseconds, or one minute, from now.
        if (stateNames.Contains("bubbled"))
            entity.PutInBubble(DateUtils.GetCurrentUnixMilliseconds() + 60_000, "random");
        return entity;
    }

    [Cheat("Puts the items for the first task that cannot be completed yet on free cells")]
    public static void Stock()
    {
        var task = Board.SavedBoard.Tasks.ActiveTasks.Find(task => !task.CanBeCompleted(Board.SavedBoard))
            ?? throw new CheatRefusedException("No task is open");
        var requiredItems = task.GetRequiredItems();
        // Counting the cells first avoids a half-stocked board: three required items and two free
        // cells are refused before anything is placed.
        if (Board.Grid.GetFreeCells().Count < requiredItems.Count)
            throw new CheatRefusedException("The board is full");
        // The free cells are read again for each item, because the item just placed has taken the
        // first one.
        foreach (var item in requiredItems)
            PutItemOnCell(item, Board.Grid.GetFreeCells()[0].BoardIndex, []);
    }

    /// <summary>
    /// With spawners set to true, the condition holds for each item. With false, it holds only for
    /// items that are not spawners.
    /// </summary>
    [Cheat("Removes all items from the board; Spawners: also removes spawners")]
    public static void ClearBoard(bool spawners = true) => Board.Placer.RemoveItemsWhere(item => spawners || !item.IsSpawner());

    [Cheat("Removes the selected item from the board")]
    public static void ClearSelectedItem()
    {
        // The pattern fails both when nothing is selected and when the selected position is empty.
        if (Board.Selection.SelectedPosition?.Item is not { } item)
            throw new CheatRefusedException("No item is selected");
        Board.Placer.RemoveItem(item);
    }

    [Cheat("Empties the inventory, but keeps its spawners")]
    public static void EmptyBag()
    {
        Board.SavedBoard.Inventory.ClearItems();
        // Saving and raising come after the clearing, so that the save and the listeners get the
        // emptied inventory.
        EventRaiser.SaveAndRaiseInventoryUpdated();
    }

    [Cheat("Sets the remaining items of every spawner on the board to one")]
    public static void DrainSpawners()
    {
        foreach (var item in Board.Items)
            LeaveOneItemInSpawner(item);
        // One save after the loop covers all changed spawners, since LeaveOneItemInSpawner does
        // not save.
        Board.SavePlayerData();
    }

    [Cheat("Sets the remaining items of the selected spawner to one")]
    public static void DrainSelectedSpawner()
    {
        if (Board.Selection.SelectedPosition?.Item is not { Data: TapSpawnerBoardItem } spawner)
            throw new CheatRefusedException("No spawner is selected");
        LeaveOneItemInSpawner(spawner);
        Board.SavePlayerData();
    }

    private static void LeaveOneItemInSpawner(ItemController item)
    {
        // A spawner without capacity is skipped, so draining never refills it to one. Items that
        // are not tap spawners are skipped too.
        if (item.Data is not TapSpawnerBoardItem || item.Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return;
        // The call takes a difference, not a target: a capacity of 7 gives 1 - 7 = -6, and a
        // capacity of 1 gives 0.
        item.Charging.ChangeSpawnerCapacity(1 - item.Entity.CurrentCapacity, "cheat");
        item.Charging.SetSpawnerState(SpawnerState.SMALL_CAPACITY);
    }

    /// <summary>
    /// A name whose item type does not match is ignored without an error. Several names can apply
    /// to one item, and they are handled in the order of the code, not of the input.
    /// </summary>
    private static void ApplyItemStates(ItemController item, IReadOnlyCollection<string> stateNames)
    {
        var entity = item.Entity;
        if (stateNames.Contains("charged"))
        {
            item.Charging.SkipCharging();
            item.Board.SavePlayerData();
        }
        if (item.Data is PerishableSpawnerBoardItem machine)
        {
            if (stateNames.Contains("full"))
                entity.CurrentCapacity = machine.Config.ChargedCapacity;
            // The bar is brought in line with the capacity even without "full". Items that have no
            // such bar are left alone.
            item.Parts.Find<ItemProgressBarView>()?.AnimateToProgress((int)entity.CurrentCapacity);
        }
        if (stateNames.Contains("charging") && item.Data is ChestBoardItem)
        {
            item.Charging.SetChestState(ChestState.CHARGING);
        }
        if (stateNames.Contains("empty") && item.Data is RechargingSpawnerBoardItem)
        {
            entity.CurrentCapacity = 0;
            item.Charging.StartCharging();
            // The state is set after StartCharging, so NO_CAPACITY is what remains.
            // LeaveOneItemInSpawner skips a spawner in this state.
            item.Charging.SetSpawnerState(SpawnerState.NO_CAPACITY);
        }
    }

    [Cheat("Adds one item of every level of a set to the items above the board")]
    public static void SpawnSet(int itemSet, int spawnItemCount = 1)
    {
        var items = Board.BoardData.FindItems(itemSet) ?? throw new CheatRefusedException("Invalid item id or set");
        // Each pass adds the whole set: 8 levels and a count of 2 give 16 items. A count of zero
        // or less adds nothing.
        for (var i = 0; i < spawnItemCount; i++)
            AddToRewardsArea(items);
    }

    [Cheat(
        "Adds what open tasks still need to the items above the board; TaskNo: 1 for the first task, 0 for all, any other number for a random one"
    )]
    public static void SpawnActiveTaskItem(int taskNo = 0)
    {
        var board = Board;
        var tasks = board.SavedBoard.Tasks.ActiveTasks;
        if (tasks.Count == 0)
            throw new CheatRefusedException("No task found with the given id.");
        // With 3 tasks, both -1 and 7 lead to PickInRange(1, 4). Its upper bound has to be
        // exclusive, because the result minus one is used as an index into the list.
        if (taskNo < 0 || taskNo > tasks.Count)
            taskNo = Rng.PickInRange(1, tasks.Count + 1);
        var chosenTasks = taskNo == 0 ? tasks : [tasks[taskNo - 1]];
        // Tasks that can already be completed are left out, so choosing such a task adds nothing
        // and raises no error.
        var requiredItems = chosenTasks.Where(task => !task.CanBeCompleted(board.SavedBoard)).SelectMany(task => task.GetRequiredItems());
        AddToRewardsArea(requiredItems.Select(item => board.FindItemData(item.SetID, item.Level)));
    }

    [Cheat("Puts an item in a bubble on a free cell")]
    public static void SpawnBubbleItem(int itemSet, int itemLevel)
    {
        var board = Board;
        var data = board.FindItemData(itemSet, itemLevel);
        if (data == null || !data.CanMoveFromRewardsAreaToBoard())
            throw new CheatRefusedException("SpawnBubbleItem item data is null or not spawnable from reward area");
        // A bubble time below one second counts as a board without bubbles.
        if (board.BoardData.BubblesConfig.BubbleTimeSeconds < 1)
            throw new CheatRefusedException("This board has no bubbles");
        if (board.Grid.IsFull())
            throw new CheatRefusedException("The board is full");
        var bubble = ItemEntityFactory.CreateBubbledItem(
            data.ToItemInfo().ToSavedItem(),
            PlayerCheats.CheatReasonForAnalytics,
            board.BoardData.BubblesConfig
        );
        // The result can be ignored, because a full board was refused above.
        ThrowItemToFreeCell(bubble);
    }

    [Cheat("Puts an item in a bubble on the board that becomes an item for an open task after one merge")]
    public static void SpawnBubbleForTask()
    {
        // The tasks are put in random order, and each offers its first goal above level 1. Tasks
        // without such a goal give null and are passed over.
        var goal = Board
            .SavedBoard.Tasks.ActiveTasks.OrderBy(_ => Rng.NextFloat)
            .Select(task => task.SplitIntoSingleItemGoals().Find(goal => goal.ItemLevel > 1))
            .FirstOrDefault(goal => goal != null);
        if (goal == null)
            throw new CheatRefusedException("Any available goal is found");
        // A goal of level 5 gives a bubble of level 4, which one merge raises to 5. Level 1 goals
        // are excluded above because they would need level 0.
        SpawnBubbleItem(goal.ItemSet, goal.ItemLevel - 1);
    }

    [Cheat("Adds every existing item to the items above the board")]
    public static void SpawnAllItems() =>
        AddToRewardsArea(Board.BoardData.GetAllItems().Where(item => !Board.IsEventBoard || item is not CollectableBoardItem));

    [Cheat("Adds every spawner to the items above the board")]
    public static void SpawnAllSpawners() => AddToRewardsArea(Board.BoardData.FindItems([typeof(RechargingSpawnerBoardItem)]));

    [Cheat("Adds every chest, bag and pick box to the items above the board")]
    public static void SpawnAllChest() =>
        AddToRewardsArea(Board.BoardData.FindItems([typeof(PerishableSpawnerBoardItem), typeof(ChestBoardItem), typeof(PickBoxBoardItem)]));

    /// <summary>
    /// Puts items among the won items of the board's event, or of the player if the board has no
    /// event. Entries that are null, such as unknown items from FindItemData, are dropped silently.
    /// </summary>
    private static void AddToRewardsArea(IEnumerable<BoardItemData?> items)
    {
        var board = Board;
        // The list is built completely before the first item is added, so a lazy query is not
        // evaluated while the save changes.
        var savedItems = items.OfType<BoardItemData>().Select(item => item.ToItemInfo().ToSavedItem()).ToList();
        foreach (var item in savedItems)
        {
            if (board.EventEntity != null)
                board.EventEntity.AddWonItem(board.BoardData, item.SetID, item.Level, "");
            else
                CurrentGame.Player!.User.AddWonItem(item.SetID, item.Level, "", keepsExactSet: true);
        }
        EventRaiser.RequestRewardsAreaUpdate();
        board.SavePlayerData();
    }

    [Cheat("Adds an item to the items above the board, or to a free cell on the board of an event")]
    public static void SpawnItem(int itemSet, int itemLevel, int spawnItemCount = 1)
    {
        var board = Board;
        // Only event boards need free cells here, one for each item. Asking for 3 items with 2
        // free cells is refused before the first is placed.
        if (board.IsEventBoard && board.Grid.GetFreeCells().Count < spawnItemCount)
            throw new CheatRefusedException("The board is full");
        for (var i = 0; i < spawnItemCount; i++)
            SpawnExactItem(new ItemInfo(itemSet, itemLevel).ToSavedItem());
    }

    /// <summary>Gives the player exactly this item, even if a newer item set has replaced its set.</summary>
    internal static void SpawnExactItem(ItemInfo itemInfo)
    {
        var board = Board;
        if (board.FindItemData(itemInfo.SetID, itemInfo.Level) == null)
            throw new CheatRefusedException("Invalid item id or set");
        // On an event board the item lands directly on a free cell, unlike in AddToRewardsArea,
        // which adds to the event's won items. On other boards it joins the player's won items and
        // needs no cell.
        if (board.IsEventBoard)
        {
            if (ThrowItemToFreeCell(ItemEntityFactory.Create(itemInfo, PlayerCheats.CheatReasonForAnalytics)) == null)
                throw new CheatRefusedException("The board is full");
        }
        else
            CurrentGame.Player!.User.AddWonItem(itemInfo.SetID, itemInfo.Level, PlayerCheats.CheatReasonForAnalytics, keepsExactSet: true);
        EventRaiser.RequestRewardsAreaUpdate();
        board.SavePlayerData();
    }
}

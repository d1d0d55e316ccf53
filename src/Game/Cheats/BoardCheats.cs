namespace RibbonRoom;

public static partial class BoardCheats
{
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
        if (board.FindItemData(itemInfo.SetID, itemInfo.Level) == null)
            throw new CheatRefusedException("Invalid item id or set");
        var entity = CreateItemEntity(itemInfo, cell, stateNames);
        if (board.GetPosition(cell)?.Item != null)
            board.RemoveItemAt(cell);
        var placed = board.AddItem(entity, ItemOrigin.Loaded) ?? throw new CheatRefusedException("There is no such cell");
        board.SavePlayerData();
        EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
        ApplyItemStates(placed, stateNames);
        return placed;
    }

    private static ItemEntity CreateItemEntity(ItemInfo itemInfo, Coordinate cell, IReadOnlyCollection<string> stateNames)
    {
        var entity = ItemEntityFactory.Create(itemInfo, "extra", cell);
        entity.IsJelly = stateNames.Contains("jelly");
        entity.IsBoxed = stateNames.Contains("boxed");
        if (stateNames.Contains("bubbled"))
            entity.PutInBubble(DateUtils.GetCurrentUnixMilliseconds() + 60_000, "random");
        return entity;
    }

    [Cheat("Puts the items for the first task that cannot be completed yet on free cells")]
    public static void Stock()
    {
        var task = Board.SavedTasks.ActiveTasks.Find(task => !Board.IsTaskCompletable(task))
            ?? throw new CheatRefusedException("No task is open");
        var requiredItems = task.GetRequiredItems();
        if (Board.GetFreeCells().Count < requiredItems.Count)
            throw new CheatRefusedException("The board is full");
        foreach (var item in requiredItems)
            PutItemOnCell(item, Board.GetFreeCells()[0].BoardIndex, []);
    }

    [Cheat("Removes all items from the board; Spawners: also removes spawners")]
    public static void ClearBoard(bool spawners = true) => Board.RemoveItemsWhere(item => spawners || !item.IsSpawner());

    [Cheat("Removes the selected item from the board")]
    public static void ClearSelectedItem()
    {
        if (Board.SelectedPosition?.Item is not { } item)
            throw new CheatRefusedException("No item is selected");
        Board.RemoveItem(item);
    }

    [Cheat("Empties the inventory, but keeps its spawners")]
    public static void EmptyBag()
    {
        Board.GetInventoryEntity().ClearItems();
        EventBusRaiser.SaveAndRaiseInventoryUpdated();
    }

    [Cheat("Sets the remaining items of every spawner on the board to one")]
    public static void DrainSpawners()
    {
        foreach (var item in Board.Items)
            LeaveOneItemInSpawner(item);
        Board.SavePlayerData();
    }

    [Cheat("Sets the remaining items of the selected spawner to one")]
    public static void DrainSelectedSpawner()
    {
        if (Board.SelectedPosition?.Item is not { Data: TapSpawnerBoardItem } spawner)
            throw new CheatRefusedException("No spawner is selected");
        LeaveOneItemInSpawner(spawner);
        Board.SavePlayerData();
    }

    private static void LeaveOneItemInSpawner(ItemController item)
    {
        if (item.Data is not TapSpawnerBoardItem || item.Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return;
        item.ChangeSpawnerCapacity(1 - item.Entity.CurrentCapacity, "cheat");
        item.SetSpawnerState(SpawnerState.SMALL_CAPACITY);
    }

    private static void ApplyItemStates(ItemController item, IReadOnlyCollection<string> stateNames)
    {
        var entity = item.Entity;
        if (stateNames.Contains("charged"))
        {
            item.SkipCharging();
            item.Board.SavePlayerData();
        }
        if (item.Data is PerishableSpawnerBoardItem machine)
        {
            if (stateNames.Contains("full"))
                entity.CurrentCapacity = machine.Config.ChargedCapacity;
            item.AnimateProgressBar((int)entity.CurrentCapacity);
        }
        if (stateNames.Contains("charging") && item.Data is ChestBoardItem)
        {
            item.SetChestState(ChestState.CHARGING);
            item.Board.UpdateUnopenedChestMarks();
        }
        if (stateNames.Contains("empty") && item.Data is RechargingSpawnerBoardItem)
        {
            entity.CurrentCapacity = 0;
            item.StartCharging();
            item.SetSpawnerState(SpawnerState.NO_CAPACITY);
        }
    }
}

namespace VevazAzovaz.Cheats;

/// <summary>Puts items where a tester wants them.</summary>
public static partial class BoardCheats
{
    private static BoardController Board => Live.ShownBoard ?? throw new CheatRefusedException("No board is loaded");

    [Cheat("Lays an item among the won ones; on an event's board on a free cell")]
    public static void SpawnItem(int itemSet, int itemLevel, int spawnItemCount = 1)
    {
        var board = Board;
        var kind = new ItemInfo(board.IsEventBoard ? itemSet : Live.Chains.GetCurrentIDFromSetID(itemSet), itemLevel);
        var data = board.FindItemData(kind.SetID, kind.Level) ?? throw new CheatRefusedException("Invalid item id or set");
        if (board.IsEventBoard && board.GetAvailableCells().Count < spawnItemCount)
            throw new CheatRefusedException("The board is full");
        for (var i = 0; i < spawnItemCount; i++)
            if (board.IsEventBoard)
                board.SpawnAtRandomPosition(ItemEntityFactory.GetFromDP(kind), data, true, null, true, false, null);
            else
                Live.Player!.User.ChangeActiveRewards(kind.SetID, kind.Level, PlayerCheats.Trigger, ignoreArchiveLogic: true);
        EventBusRaiser.RewardAreaUIUpdate();
        board.Save();
    }

    /// <inheritdoc cref="Put(ItemInfo, Coordinate, IReadOnlyCollection{string})"/>
    [Cheat("Lays an item such as 11_2 on a cell; State: jelly, boxed, bubbled, charged, full, empty or charging")]
    public static void PutItem(string item, int column, int row, string state = "")
    {
        if (StringUtils.ParseSetIDAndLevelItemInfo(item) is var kind && Board.FindItemData(kind.SetID, kind.Level) == null)
            throw new CheatRefusedException("Invalid item id or set");
        Put(kind, new Coordinate(column, row), state.Split(' ', ',', StringSplitOptions.RemoveEmptyEntries));
    }

    /// <summary>Lays an item on a cell, in place of what was there.</summary>
    /// <param name="states">Any of jelly, boxed, bubbled, charged, full, empty and charging.</param>
    public static ItemController Put(ItemInfo kind, Coordinate cell, IReadOnlyCollection<string> states)
    {
        var board = Board;
        var entity = ItemEntityFactory.GetFromExtra(kind, cell);
        (entity.IsJelly, entity.IsBoxed) = (states.Contains("jelly"), states.Contains("boxed"));
        if (states.Contains("bubbled"))
            entity.SetBubbleData(true, DateUtils.CurrentMillisecond() + 60_000, "random");
        if (board.GetPosition(cell)?.Item != null)
            board.DestroyItem(cell, false, true);
        var placed = board.SpawnItem(board.FindItemData(kind.SetID, kind.Level)!, entity, Coordinate.empty, isCapacityUpdated: false);
        board.SetItemOnBoard(cell, placed, skipCellCheck: true, saveBoard: true, onInitialize: true);
        EventBusRaiser.BoardItemStatusChange(true);
        SetSpawnerState(placed, states);
        return placed;
    }

    [Cheat("Lays what the first open task wants on free cells")]
    public static void Stock()
    {
        var goals = Board.BoardTask.ActiveTasks.FirstOrDefault()?.GetGoals() ?? throw new CheatRefusedException("No task is open");
        if (Board.GetAvailableCells().Count < goals.Count)
            throw new CheatRefusedException("The board is full");
        foreach (var goal in goals)
            Put(new(goal.ItemSet, goal.ItemLevel), Board.GetAvailableCells()[0].BoardIndex, []);
    }

    private static void SetSpawnerState(ItemController item, IReadOnlyCollection<string> states)
    {
        var entity = item.Entity;
        if (states.Contains("charged"))
            item.SkipChargingState(false, true, false);
        if (states.Contains("full"))
            entity.CurrentCapacity = DezovRules.CapacityOf((BoardItemPerishableSpawner)item.Data);
        if (item.Data is BoardItemPerishableSpawner)
            item.SetBarFillAmount((int)entity.CurrentCapacity);
        if (states.Contains("charging"))
            entity.SetChestState(item, ChestState.CHARGING, (BoardItemChestSpawner)item.Data);
        if (states.Contains("empty") && item.Data is BoardItemSpawnerData spawner)
        {
            entity.CurrentCapacity = 0;
            entity.CalculateNextChargingTime(spawner);
            entity.SetSpawnerState(item, spawner, SpawnerState.NO_CAPACITY);
        }
    }
}

namespace RibbonRoom;

// An event's currency: items of its own on the board, and points on tasks that bring them.
public abstract partial class RecurringEventHandlerBase
{
    public IEnumerable<KeyValuePair<int, int>> BoardTaskEventPointEconomy => Config.BoardTaskEventPointEconomy;

    /// <summary>Exchanges what is left of a currency of the event's own, once. The payment is still to be shown.</summary>
    public virtual CurrencyConversion? ConvertEventCurrency() => null;

    /// <summary>How many pieces fly from an item that is cashed in.</summary>
    public int GetCurrencyCreationRewardPerLevel(int level)
    {
        var pieces = RecurringEventContent.Shared.CurrencyCreationRewardPerLevel;
        return pieces[Math.Min(level, pieces.Count) - 1];
    }

    /// <summary>Takes every item of the set from the player, and tells how many points they were worth.</summary>
    protected int ConvertCurrenciesToPoints(int setID)
    {
        if (this is not IBoardItemCurrencyHandler currency)
            return 0;
        var onBoard = boardEntity.Positions.FindAll(position => position.Item?.SetID == setID);
        var levels = User
            .ActiveRewards.Where(reward => reward.SetID == setID)
            .Select(reward => reward.Level)
            .Concat(boardEntity.Inventory.InventoryItems.Where(item => item.SetID == setID).Select(item => item.Level))
            .Concat(onBoard.Select(position => position.Item!.Level));
        var points = levels.Sum(currency.GetCurrencyProgressPerLevel);

        // All of this and the points that follow go into one save.
        if (boardEntity.RemoveFromRewardsAndInventory(setID) > 0)
        {
            EventBusRaiser.RewardAreaUIUpdate();
            EventBusRaiser.InventoryUpdated();
        }
        if (onBoard.Count > 0)
            CurrentGame.ShownBoard?.Sweep(item => item.Entity.SetID == setID);
        onBoard.ForEach(position => position.Clear());
        return points;
    }

    /// <summary>Lays so many items of level 1 among the won ones.</summary>
    protected void AddBoardItemCurrencyToActiveRewards(int setID, int points)
    {
        // Each is reported on its own.
        for (int i = 0; i < points; i++)
            User.Win(setID, 1, GetMainRewardTrigger(), featureID: ID);
        SaveBoard();
    }

    /// <summary>While the turn runs, tasks promise its points, if it has any to give for them.</summary>
    private void AddEventPointsToActiveTasks()
    {
        if (this is not IEventPointsOnBoardTaskHandler handler)
            return;
        handler.TryAddEventPointsToActiveTasks(boardEntity.BoardTask.ActiveTasks);
        EventBus<TaskEvent.PayChanged>.Raise(new());
    }

    private void RemoveEventPointsFromActiveTasks()
    {
        if (this is not IEventPointsOnBoardTaskHandler)
            return;
        boardEntity.BoardTask.ActiveTasks?.ForEach(task => task.FeatureExtraTaskInfo?.RemoveExtraTaskItem(ID));
        EventBus<TaskEvent.PayChanged>.Raise(new());
    }

    protected void AddCurrencyItemCollectionElements(params IEnumerable<BoardItemSetData> sets) =>
        ItemCollectionHandler.Current?.CreateItemCollectionItems(sets);
}

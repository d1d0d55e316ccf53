namespace RibbonRoom;

// An event's currency: items of its own on the board, and points on tasks that bring them.
public abstract partial class RecurringEventHandlerBase
{
    public IEnumerable<KeyValuePair<int, int>> PointsByMaxCoinReward => Config.BoardTaskEventPointEconomy;

    /// <summary>Exchanges what is left of a currency of the event's own, once. The payment is still to be shown.</summary>
    public virtual CurrencyConversion? ConvertEventCurrency() => null;

    /// <summary>How many pieces fly from an item that is cashed in.</summary>
    public int GetFlyingPieceCount(int itemLevel)
    {
        var pieces = RecurringEventContentReader.SharedConfig.CurrencyCreationRewardPerLevel;
        return pieces[Math.Min(itemLevel, pieces.Count) - 1];
    }

    /// <summary>Takes every item of the set from the player, and tells how many points they were worth.</summary>
    protected int ExchangeCurrencyItemsForPoints(int setID)
    {
        if (this is not IItemCurrencyHandler currency)
            return 0;
        var levelsInRewards = User.ActiveRewards.Where(reward => reward.SetID == setID).Select(reward => reward.Level);
        var levelsInInventory = boardEntity.Inventory.InventoryItems.Where(item => item.SetID == setID).Select(item => item.Level);
        var positionsOnBoard = boardEntity.Positions.FindAll(position => position.Item?.SetID == setID);
        var levelsOnBoard = positionsOnBoard.Select(position => position.Item!.Level);
        var points = levelsInRewards.Concat(levelsInInventory).Concat(levelsOnBoard).Sum(currency.GetPointsOfCurrencyItem);

        // All of this and the points that follow go into one save.
        var removedCount = boardEntity.RemoveFromRewardsAndInventory(setID);
        if (removedCount > 0)
        {
            EventBusRaiser.RaiseUpdateRewardsArea();
            EventBusRaiser.SaveAndRaiseInventoryUpdated();
        }
        if (positionsOnBoard.Count > 0)
            CurrentGame.ShownBoard?.DestroyItems(item => item.Entity.SetID == setID);
        positionsOnBoard.ForEach(position => position.Clear());
        return points;
    }

    /// <summary>Lays so many items of level 1 among the won ones.</summary>
    protected void AddCurrencyItemsToActiveRewards(int setID, int itemCount)
    {
        // Each is reported on its own.
        for (int i = 0; i < itemCount; i++)
            User.AddWonItem(setID, 1, GetStepRewardReason(), featureID: ID);
        SaveBoard();
    }

    /// <summary>While the turn runs, tasks promise its points, if it has any to give for them.</summary>
    private void AddEventPointsToActiveTasks()
    {
        if (this is not ITaskEventPointsHandler handler)
            return;
        handler.AddMissingPointsToTasks(boardEntity.BoardTask.ActiveTasks);
        EventBus<TaskEvents.TaskRewardsChanged>.Raise(new());
    }

    private void RemoveEventPointsFromActiveTasks()
    {
        if (this is not ITaskEventPointsHandler)
            return;
        boardEntity.BoardTask.ActiveTasks?.ForEach(task => task.FeatureExtraTaskInfo?.RemovePoints(ID));
        EventBus<TaskEvents.TaskRewardsChanged>.Raise(new());
    }

    protected void AddSetsToItemCollection(params IEnumerable<BoardItemSetData> sets) => ItemCollectionHandler.Current?.AddItems(sets);
}

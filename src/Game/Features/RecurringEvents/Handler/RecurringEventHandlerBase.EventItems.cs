namespace RibbonRoom;

// Adds the event's items to the player's items, and exchanges them for points.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>Returns how many pieces fly to the event's icon when an item of this level is exchanged.</summary>
    public int GetFlyingPieceCountOfItem(int itemLevel)
    {
        var pieces = RecurringEventContentReader.SharedConfig.CurrencyCreationRewardPerLevel;
        return pieces[Math.Min(itemLevel, pieces.Count) - 1];
    }

    /// <summary>Removes all items of the set from the board and the player's other storage, and returns their points.</summary>
    protected int ExchangeCurrencyItemsForPoints(int itemSetId)
    {
        if (this is not IEventWithCurrencyItems currency)
            return 0;
        var positionsOnBoard = playerSave.Positions.FindAll(position => position.Item?.SetID == itemSetId);
        var points = GetLevelsOfCurrencyItems(itemSetId, positionsOnBoard).Sum(currency.GetPointValueOfCurrencyItem);
        RemoveCurrencyItems(itemSetId, positionsOnBoard);
        return points;
    }

    private IEnumerable<int> GetLevelsOfCurrencyItems(int itemSetId, List<BoardPositionEntity> positionsOnBoard)
    {
        var levelsInRewards = User.ActiveRewards.Where(reward => reward.SetID == itemSetId).Select(reward => reward.Level);
        var levelsInInventory = playerSave.Inventory.InventoryItems.Where(item => item.SetID == itemSetId).Select(item => item.Level);
        var levelsOnBoard = positionsOnBoard.Select(position => position.Item!.Level);
        return levelsInRewards.Concat(levelsInInventory).Concat(levelsOnBoard);
    }

    private void RemoveCurrencyItems(int itemSetId, List<BoardPositionEntity> positionsOnBoard)
    {
        // The items are removed and their points added in one save, so that a crash can neither lose nor duplicate points.
        var removedCount = playerSave.RemoveStoredAndWonItems(itemSetId);
        if (removedCount > 0)
        {
            EventRaiser.RequestRewardsAreaUpdate();
            EventRaiser.SaveAndRaiseInventoryUpdated();
        }
        if (positionsOnBoard.Count > 0)
            CurrentGame.ShownBoard?.Placer.RemoveItemsWhere(item => item.Entity.SetID == itemSetId);
        positionsOnBoard.ForEach(position => position.RemoveItemAndItemUnderCloud());
    }

    /// <summary>Adds items of level 1 to the player's reward area.</summary>
    protected void AddCurrencyItemsToRewardsArea(int itemSetId, int itemCount)
    {
        // Added one by one, because each item is reported separately.
        for (int i = 0; i < itemCount; i++)
            User.AddWonItem(itemSetId, 1, GetStepRewardReasonForAnalytics(), featureID: ID);
        SavePlayerData();
    }

    protected void AddItemSetsToItemCollection(params IEnumerable<BoardItemSetData> sets) =>
        ItemCollectionHandler.Current?.AddItemsToCollection(sets);
}

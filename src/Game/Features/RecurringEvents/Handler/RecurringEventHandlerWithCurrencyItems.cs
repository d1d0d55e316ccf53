namespace RibbonRoom;

/// <summary>An event whose points come from items on the board. The player exchanges an item for points with a double tap.</summary>
public abstract class RecurringEventHandlerWithCurrencyItems<T>(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandler<T>(playerSave, config),
        IEventWithCurrencyItems,
        IEventWithItemFlight,
        IFeatureWithItemSets
    where T : RecurringEventContentBase
{
    private const string ItemClaimReasonForAnalytics = "board_claim";

    private bool _hasReportedRemainingItems;

    /// <summary>True if the event reports the points for remaining items at its end even if there were no such items (0 points).</summary>
    protected virtual bool ShouldReportZeroPointsAtEnd => false;

    public int GetCurrencyItemSetId() => Content.CurrencySet;

    public BoardItemSetData GetCurrencyItemSet() => Content.BoardItemDictionary[Content.CurrencySet];

    /// <summary>
    /// Returns the points for an item of this level. Levels above the highest configured one give the same points as that one. Without
    /// configured levels, the result is 0.
    /// </summary>
    public int GetPointValueOfCurrencyItem(int itemLevel) =>
        Config.CurrencyRewardEconomy.ElementAtOrDefault(Math.Min(itemLevel, Config.CurrencyRewardEconomy.Count) - 1);

    public string GetItemFlightViewName() => Content.CurrencyController;

    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    public List<BoardItemData> GetItemsOfSet(int itemSetId) => Content.BoardItemDictionary.GetValueOrDefault(itemSetId)?.Items ?? [];

    public void AddItemsToItemCollection() => ItemCollectionHandler.Current?.AddItemsToCollection([GetCurrencyItemSet()]);

    public void OnCurrencyItemClicked(ItemEntity item) => AddAndReportEventPoints(GetPointValueOfCurrencyItem(item.Level));

    protected override void OnInitialized() => AddItemsToItemCollection();

    protected override void OnEventFinished(EventEndReason endReason) => _hasReportedRemainingItems = false;

    /// <summary>When the event ends, exchanges the remaining items for points.</summary>
    protected override void ExchangeRemainingItemsForPoints()
    {
        var points = ExchangeCurrencyItemsForPoints(GetCurrencyItemSetId());
        var mustReportZeroPoints = ShouldReportZeroPointsAtEnd && !_hasReportedRemainingItems;
        if (points > 0 || mustReportZeroPoints)
            AddAndReportEventPoints(points);
        SaveChanges.RunWhenComplete(() => _hasReportedRemainingItems = true);
    }

    private void AddAndReportEventPoints(int points)
    {
        AddEventPoints(points);
        ReportGainedPoints(points, ItemClaimReasonForAnalytics);
    }

    /// <summary>Removes all items of the set from the board and the player's other storage, and returns their points.</summary>
    private int ExchangeCurrencyItemsForPoints(int itemSetId)
    {
        var positionsOnBoard = playerSave.Positions.FindAll(position => position.Item?.SetID == itemSetId);
        var points = GetLevelsOfCurrencyItems(itemSetId, positionsOnBoard).Sum(GetPointValueOfCurrencyItem);
        RemoveCurrencyItems(itemSetId, positionsOnBoard);
        return points;
    }

    private IEnumerable<int> GetLevelsOfCurrencyItems(int itemSetId, List<BoardPositionEntity> positionsOnBoard)
    {
        var levelsInRewards = playerSave.User.ActiveRewards.Where(reward => reward.SetID == itemSetId).Select(reward => reward.Level);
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
            CurrentGame.ShownBoard?.RemoveItemsOfSet(itemSetId);
        positionsOnBoard.ForEach(position => position.RemoveItemAndItemUnderCloud());
    }
}

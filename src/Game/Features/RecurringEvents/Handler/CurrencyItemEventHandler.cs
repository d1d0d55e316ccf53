namespace RibbonRoom;

/// <summary>
/// An event whose points are items on the board. Merging makes them worth more, and a double tap exchanges them for points.
/// </summary>
public abstract class CurrencyItemEventHandler<T>(PlayerSave playerSave, RecurringEventConfigItem config)
    : RecurringEventHandler<T>(playerSave, config),
        IEventWithCurrencyItems,
        ICurrencyFlightHandler,
        IFeatureWithItemSets
    where T : RecurringEventContentBase
{
    private const string ItemClaimedOnBoardReason = "board_claim";

    private bool _hasReportedRemainingItems;

    /// <summary>True if the event reports its remaining items once at its end, even if there are none.</summary>
    protected virtual bool ShouldReportZeroRemainingItems => false;

    public int GetCurrencyItemSetId() => Content.CurrencySet;

    public BoardItemSetData GetCurrencyItemSet() => Content.BoardItemDictionary[Content.CurrencySet];

    /// <summary>
    /// Returns the points for an item. Levels above the configured ones count as the highest, and without configured levels there are no
    /// points.
    /// </summary>
    public int GetPointsOfCurrencyItem(int itemLevel) =>
        Config.CurrencyRewardEconomy.ElementAtOrDefault(Math.Min(itemLevel, Config.CurrencyRewardEconomy.Count) - 1);

    public string GetCurrencyFlightViewName() => Content.CurrencyController;

    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    public List<BoardItemData> GetItemsOfSet(int setID) => Content.BoardItemDictionary.GetValueOrDefault(setID)?.Items ?? [];

    public void AddItemsToItemCollection() => AddItemSetsToItemCollection(GetCurrencyItemSet());

    public void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData) =>
        AddAndReportEventPoints(GetPointsOfCurrencyItem(itemRuntimeData.ItemEntity.Level));

    protected override void OnInitialized() => AddItemsToItemCollection();

    protected override void OnEventFinished(FeatureEndType featureEndType) => _hasReportedRemainingItems = false;

    /// <summary>When the event ends, exchanges the remaining items for points.</summary>
    protected override void ExchangeRemainingItemsForPoints()
    {
        var points = ExchangeCurrencyItemsForPoints(GetCurrencyItemSetId());
        var mustReportZeroPoints = ShouldReportZeroRemainingItems && !_hasReportedRemainingItems;
        if (points > 0 || mustReportZeroPoints)
            AddAndReportEventPoints(points);
        _hasReportedRemainingItems = true;
    }

    private void AddAndReportEventPoints(int points)
    {
        AddEventPoints(points);
        ReportGainedPoints(points, ItemClaimedOnBoardReason);
    }
}

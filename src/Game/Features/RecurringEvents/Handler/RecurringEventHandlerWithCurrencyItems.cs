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

    public void AddItemsToItemCollection() => AddItemSetsToItemCollection(GetCurrencyItemSet());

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
        _hasReportedRemainingItems = true;
    }

    private void AddAndReportEventPoints(int points)
    {
        AddEventPoints(points);
        ReportGainedPoints(points, ItemClaimReasonForAnalytics);
    }
}

namespace RibbonRoom;

/// <summary>An event whose points lie on the board as things of its own: merging makes them worth more, and a double tap cashes them in.</summary>
public abstract class BoardItemEventHandler<T>(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<T>(boardEntity, config),
        IItemCurrencyHandler,
        ICurrencyFlightHandler,
        IItemSetHandler
    where T : RecurringEventContentBase
{
    private const string BoardClaimReason = "board_claim";

    private bool _areRemainingItemsReported;

    /// <summary>Whether reports hear at the end, once, that nothing lay around any more.</summary>
    protected virtual bool ShouldReportNoRemainingItems => false;

    public int GetCurrencyItemSetId() => Content.CurrencySet;

    public BoardItemSetData GetCurrencyItemSet() => Content.BoardItemDictionary[Content.CurrencySet];

    /// <summary>A level past the table is worth as much as the last in it, and without a table none is.</summary>
    public int GetPointsOfCurrencyItem(int itemLevel) =>
        Config.CurrencyRewardEconomy.ElementAtOrDefault(Math.Min(itemLevel, Config.CurrencyRewardEconomy.Count) - 1);

    public string GetCurrencyFlightViewName() => Content.CurrencyController;

    public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    public List<BoardItemData> GetBoardItemSetItems(int setID) => Content.BoardItemDictionary.GetValueOrDefault(setID)?.Items ?? [];

    public void AddItemsToItemCollection() => AddSetsToItemCollection(GetCurrencyItemSet());

    public void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData) =>
        AddAndReportPoints(GetPointsOfCurrencyItem(itemRuntimeData.ItemEntity.Level));

    protected override void OnInitialized() => AddItemsToItemCollection();

    protected override void OnEventFinished(FeatureEndType featureEndType) => _areRemainingItemsReported = false;

    /// <summary>What still lies around is worth its points.</summary>
    protected override void ExchangeRemainingItemsForPoints()
    {
        var points = ExchangeCurrencyItemsForPoints(GetCurrencyItemSetId());
        if (points > 0 || (ShouldReportNoRemainingItems && !_areRemainingItemsReported))
            AddAndReportPoints(points);
        _areRemainingItemsReported = true;
    }

    private void AddAndReportPoints(int points)
    {
        AddProgress(points);
        ReportGainedPoints(points, BoardClaimReason);
    }
}

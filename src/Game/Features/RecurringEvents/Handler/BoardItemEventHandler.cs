namespace RibbonRoom;

/// <summary>An event whose points lie on the board as things of its own: merging makes them worth more, and a double tap cashes them in.</summary>
public abstract class BoardItemEventHandler<T>(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<T>(boardEntity, config),
        IBoardItemCurrencyHandler,
        IBoardItemAnimationHandler,
        IBoardItemHandler
    where T : RecurringEventContentBase
{
    private const string BoardClaim = "board_claim";

    private bool _areLeftoversReported;

    /// <summary>Whether reports hear at the end, once, that nothing lay around any more.</summary>
    protected virtual bool ReportsNothingLeft => false;

    public int GetCurrencySetID() => Content.CurrencySet;

    public BoardItemSetData GetCurrencySet() => Content.BoardItemDictionary[Content.CurrencySet];

    /// <summary>A level past the table is worth as much as the last in it, and without a table none is.</summary>
    public int GetCurrencyProgressPerLevel(int level) =>
        Config.CurrencyRewardEconomy.ElementAtOrDefault(Math.Min(level, Config.CurrencyRewardEconomy.Count) - 1);

    public string GetCurrencyControllerPrefab() => Content.CurrencyController;

    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Content.BoardItemDictionary;

    public List<BoardItemData> GetBoardItemSetItems(int setID) => Content.BoardItemDictionary.GetValueOrDefault(setID)?.Items ?? [];

    public void AddItemsToItemCollection() => AddCurrencyItemCollectionElements(GetCurrencySet());

    public void CurrencyClicked(ItemRuntimeData itemRuntimeData) =>
        AddPoints(GetCurrencyProgressPerLevel(itemRuntimeData.ItemEntity.Level));

    protected override void FinishInitialize() => AddItemsToItemCollection();

    protected override void FinishEventOnUpdateTick(FeatureEndType featureEndType) => _areLeftoversReported = false;

    /// <summary>What still lies around is worth its points.</summary>
    protected override void GatherLeftovers()
    {
        var points = ConvertCurrenciesToPoints(GetCurrencySetID());
        if (points > 0 || (ReportsNothingLeft && !_areLeftoversReported))
            AddPoints(points);
        _areLeftoversReported = true;
    }

    private void AddPoints(int points)
    {
        ChangeProgress(points);
        SendFeatureCurrencyGetEvent(points, BoardClaim);
    }
}

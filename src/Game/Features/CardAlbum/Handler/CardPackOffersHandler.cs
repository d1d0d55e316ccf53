/*
 * Offers the configured card packs on a shop shelf and renews their stock. The constructor starts
 * or resumes a stock period, which is saved in the album's CardSalesEntity, and RestockIfDue
 * begins the next one when the current one is over. Each start rebuilds Slots, so that the slots
 * use the stock records of the current period. A slot grants its pack on a sale, and reduces its
 * stock only if the offers have a time limit.
 */
namespace RibbonRoom;

/// <summary>Sells a few card packs while the album is active. The stock is renewed in periods.</summary>
public sealed class CardPackOffersHandler : IShopShelf
{
    private readonly CardAlbum _album;
    private readonly CardSalesConfig _config;
    private ShelfStockPeriod? _stockPeriod;

    public CardPackOffersHandler(CardAlbum album)
    {
        _album = album;
        _config = album.AlbumConfig.CardSalesConfig;
        // Without configured offers, _stockPeriod stays null and Slots stays empty.
        if (AreOffersConfigured)
            StartStockPeriod();
    }

    public List<CardPackOfferSlot> Slots { get; } = [];

    IEnumerable<ShelfSlot> IShopShelf.Slots => Slots;

    public long MsUntilRestock
    {
        get
        {
            // Offers without a time limit are never renewed, which is reported as -1.
            if (!_config.HasTimeLimit)
                return -1;
            long endTimeMs = _stockPeriod?.GetEndTimeMs() ?? 0;
            return endTimeMs - DateUtils.GetCurrentUnixMilliseconds();
        }
    }

    public bool AreOffersAvailable => AreOffersConfigured && _album.IsActive;

    public string ShopSectionTitle => _album.GetAlbumText("key_shop_card_sales_title");

    private bool AreOffersConfigured => !_config.DisableCardSales && _config.CardSaleList.Length > 0;

    public bool HasFreePackInStock() =>
        AreOffersAvailable && Slots.Exists(slot => slot.PriceType == ShelfSlotPriceType.Free && slot.IsInStock());

    public void RestockIfDue()
    {
        // The first test must come before the use of _stockPeriod, because the constructor starts
        // a period only if offers are configured.
        if (!AreOffersConfigured || !_config.HasTimeLimit || _stockPeriod!.IsInProgress())
            return;
        StartStockPeriod();
        EventBus<ShopShelfEvents.ShelfRestocked>.Raise(new(this));
    }

    private void StartStockPeriod()
    {
        // With a time limit, the period ends where the next one starts, worked out from the
        // album's start time and the duration. Without one, a single period lasts until the album
        // ends.
        var periodEnd = _config.HasTimeLimit
            ? ShelfRestocker.GetNextStockPeriodStart(
                _album.AlbumConfig.StartTime,
                _config.DurationMs,
                DateUtils.GetCurrentUnixMilliseconds()
            )
            : _album.AlbumConfig.EndTime;
        _album.AlbumEntity.CardSalesEntity ??= new();
        var periods = _album.AlbumEntity.CardSalesEntity.CardSales;
        (_stockPeriod, var isNewPeriod) = ShelfRestocker.GetOrStartCurrentStockPeriod(periods, periodEnd);
        CreateSlots(_stockPeriod, isNewPeriod);
        if (isNewPeriod)
            LogManager.Log("Card Cales: New Card Sales are created");
        EventRaiser.RequestPlayerDataSave();
    }

    private void CreateSlots(ShelfStockPeriod stockPeriod, bool isNewPeriod)
    {
        // The list is reused on each restock, so the slots of the previous period have to go
        // first.
        Slots.Clear();
        // The reward check also protects OfferedReward, which takes the first valid reward and
        // would throw if there were none.
        var sellableSlots = _config.CardSaleList.Where(slot => slot.IsPriceValid && slot.ItemReward.GetValidRewards().Count > 0);
        foreach (var config in sellableSlots.OrderBy(slot => slot.SlotID))
        {
            // This has to be checked before GetOrAddSlotStock adds the missing record. In a new
            // period, missing stock is normal and gives no warning.
            var hasSavedStock = stockPeriod.SlotEntities.Exists(stock => stock.ID == config.SlotID);
            if (!isNewPeriod && !hasSavedStock)
                LogManager.LogWarning($"Card Cales: Warning101 Wrong slot count! Slot {config.SlotID} has come since the period began");
            Slots.Add(new(_config, config, stockPeriod.GetOrAddSlotStock(config)));
        }
    }
}

/// <summary>A card pack on sale, with its saved stock.</summary>
public sealed class CardPackOfferSlot(CardSalesConfig sales, CardPackOfferConfig config, ShelfSlotStock stock)
    : ConfiguredShelfSlot(config, stock)
{
    public ConfiguredItemReward OfferedCardPack => config.ItemReward!;

    public override RewardEntry OfferedReward => OfferedCardPack.GetValidRewards()[0];

    public override string PurchaseReasonForAnalytics => "card_sales";

    /// <summary>Without a time limit, the stock would never be renewed, so it is unlimited.</summary>
    public override bool ShowsRemainingStock => sales.HasTimeLimit;

    public override Action ShowInfoAction =>
        () =>
        {
            // The album is looked up when the action runs, so nothing opens if no album is shown
            // by then.
            if (CardAlbumManager.Current?.CurrentAlbum is { } album)
                CardPackChancesPopup.Open(album, OfferedCardPack.ToItemInfo());
        };

    public override void ReportRewardShown() => EventBus<AnalyticsEvents.CardPackOfferShown>.Raise(new(this));

    protected override void ReportSale() => EventBus<AnalyticsEvents.CardPackOfferBought>.Raise(new(this));

    protected override void GrantReward()
    {
        // A purchase with gems is reported as "card_sales". Other price types are appended in
        // lower case, so a free pack gives "card_sales_free".
        OfferedReward.GrantReward(
            PriceType == ShelfSlotPriceType.Gem
                ? PurchaseReasonForAnalytics
                : $"{PurchaseReasonForAnalytics}_{PriceType}".ToLowerInvariant()
        );
        if (ShowsRemainingStock)
            ReduceStock();
    }
}

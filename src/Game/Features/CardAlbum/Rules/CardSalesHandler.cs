/*
 * Runs the card pack shelf of one album. The constructor opens the first stock period, and Process
 * opens the next one once the current period is over. OpenPeriod rebuilds Slots from the config
 * and links them to the stock saved in the album entity.
 */
namespace RibbonRoom;

/// <summary>Sells a few card packs while the album runs. Their stock is renewed in periods that are counted from the album's start.</summary>
public sealed class CardSalesHandler : IShelf
{
    private readonly CardCollectionHandler _album;
    private readonly CardSalesConfig _config;
    private StockPeriod? _period;

    public CardSalesHandler(CardCollectionHandler album)
    {
        (_album, _config) = (album, album.Album.CardSalesConfig);
        if (IsOpen)
            OpenPeriod();
    }

    public List<CardSaleSlot> Slots { get; } = [];

    IEnumerable<ShelfSlot> IShelf.Slots => Slots;

    /// <summary>
    /// Without a clock the result is -1. With one, it can also drop below 0 between the end of a
    /// period and the next Process call.
    /// </summary>
    public long RemainingTime => _config.HasClock ? (_period?.GetFinishUnix() ?? 0) - DateUtils.CurrentMillisecond() : -1;

    /// <summary>Packs can only be opened while the player collects.</summary>
    public bool CanCreateCardSales => IsOpen && _album.IsActive;

    public string Title => _album.Text("key_shop_card_sales_title");

    private bool IsOpen => !_config.DisableCardSales && _config.CardSaleList.Length > 0;

    public bool HasFreeFilledSlot() => CanCreateCardSales && Slots.Exists(slot => slot.SlotType == SupplyPriceType.Free && slot.HasCount());

    public void Process()
    {
        // The constructor opens a period under the same IsOpen condition, so _period is set once
        // that check has passed.
        if (!IsOpen || !_config.HasClock || _period!.IsUnderWay())
            return;
        OpenPeriod();
        EventBus<ShelfEvents.Restocked>.Raise(new(this));
    }

    private void OpenPeriod()
    {
        // Without a clock, a single period lasts until the album ends, and Process does not renew
        // it.
        var finish = _config.HasClock
            ? ShopHandler.NextOnGrid(_album.Album.StartTime, _config.DurationMs, DateUtils.CurrentMillisecond())
            : _album.Album.EndTime;
        var periods = (_album.AlbumEntity.CardSalesEntity ??= new()).CardSales;
        (_period, var isNew) = ShopHandler.OpenPeriod(periods, finish);
        Slots.Clear();
        foreach (
            var config in _config.CardSaleList.Where(slot => slot.HasPrice && slot.ItemReward.Read().Count > 0).OrderBy(slot => slot.SlotID)
        )
        {
            // A slot added to the config in the middle of a period has no saved stock yet. It is
            // logged but still put on sale.
            if (!isNew && !_period.SlotEntities.Exists(stock => stock.ID == config.SlotID))
                LogManager.LogWarning($"Card Cales: Warning101 Wrong slot count! Slot {config.SlotID} has come since the period began");
            Slots.Add(new(_config, config, _period.StockOf(config)));
        }
        if (isNew)
            LogManager.Log("Card Cales: New Card Sales are created");
        EventBusRaiser.SaveBoard();
    }
}

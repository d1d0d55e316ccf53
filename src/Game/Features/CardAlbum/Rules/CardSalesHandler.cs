namespace RibbonRoom;

/// <summary>Sells a few card packs while the album runs. Their stock is renewed in periods that are counted from the album's start.</summary>
public sealed class CardSalesHandler : IShelfHandler<CardSaleSlot>
{
    private readonly BoardEntity _player;
    private readonly CardCollectionHandler _album;
    private readonly CardSalesConfig _config;
    private CardSalesItemEntity? _period;

    public CardSalesHandler(BoardEntity player, CardCollectionHandler album)
    {
        (_player, _album, _config) = (player, album, album.Album.CardSalesConfig);
        if (IsOpen)
            OpenPeriod();
    }

    public List<CardSaleSlot> Slots { get; } = [];

    public long RemainingTime => (_period?.GetFinishUnix() ?? 0) - DateUtils.CurrentMillisecond();

    /// <summary>Packs can only be opened while the player collects.</summary>
    public bool CanCreateCardSales => IsOpen && _album.IsActive;

    public string Trigger => "card_sales";

    public string Title => _album.Text("key_shop_card_sales_title");

    private bool IsOpen => !_config.DisableCardSales && _config.CardSaleList.Length > 0;

    /// <summary>Else the shelf never runs out, and changes with the album.</summary>
    public bool UseTimer => _config is { UseTimer: true, DurationMs: > 0 };

    public bool HasFreeFilledSlot() => CanCreateCardSales && Slots.Exists(slot => slot.SlotType == SupplyPriceType.Free && slot.HasCount());

    public void Process()
    {
        if (!IsOpen || !UseTimer || _period!.IsUnderWay())
            return;
        OpenPeriod();
        EventBus<CardSalesEvents.Refresh>.Raise(new());
    }

    public void GainReward(CardSaleSlot slot)
    {
        var trigger = slot.SlotType == SupplyPriceType.Gem ? Trigger : $"{Trigger}_{slot.SlotType}".ToLowerInvariant();
        slot.Prize.Pay(trigger);
        // Without a clock nothing would ever be restocked.
        if (UseTimer)
            slot.DecrementRemainingCount();
        EventBus<CardSalesEvents.SlotGained>.Raise(new(slot));
        EventBus<ReportEvent.CardCollectionCardSalesGet>.Raise(new(slot));
        EventBus<ReportEvent.CardCollectionCardSalesShown>.Raise(new(slot));
        EventBusRaiser.SaveBoard();
    }

    private void OpenPeriod()
    {
        var finish = UseTimer
            ? ShopHandler.NextOnGrid(_album.Album.StartTime, _config.DurationMs, DateUtils.CurrentMillisecond())
            : _album.Album.EndTime;
        var periods = (_album.AlbumEntity.CardSalesEntity ??= new()).CardSales;
        (_period, var isNew) = ShopHandler.OpenPeriod<CardSalesItemEntity, CardSalesSlotEntity>(periods, finish);
        Slots.Clear();
        foreach (
            var config in _config.CardSaleList.Where(slot => slot.HasPrice && slot.ItemReward.Read().Count > 0).OrderBy(slot => slot.SlotID)
        )
        {
            if (!isNew && !_period.SlotEntities.Exists(stock => stock.ID == config.SlotID))
                LogManager.LogWarning($"Card Cales: Warning101 Wrong slot count! Slot {config.SlotID} has come since the period began");
            Slots.Add(new(config, _period.StockOf(config)));
        }
        if (isNew)
            LogManager.Log("Card Cales: New Card Sales are created");
        EventBusRaiser.SaveBoard();
    }
}

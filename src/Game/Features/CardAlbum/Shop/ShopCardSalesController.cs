namespace RibbonRoom;

/// <summary>The shop's shelf of card packs.</summary>
public sealed class ShopCardSalesController
    : ShelfSection<ShopCardSaleItem, CardSaleSlot, CardSalesHandler>,
        IEventReceiver<CardSalesEvents.Refresh>,
        IEventReceiver<CardSalesEvents.SlotGained>
{
    public Label Title = null!;

    protected override long RemainingTime => Handler.UseTimer ? Handler.RemainingTime : -1;

    protected override string CardView => nameof(ShopCardSaleItem);

    protected override IEnumerable<CardSaleSlot> Slots => Handler.Slots;

    public void InitializeCardSales(CardSalesHandler handler)
    {
        Title.Text = handler.Title;
        Initialize(handler);
    }

    public override void OnShopOpened() =>
        Handler.Slots.ForEach(slot => EventBus<ReportEvent.CardCollectionCardSalesShown>.Raise(new(slot)));

    public void OnEvent(CardSalesEvents.Refresh e) => CreateCards();

    public void OnEvent(CardSalesEvents.SlotGained e) => Refresh(e.CardSaleSlot);
}

/// <summary>A pack for sale.</summary>
public sealed class ShopCardSaleItem : ShelfCard<CardSaleSlot, CardSalesHandler>
{
    public override void Refresh()
    {
        Show(Slot.Prize, Slot.SlotType, Slot.GemCost, Slot.RemainingCount);
        CountLeft.Node.SetActive(Handler.UseTimer);
    }

    protected override void OnInfoClicked()
    {
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { } album)
            CardCollectionCardProbabilityPopup.Open(album, Slot.Reward.ToItemInfo());
    }

    protected override void OnClicked() => Handler.Buy(Slot, Node, SuccessGain, LackGems);

    private void SuccessGain()
    {
        Shop.InputBlockForSmallInterval();
        RewardsShowAreaRaiser.Raise(Slot.Prize);
        ShowWonItems();
    }
}

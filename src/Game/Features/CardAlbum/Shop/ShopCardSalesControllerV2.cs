/*
 * Fills the shop shelf with one card for each slot of the sales handler, and lets the player buy
 * from it. A Refresh event rebuilds the whole shelf, while SlotGained redraws only the card of
 * that slot. InitializeCardSales must run first, because the other methods read the handler that
 * it stores.
 */
namespace VevazAzovaz.Shop;

/// <summary>The shop's shelf of card packs.</summary>
public sealed class ShopCardSalesControllerV2
    : ShopBaseUIPartControllerV2,
        IEventReceiver<CardSalesEvents.Refresh>,
        IEventReceiver<CardSalesEvents.SlotGained>
{
    public Label Title = null!;

    private readonly List<ShopCardSaleItem> _cards = [];
    private CardSalesHandler _handler = null!;

    protected override long RemainingTime => _handler.UseTimer ? _handler.RemainingTime : -1;

    public void InitializeCardSales(CardSalesHandler handler)
    {
        _handler = handler;
        Title.Text = handler.Title;
        CreateCards();
    }

    public override void OnShopOpened() =>
        _handler.Slots.ForEach(slot => EventBus<FirebaseEvent.CardCollectionCardSalesShown>.Raise(new(slot)));

    public void OnEvent(CardSalesEvents.Refresh e) => CreateCards();

    /// <summary>
    /// Cards are matched by their slot object, so an event for a slot that is not on the shelf does
    /// nothing.
    /// </summary>
    public void OnEvent(CardSalesEvents.SlotGained e) => _cards.Find(card => card.Slot == e.CardSaleSlot)?.Refresh();

    private void CreateCards()
    {
        ClearShelf();
        // The list is emptied along with the shelf, or SlotGained could find a card that is no
        // longer shown.
        _cards.Clear();
        foreach (var slot in _handler.Slots)
        {
            var card = Views.Create<ShopCardSaleItem>(nameof(ShopCardSaleItem), Shelf);
            card.Initialize(slot, _handler, ShopUIController);
            _cards.Add(card);
        }
    }
}

/// <summary>A pack for sale.</summary>
public sealed class ShopCardSaleItem : ShopItemView
{
    private CardSalesHandler _handler = null!;
    private ShopUIControllerV2 _shop = null!;

    public CardSaleSlot Slot { get; private set; } = null!;

    public void Initialize(CardSaleSlot slot, CardSalesHandler handler, ShopUIControllerV2 shop)
    {
        (Slot, _handler, _shop) = (slot, handler, shop);
        // Refresh reads the slot and the handler, so both must be set before it runs.
        Refresh();
    }

    public void Refresh()
    {
        Show(Slot.Reward, Slot.SlotType, Slot.GemCost, Slot.RemainingCount);
        // Without a timer the remaining count is hidden.
        CountLeft.Node.SetActive(_handler.UseTimer);
        Reward.Init(Reward.UiInfo with { DisableInfoButton = true });
    }

    protected override void OnInfoClicked()
    {
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { } album)
            PopupManager.ShowCardCollection(album, PopupType.CardCollectionProbability);
    }

    /// <summary>
    /// SuccessGain is handed over as a callback, so the reward display does not start from the
    /// click itself.
    /// </summary>
    protected override void OnClicked() => Buy(_handler, Slot, _shop, SuccessGain);

    private void SuccessGain()
    {
        _shop.InputBlockForSmallInterval();
        RewardsShowAreaRaiser.Raise(Live.MainBoard.GetBoardItemData(Slot.Reward.ToItemInfo())!);
        ShowWonItems();
    }
}

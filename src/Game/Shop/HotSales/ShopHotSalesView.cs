/*
 * Shows one card for each of the handler's slots and lets the player restock them for gems or as a
 * reward. InitializeHotSales has to come first, because everything else relies on _handler. The
 * buttons only ask the handler for a refresh; the cards are rebuilt when its Refresh event
 * arrives, while SlotPurchased redraws just the card concerned.
 */
using static VevazAzovaz.Shop.HotSalesHandler;

namespace VevazAzovaz.Shop;

/// <summary>The shop's shelf of hot sales, with the buttons that restock it.</summary>
public sealed class ShopHotSalesView
    : ShopBaseUIPartControllerV2,
        IEventReceiver<HotSalesEvents.Refresh>,
        IEventReceiver<HotSalesEvents.SlotPurchased>
{
    private const float DealSeconds = 0.25f,
        DealInterval = 0.06f;

    public Node ButtonParent = null!;
    public Button RewardedRefreshButton = null!,
        GemRefreshButton = null!;
    public Label RefreshPrice = null!;

    private readonly List<ShopHotSalesItemView> _cards = [];
    private HotSalesHandler _handler = null!;

    protected override long RemainingTime => _handler.RefreshRemaining;

    public void InitializeHotSales(HotSalesHandler handler)
    {
        _handler = handler;
        RefreshPrice.Text = handler.GetRefreshGemCost().ToString();
        CreateCards();
    }

    public override void OnShopOpened() => _handler.ReportShown();

    public void GemRefreshClicked()
    {
        var result = _handler.TryRefreshWithGem();
        if (result == RefreshGemResult.Success)
            ShopUIController.InputBlockForSmallInterval();
        if (result != RefreshGemResult.FailNotEnoughGem)
            return;
        EventBus<ShopEvents.SetShopTrigger>.Raise(new(ShopTrigger));
        ShopUIController.OnFailNotEnoughGem(GemRefreshButton.Node);
    }

    public void RewardedRefreshClicked()
    {
        // Follow takes the result type of a purchase, so the refresh result is translated.
        // Whatever is not listed counts as a plain failure.
        var result = _handler.TryRefreshWithRewarded() switch
        {
            RefreshRewardedResult.SuccessBeforeRewarded => PurchaseResult.RewardedResult.SuccessBeforeRewarded,
            RefreshRewardedResult.FailRewardedNotReady => PurchaseResult.RewardedResult.FailRewardedNotReady,
            _ => PurchaseResult.RewardedResult.Fail,
        };
        RewardedHandler.Follow(RewardedRefreshButton.Node, result, _handler.RefreshWithRewarded);
    }

    public void OnEvent(HotSalesEvents.Refresh e)
    {
        CreateCards();
        foreach (var (place, card) in _cards.Index())
        {
            // Cards start invisible and grow in turn. The third card has place 2, so it starts
            // after 0.12 seconds and is done at 0.37.
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, DealSeconds).With(Ease.OutBack).Delay(place * DealInterval);
        }
    }

    /// <summary>
    /// A purchased slot that has no card on the shelf is ignored.
    /// </summary>
    public void OnEvent(HotSalesEvents.SlotPurchased e) => _cards.Find(card => card.Slot == e.HotSalesSlot)?.Refresh();

    private void CreateCards()
    {
        // The shelf and the list are emptied together, so that _cards holds only the cards created
        // below and events cannot reach old ones.
        ClearShelf();
        _cards.Clear();
        foreach (var slot in _handler.Slots)
        {
            var card = Views.Create<ShopHotSalesItemView>("SaleCard", Shelf);
            card.Initialize(slot, _handler, ShopUIController);
            _cards.Add(card);
        }

        // Checked at each rebuild, so a button disappears once its refreshes are used up.
        RewardedRefreshButton.Node.SetActive(_handler.IsRewardedRefreshOptionAvailable() && !_handler.IsRewardedRefreshCountExceed());
        GemRefreshButton.Node.SetActive(!_handler.IsGemRefreshCountExceed());
        // What has left the shelf empty would do so again.
        ButtonParent.SetActive(_cards.Count > 0 && (RewardedRefreshButton.Node.Active || GemRefreshButton.Node.Active));
    }
}

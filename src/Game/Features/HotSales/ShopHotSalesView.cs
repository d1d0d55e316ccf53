using static RibbonRoom.HotSalesHandler;

namespace RibbonRoom;

/// <summary>The shop's shelf of hot sales, with the buttons that restock it.</summary>
public sealed class ShopHotSalesView
    : ShelfSection<ShopHotSalesItemView, HotSalesSlot, HotSalesHandler>,
        IEventReceiver<HotSalesEvents.Refresh>,
        IEventReceiver<HotSalesEvents.SlotPurchased>
{
    private const float DealSeconds = 0.25f,
        DealInterval = 0.06f;

    public Node ButtonParent = null!;
    public Button RewardedRefreshButton = null!,
        GemRefreshButton = null!;
    public Label RefreshPrice = null!;

    protected override long RemainingTime => Handler.RefreshRemaining;

    protected override string CardView => "SaleCard";

    protected override IEnumerable<HotSalesSlot> Slots => Handler.Slots;

    public void InitializeHotSales(HotSalesHandler handler)
    {
        RefreshPrice.Text = handler.GetRefreshGemCost().ToString();
        Initialize(handler);
    }

    public override void OnShopOpened() => Handler.ReportShown();

    public void GemRefreshClicked()
    {
        var result = Handler.TryRefreshWithGem();
        if (result == RefreshGemResult.Success)
            ShopUIController.InputBlockForSmallInterval();
        else
            LogManager.Log($"HOT SALES: GemRefreshButtonClick RefreshGemResult.{result}");
        if (result != RefreshGemResult.FailNotEnoughGem)
            return;
        PopupManager.GetActivePopup<ShopPopup>()?.SetOrigin(ShopTrigger);
        ShopUIController.OnFailNotEnoughGem(GemRefreshButton.Node);
    }

    public void RewardedRefreshClicked()
    {
        var result = Handler.TryRefreshWithRewarded() switch
        {
            RefreshRewardedResult.SuccessBeforeRewarded => PurchaseResult.RewardedResult.SuccessBeforeRewarded,
            RefreshRewardedResult.FailRewardedNotReady => PurchaseResult.RewardedResult.FailRewardedNotReady,
            _ => PurchaseResult.RewardedResult.Fail,
        };
        RewardedHandler.Follow(RewardedRefreshButton.Node, result, Handler.RefreshWithRewarded);
    }

    public void OnEvent(HotSalesEvents.Refresh e)
    {
        CreateCards();
        foreach (var (place, card) in Cards.Index())
        {
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, DealSeconds).With(Ease.OutBack).Delay(place * DealInterval);
        }
    }

    public void OnEvent(HotSalesEvents.SlotPurchased e) => Refresh(e.HotSalesSlot);

    protected override void CreateCards()
    {
        base.CreateCards();
        RewardedRefreshButton.Node.SetActive(Handler.IsRewardedRefreshOptionAvailable() && !Handler.IsRewardedRefreshCountExceed());
        GemRefreshButton.Node.SetActive(!Handler.IsGemRefreshCountExceed());
        // What has left the shelf empty would do so again.
        ButtonParent.SetActive(Cards.Count > 0 && (RewardedRefreshButton.Node.Active || GemRefreshButton.Node.Active));
    }
}

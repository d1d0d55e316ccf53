namespace RibbonRoom;

/// <summary>The shop section of the hot sales, with buttons that replace the items on sale by new ones.</summary>
public sealed class ShopHotSalesSection : ShopShelfSection
{
    private const float SlotCardAppearSeconds = 0.25f,
        SecondsBetweenSlotCards = 0.06f;

    public Node StockRefreshButtonsParent = null!;
    public Button WatchAdToRefreshStockButton = null!,
        PayGemsToRefreshStockButton = null!;
    public Label StockRefreshPriceText = null!;

    public override bool FillsPage => true;

    private static HotSalesHandler HotSalesHandler => HotSalesHandler.Current!;

    public void OnPayGemsToRefreshStockClicked()
    {
        var result = HotSalesHandler.TryRefreshStockWithGems();
        if (result == HotSalesHandler.StockRefreshResult.Success)
            PagesController.BlockInputBriefly();
        else
            LogManager.Log($"HOT SALES: GemRefreshButtonClick RefreshGemResult.{result}");
        if (result == HotSalesHandler.StockRefreshResult.FailNotEnoughGem)
            OnNotEnoughGems(PayGemsToRefreshStockButton.Node);
    }

    public void OnWatchAdToRefreshStockClicked()
    {
        if (HotSalesHandler.CanRefreshStockByWatchingAd)
            AdController.ShowRewardedAdOrWarning(
                WatchAdToRefreshStockButton.Node,
                HotSalesHandler.StockRefreshReasonForAnalytics,
                HotSalesHandler.RefreshStockAfterAd
            );
    }

    /// <summary>
    /// If the player buys gems because there are too few for this sale, the purchase is reported with the hot sales as its reason.
    /// </summary>
    public override void OnNotEnoughGems(Node node)
    {
        PopupManager.FindActivePopup<ShopPopup>()?.SetPurchaseReasonForAnalytics(HotSalesHandler.ShopGemPurchaseReasonForAnalytics);
        base.OnNotEnoughGems(node);
    }

    protected override void PlayRestockAnimation()
    {
        foreach (var (place, card) in SlotViews.Index())
        {
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, SlotCardAppearSeconds).SetEase(Ease.OutBack).SetDelay(place * SecondsBetweenSlotCards);
        }
    }

    protected override void CreateSlotViews()
    {
        base.CreateSlotViews();
        StockRefreshPriceText.Text = NumberFormatter.Format(HotSalesHandler.GetStockRefreshGemCost());
        WatchAdToRefreshStockButton.Node.SetActive(HotSalesHandler.CanRefreshStockByWatchingAd);
        PayGemsToRefreshStockButton.Node.SetActive(!HotSalesHandler.IsLimitOfGemPaidRefreshesReached());
        // If no item could be picked for the sale, the refresh buttons are hidden, because a refresh would not find an item either.
        StockRefreshButtonsParent.SetActive(
            SlotViews.Count > 0 && (WatchAdToRefreshStockButton.Node.Active || PayGemsToRefreshStockButton.Node.Active)
        );
    }
}

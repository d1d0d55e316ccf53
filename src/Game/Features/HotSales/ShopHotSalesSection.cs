namespace RibbonRoom;

/// <summary>The shop section of the hot sales, with buttons that replace the items on sale by new ones.</summary>
public sealed class ShopHotSalesSection : ShelfSection
{
    private const float CardAppearSeconds = 0.25f,
        SecondsBetweenCards = 0.06f;

    public Node StockRefreshButtonsParent = null!;
    public Button RefreshStockForAdButton = null!,
        RefreshStockForGemsButton = null!;
    public Label StockRefreshPriceText = null!;

    private static HotSalesHandler HotSalesHandler => HotSalesHandler.Current!;

    public void OnRefreshStockForGemsClicked()
    {
        var result = HotSalesHandler.TryRefreshStockWithGems();
        if (result == HotSalesHandler.StockRefreshResult.Success)
            ShopUIController.BlockInputBriefly();
        else
            LogManager.Log($"HOT SALES: GemRefreshButtonClick RefreshGemResult.{result}");
        if (result == HotSalesHandler.StockRefreshResult.FailNotEnoughGem)
            OnNotEnoughGems(RefreshStockForGemsButton.Node);
    }

    public void OnRefreshStockForAdClicked()
    {
        if (HotSalesHandler.CanRefreshStockForAd)
            AdController.ShowRewardedAdOrWarning(
                RefreshStockForAdButton.Node,
                HotSalesHandler.StockRefreshReason,
                HotSalesHandler.RefreshStockAfterAd
            );
    }

    /// <summary>
    /// If the player now buys gems because there were too few, the purchase is reported with the hot sales as its reason.
    /// </summary>
    public override void OnNotEnoughGems(Node node)
    {
        PopupManager.FindActivePopup<ShopPopup>()?.SetPurchaseReason(HotSalesHandler.ShopPurchaseReason);
        base.OnNotEnoughGems(node);
    }

    protected override void PlayRestockAnimation()
    {
        foreach (var (place, card) in SlotCards.Index())
        {
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, CardAppearSeconds).SetEase(Ease.OutBack).SetDelay(place * SecondsBetweenCards);
        }
    }

    protected override void CreateSlotCards()
    {
        base.CreateSlotCards();
        StockRefreshPriceText.Text = HotSalesHandler.GetStockRefreshGemCost().ToString();
        RefreshStockForAdButton.Node.SetActive(HotSalesHandler.CanRefreshStockForAd);
        RefreshStockForGemsButton.Node.SetActive(!HotSalesHandler.IsGemRefreshLimitReached());
        // If no item could be picked for the sale, the refresh buttons are hidden, because a refresh would not find an item either.
        StockRefreshButtonsParent.SetActive(
            SlotCards.Count > 0 && (RefreshStockForAdButton.Node.Active || RefreshStockForGemsButton.Node.Active)
        );
    }
}

namespace RibbonRoom;

/// <summary>The shop's shelf of hot sales, with the buttons that restock it.</summary>
public sealed class ShopHotSalesView : ShelfSection
{
    private const float CardPopInSeconds = 0.25f,
        CardIntervalSeconds = 0.06f;

    public Node RefreshButtonsParent = null!;
    public Button AdRefreshButton = null!,
        GemRefreshButton = null!;
    public Label RefreshPriceText = null!;

    private static HotSalesHandler SaleHandler => HotSalesHandler.Current!;

    public void OnGemRefreshClicked()
    {
        var result = SaleHandler.TryRefreshWithGem();
        if (result == HotSalesHandler.RefreshGemResult.Success)
            ShopUIController.BlockInputBriefly();
        else
            LogManager.Log($"HOT SALES: GemRefreshButtonClick RefreshGemResult.{result}");
        if (result == HotSalesHandler.RefreshGemResult.FailNotEnoughGem)
            OnNotEnoughGems(GemRefreshButton.Node);
    }

    public void OnAdRefreshClicked()
    {
        if (SaleHandler.CanRefreshForAd)
            AdController.ShowRewardedOrWarning(AdRefreshButton.Node, HotSalesHandler.RefreshReason, SaleHandler.RefreshForWatchedAd);
    }

    /// <summary>The gems that she buys now are bought for the sale.</summary>
    public override void OnNotEnoughGems(Node node)
    {
        PopupManager.FindActivePopup<ShopPopup>()?.SetPurchaseReason(HotSalesHandler.ShopReason);
        base.OnNotEnoughGems(node);
    }

    protected override void PlayRestockAnimation()
    {
        foreach (var (place, card) in Cards.Index())
        {
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, CardPopInSeconds).SetEase(Ease.OutBack).SetDelay(place * CardIntervalSeconds);
        }
    }

    protected override void CreateCards()
    {
        base.CreateCards();
        RefreshPriceText.Text = SaleHandler.GetRefreshGemCost().ToString();
        AdRefreshButton.Node.SetActive(SaleHandler.CanRefreshForAd);
        GemRefreshButton.Node.SetActive(!SaleHandler.IsGemRefreshLimitReached());
        // What has left the shelf empty would do so again.
        RefreshButtonsParent.SetActive(Cards.Count > 0 && (AdRefreshButton.Node.Active || GemRefreshButton.Node.Active));
    }
}

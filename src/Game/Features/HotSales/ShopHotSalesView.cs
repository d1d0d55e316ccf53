/*
 * Lets the player replace the items on sale for gems or by watching an ad. CreateCards sets the
 * price and decides which buttons show, while the click methods pass the request on to the current
 * sale handler, which must exist by then.
 */
namespace RibbonRoom;

/// <summary>The shop section of the hot sales, with buttons for new items.</summary>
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
        // Each result but Success is logged, but only a lack of gems leads on to the gem purchase.
        if (result == HotSalesHandler.RefreshGemResult.FailNotEnoughGem)
            OnNotEnoughGems(GemRefreshButton.Node);
    }

    public void OnAdRefreshClicked()
    {
        // Asked again at the click, because the button's visibility dates from the last
        // CreateCards. The refresh itself is passed on as a callback.
        if (SaleHandler.CanRefreshForAd)
            AdController.ShowRewardedOrWarning(AdRefreshButton.Node, HotSalesHandler.RefreshReason, SaleHandler.RefreshForWatchedAd);
    }

    /// <summary>Gems that the player buys now are reported as bought for the hot sales.</summary>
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
            // The delay grows with the place, so the cards pop up in turn: place 0 starts at once,
            // place 3 after 0.18 seconds and is full size at 0.43.
            card.Node.ScaleTo(1, CardPopInSeconds).SetEase(Ease.OutBack).SetDelay(place * CardIntervalSeconds);
        }
    }

    protected override void CreateCards()
    {
        // Must come first, because the count of Cards is read below.
        base.CreateCards();
        RefreshPriceText.Text = SaleHandler.GetRefreshGemCost().ToString();
        AdRefreshButton.Node.SetActive(SaleHandler.CanRefreshForAd);
        GemRefreshButton.Node.SetActive(!SaleHandler.IsGemRefreshLimitReached());
        // If no item could be picked, a refresh would not help.
        RefreshButtonsParent.SetActive(Cards.Count > 0 && (AdRefreshButton.Node.Active || GemRefreshButton.Node.Active));
    }
}

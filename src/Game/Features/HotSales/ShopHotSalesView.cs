namespace RibbonRoom;

/// <summary>The shop's shelf of hot sales, with the buttons that restock it.</summary>
public sealed class ShopHotSalesView : ShelfSection
{
    private const float DealSeconds = 0.25f,
        DealInterval = 0.06f;

    public Node ButtonParent = null!;
    public Button RewardedRefreshButton = null!,
        GemRefreshButton = null!;
    public Label RefreshPrice = null!;

    private static HotSalesHandler Sales => HotSalesHandler.Current!;

    public void GemRefreshClicked()
    {
        var result = Sales.TryRefreshWithGem();
        if (result == HotSalesHandler.RefreshGemResult.Success)
            ShopUIController.InputBlockForSmallInterval();
        else
            LogManager.Log($"HOT SALES: GemRefreshButtonClick RefreshGemResult.{result}");
        if (result == HotSalesHandler.RefreshGemResult.FailNotEnoughGem)
            LackGems(GemRefreshButton.Node);
    }

    public void RewardedRefreshClicked()
    {
        if (Sales.CanRefreshForClip)
            AdController.Watch(RewardedRefreshButton.Node, HotSalesHandler.RefreshTrigger, Sales.RefreshWithRewarded);
    }

    /// <summary>The gems that she buys now are bought for the sale.</summary>
    public override void LackGems(Node place)
    {
        PopupManager.GetActivePopup<ShopPopup>()?.SetOrigin(HotSalesHandler.ShopTrigger);
        base.LackGems(place);
    }

    protected override void Deal()
    {
        foreach (var (place, card) in Cards.Index())
        {
            card.Node.SetScale(0);
            card.Node.ScaleTo(1, DealSeconds).With(Ease.OutBack).Delay(place * DealInterval);
        }
    }

    protected override void CreateCards()
    {
        base.CreateCards();
        RefreshPrice.Text = Sales.GetRefreshGemCost().ToString();
        RewardedRefreshButton.Node.SetActive(Sales.CanRefreshForClip);
        GemRefreshButton.Node.SetActive(!Sales.IsGemRefreshCountExceed());
        // What has left the shelf empty would do so again.
        ButtonParent.SetActive(Cards.Count > 0 && (RewardedRefreshButton.Node.Active || GemRefreshButton.Node.Active));
    }
}

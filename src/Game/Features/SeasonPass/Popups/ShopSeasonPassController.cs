namespace RibbonRoom;

/// <summary>The season pass on top of the shop.</summary>
public sealed class ShopSeasonPassController : ShopBaseUIPartController
{
    public Picture BigImage = null!;
    public Picture Background = null!;
    public Label Title = null!;

    protected override long RemainingTime => Season.RemainingTime;

    private static ActiveSeason Season => MasterController.Instance.ActiveSeason;

    public void DiscoverMoreClicked()
    {
        if (!Season.Available || Node.GetInParents<ShopPopup>() is not { IsOpeningAnimationFinished: true } shop)
            return;
        if (!IAPController.IsReachable)
        {
            ShopHandler.Warn(BigImage.Node, "key_no_internet");
            return;
        }
        SoundRaiser.RaiseButtonPress();
        PopupManager.Forget<IReturnsAfterShop>();
        string trigger = shop.Origin;
        PopupManager.DismissPopupPreventAutoPopup(shop);
        SeasonPassGenericPopup.Open(
            Season,
            SeasonPassGenericContent.GOLD_PASS_PURCHASE,
            new(Live.IsHomeShown, IsPopup: true, IsEnergyShop: false, trigger, IsShopPopup: true)
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Season.ActiveSeasonContent is not { } look)
            return;
        (BigImage.Sprite, Background.Sprite) = (look.ShopBigImage, look.PaidPhaseBackground);
        Season.Reword(Node);
        Title.Text = Season.Text("season_pass_season_title");
    }
}

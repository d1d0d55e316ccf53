/*
 * Shows the running season in the shop and leads from there to the offer of its pass. OnCreate
 * dresses the view in the season's pictures and texts, or leaves it as it is without a season. A
 * click closes the shop and opens the offer, with a callback that opens the shop again.
 */
namespace RibbonRoom;

/// <summary>The season pass on top of the shop.</summary>
public sealed class ShopSeasonPassController : ShopBaseUIPartController
{
    public Picture BigImage = null!;
    public Picture Background = null!;
    public Label Title = null!;

    protected override long RemainingTime => CurrentGame.Season?.RemainingTime ?? 0;

    public void DiscoverMoreClicked()
    {
        if (CurrentGame.Season is not { } season || Node.GetInParents<ShopPopup>() is not { IsOpeningAnimationFinished: true } shop)
            return;
        if (!IAPController.IsReachable)
        {
            ShopHandler.Warn(BigImage.Node, "key_no_internet");
            return;
        }
        SoundRaiser.RaiseButtonPress();
        PopupManager.Forget<IReturnsAfterShop>();
        // Read before the shop closes. If it is null or empty, the shop's own prefix is reported
        // as the trigger.
        string trigger = shop.Origin;
        shop.Close();
        SeasonPassOfferPopup.Open(season, trigger is { Length: > 0 } ? trigger : ReportEvent.TriggerPrefix.Shop.Value, () =>
            ShopPopup.Open(new(IsUserClick: false, IsShopIconClick: true, IsReturn: true))
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (CurrentGame.Season is not { } season)
            return;
        (BigImage.Sprite, Background.Sprite) = (season.Look.ShopBigImage, season.Look.PaidPhaseBackground);
        season.Reword(Node);
        Title.Text = season.Text("season_pass_season_title");
    }
}

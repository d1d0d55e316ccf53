namespace RibbonRoom;

/// <summary>The season pass on top of the shop.</summary>
public sealed class ShopSeasonPassSection : ShopSection
{
    public Picture BigImage = null!;
    public Picture Background = null!;
    public Label TitleText = null!;

    protected override long RemainingMs => CurrentGame.Season?.RemainingMs ?? 0;

    public void OnDiscoverMoreClicked()
    {
        if (
            CurrentGame.Season is not { } season
            || Node.GetComponentInParents<ShopPopup>() is not { IsOpeningAnimationFinished: true } shop
        )
            return;
        if (!IAPController.IsStoreReachable)
        {
            ShopHelper.ShowWarning(BigImage.Node, "key_no_internet");
            return;
        }
        SoundEffects.PlayButtonPress();
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
        string trigger = shop.PurchaseReason;
        shop.Close();
        SeasonPassOfferPopup.Open(season, trigger is { Length: > 0 } ? trigger : ReportEvents.ReasonPrefix.Shop.Value, () =>
            ShopPopup.Open(new(IsOpenedByPlayer: false, IsShopIconClick: true, IsReopened: true))
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (CurrentGame.Season is not { } season)
            return;
        (BigImage.Sprite, Background.Sprite) = (season.Theme.ShopBigImage, season.Theme.PaidPhaseBackground);
        season.ShowSeasonTexts(Node);
        TitleText.Text = season.GetText("season_pass_season_title");
    }
}

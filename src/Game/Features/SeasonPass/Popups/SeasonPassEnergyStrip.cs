namespace RibbonRoom;

/// <summary>Tells a player who lacks energy how much comes with the pass.</summary>
public sealed class SeasonPassEnergyStrip : Component
{
    public Picture Background = null!;
    public Label Energy = null!;

    private static ActiveSeason Season => MasterController.Instance.ActiveSeason;

    public void PurchaseClick()
    {
        if (!Season.Available || Node.GetInParents<EnergyPopup>() is not { IsOpeningAnimationFinished: true } popup)
            return;
        SoundRaiser.RaiseButtonPress();
        popup.DisableAutoPopupForClose();
        popup.ClosePopupClick();
        PopupManager.Forget<IReturnsAfterShop>();
        SeasonPassGenericPopup.Open(
            Season,
            SeasonPassGenericContent.GOLD_PASS_PURCHASE,
            new(Live.IsHomeShown, IsPopup: true, IsEnergyShop: true, "", IsShopPopup: false)
        );
    }

    protected override void OnCreate()
    {
        if (Season.ActiveSeasonContent is not { } look)
            return;
        Background.Sprite = look.PaidPhaseBackground;
        Season.Reword(Node);
        Energy.Text = $"+{Season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.GoldPass)?.Energy}";
    }
}

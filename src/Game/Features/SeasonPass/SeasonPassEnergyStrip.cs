/*
 * Offers the season pass inside the energy popup. On creation it takes its background from the
 * season's look and its number from the gold pass package; without a look it stays as laid out. A
 * tap closes the energy popup and then opens the pass purchase.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>Tells a player who lacks energy how much comes with the pass.</summary>
public sealed class SeasonPassEnergyStrip : Component
{
    public Picture Background = null!;
    public Label Energy = null!;

    private static ActiveSeason Season => MasterController.Instance.ActiveSeason;

    public void PurchaseClick()
    {
        // Taps do nothing until the surrounding energy popup has finished its opening animation.
        if (!Season.Available || Node.GetInParents<EnergyPopup>() is not { IsOpeningAnimationFinished: true } popup)
            return;
        SoundHapticRaiser.RaiseButtonPress();
        popup.DisableAutoPopupForClose();
        popup.ClosePopupClick();
        PopupManager.RemoveRequestForceTriggers();
        PopupManager.ShowSeasonGoldPassPurchase(Season, true, Live.IsHomeShown, "", false, true);
    }

    protected override void OnCreate()
    {
        if (Season.ActiveSeasonAddressable is not { } look)
            return;
        Background.Sprite = look.PaidPhaseBackground;
        Season.Reword(Node);
        // A package with 50 energy shows "+50".
        Energy.Text = $"+{Season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.GoldPass)?.Energy}";
    }
}

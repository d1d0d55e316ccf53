/*
 * Initialize finds the pack, starts its countdown in the shop data and then shows it; closing the
 * popup can lead on to the shop button tutorial.
 */
namespace RibbonRoom;

/// <summary>Offers the one-time pack for new players. Its countdown starts when the popup first opens.</summary>
public sealed class StarterPackPopup : OfferPopupBase
{
    protected override long? MsUntilOfferEnd => ShopOfferManager.GetShopEntity()?.GetStarterPackRemainingMs();

    public override string GetNameForAnalytics() => "starter_pack_offer";

    public void Initialize()
    {
        if (IAPController.GetPackagesConfig().FindStarterPack() is not { } package)
        {
            // Closes before the countdown is started, so a missing package uses up none of the
            // offer's time.
            Close();
            return;
        }
        ShopOfferManager
            .GetShopEntity()!
            .StartStarterPackCountdown(IAPController.Instance?.ShopOfferManager?.StarterPackConfig, CurrentGame.PlayerLevel);
        ShowPackage(package);
        TitleText!.Text = Localizer.GetText("key_exclaimed", TitleText.Text);
    }

    public override void OnCloseClicked()
    {
        base.OnCloseClicked();
        // The tutorial step points at the shop button, so it waits while another popup is open or
        // queued, or another screen is selected.
        if (PopupManager.IsAnyPopupActive() || PopupManager.WillPopupOpenWhenIdle() || !CurrentGame.IsHomeScreenSelected)
            return;
        if (Tutorials.NextTutorialStepOnHomeScreen == TutorialStepId.ShopButton)
            Tutorials.RequestStep(TutorialStepId.ShopButton, TopBarController.CurrentTopBar!.GetShopButtonNode());
    }
}

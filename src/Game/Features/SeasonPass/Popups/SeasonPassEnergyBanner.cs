/*
 * Offers the pass inside the energy popup and shows the energy it brings. OnCreate fills the
 * banner once from the current season; OnPurchaseClicked swaps the energy popup for the offer and
 * hands over a callback that can open it again.
 */
namespace RibbonRoom;

/// <summary>Tells a player who lacks energy how much comes with the pass.</summary>
public sealed class SeasonPassEnergyBanner : Component
{
    public Picture Background = null!;
    public Label EnergyText = null!;

    public void OnPurchaseClicked()
    {
        // Ignores the tap without a season, outside an energy popup, or while that popup is still
        // opening.
        if (
            CurrentGame.Season is not { } season
            || Node.GetComponentInParents<EnergyPopup>() is not { IsOpeningAnimationFinished: true } popup
        )
            return;
        SoundEffects.PlayButtonPress();
        popup.Close();
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
        SeasonPassOfferPopup.Open(
            season,
            CurrentGame.ShownBoard?.BoardData.EventData is { } boardWeek
                ? $"event_{boardWeek.EventTag}_energy"
                : ReportEvents.ReasonPrefix.Energy.Value,
            () => EnergyPopup.Open(isAutomatic: true)
        );
    }

    protected override void OnCreate()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Background.Sprite = season.Theme.PaidPhaseBackground;
        season.ShowSeasonTexts(Node);
        // If the season has no gold pass package, the null energy adds nothing and only "+" is
        // shown.
        EnergyText.Text = $"+{season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.GoldPass)?.Energy}";
    }
}

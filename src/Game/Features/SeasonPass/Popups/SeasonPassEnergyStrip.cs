/*
 * Advertises the pass to a player in the energy popup. OnCreate takes the background, texts and
 * energy amount from the current season and does nothing without one. PurchaseClick closes the
 * surrounding popup before it opens the offer.
 */
namespace RibbonRoom;

/// <summary>Tells a player who lacks energy how much comes with the pass.</summary>
public sealed class SeasonPassEnergyStrip : Component
{
    public Picture Background = null!;
    public Label Energy = null!;

    public void PurchaseClick()
    {
        if (CurrentGame.Season is not { } season || Node.GetInParents<EnergyPopup>() is not { IsOpeningAnimationFinished: true } popup)
            return;
        SoundRaiser.RaiseButtonPress();
        popup.Close();
        PopupManager.Forget<IReturnsAfterShop>();
        // Without a shown board, or on one without event data, the trigger falls back to the plain
        // energy prefix. The last argument lets the offer bring the energy popup back.
        SeasonPassOfferPopup.Open(
            season,
            CurrentGame.ShownBoard?.BoardData.EventData is { } boardWeek
                ? $"event_{boardWeek.EventTag}_energy"
                : ReportEvent.TriggerPrefix.Energy.Value,
            () => EnergyPopup.Open(byItself: true)
        );
    }

    protected override void OnCreate()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Background.Sprite = season.Look.PaidPhaseBackground;
        season.Reword(Node);
        Energy.Text = $"+{season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.GoldPass)?.Energy}";
    }
}

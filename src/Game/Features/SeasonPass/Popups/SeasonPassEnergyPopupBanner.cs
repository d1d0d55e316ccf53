/*
 * Fills a pass banner for the energy popup when created, and on a tap replaces that popup with the
 * pass offer. The season is read anew on the tap, so it may be gone by then even if the banner was
 * filled.
 */
namespace RibbonRoom;

/// <summary>Shows a player without energy how much energy comes with the pass.</summary>
public sealed class SeasonPassEnergyPopupBanner : Component
{
    public Picture Background = null!;
    public Label EnergyText = null!;

    public void OnPassOfferClicked()
    {
        var season = CurrentGame.Season;
        var energyPopup = Node.GetComponentInParents<EnergyPopup>();
        // A missing parent popup fails this pattern as well as one still opening, so both leave
        // the tap without effect.
        if (season == null || energyPopup is not { IsOpeningAnimationFinished: true })
            return;
        SoundEffects.PlaySoundOfButtonPress();
        energyPopup.Close();
        PopupManager.RemovePopupsWaitingToReopen();
        var boardWeek = CurrentGame.ShownBoardData.EventData;
        // The reason names the board's event if there is one: a tag "x" gives "event_x_energy".
        var openReason = boardWeek == null ? AnalyticsEvents.AnalyticsReasonPrefix.Energy.Text : $"event_{boardWeek.EventTag}_energy";
        // The energy popup is already closed here, so the callback opens a new one.
        SeasonPassOfferPopup.OpenOffer(season, openReason, reopenPreviousPopup: () => EnergyPopup.Open(isAutomatic: true));
    }

    protected override void OnCreate()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Background.Sprite = season.Theme.PaidPhaseBackground;
        season.ShowSeasonTexts(Node);
        EnergyText.Text = $"+{NumberFormatter.Format(season.GetPassPackage(SeasonPassType.GoldPass)?.Energy)}";
    }
}

/*
 * Fills the header area with the current phase, its points and the pass offer or owned pass. At
 * opening it receives the points shown last time, and the animation code then moves the same bar
 * and phase number on to the new total. The pass area shows exactly one of three nodes, chosen
 * from whether a pass is for sale and whether one is owned.
 */
namespace RibbonRoom;

// The progress bar of the current phase, and the pass next to it.
public sealed partial class SeasonPassTrackPopup
{
    public Node ProgressParent = null!;
    public ProgressBar ProgressBar = null!;
    public Picture PointImage = null!;
    public Picture PhaseNumberBackground = null!;
    public Label PhaseNumberText = null!;
    public Node PointMultiplierParent = null!;
    public Label PointMultiplierText = null!;
    public Node PassOfferPanel = null!;
    public Picture PassOfferImage = null!;
    public Label PassOfferTitleText = null!;
    public Label PassOfferButtonText = null!;
    public Node OwnedPassPanel = null!;
    public Picture OwnedPassImage = null!;
    public Label OwnedPassNameText = null!;

    /// <summary>Shown in place of the pass if the player can't buy one.</summary>
    public Node DecorationInsteadOfPass = null!;

    private void ShowProgressInPhase(int seasonPoints)
    {
        int phase = TrackConfig.GetPhaseNumberAtPoints(seasonPoints);
        // Once all rewards are earned there is nothing left to fill, so the bar is hidden, though
        // its values are still set below.
        ProgressParent.SetActive(!Season.AreAllRewardsEarnedAtPoints(seasonPoints));
        ShowCurrentPhaseNumber(phase);
        ProgressBar.Initialize(TrackConfig.GetPhaseData(phase)!.TotalPoint, TrackConfig.GetPointsWithinPhase(seasonPoints));
        ProgressBar.UpdateProgressText();
    }

    private void ShowCurrentPhaseNumber(int phaseNumber)
    {
        // The bank counts as the phase after the last one: with 30 phases, number 31 shows the
        // bank icon and no number.
        bool isBank = phaseNumber > TrackConfig.Phases.Count;
        PhaseNumberBackground.Sprite = isBank ? Theme.BonusBankIcon : Theme.ScoreUI;
        PhaseNumberText.Text = isBank ? "" : $"{phaseNumber}";
    }

    private void ShowPassOfferOrOwnedPass()
    {
        PointImage.Sprite = Season.PointSprite;
        ShowSuperPassBonus();

        bool showsButton = Season.IsPassForSale;
        bool showsOwnedPass = !showsButton && SavedSeasonProgress.IsPaid;
        // A player who already holds a pass and still gets an offer can only be offered the
        // upgrade, so this picks the super pass picture and the upgrade text.
        bool doesButtonSellUpgrade = SavedSeasonProgress.IsPaid;
        PassOfferPanel.SetActive(showsButton);
        OwnedPassPanel.SetActive(showsOwnedPass);
        DecorationInsteadOfPass.SetActive(!showsButton && !showsOwnedPass);
        PassOfferImage.Sprite = SeasonThemeLoader.GetSeasonPassSprite(isSuperPass: doesButtonSellUpgrade);
        OwnedPassImage.Sprite = SeasonThemeLoader.GetSeasonPassSprite(isSuperPass: SavedSeasonProgress.IsPaidSuper);
        PassOfferTitleText.Text = Season.GetSeasonText("season_pass_goldpass_title");
        PassOfferButtonText.Text = Season.GetSeasonText(doesButtonSellUpgrade ? "season_pass_upgrade" : "season_pass_activate");
        OwnedPassNameText.Text = Season.GetSeasonText(SavedSeasonProgress.IsPaidSuper ? "season_pass_super_pass" : "season_pass_gold_pass");
    }

    private void ShowSuperPassBonus()
    {
        PointMultiplierParent.SetActive(SavedSeasonProgress.IsPaidSuper);
        PointMultiplierText.Text = $"{NumberFormatter.Format((decimal)TrackConfig.SuperPointMultiplier)}x";
        // Only the fill sprite is replaced; the background is passed back unchanged. Without the
        // super pass the bar keeps the sprites it has.
        if (SavedSeasonProgress.IsPaidSuper)
            ProgressBar.SetSprites(ProgressBar.BarBackgroundImage!.Sprite, Sprite.Get("progress-fill-gold"));
    }
}

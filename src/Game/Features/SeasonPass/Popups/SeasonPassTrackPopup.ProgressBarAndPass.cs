using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The progress bar of the current phase, and the pass next to it.
public sealed partial class SeasonPassTrackPopup
{
    public Node ProgressParent = null!;
    public ProgressBar ProgressBar = null!;
    public Picture SeasonCoinImage = null!;
    public Picture PhaseNumberBackground = null!;
    public Label PhaseNumberText = null!;
    public Node SuperPassMultiplierParent = null!;
    public Label SuperPassMultiplierText = null!;
    public Node GoldPassButton = null!;
    public Picture GoldPassButtonImage = null!;
    public Label GoldPassText = null!;
    public Label GoldPassActivateText = null!;
    public Node SuperPassTicketParent = null!;
    public Picture SuperPassTicketImage = null!;
    public Label SuperPassText = null!;

    /// <summary>Shown in place of the pass if the player can't buy one.</summary>
    public Node NoPassDecoration = null!;

    private void ShowProgressInPhase(int seasonPoints)
    {
        int phase = TrackConfig.GetPhaseNumberAtPoints(seasonPoints);
        ProgressParent.SetActive(!Season.AreAllRewardsEarnedAtPoints(seasonPoints));
        ShowCurrentPhaseNumber(phase);
        ProgressBar.Initialize(TrackConfig.GetPhaseData(phase)!.TotalPoint, TrackConfig.GetPointsWithinPhase(seasonPoints));
        ProgressBar.UpdateProgressText();
    }

    private void ShowCurrentPhaseNumber(int phaseNumber)
    {
        bool isBank = phaseNumber > TrackConfig.Phases.Count;
        PhaseNumberBackground.Sprite = isBank ? Theme.BonusBankIcon : Theme.ScoreUI;
        PhaseNumberText.Text = isBank ? "" : $"{phaseNumber}";
    }

    private void ShowPassButtonOrTicket()
    {
        SeasonCoinImage.Sprite = Season.PointSprite;
        ShowSuperPassBonus();

        bool showsButton = Season.IsPassForSale;
        bool showsTicket = !showsButton && SavedProgress.IsPaid;
        bool doesButtonSellUpgrade = SavedProgress.IsPaid;
        GoldPassButton.SetActive(showsButton);
        SuperPassTicketParent.SetActive(showsTicket);
        NoPassDecoration.SetActive(!showsButton && !showsTicket);
        GoldPassButtonImage.Sprite = SeasonThemeLoader.GetTicketSprite(isSuper: doesButtonSellUpgrade);
        SuperPassTicketImage.Sprite = SeasonThemeLoader.GetTicketSprite(isSuper: SavedProgress.IsPaidSuper);
        GoldPassText.Text = Season.GetSeasonText("season_pass_goldpass_title");
        GoldPassActivateText.Text = Season.GetSeasonText(doesButtonSellUpgrade ? "season_pass_upgrade" : "season_pass_activate");
        SuperPassText.Text = Season.GetSeasonText(SavedProgress.IsPaidSuper ? "season_pass_super_pass" : "season_pass_gold_pass");
    }

    private void ShowSuperPassBonus()
    {
        SuperPassMultiplierParent.SetActive(SavedProgress.IsPaidSuper);
        SuperPassMultiplierText.Text = $"{NumberAndDateFormatter.FormatNumber((decimal)TrackConfig.SuperPointMultiplier)}x";
        if (SavedProgress.IsPaidSuper)
            ProgressBar.SetSprites(ProgressBar.BarBackgroundImage!.Sprite, Sprite.Get("progress-fill-gold"));
    }
}

/*
 * Draws the header above the track: the bar and number of the phase in progress, and the state of
 * the pass beside it. Initialize calls ShowPass and then ShowProgress with the points already
 * seen; the replay of new points afterwards moves the same bar and calls ShowPhaseNumber as it
 * enters a phase.
 */
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// The bar of the phase in progress, and the pass beside it.
public sealed partial class SeasonPassUIController
{
    public Node ProgressParent = null!;
    public ProgressBar ProgressBar = null!;
    public Picture SeasonCoinImage = null!;
    public Picture PhaseNoBackground = null!;
    public Label PhaseNoText = null!;
    public Node SuperPassMultiplierParent = null!;
    public Label SuperPassMultiplierText = null!;
    public Node GoldPassButton = null!;
    public Picture GoldPassButtonImage = null!;
    public Label GoldPassText = null!;
    public Label GoldPassActivateText = null!;
    public Node SuperPassTicketParent = null!;
    public Picture SuperPassTicketImage = null!;
    public Label SuperPassText = null!;

    /// <summary>Stand where the pass would be, where there is none to be had.</summary>
    public Node Presents = null!;

    /// <summary>
    /// Takes the points as an argument instead of reading Record.Point, so that the bar can open at
    /// the old count and PlayNewPoints can fill the rest.
    /// </summary>
    private void ShowProgress(int points)
    {
        int phase = Rules.FindPhaseFromPoints(points);
        ProgressParent.SetActive(!Season.IsFullWith(points));
        ShowPhaseNumber(phase);
        ProgressBar.Initialize(Rules.GetPhaseData(phase)!.TotalPoint, Rules.FindPhasePoints(points));
        ProgressBar.SetText();
    }

    private void ShowPhaseNumber(int phase)
    {
        // With 30 phases, phase 30 still shows its number, while 31 lies behind the last one and
        // gets the bank's icon and no text.
        bool isBank = phase > Rules.Phases.Count;
        PhaseNoBackground.Sprite = isBank ? Look.BonusBankIcon : Look.ScoreUI;
        PhaseNoText.Text = isBank ? "" : $"{phase}";
    }

    private void ShowPass()
    {
        SeasonCoinImage.Sprite = Season.Coin;
        SuperPassMultiplierParent.SetActive(Record.IsPaidSuper);
        SuperPassMultiplierText.Text = $"{Written.Number((decimal)Rules.SuperPointMultiplier)}x";
        if (Record.IsPaidSuper)
            ProgressBar.SetUI(ProgressBar.BarBackgroundImage!.Sprite, Sprite.Get("progress-fill-gold"));

        // One of three views shows. While a pass is for sale it is the button, also for a gold
        // holder who can upgrade; otherwise a payer sees her ticket, and whoever has no pass sees
        // Presents.
        bool isComplete = Record.IsPaid && !Season.SellsPass;
        GoldPassButton.SetActive(Season.SellsPass);
        SuperPassTicketParent.SetActive(isComplete);
        Presents.SetActive(!isComplete && !Season.SellsPass);
        GoldPassButtonImage.Sprite = SeasonThemes.GetTicket(isSuper: Record.IsPaid);
        SuperPassTicketImage.Sprite = SeasonThemes.GetTicket(Record.IsPaidSuper);
        GoldPassText.Text = Season.Text("season_pass_goldpass_title");
        GoldPassActivateText.Text = Season.Text(Record.IsPaid ? "season_pass_upgrade" : "season_pass_activate");
        SuperPassText.Text = Season.Text(Record.IsPaidSuper ? "season_pass_super_pass" : "season_pass_gold_pass");
    }
}

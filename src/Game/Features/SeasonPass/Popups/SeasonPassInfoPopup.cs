/*
 * Fills the explanation of the season with the pictures of its theme and its own texts. The gold
 * pass section appears only if the season has paid rewards.
 */
namespace RibbonRoom;

/// <summary>Explains the season in three pictures.</summary>
public sealed class SeasonPassInfoPopup : BasePopup, ISeasonPopup
{
    public Picture PointIcon = null!;
    public Picture ProgressBarStartIcon = null!;
    public Picture ProgressBarEndIcon = null!;
    public Picture PassImage = null!;
    public Label GoldPassDescriptionText = null!;
    public Node GoldPassSection = null!;
    public List<Node> NodesShownOneByOne = [];

    /// <summary>
    /// Gives "seasonpass_info_board" while the board is shown and "seasonpass_info_meta" otherwise.
    /// </summary>
    public override string GetNameForAnalytics() => $"seasonpass_info_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize(Season season)
    {
        var theme = season.Theme;
        season.ShowSeasonTexts(Node);
        TitleText!.Text = Localizer.GetText("key_exclaimed", season.GetSeasonText("season_pass_season_title"));
        PointIcon.Sprite = ProgressBarStartIcon.Sprite = theme.SeasonCoin;
        ProgressBarEndIcon.Sprite = theme.ScoreUI;
        PassImage.Sprite = theme.InfoRewardSprite;
        GoldPassDescriptionText.Text = season.GetSeasonText("season_pass_cupid_desc", "season_pass_goldpass_title");
        GoldPassSection.SetActive(season.HasPaidRewards);
        // Comes last, so that the parts already have their content when they appear. Initialize
        // returns without waiting for the end of the reveal.
        ShowPartsOneByOne(NodesShownOneByOne).FireAndForget();
    }
}

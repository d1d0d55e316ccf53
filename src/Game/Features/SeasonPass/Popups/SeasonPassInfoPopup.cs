namespace RibbonRoom;

/// <summary>Explains the season in three pictures.</summary>
public sealed class SeasonPassInfoPopup : BasePopup, ISeasonPopup
{
    public Picture PointIcon = null!;
    public Picture ProgressIcon1 = null!;
    public Picture ProgressIcon2 = null!;
    public Picture UnlockImage = null!;
    public Label GoldPassDescriptionText = null!;
    public Node PassSection = null!;
    public List<Node> NodesToReveal = [];

    public override string GetReportedName() => $"seasonpass_info_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize(Season season)
    {
        var theme = season.Theme;
        season.ShowSeasonTexts(Node);
        TitleText!.Text = Localizer.GetText("key_exclaimed", season.GetSeasonText("season_pass_season_title"));
        PointIcon.Sprite = ProgressIcon1.Sprite = theme.SeasonCoin;
        ProgressIcon2.Sprite = theme.ScoreUI;
        UnlockImage.Sprite = theme.InfoRewardSprite;
        GoldPassDescriptionText.Text = season.GetSeasonText("season_pass_cupid_desc", "season_pass_goldpass_title");
        PassSection.SetActive(season.HasPaidRewards);
        ShowPartsOneByOne(NodesToReveal).FireAndForget();
    }
}

namespace RibbonRoom;

/// <summary>The season in three pictures: earn points, unlock presents, get more with a pass.</summary>
public sealed class SeasonPassInfoPopup : BasePopup, ISeasonPopup
{
    public Picture PointIcon = null!;
    public Picture ProgressIcon1 = null!;
    public Picture ProgressIcon2 = null!;
    public Picture UnlockImage = null!;
    public Label GoldPassBottomDesc = null!;
    public Node PassPart = null!;
    public List<Node> AnimateObjects = [];

    public override string GetName() => $"seasonpass_info_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize(Season season)
    {
        var look = season.Look;
        season.Reword(Node);
        TitleText!.Text = Localizer.Text("key_exclaimed", season.Text("season_pass_season_title"));
        PointIcon.Sprite = ProgressIcon1.Sprite = look.SeasonCoin;
        (ProgressIcon2.Sprite, UnlockImage.Sprite) = (look.ScoreUI, look.InfoRewardSprite);
        GoldPassBottomDesc.Text = season.Text("season_pass_cupid_desc", "season_pass_goldpass_title");
        PassPart.SetActive(season.HasPassSide);
        BringIn(AnimateObjects).Forget();
    }
}

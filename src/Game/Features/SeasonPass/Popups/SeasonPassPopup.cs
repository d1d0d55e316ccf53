using Prefix = RibbonRoom.ReportEvents.ReasonPrefix;

namespace RibbonRoom;

/// <summary>Base class of the season's small popups. The close button does the same as the main button.</summary>
public abstract class SeasonPassPopup : BasePopup, ISeasonPopup
{
    public Picture? PopupBackground;
    public Picture? RewardsBorder;

    private string _reportName = "";

    public Season Season { get; private set; } = null!;

    public override bool CanGrantUnlimitedEnergy => true;

    /// <summary>The name of the popup in reports.</summary>
    protected abstract string PopupReportName { get; }

    protected abstract string Title { get; }

    protected SeasonTheme Theme => Season.Theme;

    public override string GetReportedName() => _reportName;

    public void Initialize(Season season)
    {
        Season = season;
        _reportName = $"seasonpass_{PopupReportName}_{(CurrentGame.IsBoardShown ? Prefix.Board : Prefix.Meta).Value}";
        PopupBackground?.Color = Theme.PopupBackgroundColor;
        RewardsBorder?.Color = Theme.RewardBackgroundColor;
        season.ShowSeasonTexts(Node);
        TitleText!.Text = Title;
        ShowContent();
    }

    /// <summary>Called by the main button and the close button.</summary>
    public abstract void OnContinueClicked();

    public override void OnCloseClicked() => OnContinueClicked();

    protected abstract void ShowContent();

    /// <summary>Shows all rewards, with equal ones merged. If there are too many for the space, they are shown smaller.</summary>
    protected void ShowRewards(Node rewardsParent, IEnumerable<IReward> rewards)
    {
        foreach (var reward in rewards.GetValidEntries().ReplaceChestsByContents().MergeEqualEntries())
            ViewFactory.Create<RewardView>("SeasonPassClaimItem", rewardsParent).ShowReward(reward);
        ShrinkToFitList(rewardsParent);
        bool areAllRewardsVisible = rewardsParent.Size.Y <= rewardsParent.Parent!.Size.Y;
        if (areAllRewardsVisible)
            return;
        var grid = rewardsParent.GetComponent<Layout>()!;
        grid.FitHeight = false;
        grid.ShrinksToFit = true;
        grid.Columns = 0;
        rewardsParent.Size = rewardsParent.Parent.Size;
        grid.PlaceChildren();
    }
}

/// <summary>Welcomes the player to a new season.</summary>
public sealed class SeasonPassStartPopup : SeasonPassPopup
{
    public Picture StartPicture = null!;
    public Label StartText = null!;

    protected override string PopupReportName => "start";

    protected override string Title => Season.GetText("season_pass_season_title");

    public override void OnContinueClicked()
    {
        Close();
        SeasonPassTrackPopup.Open(Season);
    }

    protected override void ShowContent()
    {
        StartPicture.Sprite = Theme.StartImage;
        StartText.Text = Season.GetText("season_pass_season_start");
    }
}

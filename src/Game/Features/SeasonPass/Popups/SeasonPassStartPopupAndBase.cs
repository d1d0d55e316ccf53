/*
 * Gives the season's small popups a common setup, reward list and close behaviour, and defines the
 * start popup on top of it. Initialize must run first, because the theme, the title and the
 * content of a subclass are read from the season it stores. It then fills the shared parts and
 * ends with the subclass's ShowContent. Both buttons lead to OnContinueClicked, which in the start
 * popup closes it and opens the track.
 */
using Prefix = RibbonRoom.AnalyticsEvents.AnalyticsReasonPrefix;

namespace RibbonRoom;

/// <summary>Base class of the season's small popups. The close button does the same as the main button.</summary>
public abstract class SeasonPassPopupBase : BasePopup, ISeasonPopup
{
    public Picture? PopupBackground;
    public Picture? RewardsBorder;

    private string _nameForAnalytics = "";

    public Season ShownSeason { get; private set; } = null!;

    public override bool CanContainUnlimitedEnergyReward => true;

    protected abstract string PopupKindForAnalytics { get; }

    protected abstract string PopupTitle { get; }

    protected SeasonTheme ShownSeasonTheme => ShownSeason.Theme;

    public override string GetNameForAnalytics() => _nameForAnalytics;

    public void Initialize(Season season)
    {
        ShownSeason = season;
        // Built once here, so the name keeps the place where the popup was opened even if the
        // screen changes later.
        _nameForAnalytics = $"seasonpass_{PopupKindForAnalytics}_{(CurrentGame.IsBoardShown ? Prefix.Board : Prefix.HomeScreen).Text}";
        PopupBackground?.Color = ShownSeasonTheme.PopupBackgroundColor;
        RewardsBorder?.Color = ShownSeasonTheme.RewardBackgroundColor;
        season.ShowSeasonTexts(Node);
        TitleText!.Text = PopupTitle;
        ShowContent();
    }

    /// <summary>Called by the main button and the close button.</summary>
    public abstract void OnContinueClicked();

    public override void OnCloseClicked() => OnContinueClicked();

    protected abstract void ShowContent();

    /// <summary>Shows all rewards, with equal ones merged, and makes them smaller if there are too many.</summary>
    protected void ShowRewards(Node rewardsParent, IEnumerable<IReward> rewards)
    {
        foreach (var reward in rewards.GetValidRewards().ReplaceChestsWithContents().CombineEqualRewards())
            ViewFactory.Create<RewardView>("SeasonPassClaimItem", rewardsParent).ShowReward(reward);
        // The height is fitted to the rewards before it is compared with the parent, since the
        // comparison is only meaningful for the final list height.
        ShrinkPopupHeightToFitList(rewardsParent);
        bool areAllRewardsVisible = rewardsParent.Size.Y <= rewardsParent.Parent!.Size.Y;
        if (!areAllRewardsVisible)
            ShrinkRewardsToFitParent(rewardsParent);
    }

    private static void ShrinkRewardsToFitParent(Node rewardsParent)
    {
        var grid = rewardsParent.GetComponent<Layout>()!;
        grid.FitHeight = false;
        grid.ShrinksToFit = true;
        grid.Columns = 0;
        // The list takes exactly the parent's size, and fitting the height is switched off first
        // so that the layout works within this size instead of growing with its rewards.
        rewardsParent.Size = rewardsParent.Parent!.Size;
        grid.PlaceChildren();
    }
}

/// <summary>Welcomes the player to a new season.</summary>
public sealed class SeasonPassStartPopup : SeasonPassPopupBase
{
    public Picture SeasonStartImage = null!;
    public Label SeasonStartText = null!;

    protected override string PopupKindForAnalytics => "start";

    protected override string PopupTitle => ShownSeason.GetSeasonText("season_pass_season_title");

    public override void OnContinueClicked()
    {
        Close();
        SeasonPassTrackPopup.OpenTrackPopup(ShownSeason);
    }

    protected override void ShowContent()
    {
        SeasonStartImage.Sprite = ShownSeasonTheme.StartImage;
        SeasonStartText.Text = ShownSeason.GetSeasonText("season_pass_season_start");
    }
}

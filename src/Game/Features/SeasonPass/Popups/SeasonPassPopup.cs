using Prefix = RibbonRoom.ReportEvent.TriggerPrefix;

namespace RibbonRoom;

/// <summary>What the small popups beside the season's track have in common. Whatever closes one runs its main action.</summary>
public abstract class SeasonPassPopup : BasePopup, ISeasonPopup
{
    public Picture? PopupBackground;
    public Picture? RewardsBorder;

    private string _name = "";

    public Season Season { get; private set; } = null!;

    public override bool GrantsUnlimitedEnergy => true;

    /// <summary>As reports name it.</summary>
    protected abstract string Kind { get; }

    protected abstract string Title { get; }

    protected SeasonContent Look => Season.Look;

    public override string GetName() => _name;

    public void Initialize(Season season)
    {
        Season = season;
        _name = $"seasonpass_{Kind}_{(CurrentGame.IsBoardShown ? Prefix.Board : Prefix.Meta).Value}";
        PopupBackground?.Color = Look.PopupBackgroundColor;
        RewardsBorder?.Color = Look.RewardBackgroundColor;
        season.Reword(Node);
        TitleText!.Text = Title;
        Show();
    }

    /// <summary>Its main action.</summary>
    public abstract void ContinueClicked();

    public override void ClosePopupClick() => ContinueClicked();

    protected abstract void Show();

    /// <summary>The same things stand together. All are in view: many are smaller.</summary>
    protected void Fill(Node parent, IEnumerable<IReward> rewards)
    {
        foreach (var prize in rewards.Read().Unpack().AddUp())
            Views.Create<BaseRewardImage>("SeasonPassClaimItem", parent).Show(prize);
        FitTo(parent);
        if (parent.Size.Y <= parent.Parent!.Size.Y)
            return;
        var grid = parent.Get<Layout>()!;
        (grid.FitHeight, grid.Shrinks, grid.Columns) = (false, true, 0);
        parent.Size = parent.Parent.Size;
        grid.Apply();
    }
}

/// <summary>Welcomes the player to a new season.</summary>
public sealed class SeasonPassStartPopup : SeasonPassPopup
{
    public Picture FinishImage = null!;
    public Label FinishText = null!;

    protected override string Kind => "start";

    protected override string Title => Season.Text("season_pass_season_title");

    public override void ContinueClicked()
    {
        Close();
        SeasonPassUIController.Open(Season);
    }

    protected override void Show() => (FinishImage.Sprite, FinishText.Text) = (Look.StartImage, Season.Text("season_pass_season_start"));
}

namespace RibbonRoom;

/// <summary>The base of the album's popups. They close when the album ends, unless they override <see cref="OnAlbumEnded"/>.</summary>
public abstract class CardAlbumPopupBase : BasePopup
{
    public FeatureCountdownView? Countdown;

    public CardAlbum Handler { get; private set; } = null!;

    /// <summary>True if the album was over when this popup last checked.</summary>
    protected bool IsAlbumOver { get; private set; }

    protected abstract string ReportNameSuffix { get; }

    public override string GetReportedName() => $"cardcollection_{ReportNameSuffix}";

    public virtual void Initialize(CardAlbum handler)
    {
        Handler = handler;
        ReportedDetail = $"{handler.ID}";
        IsAlbumOver = handler.IsAlbumFinished;
        TitleText?.Text = handler.GetAlbumText("key_main_popup_title");
    }

    /// <summary>Called when the album's time is up or its last page is complete.</summary>
    protected virtual void OnAlbumEnded() => Close();

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (Handler == null)
            return;
        if (!Handler.IsAlbumFinished)
            Countdown?.UpdateCountdownTextInTwoUnits(Math.Max(0, Handler.RemainingMs));
        else if (!IsAlbumOver)
        {
            IsAlbumOver = true;
            OnAlbumEnded();
        }
    }

    /// <summary>Closes the popup. The cards continue their flight to the album.</summary>
    protected void CloseAndFlyCards(IEnumerable<Node> cards)
    {
        var flying = cards.ToList();
        if (RewardLayer.LayerNode is { } sky)
            flying.ForEach(card => card.SetParent(sky));
        Close(isSilent: true);
        Handler.FlyCardsToAlbum(flying).FireAndForget();
    }

    /// <summary>Shows the parts of a reward side by side.</summary>
    internal static void ShowRewards(Node rewardRow, CombinedReward? reward) =>
        reward.GetValidRewards().CreateRewardViews(rewardRow, opensTooltip: true);
}

namespace RibbonRoom;

/// <summary>What all popups of an album have in common. They go when it ends, unless they say otherwise.</summary>
public abstract class CardAlbumPopup : BasePopup
{
    public FeatureCountdownView? Countdown;

    public CardAlbumHandler Handler { get; private set; } = null!;

    /// <summary>It was over as this popup last looked.</summary>
    protected bool IsAlbumOver { get; private set; }

    protected abstract string ReportNameSuffix { get; }

    public override string GetReportedName() => $"cardcollection_{ReportNameSuffix}";

    public virtual void Initialize(CardAlbumHandler handler)
    {
        Handler = handler;
        ReportDetail = $"{handler.ID}";
        IsAlbumOver = handler.IsAlbumFinished;
        TitleText?.Text = handler.GetText("key_main_popup_title");
    }

    /// <summary>Time is up, or the last page is full.</summary>
    protected virtual void OnAlbumEnded() => Close();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Handler == null)
            return;
        if (!Handler.IsAlbumFinished)
            Countdown?.SetRemainingTimeInTwoUnits(Math.Max(0, Handler.RemainingMs));
        else if (!IsAlbumOver)
        {
            IsAlbumOver = true;
            OnAlbumEnded();
        }
    }

    /// <summary>Closes, and lets the cards fly on to the book.</summary>
    protected void CloseAndFlyCards(IEnumerable<Node> cards)
    {
        var flying = cards.ToList();
        if (RewardLayer.LayerNode is { } sky)
            flying.ForEach(card => card.SetParent(sky));
        Close(isSilent: true);
        Handler.FlyCardsToAlbum(flying).FireAndForget();
    }

    /// <summary>Lays the parts of a reward side by side.</summary>
    internal static void ShowRewards(Node row, GameMainReward? reward) =>
        reward.GetValidEntries().CreateRewardViews(row, opensTooltip: true);
}

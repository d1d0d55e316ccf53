namespace RibbonRoom;

/// <summary>What all popups of an album have in common. They go when it ends, unless they say otherwise.</summary>
public abstract class CardCollectionPopup : BasePopup
{
    public CountdownBackgroundController? Countdown;

    public CardCollectionHandler Handler { get; private set; } = null!;

    /// <summary>It was over as this popup last looked.</summary>
    protected bool IsAlbumOver { get; private set; }

    protected abstract string Kind { get; }

    public override string GetName() => $"cardcollection_{Kind}";

    public virtual void Initialize(CardCollectionHandler handler)
    {
        (Handler, Detail, IsAlbumOver) = (handler, $"{handler.ID}", handler.IsCollectionFinished);
        TitleText?.Text = handler.Text("key_main_popup_title");
    }

    /// <summary>Time is up, or the last page is full.</summary>
    protected virtual void OnAlbumEnded() => Close();

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Handler == null)
            return;
        if (!Handler.IsCollectionFinished)
            Countdown?.SetCountdownOnly2TimeScope(Math.Max(0, Handler.RemainingTime));
        else if (!IsAlbumOver)
        {
            IsAlbumOver = true;
            OnAlbumEnded();
        }
    }

    /// <summary>Closes, and lets the cards fly on to the book.</summary>
    protected void HandOver(IEnumerable<Node> cards)
    {
        var flying = cards.ToList();
        if (RewardLayer.Area is { } sky)
            flying.ForEach(card => card.SetParent(sky));
        Close(isSilent: true);
        Handler.BringHome(flying).Forget();
    }

    /// <summary>Lays the parts of a reward side by side.</summary>
    internal static void ShowRewards(Node row, GameMainReward? reward) => reward.Read().ShowIn(row, tellsMore: true);
}

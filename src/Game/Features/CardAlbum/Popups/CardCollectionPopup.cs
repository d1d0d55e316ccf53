namespace RibbonRoom;

/// <summary>What all popups of an album have in common. They go when it ends, unless they say otherwise.</summary>
public abstract class CardCollectionPopup : BasePopup, IEventReceiver<CardCollectionEvent.FinishCollectionOnUpdateTick>
{
    public CountdownBackgroundController? Countdown;

    public CardCollectionHandler Handler { get; private set; } = null!;

    public override Action CloseAction => ClosePopupClick;

    protected abstract string Kind { get; }

    public override string GetName() => $"cardcollection_{Kind}";

    public virtual void Initialize(CardCollectionHandler handler)
    {
        (Handler, Detail) = (handler, $"{handler.ID}");
        TitleText?.Text = handler.Text("key_main_popup_title");
    }

    public virtual void OnEvent(CardCollectionEvent.FinishCollectionOnUpdateTick e)
    {
        if (e.Handler == Handler && ClosesWithAlbum(e.FeatureEndType))
            PopupManager.DismissPopup(this);
    }

    protected virtual bool ClosesWithAlbum(FeatureEndType featureEndType) => true;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Handler is { IsCollectionFinished: false })
            Countdown?.SetCountdownOnly2TimeScope(Math.Max(0, Handler.RemainingTime));
    }

    /// <summary>Closes, and lets the cards fly on to the book.</summary>
    protected void HandOver(IEnumerable<Node> cards)
    {
        var flying = cards.ToList();
        if (RewardLayer.Area is { } sky)
            flying.ForEach(card => card.SetParent(sky));
        PopupManager.DismissPopupPreventAutoPopup(this, new() { PlayButtonSound = false });
        Handler.BringHome(flying).Forget();
    }

    /// <summary>Lays the parts of a reward side by side.</summary>
    internal static void ShowRewards(Node row, GameMainReward? reward) => reward.Read().ShowIn(row, tellsMore: true);
}

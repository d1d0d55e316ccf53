namespace RibbonRoom;

/// <summary>A popup that only shows that the game is waiting. At most one of each type is open.</summary>
public abstract class BaseLoadingPopup : BasePopup
{
    private const float WayOutSeconds = 10;

    public Button LeaveButton = null!;

    private Action? _leave;
    private double _offeredAt;

    public override string GetName() => "";

    /// <summary>
    /// For a wait whose end lies outside the game, in a page that she may have closed: after some seconds she can leave it.
    /// </summary>
    /// <param name="leave">None when there is no such wait any more.</param>
    public void OfferWayOut(Action? leave)
    {
        (_leave, _offeredAt) = (leave, Time.RealNow);
        LeaveButton.Node.SetActive(false);
    }

    public void Leave()
    {
        var leave = _leave;
        OfferWayOut(null);
        leave?.Invoke();
    }

    protected override void UpdateTick()
    {
        if (_leave is null || Time.RealNow < _offeredAt + WayOutSeconds)
            return;
        if (!LeaveButton.Node.Active)
        {
            LeaveButton.Node.SetActive(true);
            LeaveButton.Node.SetScale(0);
            _ = AnimationLoop.Named("PopIn").StartAnim(LeaveButton.Node);
        }
        // Who waits may hold the input.
        if (Pointer.Blocked && Pointer.Monopolist is null)
            Pointer.Monopolist = Node;
        if (Keyboard.WentDown(Key.Escape, this))
            Leave();
    }
}

/// <summary>The spinner shown while a server is asked.</summary>
public sealed class CircularLoadingPopup : BaseLoadingPopup
{
    public override bool OpensAtOnce => true;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<CircularLoadingPopup>())
            PopupManager.Open<CircularLoadingPopup>();
    }
}

/// <summary>Shown while the store works on a purchase. The board's bubbles wait as long.</summary>
public sealed class ShopLoadingPopup : BaseLoadingPopup
{
    /// <param name="leave">What follows when she waits no longer.</param>
    public static void Open(Action leave)
    {
        if (!PopupManager.IsPopupActive<ShopLoadingPopup>())
            PopupManager.Open<ShopLoadingPopup>(popup => popup.OfferWayOut(leave));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Node.Add<BubblePause>();
    }
}

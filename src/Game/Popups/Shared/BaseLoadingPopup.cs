namespace RibbonRoom;

/// <summary>A popup that only shows that the game is waiting. At most one of each type is open.</summary>
public abstract class BaseLoadingPopup : BasePopup
{
    private const float CancelButtonDelaySeconds = 10;

    public Button CancelButton = null!;

    private Action? _onCancelled;
    private double _waitStartTime;

    public override string GetReportedName() => "";

    /// <summary>
    /// For a wait whose end lies outside the game, in a page that she may have closed: after some seconds she can leave it.
    /// </summary>
    /// <param name="onCancelled">None when there is no such wait any more.</param>
    public void SetCancelAction(Action? onCancelled)
    {
        (_onCancelled, _waitStartTime) = (onCancelled, Time.RealSeconds);
        CancelButton.Node.SetActive(false);
    }

    public void CancelWait()
    {
        var leave = _onCancelled;
        SetCancelAction(null);
        leave?.Invoke();
    }

    protected override void UpdateTick()
    {
        if (_onCancelled is null || Time.RealSeconds < _waitStartTime + CancelButtonDelaySeconds)
            return;
        if (!CancelButton.Node.Active)
        {
            CancelButton.Node.SetActive(true);
            CancelButton.Node.SetScale(0);
            _ = AnimationLoop.Named("PopIn").StartAnimation(CancelButton.Node);
        }
        // Who waits may hold the input.
        if (Pointer.IsBlocked && Pointer.ExclusiveNode is null)
            Pointer.ExclusiveNode = Node;
        if (Keyboard.WasPressed(Key.Escape, this))
            CancelWait();
    }
}

/// <summary>The spinner shown while a server is asked.</summary>
public sealed class CircularLoadingPopup : BaseLoadingPopup
{
    public override bool SkipsOpeningAnimation => true;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<CircularLoadingPopup>())
            PopupManager.Open<CircularLoadingPopup>();
    }
}

/// <summary>Shown while the store works on a purchase. The board's bubbles wait as long.</summary>
public sealed class ShopLoadingPopup : BaseLoadingPopup
{
    /// <param name="onCancelled">What follows when she waits no longer.</param>
    public static void Open(Action onCancelled)
    {
        if (!PopupManager.IsPopupActive<ShopLoadingPopup>())
            PopupManager.Open<ShopLoadingPopup>(popup => popup.SetCancelAction(onCancelled));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Node.AddComponent<BubblePause>();
    }
}

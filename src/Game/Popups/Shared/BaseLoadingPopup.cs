namespace RibbonRoom;

/// <summary>A popup that only shows that the game is waiting. Only one of each type can be open.</summary>
public abstract class BaseLoadingPopup : BasePopup
{
    private const float CancelButtonDelaySeconds = 10;

    public Button CancelButton = null!;

    private Action? _onCanceled;
    private double _waitStartedAtRealSeconds;

    public override string GetNameForAnalytics() => "";

    /// <summary>Lets the player cancel the wait after some seconds.</summary>
    /// <param name="onCanceled">Called when the player cancels. Null if the wait cannot be canceled.</param>
    public void SetCancelAction(Action? onCanceled)
    {
        (_onCanceled, _waitStartedAtRealSeconds) = (onCanceled, Time.RealSeconds);
        CancelButton.Node.SetActive(false);
    }

    public void CancelWait()
    {
        var leave = _onCanceled;
        SetCancelAction(null);
        leave?.Invoke();
    }

    protected override void UpdateEveryFrame()
    {
        if (_onCanceled is null || Time.RealSeconds < _waitStartedAtRealSeconds + CancelButtonDelaySeconds)
            return;
        if (!CancelButton.Node.Active)
            ShowCancelButton();
        // The caller may have blocked all input, but the player must still be able to click the cancel button.
        var isCancelButtonBlocked = Pointer.IsBlocked && Pointer.OnlyNodeReceivingInput is null;
        if (isCancelButtonBlocked)
            Pointer.OnlyNodeReceivingInput = Node;
        if (Keyboard.WasPressed(Key.Escape, this))
            CancelWait();
    }

    private void ShowCancelButton()
    {
        CancelButton.Node.SetActive(true);
        CancelButton.Node.SetScale(0);
        _ = AnimationPreset.GetByName("PopIn").StartAnimation(CancelButton.Node);
    }
}

/// <summary>The spinner that is shown during a request to the server.</summary>
public sealed class CircularLoadingPopup : BaseLoadingPopup
{
    public override bool SkipsOpeningAnimation => true;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<CircularLoadingPopup>())
            PopupManager.Open<CircularLoadingPopup>();
    }
}

/// <summary>Shown while the store processes a purchase. The countdowns of the board's bubbles are paused meanwhile.</summary>
public sealed class ShopLoadingPopup : BaseLoadingPopup
{
    public static void Open(Action onCanceled)
    {
        if (!PopupManager.IsPopupActive<ShopLoadingPopup>())
            PopupManager.Open<ShopLoadingPopup>(popup => popup.SetCancelAction(onCanceled));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Node.AddComponent<BubbleCountdownPause>();
    }
}

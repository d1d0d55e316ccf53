namespace RibbonRoom;

/// <summary>While the online logic is active, opens when the network connection is lost, and also at a fixed interval.</summary>
public sealed class NoConnectionPopup : SplashDialog, IEventReceiver<SplashScreenEvents.FeaturesActivated>
{
    private const float ConnectionLossPopupDelaySeconds = 0.5f;

    private OnlineReminderConfig? _config;
    private float _hiddenSeconds;
    private float _secondsSinceConnectionLoss;

    public void OnRetryClicked() => OnCloseClicked();

    public override void OnCloseClicked()
    {
        Hide();
        Pointer.ExclusiveInputNode = null;
    }

    public void OnEvent(SplashScreenEvents.FeaturesActivated e)
    {
        if (IsShown)
            OnCloseClicked();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        // A copy, so that a later change of the configuration takes effect only in the next scene.
        if (_config == null && OnlineReminderController.Instance is { } logic)
            _config = SaveSnapshot.CreateSnapshot(logic.Config);
        if (_config is not { IsOnlineLogicActive: true } || IsShown)
            return;

        _hiddenSeconds += Time.DeltaSeconds;
        var wasConnectionLost = _secondsSinceConnectionLoss > 0 || !Device.IsOnline;
        if (wasConnectionLost)
            _secondsSinceConnectionLoss += Time.DeltaSeconds;
        // Without an interval, the popup would reopen in the frame in which it is closed, and the game could not be played.
        var isRegularPopupDue = _config.PopupShowIntervalSeconds > 0 && _hiddenSeconds >= _config.PopupShowIntervalSeconds;
        var isConnectionLossPopupDue = _secondsSinceConnectionLoss >= ConnectionLossPopupDelaySeconds;
        if (!isRegularPopupDue && !isConnectionLossPopupDue)
            return;
        _hiddenSeconds = _secondsSinceConnectionLoss = 0;
        Show();
        // The game continues behind the popup. Neither clicks nor Escape may reach it.
        Pointer.ExclusiveInputNode = Node;
    }
}

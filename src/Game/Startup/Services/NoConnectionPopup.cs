namespace RibbonRoom;

/// <summary>Reminds the player to connect to the internet. It opens when the connection is lost, and also at regular intervals.</summary>
public sealed class NoConnectionPopup : SplashDialog, IEventReceiver<SplashScreenEvents.RemoteConfigActivated>
{
    private const float ConnectionLossPopupDelaySeconds = 0.5f;

    private OnlineReminderConfig? _config;
    private float _secondsSinceLastClosed;
    private float _secondsSinceConnectionLoss;

    public void OnRetryClicked() => OnCloseClicked();

    public override void OnCloseClicked()
    {
        Hide();
        Pointer.OnlyNodeReceivingInput = null;
    }

    public void OnEvent(SplashScreenEvents.RemoteConfigActivated e)
    {
        if (IsShown)
            OnCloseClicked();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        // Copies the configuration, so that a later change takes effect only in the next scene.
        if (_config == null && GoOnlineReminderSettings.Instance is { } logic)
            _config = InMemorySaveCopier.CreateCopy(logic.Config);
        if (_config is not { IsOnlineLogicActive: true } || IsShown)
            return;

        CountSecondsWhileHidden();
        // An interval of 0 would open the popup again in the same frame in which the player closes it.
        var isRegularPopupDue = _config.PopupShowIntervalSeconds > 0 && _secondsSinceLastClosed >= _config.PopupShowIntervalSeconds;
        var isConnectionLossPopupDue = _secondsSinceConnectionLoss >= ConnectionLossPopupDelaySeconds;
        if (!isRegularPopupDue && !isConnectionLossPopupDue)
            return;
        _secondsSinceLastClosed = _secondsSinceConnectionLoss = 0;
        Show();
        // The game continues behind this popup, and must not receive clicks or the Escape key.
        Pointer.OnlyNodeReceivingInput = Node;
    }

    private void CountSecondsWhileHidden()
    {
        _secondsSinceLastClosed += Time.DeltaSeconds;
        var wasConnectionLost = _secondsSinceConnectionLoss > 0 || !Device.IsOnline;
        if (wasConnectionLost)
            _secondsSinceConnectionLoss += Time.DeltaSeconds;
    }
}

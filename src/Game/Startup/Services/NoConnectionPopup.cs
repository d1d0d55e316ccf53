namespace RibbonRoom;

/// <summary>While the online logic is active, opens when the connection is gone, and at a fixed interval besides.</summary>
public sealed class NoConnectionPopup : SplashDialog, IEventReceiver<SplashScreenEvent.FeaturesActivated>
{
    private const float OfflineGraceSeconds = 0.5f;

    private OnlineLogicConfigModel? _config;
    private float _hiddenFor;
    private float _offlineFor;

    public void RetryButtonClick() => CloseClicked();

    public override void CloseClicked()
    {
        Hide();
        Pointer.Monopolist = null;
    }

    public void OnEvent(SplashScreenEvent.FeaturesActivated e)
    {
        if (IsShown)
            CloseClicked();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        // A copy: a later change of the configuration reaches only the next scene.
        if (_config == null && OnlineLogicController.Instance is { } logic)
            _config = SaveSnapshot.Of(logic.Config);
        if (_config is not { IsOnlineLogicActive: true } || IsShown)
            return;

        _hiddenFor += Time.Delta;
        if (_offlineFor > 0 || !Device.IsOnline)
            _offlineFor += Time.Delta;
        // Without an interval the popup would come back in the frame it is closed, and the game could not be played.
        var isDue = _config.PopupShowIntervalSeconds > 0 && _hiddenFor >= _config.PopupShowIntervalSeconds;
        if (!isDue && _offlineFor < OfflineGraceSeconds)
            return;
        _hiddenFor = _offlineFor = 0;
        Show();
        // The game goes on behind it, and Escape must not lead back there, too.
        Pointer.Monopolist = Node;
    }
}

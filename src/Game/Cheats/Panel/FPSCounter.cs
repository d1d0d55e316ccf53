namespace RibbonRoom;

/// <summary>Shows testers the frame rate, and opens the debug panel at a tap; for players it stays hidden and idle.</summary>
public sealed class FPSCounter : Component, IEventReceiver<DebugEvent.ShowDebugLayers>
{
    private const float WindowSeconds = 0.25f;

    public Label FpsText = null!;

    private bool _isOn;
    private int _frameCount;
    private float _measured;

    public void OnEvent(DebugEvent.ShowDebugLayers e)
    {
        FpsText.Node.SetActive(e.IsEnabled);
        LogManager.LogPanelState($"FPSCounter active: {e.IsEnabled}");
    }

    public void OpenDebugPanel()
    {
        if (!ConfigClient.IsTester() || DebugController.Instance is not { } debugger)
            return;
        debugger.Panel.Toggle();
        MasterController.Instance.LeaderboardController.UpdateTesterStatus().Forget();
    }

    protected override void OnCreate()
    {
        EventBus.Register(this);
        LogManager.LogToAll("FPSCounter active: False");
    }

    protected override void OnDestroy() => EventBus.UnRegister(this);

    protected override void Update()
    {
        if (!_isOn)
        {
            if (!ConfigClient.IsTester())
                return;
            _isOn = true;
            FpsText.Node.SetActive(true);
            LogManager.LogToAll("FPSCounter active: True");
        }

        _frameCount++;
        _measured += Time.RealDelta;
        if (_measured <= WindowSeconds)
            return;
        FpsText.Text = $"{_frameCount / _measured:0.0}";
        (_frameCount, _measured) = (0, 0);
    }
}

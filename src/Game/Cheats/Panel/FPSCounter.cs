/*
 * Averages the frame rate over short intervals and shows it once the installation counts as a
 * tester's. Until then, Update returns early and measures nothing. A DebugOverlayToggled event
 * only shows or hides the label, and the measurement goes on behind it.
 */
namespace RibbonRoom;

/// <summary>Shows the frame rate to testers, and opens the debug panel when tapped.</summary>
public sealed class FPSCounter : Component, IEventReceiver<DebugEvents.DebugOverlayToggled>
{
    private const float MeasurementSeconds = 0.25f;

    public Label FpsText = null!;

    /// <summary>
    /// Set once and not changed by OnEvent, so Update does not bring back a label that the event
    /// has hidden.
    /// </summary>
    private bool _isShown;
    private int _frameCount;
    private float _measuredSeconds;

    public void OnEvent(DebugEvents.DebugOverlayToggled e)
    {
        FpsText.Node.SetActive(e.IsOverlayShown);
        LogManager.LogDebugPanelChange($"FPSCounter active: {e.IsOverlayShown}");
    }

    public void OpenDebugPanel()
    {
        if (!Installation.IsTester() || DebugPanelController.Instance is not { } debugger)
            return;
        debugger.Panel.Toggle();
        // Not awaited, so the panel does not wait for the backend. It is sent on closing too,
        // because this method toggles.
        GameRoot.Instance.BackendAccountController.ReportTesterStatus().FireAndForget();
    }

    protected override void OnCreate()
    {
        EventBus.Register(this);
        LogManager.LogAlways("FPSCounter active: False");
    }

    protected override void OnDestroy() => EventBus.Unregister(this);

    protected override void Update()
    {
        if (!_isShown)
        {
            if (!Installation.IsTester())
                return;
            _isShown = true;
            FpsText.Node.SetActive(true);
            LogManager.LogAlways("FPSCounter active: True");
        }

        _frameCount++;
        _measuredSeconds += Time.RealDeltaSeconds;
        if (_measuredSeconds <= MeasurementSeconds)
            return;
        // Divides by the time really measured, not by the nominal interval: 16 frames in 0.26
        // seconds show 61.5.
        FpsText.Text = $"{_frameCount / _measuredSeconds:0.0}";
        _frameCount = 0;
        _measuredSeconds = 0;
    }
}

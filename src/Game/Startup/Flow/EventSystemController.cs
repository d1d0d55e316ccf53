/*
 * Applies block and release events to Pointer.Blocked, announces the result on the event bus, and
 * measures how long a block lasts. OnEvent remembers the trigger of the block, UpdateTick adds up
 * the time and reports once when the threshold is exceeded, and EndMeasuredBlock closes the report
 * and resets the measurement.
 */
namespace VevazAzovaz.Startup;

/// <summary>Owns the switch that blocks all input, and reports blocks that last suspiciously long.</summary>
public sealed class EventSystemController : BaseSubscriber, IEventReceiver<CanvasEvent.ToggleScreenInputBlocker>
{
    private bool _tutorialBlocked;
    private string? _blockTrigger;
    private float _elapsedTimeInputBlock;
    private bool _lastInputBlockSent;
    private int _inputBlockThreshold;

    /// <summary>A priority block holds against everything but a priority release and a change of screen.</summary>
    public void OnEvent(CanvasEvent.ToggleScreenInputBlocker e)
    {
        // The text describes the input, not the blocker, so an enabled blocker reads as
        // "disabled."
        var state = e.EnableInputBlocker ? "disabled." : "enabled.";
        var source = $"Trigger: {e.CallerClassMethod}. Time: {Time.Now:0.00}";
        if (_tutorialBlocked && !e.Priority && !e.CameraChange)
        {
            LogManager.Log($"Input change blocked. Since tutorial blocked it. Input wont be {state}{source}");
            return;
        }

        if (e.CameraChange)
            LogManager.LogAll($"Input {state}Camera change. {source}");
        else
            LogManager.Log($"Input {state}{source}");
        // A camera change clears the hold even if its event has Priority set, so ordinary events
        // work again afterwards.
        _tutorialBlocked = e.EnableInputBlocker && e.Priority && !e.CameraChange;
        Pointer.Blocked = e.EnableInputBlocker;
        EventBus<CanvasEvent.IsScreenInputBlocked>.Raise(new(e.EnableInputBlocker));

        // Keeps the first trigger when further blocks follow. The empty string stands in for a
        // missing caller, because null means that no block is being measured.
        if (e.EnableInputBlocker)
            _blockTrigger ??= e.CallerClassMethod ?? "";
        else
            EndMeasuredBlock();
    }

    protected override void UpdateTick()
    {
        if (_blockTrigger == null || _lastInputBlockSent)
            return;
        if (MasterController.Instance.SceneData.SceneIndex <= GameScene.SplashSceneIndex)
            return;
        // Asked again in later ticks until the value is at least 1. A missing config gives -1,
        // which reports nothing, though the time still adds up.
        if (_inputBlockThreshold < 1)
            _inputBlockThreshold = VeskClient.GetFeatureValue<VeskModelMainConfig>(Features.KeyMainConfig)?.input_block_threshold ?? -1;

        _elapsedTimeInputBlock += Time.Delta;
        if (_inputBlockThreshold < 1 || _elapsedTimeInputBlock <= _inputBlockThreshold)
            return;
        _lastInputBlockSent = true;
        EventBus<FirebaseEvent.InputBlockedAboveThreshold>.Raise(new(_blockTrigger, true));
    }

    private void EndMeasuredBlock()
    {
        // The end is reported only if the start was, so the two events come in pairs.
        if (_lastInputBlockSent)
            EventBus<FirebaseEvent.InputBlockedAboveThreshold>.Raise(new(_blockTrigger!, false));
        (_blockTrigger, _lastInputBlockSent, _elapsedTimeInputBlock) = (null, false, 0);
    }
}

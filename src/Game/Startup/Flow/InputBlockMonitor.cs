namespace RibbonRoom;

/// <summary>Keeps the holds on the player's input, and reports input that is held suspiciously long.</summary>
public sealed class InputBlockMonitor : BaseSubscriber
{
    private readonly List<InputBlock> _holds = [];
    private string? _blockTrigger;
    private float _elapsedTimeInputBlock;
    private bool _lastInputBlockSent;
    private int _inputBlockThreshold;

    public static InputBlockMonitor? Instance { get; private set; }

    public IReadOnlyList<InputBlock> Holds => _holds;

    /// <summary>A change of screen ends every hold, as it begins and again when it has arrived. In between it has one of its own.</summary>
    internal void ChangeScreen(bool hasBegun, string caller)
    {
        LogManager.LogToAll($"Input {Word(hasBegun)}Camera change. {Source(caller)}");
        List<InputBlock> ended = [.. _holds];
        if (hasBegun)
            _ = ScreenInput.Hold(this, caller);
        ended.ForEach(hold => hold.Dispose());
    }

    /// <summary>Frees a stuck screen. A hold that is ended here does not count again when its owner ends it.</summary>
    public void EndAllHolds()
    {
        if (_holds.Count > 0)
            LogManager.LogPanel($"Input was held by {string.Join(", ", _holds.Select(hold => hold.Caller))}");
        foreach (var hold in _holds.ToList())
            hold.Dispose();
    }

    internal void Add(InputBlock hold)
    {
        _holds.Add(hold);
        if (hold.LetsPlay)
            return;
        LogManager.Log($"Input {Word(isHeld: true)}{Source(hold.Caller)}");
        _blockTrigger ??= hold.Caller;
        Pointer.Blocked = true;
    }

    internal void Remove(InputBlock hold)
    {
        if (!_holds.Remove(hold) || hold.LetsPlay)
            return;
        if (_holds.Exists(other => !other.LetsPlay))
        {
            LogManager.Log($"Input stays {Word(isHeld: true)}{Source(hold.Caller)}");
            return;
        }
        LogManager.Log($"Input {Word(isHeld: false)}{Source(hold.Caller)}");
        Pointer.Blocked = false;
        EndMeasuredBlock();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (Instance == this)
            Instance = null;
    }

    protected override void UpdateTick()
    {
        if (_blockTrigger == null || _lastInputBlockSent)
            return;
        if (MasterController.Instance.SceneData.SceneIndex <= GameScene.SplashSceneIndex)
            return;
        if (_inputBlockThreshold < 1)
            _inputBlockThreshold = RemoteFeatures.Main.Value.input_block_threshold;

        _elapsedTimeInputBlock += Time.RealDelta;
        if (_inputBlockThreshold < 1 || _elapsedTimeInputBlock <= _inputBlockThreshold)
            return;
        _lastInputBlockSent = true;
        EventBus<ReportEvent.InputBlockedAboveThreshold>.Raise(new(_blockTrigger, BlockEnabled: true));
    }

    private static string Word(bool isHeld) => isHeld ? "disabled." : "enabled.";

    private static string Source(string? caller) => $"Trigger: {caller}. Time: {Time.Now:0.00}";

    private void EndMeasuredBlock()
    {
        if (_lastInputBlockSent)
            EventBus<ReportEvent.InputBlockedAboveThreshold>.Raise(new(_blockTrigger!, BlockEnabled: false));
        (_blockTrigger, _lastInputBlockSent, _elapsedTimeInputBlock) = (null, false, 0);
    }
}

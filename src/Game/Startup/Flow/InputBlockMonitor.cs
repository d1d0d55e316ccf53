namespace RibbonRoom;

/// <summary>Stores the active input blocks, and reports if the input is blocked for a suspiciously long time.</summary>
public sealed class InputBlockMonitor : GameComponent
{
    private readonly List<InputBlock> _activeBlockers = [];
    private string? _firstBlockerCaller;
    private float _blockedSeconds;
    private bool _isLongBlockReported;
    private int _reportThresholdSeconds;

    public static InputBlockMonitor? Instance { get; private set; }

    public IReadOnlyList<InputBlock> ActiveBlockers => _activeBlockers;

    /// <summary>
    /// Ends all input blocks when the game starts to switch to another screen, and again when the switch is finished. Between these two
    /// calls, one new block keeps the input blocked.
    /// </summary>
    internal void EndBlockersForScreenChange(bool isStart, string caller)
    {
        LogManager.LogAlways($"Input {GetInputStateText(isStart)}Camera change. {GetCallerText(caller)}");
        List<InputBlock> ended = [.. _activeBlockers];
        if (isStart)
            _ = InputBlocker.Block(this, caller);
        ended.ForEach(block => block.Dispose());
    }

    /// <summary>Ends all input blocks. Used if the game no longer reacts because a block was never ended.</summary>
    public void EndAllBlockers()
    {
        if (_activeBlockers.Count > 0)
            LogManager.LogDebugPanelMessage($"Input was held by {string.Join(", ", _activeBlockers.Select(block => block.CallerName))}");
        foreach (var block in _activeBlockers.ToList())
            block.Dispose();
    }

    internal void AddBlocker(InputBlock blocker)
    {
        _activeBlockers.Add(blocker);
        if (blocker.AllowsPlayerInput)
            return;
        LogManager.Log($"Input {GetInputStateText(isBlocked: true)}{GetCallerText(blocker.CallerName)}");
        _firstBlockerCaller ??= blocker.CallerName;
        Pointer.IsBlocked = true;
    }

    internal void RemoveBlocker(InputBlock blocker)
    {
        var wasActive = _activeBlockers.Remove(blocker);
        if (!wasActive || blocker.AllowsPlayerInput)
            return;
        if (_activeBlockers.Exists(other => !other.AllowsPlayerInput))
        {
            LogManager.Log($"Input stays {GetInputStateText(isBlocked: true)}{GetCallerText(blocker.CallerName)}");
            return;
        }
        LogManager.Log($"Input {GetInputStateText(isBlocked: false)}{GetCallerText(blocker.CallerName)}");
        Pointer.IsBlocked = false;
        ReportBlockEndAndResetTime();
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

    protected override void UpdateEveryFrame()
    {
        if (_firstBlockerCaller == null || _isLongBlockReported)
            return;
        if (MasterController.Instance.SceneData.SceneIndex <= GameScenes.SplashSceneIndex)
            return;
        if (_reportThresholdSeconds < 1)
            _reportThresholdSeconds = RemoteFeatures.MainSwitches.Value.input_block_threshold;

        _blockedSeconds += Time.RealDeltaSeconds;
        var isReportEnabled = _reportThresholdSeconds >= 1;
        if (!isReportEnabled || _blockedSeconds <= _reportThresholdSeconds)
            return;
        _isLongBlockReported = true;
        EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_firstBlockerCaller, IsInputBlocked: true));
    }

    private static string GetInputStateText(bool isBlocked) => isBlocked ? "disabled." : "enabled.";

    private static string GetCallerText(string? caller) => $"Trigger: {caller}. Time: {Time.GameSeconds:0.00}";

    private void ReportBlockEndAndResetTime()
    {
        if (_isLongBlockReported)
            EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_firstBlockerCaller!, IsInputBlocked: false));
        _firstBlockerCaller = null;
        _isLongBlockReported = false;
        _blockedSeconds = 0;
    }
}

namespace RibbonRoom;

/// <summary>Stores the active input blocks, and reports input that is blocked suspiciously long.</summary>
public sealed class InputBlockMonitor : GameComponent
{
    private readonly List<InputBlock> _inputBlocks = [];
    private string? _firstBlockCaller;
    private float _blockedSeconds;
    private bool _isLongBlockReported;
    private int _reportThresholdSeconds;

    public static InputBlockMonitor? Instance { get; private set; }

    public IReadOnlyList<InputBlock> InputBlocks => _inputBlocks;

    /// <summary>
    /// Ends all input blocks when the game starts to switch between screens, and again when the switch is finished. In between, a new block
    /// keeps the input blocked.
    /// </summary>
    internal void EndBlocksForScreenChange(bool isStart, string caller)
    {
        LogManager.LogAlways($"Input {GetInputStateText(isStart)}Camera change. {GetCallerText(caller)}");
        List<InputBlock> ended = [.. _inputBlocks];
        if (isStart)
            _ = ScreenInput.Block(this, caller);
        ended.ForEach(block => block.Dispose());
    }

    /// <summary>
    /// Ends all input blocks, in case the screen is stuck because one of them was never ended. The owners may still dispose their blocks
    /// afterwards.
    /// </summary>
    public void EndAllBlocks()
    {
        if (_inputBlocks.Count > 0)
            LogManager.LogDebugPanelMessage($"Input was held by {string.Join(", ", _inputBlocks.Select(block => block.CallerName))}");
        foreach (var block in _inputBlocks.ToList())
            block.Dispose();
    }

    internal void AddBlock(InputBlock block)
    {
        _inputBlocks.Add(block);
        if (block.AllowsPlayerInput)
            return;
        LogManager.Log($"Input {GetInputStateText(isBlocked: true)}{GetCallerText(block.CallerName)}");
        _firstBlockCaller ??= block.CallerName;
        Pointer.IsBlocked = true;
    }

    internal void RemoveBlock(InputBlock block)
    {
        var wasActive = _inputBlocks.Remove(block);
        if (!wasActive || block.AllowsPlayerInput)
            return;
        if (_inputBlocks.Exists(other => !other.AllowsPlayerInput))
        {
            LogManager.Log($"Input stays {GetInputStateText(isBlocked: true)}{GetCallerText(block.CallerName)}");
            return;
        }
        LogManager.Log($"Input {GetInputStateText(isBlocked: false)}{GetCallerText(block.CallerName)}");
        Pointer.IsBlocked = false;
        FinishBlockMeasurement();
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
        if (_firstBlockCaller == null || _isLongBlockReported)
            return;
        if (MasterController.Instance.SceneData.SceneIndex <= GameScene.SplashSceneIndex)
            return;
        if (_reportThresholdSeconds < 1)
            _reportThresholdSeconds = RemoteFeatures.MainSwitches.Value.input_block_threshold;

        _blockedSeconds += Time.RealDeltaSeconds;
        var isReportEnabled = _reportThresholdSeconds >= 1;
        if (!isReportEnabled || _blockedSeconds <= _reportThresholdSeconds)
            return;
        _isLongBlockReported = true;
        EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_firstBlockCaller, IsInputBlocked: true));
    }

    private static string GetInputStateText(bool isBlocked) => isBlocked ? "disabled." : "enabled.";

    private static string GetCallerText(string? caller) => $"Trigger: {caller}. Time: {Time.GameSeconds:0.00}";

    private void FinishBlockMeasurement()
    {
        if (_isLongBlockReported)
            EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_firstBlockCaller!, IsInputBlocked: false));
        _firstBlockCaller = null;
        _isLongBlockReported = false;
        _blockedSeconds = 0;
    }
}

namespace RibbonRoom;

/// <summary>
/// Stores the active input blocks. Reports if the input is blocked for a suspiciously long time, and ends the blocks that an error has left
/// behind.
/// </summary>
public sealed class InputBlockMonitor : GameComponent
{
    /// <summary>
    /// If an error was logged during a block, the block ends after this time. The code that should have ended it may have been interrupted.
    /// </summary>
    private const float MaxBlockedSecondsAfterError = 8;

    private static readonly PerGame<InputBlockMonitor?> CurrentInstance = new(static () => null);

    private readonly List<InputBlock> _activeBlocks = [];
    private string? _callerOfFirstBlock;
    private float _blockedSeconds;
    private bool _isLongBlockReported;
    private int _reportThresholdSeconds;
    private int _lastErrorCount;
    private float _secondsSinceLastError = float.MaxValue;

    public static InputBlockMonitor? Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    public IReadOnlyList<InputBlock> ActiveBlocks => _activeBlocks;

    private bool ReportsLongInputBlocks => _reportThresholdSeconds >= 1;

    /// <summary>
    /// Ends all input blocks when the game starts to switch to another screen, and again when the switch is finished. Between these two
    /// calls, one new block keeps the input blocked.
    /// </summary>
    internal void EndBlocksAtScreenChange(bool isStartOfScreenChange, string caller)
    {
        List<InputBlock> ended = [.. _activeBlocks];
        if (isStartOfScreenChange)
            _ = InputBlocker.Block(this, caller);
        ended.ForEach(block => block.Dispose());
        LogManager.LogAlways($"Input {GetInputStateText(isStartOfScreenChange)}Camera change. {GetCallerText(caller)}");
    }

    /// <summary>Ends all input blocks. Used if the game no longer reacts because a block was never ended.</summary>
    public void EndAllBlocks()
    {
        if (_activeBlocks.Count > 0)
            LogManager.LogDebugPanelMessage($"Input was held by {string.Join(", ", _activeBlocks.Select(block => block.CallerName))}");
        foreach (var block in _activeBlocks.ToList())
            block.Dispose();
    }

    internal void AddBlock(InputBlock block)
    {
        // Logged first: if this throws, nobody gets the block, so nobody could end it.
        if (!block.BlocksOnlyAutomaticActions)
            LogManager.Log($"Input {GetInputStateText(isBlocked: true)}{GetCallerText(block.CallerName)}");
        _activeBlocks.Add(block);
        if (block.BlocksOnlyAutomaticActions)
            return;
        _callerOfFirstBlock ??= block.CallerName;
        Pointer.IsBlocked = true;
    }

    internal void RemoveBlock(InputBlock block)
    {
        var wasActive = _activeBlocks.Remove(block);
        if (!wasActive || block.BlocksOnlyAutomaticActions)
            return;
        if (_activeBlocks.Exists(other => !other.BlocksOnlyAutomaticActions))
        {
            LogManager.Log($"Input stays {GetInputStateText(isBlocked: true)}{GetCallerText(block.CallerName)}");
            return;
        }
        Pointer.IsBlocked = false;
        LogManager.Log($"Input {GetInputStateText(isBlocked: false)}{GetCallerText(block.CallerName)}");
        EndBlockTimeMeasurement();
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
        EndBlocksLeftByError();
        ReportLongBlock();
    }

    private void EndBlocksLeftByError()
    {
        _secondsSinceLastError = Log.ErrorCount == _lastErrorCount ? _secondsSinceLastError + Time.RealDeltaSeconds : 0;
        _lastErrorCount = Log.ErrorCount;
        if (_activeBlocks.Count == 0 || _secondsSinceLastError > 2 * MaxBlockedSecondsAfterError)
            return;
        foreach (var block in _activeBlocks.FindAll(block => block.HasEnded || block.ElapsedSeconds > MaxBlockedSecondsAfterError))
        {
            block.Dispose();
            LogManager.LogWarningAlways($"The input block of {block.OwnerName}.{block.CallerName} was ended after an error");
        }
    }

    private void ReportLongBlock()
    {
        if (_callerOfFirstBlock == null || _isLongBlockReported)
            return;
        if (GameRoot.Instance.SceneData.SceneIndex <= GameScenes.SplashSceneIndex)
            return;
        if (!ReportsLongInputBlocks)
            _reportThresholdSeconds = RemoteFeatures.MainSwitches.Value.input_block_threshold;

        _blockedSeconds += Time.RealDeltaSeconds;
        if (!ReportsLongInputBlocks || _blockedSeconds <= _reportThresholdSeconds)
            return;
        _isLongBlockReported = true;
        EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_callerOfFirstBlock, IsInputBlocked: true));
    }

    private static string GetInputStateText(bool isBlocked) => isBlocked ? "disabled." : "enabled.";

    private static string GetCallerText(string? caller) => $"Trigger: {caller}. Time: {Time.GameSeconds:0.00}";

    private void EndBlockTimeMeasurement()
    {
        if (_isLongBlockReported)
            EventBus<AnalyticsEvents.LongInputBlockStartedOrEnded>.Raise(new(_callerOfFirstBlock!, IsInputBlocked: false));
        _callerOfFirstBlock = null;
        _isLongBlockReported = false;
        _blockedSeconds = 0;
    }
}

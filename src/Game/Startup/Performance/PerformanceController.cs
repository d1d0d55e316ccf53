namespace RibbonRoom;

/// <summary>How smoothly a period of play ran.</summary>
public readonly record struct FpsAnalysisResult(
    FpsEntity FpsEntity,
    IReadOnlyDictionary<float, StutterTracker.StutterThresholdData> StutterThresholdData
);

/// <summary>Samples the frame rate from the first board on, and reports each period of play when the game is paused.</summary>
public sealed class PerformanceController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>, IAppListener
{
    private const float WindowSeconds = 0.25f;

    private readonly FpsMedianTracker _median = new();
    private readonly StandardDeviationTracker _deviation = new();
    private readonly StutterTracker _stutters = new();
    private FpsEntity _period = NewPeriod();
    private int _windowFrames;
    private float _windowTime,
        _periodTime;
    private bool _hasSeenBoard;

    public void OnEvent(BoardEvent.InitializeBoard e) => _hasSeenBoard = true;

    void IAppListener.OnApplicationPause(bool paused)
    {
        if (!paused || _deviation.Count == 0 || CurrentGame.Player is not { } player)
            return;
        (_period.FpsMean, _period.FpsStandardDeviation) = ((float)_deviation.Mean, (float)_deviation.StandardDeviation);
        _period.FpsMedian = _median.GetMedian();
        LogManager.Log($"Frame rate over {_periodTime:0} s: median {_period.FpsMedian}, lowest {_period.FpsMin:0}");
        EventBus<ReportEvent.AppPause>.Raise(new(new(_period, _stutters.GetStutterThresholdData()), player, _periodTime));

        player.FeatureEntity.EnergyMultiplierEntity.ResetEnergySpends();
        ResetMetrics();
    }

    public void ResetMetrics()
    {
        (_period, _windowFrames, _windowTime, _periodTime) = (NewPeriod(), 0, 0, 0);
        _median.Reset();
        _deviation.Reset();
        _stutters.Reset();
    }

    protected override void UpdateTick()
    {
        if (!_hasSeenBoard)
            return;
        _windowFrames++;
        _windowTime += Time.RealDelta;
        _periodTime += Time.RealDelta;
        if (_windowTime < WindowSeconds)
            return;
        AddSample(_windowFrames / _windowTime, _windowTime);
        (_windowFrames, _windowTime) = (0, 0);
    }

    private static FpsEntity NewPeriod() => new() { FpsMin = int.MaxValue };

    private void AddSample(float fps, float seconds)
    {
        _median.AddSample(fps);
        _deviation.AddSample(fps);
        _stutters.AddSample(fps);
        (_period.FpsMin, _period.FpsMax) = (Math.Min(_period.FpsMin, fps), Math.Max(_period.FpsMax, fps));
        if (fps < 50)
            _period.FpsBelow50 += seconds;
        if (fps < 40)
            _period.FpsBelow40 += seconds;
        if (fps < 30)
            _period.FpsBelow30 += seconds;
        if (fps < 20)
            _period.FpsBelow20 += seconds;
    }
}

/*
 * Counts frames once a board has been initialized and turns them into samples of at least a
 * quarter of a second. AddSample feeds each sample to the three trackers and to the entity, which
 * holds minimum, maximum and seconds below set rates. A pause with a player present fills in mean,
 * deviation and median, raises the report and then resets all of it, so the next period starts
 * empty.
 */
namespace RibbonRoom;

/// <summary>How smoothly the game ran during a period of play.</summary>
public readonly record struct FpsAnalysisResult(
    FpsEntity FpsEntity,
    IReadOnlyDictionary<float, StutterTracker.StutterThresholdData> StutterDataByThreshold
);

/// <summary>Measures the frame rate from the first board on, and reports each period of play when the game is paused.</summary>
public sealed class PerformanceController : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>, IAppListener
{
    private const float SampleSeconds = 0.25f;

    private readonly FpsMedianTracker _median = new();
    private readonly StandardDeviationTracker _deviation = new();
    private readonly StutterTracker _stutters = new();
    private FpsEntity _fpsEntity = CreateFpsEntity();
    private int _sampleFrameCount;
    private float _currentSampleSeconds,
        _periodSeconds;
    private bool _wasBoardShown;

    public void OnEvent(BoardEvents.BoardInitialized e) => _wasBoardShown = true;

    void IAppListener.OnApplicationPause(bool paused)
    {
        // AddSample feeds the trackers together, so this one count tells whether there is any
        // sample. Without a player nothing is reset, and the period runs on until a later pause.
        if (!paused || _deviation.SampleCount == 0 || CurrentGame.Player is not { } player)
            return;
        _fpsEntity.FpsMean = (float)_deviation.Mean;
        _fpsEntity.FpsStandardDeviation = (float)_deviation.StandardDeviation;
        _fpsEntity.FpsMedian = _median.GetMedian();
        LogManager.Log($"Frame rate over {_periodSeconds:0} s: median {_fpsEntity.FpsMedian}, lowest {_fpsEntity.FpsMin:0}");
        EventBus<ReportEvents.AppPaused>.Raise(new(new(_fpsEntity, _stutters.GetStutterDataByThreshold()), player, _periodSeconds));

        player.FeatureEntity.EnergyMultiplierEntity.ResetSpentEnergy();
        ResetMetrics();
    }

    public void ResetMetrics()
    {
        _fpsEntity = CreateFpsEntity();
        _sampleFrameCount = 0;
        _currentSampleSeconds = 0;
        _periodSeconds = 0;
        _median.Reset();
        _deviation.Reset();
        _stutters.Reset();
    }

    protected override void UpdateEveryFrame()
    {
        if (!_wasBoardShown)
            return;
        _sampleFrameCount++;
        _currentSampleSeconds += Time.RealDeltaSeconds;
        _periodSeconds += Time.RealDeltaSeconds;
        if (_currentSampleSeconds < SampleSeconds)
            return;
        // Divides by the time that really passed, not by SampleSeconds: 3 frames of 0.1 s each
        // give 3 / 0.3 = 10 fps.
        AddSample(_sampleFrameCount / _currentSampleSeconds, _currentSampleSeconds);
        _sampleFrameCount = 0;
        _currentSampleSeconds = 0;
    }

    /// <summary>
    /// The minimum starts at a huge value so that the first sample replaces it.
    /// </summary>
    private static FpsEntity CreateFpsEntity() => new() { FpsMin = int.MaxValue };

    private void AddSample(float fps, float seconds)
    {
        _median.AddSample(fps);
        _deviation.AddSample(fps);
        _stutters.AddSampleAndFindReachedThreshold(fps);
        _fpsEntity.FpsMin = Math.Min(_fpsEntity.FpsMin, fps);
        _fpsEntity.FpsMax = Math.Max(_fpsEntity.FpsMax, fps);
        // The limits overlap: a sample of 25 fps adds its seconds to the totals below 50, 40 and
        // 30.
        if (fps < 50)
            _fpsEntity.FpsBelow50 += seconds;
        if (fps < 40)
            _fpsEntity.FpsBelow40 += seconds;
        if (fps < 30)
            _fpsEntity.FpsBelow30 += seconds;
        if (fps < 20)
            _fpsEntity.FpsBelow20 += seconds;
    }
}

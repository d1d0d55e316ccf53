/*
 * Gathers frame rate samples from the first initialised board on and reports them when the
 * application pauses. UpdateEveryFrame joins frames into samples of at least a quarter second and
 * feeds each to the trackers and the entity. The pause handler completes the entity from the
 * trackers, raises the analytics event and then clears everything for the next period.
 */
namespace RibbonRoom;

/// <summary>How smoothly the game ran during a period of play.</summary>
public readonly record struct FpsMeasurement(
    SessionFpsEntity FpsEntity,
    IReadOnlyDictionary<float, StutterTracker.StutterCounts> StutterCountsByThreshold
);

public sealed class FrameRateMonitor : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>, IAppListener
{
    private const float SampleSeconds = 0.25f;

    private readonly FpsMedianTracker _fpsMedianTracker = new();
    private readonly StandardDeviationTracker _fpsDeviationTracker = new();
    private readonly StutterTracker _stutterTracker = new();
    private SessionFpsEntity _fpsEntity = CreateFpsEntity();
    private int _sampleFrameCount;
    private float _currentSampleSeconds,
        _measuredSeconds;
    /// <summary>
    /// Not cleared by a reset, so after a pause measuring goes on without another board event.
    /// </summary>
    private bool _wasBoardShown;

    public void OnEvent(BoardEvents.BoardInitialized e) => _wasBoardShown = true;

    void IAppListener.OnApplicationPause(bool paused)
    {
        // Without a sample there is no mean or minimum to report. Without a player the
        // measurements are kept and go into a later report.
        if (!paused || _fpsDeviationTracker.SampleCount == 0 || CurrentGame.Player is not { } player)
            return;
        ReportFrameRate(player);
        // Comes after the report, whose event hands this player to its receivers.
        player.FeatureEntity.EnergyMultiplierEntity.ResetSpentEnergy();
        ResetFpsMeasurements();
    }

    private void ReportFrameRate(PlayerSave player)
    {
        _fpsEntity.FpsMean = (float)_fpsDeviationTracker.Mean;
        _fpsEntity.FpsStandardDeviation = (float)_fpsDeviationTracker.StandardDeviation;
        _fpsEntity.FpsMedian = _fpsMedianTracker.GetMedian();
        LogManager.Log($"Frame rate over {_measuredSeconds:0} s: median {_fpsEntity.FpsMedian}, lowest {_fpsEntity.FpsMin:0}");
        EventBus<AnalyticsEvents.AppPaused>.Raise(
            new(new(_fpsEntity, _stutterTracker.GetStutterCountsByThreshold()), player, _measuredSeconds)
        );
    }

    public void ResetFpsMeasurements()
    {
        // A new entity, so that the one given to the event keeps its values.
        _fpsEntity = CreateFpsEntity();
        _sampleFrameCount = 0;
        _currentSampleSeconds = 0;
        _measuredSeconds = 0;
        _fpsMedianTracker.Reset();
        _fpsDeviationTracker.Reset();
        _stutterTracker.Reset();
    }

    protected override void UpdateEveryFrame()
    {
        if (!_wasBoardShown)
            return;
        _sampleFrameCount++;
        _currentSampleSeconds += Time.RealDeltaSeconds;
        // Includes the sample in progress, so it can be up to a quarter second ahead of the time
        // in the trackers.
        _measuredSeconds += Time.RealDeltaSeconds;
        if (_currentSampleSeconds < SampleSeconds)
            return;
        // Divides by the real length, as the last frame may overshoot: 15 frames in 0.25 s give
        // 60, and a single frame of 0.5 s gives 2.
        AddFpsSample(_sampleFrameCount / _currentSampleSeconds, _currentSampleSeconds);
        _sampleFrameCount = 0;
        _currentSampleSeconds = 0;
    }

    /// <summary>
    /// The minimum starts high so that the first sample replaces it.
    /// </summary>
    private static SessionFpsEntity CreateFpsEntity() => new() { FpsMin = int.MaxValue };

    private void AddFpsSample(float fps, float seconds)
    {
        _fpsMedianTracker.AddSample(fps);
        _fpsDeviationTracker.AddSample(fps);
        _stutterTracker.AddSampleAndFindReachedThreshold(fps);
        _fpsEntity.FpsMin = Math.Min(_fpsEntity.FpsMin, fps);
        _fpsEntity.FpsMax = Math.Max(_fpsEntity.FpsMax, fps);
        // The ranges overlap: 0.25 s at 25 frames per second is added below 50, 40 and 30, but not
        // below 20.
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

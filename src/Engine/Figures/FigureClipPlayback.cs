namespace Engine;

/// <summary>A clip that plays on a track of a figure.</summary>
public sealed class FigureClipPlayback
{
    // A loop may play for days. Its time is reduced after an hour, because adding the short time of a frame to a very large number would be
    // lost in rounding.
    private const float MaxPlayedSecondsOfLoopingClip = 3600;

    private bool _hasStarted;

    internal FigureClipPlayback(int track, FigureClip clip, bool loop) => (TrackIndex, Clip, IsLooping) = (track, clip, loop);

    public int TrackIndex { get; }
    public FigureClip Clip { get; }
    public string ClipName => Clip.Name;
    public float ClipDuration => Clip.Duration;
    public bool IsLooping { get; set; }
    public float Speed { get; set; } = 1;

    /// <summary>The time in which the figure moves from its previous pose into this clip.</summary>
    public float PoseBlendSeconds { get; set; } = 0.15f;

    /// <summary>Seconds played. For a loop that has played for more than an hour, completed rounds are subtracted.</summary>
    public float PlayedSeconds { get; set; }

    /// <summary>The position within the clip. A clip that has ended stays on its last frame.</summary>
    public float ClipPositionSeconds =>
        IsLooping && ClipDuration > 0 ? PlayedSeconds % ClipDuration : MathF.Min(PlayedSeconds, ClipDuration);

    public int ClipFrameNumber => Maths.RoundToInt(ClipPositionSeconds * FigureData.FramesPerSecond);
    public bool HasReachedEnd => CompletedLoopCount > 0;

    public event Action<FigureClipPlayback>? EndReached;

    /// <summary>Raised for the numbered events inside the clip.</summary>
    public event Action<int>? ClipEventRaised;

    internal FigureClipPlayback? NextPlayback { get; set; }
    internal int CompletedLoopCount { get; private set; }

    internal void Advance(float seconds, Figure figure)
    {
        if (CompletedLoopCount > 1 && PlayedSeconds > MaxPlayedSecondsOfLoopingClip)
            SubtractCompletedLoopsFromTime();
        const float MarginToIncludeEventsAtStart = 1e-4f;
        var previousSeconds = _hasStarted ? PlayedSeconds : PlayedSeconds - MarginToIncludeEventsAtStart;
        _hasStarted = true;
        PlayedSeconds += seconds * Speed;

        while (IsLooping || CompletedLoopCount == 0)
        {
            var roundStart = CompletedLoopCount * ClipDuration;
            RaiseClipEventsSince(previousSeconds, roundStart, figure);
            const float RoundingTolerance = 1e-5f;
            var isRoundIncomplete = PlayedSeconds < roundStart + ClipDuration - RoundingTolerance;
            if (isRoundIncomplete)
                return;
            CountAndReportCompletedLoop(figure);
            var wasReplaced = figure.GetPlayback(TrackIndex) != this;
            if (ClipDuration <= 0 || wasReplaced)
                return;
        }
    }

    private void CountAndReportCompletedLoop(Figure figure)
    {
        CompletedLoopCount++;
        EndReached?.Invoke(this);
        figure.OnClipEndReached(this);
    }

    private void SubtractCompletedLoopsFromTime()
    {
        PlayedSeconds -= (CompletedLoopCount - 1) * ClipDuration;
        CompletedLoopCount = 1;
    }

    private void RaiseClipEventsSince(float previousSeconds, float loopStartSeconds, Figure figure)
    {
        foreach (var (eventSeconds, value) in Clip.TimedEvents)
        {
            var dueSeconds = loopStartSeconds + eventSeconds;
            if (dueSeconds <= previousSeconds || dueSeconds > PlayedSeconds)
                continue;
            ClipEventRaised?.Invoke(value);
            figure.OnClipEventRaised(this, value);
        }
    }
}

namespace Engine;

/// <summary>One playing of a clip on a track of a figure.</summary>
public sealed class ClipPlayback
{
    // A loop may play for days. Counted from its beginning, a frame would in the end be too short to count.
    private const float LongestCount = 3600;

    private bool _begun;

    internal ClipPlayback(int track, FigureClip clip, bool loop) => (Track, Clip, Loop) = (track, clip, loop);

    public int Track { get; }
    public FigureClip Clip { get; }
    public string Name => Clip.Name;
    public float Duration => Clip.Duration;
    public bool Loop { get; set; }
    public float Speed { get; set; } = 1;

    /// <summary>How long the figure takes to get from the pose before into this clip.</summary>
    public float MixDuration { get; set; } = 0.15f;

    /// <summary>Seconds played, over the passes of the last hour.</summary>
    public float Time { get; set; }

    /// <summary>Within the pass; a clip that has ended stays on its last frame.</summary>
    public float ClipTime => Loop && Duration > 0 ? Time % Duration : MathF.Min(Time, Duration);

    public int Frame => Maths.RoundToInt(ClipTime * FigureData.FramesPerSecond);
    public bool IsComplete => Passes > 0;

    /// <summary>Once for each pass.</summary>
    public event Action<ClipPlayback>? Completed;

    /// <summary>The numbers that the clip raises on its way.</summary>
    public event Action<int>? Signalled;

    internal ClipPlayback? Next { get; set; }
    internal int Passes { get; private set; }

    internal void Advance(float seconds, Figure figure)
    {
        if (Passes > 1 && Time > LongestCount)
            (Time, Passes) = (Time - (Passes - 1) * Duration, 1);
        var before = _begun ? Time : Time - 1e-4f;
        _begun = true;
        Time += seconds * Speed;

        while (Loop || Passes == 0)
        {
            var start = Passes * Duration;
            foreach (var (at, value) in Clip.Events)
            {
                if (start + at <= before || start + at > Time)
                    continue;
                Signalled?.Invoke(value);
                figure.OnSignal(this, value);
            }
            if (Time < start + Duration - 1e-5f)
                return;
            Passes++;
            Completed?.Invoke(this);
            figure.OnCompleted(this);
            if (Duration <= 0 || figure.Current(Track) != this)
                return;
        }
    }
}

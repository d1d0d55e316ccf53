namespace Engine;

/// <summary>A character, chest or clock built of parts, fitted into its node. Clips play on three tracks; the higher one wins.</summary>
public sealed partial class Figure : Visual, IAnimated
{
    private readonly ClipPlayback?[] _tracks = new ClipPlayback?[3];

    public FigureData? Data
    {
        get;
        set
        {
            field = value;
            Array.Clear(_tracks);
            _rig = null;
        }
    }

    /// <summary>Another drawing with the same parts: all customers share their clips.</summary>
    public string? Art
    {
        get;
        set => (field, _rig) = (value, null);
    }

    /// <summary>Looped from the start.</summary>
    public string? Clip { get; set; }

    /// <summary>Looped from the start on the highest track, each figure at a moment of its own: a blink.</summary>
    public string? Overlay { get; set; }

    public float Speed { get; set; } = 1;
    public bool Frozen { get; set; }

    /// <summary>Of any entry, once for each pass.</summary>
    public event Action<ClipPlayback>? Completed;
    public event Action<ClipPlayback, int>? Signalled;

    public ClipPlayback? Current(int track = 0) => _tracks[track];

    public bool HasClip(string name) => Data?.Clips.ContainsKey(name) == true;

    public float DurationOf(string clip) => Data?.Clips.GetValueOrDefault(clip)?.Duration ?? 0;

    /// <summary>Replaces what plays and waits on the track.</summary>
    public ClipPlayback Play(string clip, bool loop = false, int track = 0)
    {
        BeginMix(track);
        return _tracks[track] = Entry(clip, loop, track);
    }

    /// <summary>Follows when the last clip of the track has ended its pass.</summary>
    public ClipPlayback Queue(string clip, bool loop = false)
    {
        var last = _tracks[0];
        while (last?.Next is not null)
            last = last.Next;
        return last is null ? Play(clip, loop) : last.Next = Entry(clip, loop, 0);
    }

    /// <summary>Over when the clip has ended or something else has taken the track.</summary>
    public Task PlayOnce(string clip, int track = 0)
    {
        var entry = Play(clip, loop: false, track);
        return Async.Until(() => entry.IsComplete || _tracks[track] != entry, Life);
    }

    public void Clear(int track)
    {
        BeginMix(track);
        _tracks[track] = null;
    }

    public void ClearAll()
    {
        Array.Clear(_tracks);
        _mixFrom = null;
    }

    protected override void OnCreate()
    {
        if (Clip is not null)
            Play(Clip, loop: true);
        if (Overlay is null)
            return;
        var overlay = Play(Overlay, loop: true, track: 2);
        overlay.Time = Rng.Cosmetic(0, overlay.Duration);
    }

    void IAnimated.Animate()
    {
        if (Frozen || MayWait())
            return;
        var seconds = _owed;
        _owed = 0;
        _mixAge += seconds;
        for (var track = 0; track < _tracks.Length && !IsDestroyed; track++)
        {
            if (_tracks[track] is not { } entry)
                continue;
            var passes = entry.Passes;
            entry.Advance(seconds, this);
            if (_tracks[track] != entry || entry.Next is not { } next || entry.Passes == (entry.Loop ? passes : 0))
                continue;
            BeginMix(track);
            _tracks[track] = next;
        }
    }

    internal void OnCompleted(ClipPlayback entry) => Completed?.Invoke(entry);

    internal void OnSignal(ClipPlayback entry, int value) => Signalled?.Invoke(entry, value);

    private ClipPlayback Entry(string clip, bool loop, int track) =>
        new(track, Data?.Clips.GetValueOrDefault(clip) ?? FigureClip.Missing(clip), loop);
}

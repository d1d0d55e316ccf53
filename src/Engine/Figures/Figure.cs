namespace Engine;

/// <summary>
/// A character, chest or clock that consists of moving parts. Clips play on three tracks, of which higher ones override lower ones.
/// </summary>
public sealed partial class Figure : Visual, IAnimated
{
    private readonly FigureClipPlayback?[] _playbacksByTrack = new FigureClipPlayback?[3];

    public FigureData? Data
    {
        get;
        set
        {
            field = value;
            Array.Clear(_playbacksByTrack);
            _rig = null;
        }
    }

    /// <summary>The name of a drawing that replaces the figure's own drawing. It must have the same parts.</summary>
    public string? Art
    {
        get;
        set
        {
            field = value;
            _rig = null;
        }
    }

    /// <summary>The clip that is played in a loop from the start.</summary>
    public string? Clip { get; set; }

    /// <summary>The clip that is played in a loop on the highest track, such as a blink.</summary>
    public string? Overlay { get; set; }

    public float Speed { get; set; } = 1;
    public bool IsFrozen { get; set; }

    /// <summary>Raised each time any clip reaches its end, also in a loop.</summary>
    public event Action<FigureClipPlayback>? ClipEndReached;
    public event Action<FigureClipPlayback, int>? ClipEventRaised;

    public FigureClipPlayback? GetPlayback(int track = 0) => _playbacksByTrack[track];

    public bool HasClip(string clipName) => Data?.ClipsByName.ContainsKey(clipName) == true;

    public float GetClipDuration(string clipName) => Data?.ClipsByName.GetValueOrDefault(clipName)?.Duration ?? 0;

    /// <summary>Plays a clip at once, and removes the current and queued clips of the track.</summary>
    public FigureClipPlayback PlayClip(string clipName, bool loop = false, int track = 0)
    {
        StartPoseBlend(track);
        var playback = CreatePlayback(clipName, loop, track);
        _playbacksByTrack[track] = playback;
        return playback;
    }

    /// <summary>
    /// Plays a clip after the last queued clip of the lowest track has ended. A looping clip ends after its current round.
    /// </summary>
    public FigureClipPlayback QueueClip(string clipName, bool loop = false)
    {
        var last = _playbacksByTrack[0];
        if (last is null)
            return PlayClip(clipName, loop);
        while (last.NextPlayback is not null)
            last = last.NextPlayback;
        last.NextPlayback = CreatePlayback(clipName, loop, 0);
        return last.NextPlayback;
    }

    /// <summary>Plays a clip. The task completes when the clip has ended or has been replaced on its track.</summary>
    public Task PlayClipToEnd(string clipName, int track = 0)
    {
        var entry = PlayClip(clipName, loop: false, track);
        return Async.WaitUntil(() => entry.HasReachedEnd || _playbacksByTrack[track] != entry, DestroyToken);
    }

    public void StopClipsOnTrack(int track)
    {
        StartPoseBlend(track);
        _playbacksByTrack[track] = null;
    }

    public void StopClipsOnAllTracks()
    {
        Array.Clear(_playbacksByTrack);
        _blendStartPose = null;
    }

    protected override void OnCreate()
    {
        if (Clip is not null)
            PlayClip(Clip, loop: true);
        if (Overlay is null)
            return;
        var overlay = PlayClip(Overlay, loop: true, track: 2);
        overlay.PlayedSeconds = Rng.PickInRangeForVisualEffect(0, overlay.ClipDuration);
    }

    void IAnimated.AdvanceAnimation()
    {
        if (IsFrozen || !TryTakeUnplayedAnimationSeconds(out var seconds))
            return;
        _secondsSincePoseBlendStart += seconds;
        for (var track = 0; track < _playbacksByTrack.Length && !IsDestroyed; track++)
            AdvancePlaybackOnTrack(track, seconds);
    }

    private void AdvancePlaybackOnTrack(int track, float seconds)
    {
        var playback = _playbacksByTrack[track];
        if (playback is null)
            return;
        var previousRounds = playback.CompletedLoopCount;
        playback.Advance(seconds, this);
        var wasReplaced = _playbacksByTrack[track] != playback;
        var hasJustCompletedRound = playback.CompletedLoopCount != previousRounds;
        var isNextDue = playback.IsLooping ? hasJustCompletedRound : playback.HasReachedEnd;
        if (wasReplaced || !isNextDue || playback.NextPlayback is null)
            return;
        StartPoseBlend(track);
        _playbacksByTrack[track] = playback.NextPlayback;
    }

    internal void OnClipEndReached(FigureClipPlayback playback) => ClipEndReached?.Invoke(playback);

    internal void OnClipEventRaised(FigureClipPlayback playback, int eventNumber) => ClipEventRaised?.Invoke(playback, eventNumber);

    private FigureClipPlayback CreatePlayback(string clip, bool loop, int track) =>
        new(track, Data?.ClipsByName.GetValueOrDefault(clip) ?? FigureClip.CreatePlaceholder(clip), loop);
}

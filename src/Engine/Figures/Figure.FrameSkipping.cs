namespace Engine;

// Skips frames of figures that only repeat themselves, because drawing a figure is slow.
public sealed partial class Figure
{
    private float _unplayedAnimationSeconds;
    private double _loopStartTime;

    private bool IsPlayingOnlyLoops =>
        (_blendStartPose is null || _secondsSincePoseBlendStart >= CurrentPoseBlendSeconds)
        && Array.TrueForAll(_playbacksByTrack, entry => entry is null or { IsLooping: true, NextPlayback: null });

    /// <summary>
    /// Takes the animation time since the figure last moved. Returns false if the figure need not move in this frame: looping clips stop
    /// behind a popup, and move less often if an idle player has seen them for a while.
    /// </summary>
    private bool TryTakeUnplayedAnimationSeconds(out float seconds)
    {
        seconds = 0;
        var isOnlyLooping = IsPlayingOnlyLoops;
        if (isOnlyLooping && IsBehindScreenOverlay)
            return false;
        if (!isOnlyLooping)
            _loopStartTime = Time.RealSeconds;
        _unplayedAnimationSeconds += Time.DeltaSeconds * Speed;
        if (CanSkipAnimationFrame(_loopStartTime))
            return false;
        seconds = _unplayedAnimationSeconds;
        _unplayedAnimationSeconds = 0;
        return true;
    }
}

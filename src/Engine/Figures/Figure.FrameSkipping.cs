namespace Engine;

// Skips frames of figures that only repeat themselves, because drawing a figure is slow.
public sealed partial class Figure
{
    private float _skippedSeconds;
    private double _loopStartTime;

    private bool IsPlayingOnlyLoops =>
        (_blendStartPose is null || _elapsedBlendSeconds >= CurrentPoseBlendSeconds)
        && Array.TrueForAll(_playbacksByTrack, entry => entry is null or { IsLooping: true, NextPlayback: null });

    /// <summary>
    /// Returns true if the figure need not move in this frame. Loops stop behind a popup, and move in larger steps if an idle player has
    /// seen them for a while.
    /// </summary>
    private bool TrySkipFrame()
    {
        var isOnlyLooping = IsPlayingOnlyLoops;
        if (isOnlyLooping && IsBehindVeil)
            return true;
        if (!isOnlyLooping)
            _loopStartTime = Time.RealSeconds;
        _skippedSeconds += Time.DeltaSeconds * Speed;
        return CanSkipAnimationFrame(_loopStartTime);
    }
}

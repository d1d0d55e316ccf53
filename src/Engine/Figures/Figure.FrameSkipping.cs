namespace Engine;

// Drawing a figure is dear, and one that only repeats itself need not always be drawn.
public sealed partial class Figure
{
    private float _pendingSeconds;
    private double _loopStartTime;

    /// <summary>Nobody waits for the end of a clip, and no pose gives way to another.</summary>
    private bool IsOnlyLooping =>
        (_mixStartPose is null || _mixSeconds >= CurrentMixDuration)
        && Array.TrueForAll(_playbacksByTrack, entry => entry is null or { IsLooping: true, NextPlayback: null });

    /// <summary>Behind a popup a loop stands still. One that has been seen for a while, by somebody who touches nothing, goes on in larger steps.</summary>
    private bool TrySkipFrame()
    {
        var isOnlyLooping = IsOnlyLooping;
        if (isOnlyLooping && IsBehindVeil)
            return true;
        if (!isOnlyLooping)
            _loopStartTime = Time.RealSeconds;
        _pendingSeconds += Time.DeltaSeconds * Speed;
        return CanSkipLoopFrame(_loopStartTime);
    }
}

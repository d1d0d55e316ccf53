namespace VevazAzovaz.Ui;

/// <summary>The ways of playing a figure that it does not bring itself.</summary>
public static class SkeletalUtils
{
    public static bool IsAnimationPlaying(Figure graphic, string animationName) => graphic.Current()?.Name == animationName;

    public static TrackEntry SetAnimationWitZeroMixDuration(Figure graphic, int trackIndex, string turnAnim, bool loop)
    {
        var entry = graphic.Play(turnAnim, loop, trackIndex);
        entry.MixDuration = 0;
        return entry;
    }

    /// <summary>Also calls when the track is empty or the figure has gone, so that nothing waits for ever.</summary>
    public static void CallFunctionOnTargetFrame(Figure graphic, int trackIndex, Action? function, int targetFrame)
    {
        Wait().Forget();

        async Task Wait()
        {
            await Async.Until(() => !graphic.IsAlive() || graphic.Current(trackIndex) is not { } entry || entry.Frame >= targetFrame);
            function?.Invoke();
        }
    }

    /// <summary>Repeats a clip with a pause between its passes, until something else takes the track.</summary>
    public static TrackEntry SetLoopAnimation(Figure graphic, int trackIndex, string animationName, float intervalBetweenLoops)
    {
        var entry = graphic.Play(animationName, false, trackIndex);
        entry.Completed += _ => SetLoopAnimation(graphic, trackIndex, animationName, intervalBetweenLoops).Delay = intervalBetweenLoops;
        return entry;
    }

    public static void SetAnimationTime(TrackEntry trackEntry, float time) => (trackEntry.Speed, trackEntry.Time) = (0, time);
}

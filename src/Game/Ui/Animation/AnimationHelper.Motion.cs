/*
 * Moves interface elements in and out of view, and gives a struck target a brief shrink. The X and
 * Y transitions each work out an end position and pass it to Slide with a tween maker for their
 * axis. AnimateTarget works apart from them and records running pulses in the shared
 * ScalingDownList.
 */
namespace VevazAzovaz.Ui;

public static partial class AnimationHelper
{
    private const float SettleSeconds = 0.15f;
    private const float PulseSeconds = 0.03f;

    public static readonly List<Node> ScalingDownList = [];

    /// <summary>Slides an element off the screen, or back in with a small overshoot.</summary>
    public static void SetUIElementTransitionOnX(
        Node rectTransform, bool hide, float transitionDuration, float delay, float defaultX, float multiplier, Action? callback = null)
    {
        Tween To(float x, float seconds) => rectTransform.MoveAnchoredX(x, seconds);
        // The sign of the multiplier picks the side. With a width of 200 and a multiplier of -1,
        // hiding ends at -1424; showing with a defaultX of 30 first reaches 80, then settles at
        // 30.
        float end = hide ? 2 * multiplier * (rectTransform.Size.X + 512) : defaultX - 50 * multiplier;
        Slide(To, end, hide ? null : defaultX, transitionDuration, delay, callback);
    }

    public static void SetUIElementTransitionOnY(
        Node rectTransform, bool hide, float transitionDuration, float delay, float defaultY, float multiplier, Action? callback = null)
    {
        Tween To(float y, float seconds) => rectTransform.MoveAnchoredY(y, seconds);
        float end = hide ? (rectTransform.Size.Y + 100) * multiplier : defaultY - 25 * multiplier;
        Slide(To, end, hide ? null : defaultY, transitionDuration, delay, callback);
    }

    /// <summary>The short flinch of something that a reward has hit. It always ends at scale 1.</summary>
    public static void AnimateTarget(Node targetAnimated, bool animateParent = false)
    {
        if (ScalingDownList.Contains(targetAnimated)) return;
        var target = animateParent ? targetAnimated.Parent ?? targetAnimated : targetAnimated;
        // Killing comes before the Add, so that an OnKill it sets off cannot remove the new entry.
        target.KillTweens();
        ScalingDownList.Add(target);
        target.ScaleTo(0.9f, PulseSeconds).OnComplete(() => target.ScaleTo(1, PulseSeconds)).OnKill(() => ScalingDownList.Remove(target));
    }

    /// <summary>
    /// A null rest means hiding: the callback follows the first tween. Otherwise it waits for the
    /// settling tween, which has no delay.
    /// </summary>
    private static void Slide(Func<float, float, Tween> to, float end, float? rest, float seconds, float delay, Action? callback) =>
        to(end, seconds).Delay(delay).With(Ease.InQuad)
            .OnComplete(rest is { } restAt ? () => to(restAt, SettleSeconds).OnComplete(callback) : callback);
}

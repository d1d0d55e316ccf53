/*
 * Turns linear progress into eased progress. Evaluate answers the ends and the linear case itself,
 * then finds the family and the place within it by arithmetic on the enum values. It uses the
 * family's "in" formula directly, mirrored for "out", or in two half-size copies for "in-out". The
 * order of the enum values is therefore part of the calculation.
 */
namespace Engine;

public enum Ease
{
    Linear = 1,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
}

/// <summary>Evaluates easings. Each family has one formula for "in", from which "out" and "in-out" are derived.</summary>
public static class EaseExtensions
{
    public const float DefaultOvershoot = 1.70158f;

    public static float Evaluate(this Ease ease, float t, float overshoot = DefaultOvershoot)
    {
        // The ends are returned exactly because a formula can miss them: InExpo would give about
        // 0.001 at 0. The unnamed enum value 0 counts as linear.
        if (t is <= 0 or >= 1 || ease is default(Ease) or Ease.Linear)
            return Maths.Clamp01(t);
        // The enum lists the easings of each family in the order "in", "out", "in-out".
        const int EasesPerFamily = 3,
            In = 0,
            Out = 1;
        // OutCubic is 9 and InSine is 2, so 7 % 3 = 1 means "out", and 9 - 1 = 8 is InCubic.
        var positionInFamily = (ease - Ease.InSine) % EasesPerFamily;
        var firstOfFamily = ease - positionInFamily;
        return positionInFamily switch
        {
            In => EvaluateEaseIn(firstOfFamily, t, overshoot),
            Out => 1 - EvaluateEaseIn(firstOfFamily, 1 - t, overshoot),
            _ => EvaluateEaseInOut(firstOfFamily, t, overshoot),
        };
    }

    private static float EvaluateEaseInOut(Ease family, float t, float overshoot)
    {
        const float OvershootFactor = 1.525f;
        var isFirstHalf = t < 0.5f;
        // InOutQuad at 0.75 evaluates InQuad at 0.5, halves 0.25 to 0.125 and returns 0.875.
        var distanceFromNearerEnd = EvaluateEaseIn(family, isFirstHalf ? 2 * t : 2 - 2 * t, overshoot * OvershootFactor) / 2;
        return isFirstHalf ? distanceFromNearerEnd : 1 - distanceFromNearerEnd;
    }

    /// <summary>
    /// Only InBack uses the overshoot, which takes it below 0 early on. Bounce is the fallback
    /// case.
    /// </summary>
    private static float EvaluateEaseIn(Ease family, float t, float overshoot) =>
        family switch
        {
            Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
            Ease.InQuad => t * t,
            Ease.InCubic => t * t * t,
            Ease.InQuart => t * t * t * t,
            Ease.InQuint => t * t * t * t * t,
            Ease.InExpo => MathF.Pow(2, 10 * (t - 1)),
            Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
            Ease.InElastic => MathF.Pow(2, 10 * (t - 1)) * MathF.Cos((t - 1) * MathF.Tau / 0.3f),
            Ease.InBack => t * t * ((overshoot + 1) * t - overshoot),
            _ => 1 - EvaluateBounce(1 - t),
        };

    private static float EvaluateBounce(float t)
    {
        var time = t * 2.75f;
        // Neighbouring parabolas meet at 1, so the curve has no jumps: at time 2, 0.5 * 0.5 + 0.75
        // and 0.25 * 0.25 + 0.9375 both give 1.
        var (bounceMiddle, lowestValue) = time switch
        {
            < 1 => (0f, 0f),
            < 2 => (1.5f, 0.75f),
            < 2.5f => (2.25f, 0.9375f),
            _ => (2.625f, 0.984375f),
        };
        var distanceFromMiddle = time - bounceMiddle;
        return distanceFromMiddle * distanceFromMiddle + lowestValue;
    }
}

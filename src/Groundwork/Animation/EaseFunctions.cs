namespace Groundwork;

/// <summary>
/// The ease functions for movements without a tween. Unlike those of tweens, expo and elastic are not exactly 0 at the start and 1 at the
/// end, and in-out back uses the normal overshoot.
/// </summary>
public static class EaseFunctions
{
    public static Func<float, float>? GetEaseFunction(Ease ease) =>
        ease switch
        {
            < Ease.Linear or > Ease.InOutBounce => null,
            Ease.InExpo => InExpo,
            Ease.OutExpo => t => 1 - InExpo(1 - t),
            Ease.InOutExpo => t => EaseInThenOut(InExpo, t),
            Ease.InElastic => InElastic,
            Ease.OutElastic => t => 1 - InElastic(1 - t),
            Ease.InOutElastic => t => EaseInThenOut(InElastic, t),
            Ease.InOutBack => t => EaseInThenOut(x => Ease.InBack.Evaluate(x), t),
            _ => t => ease.Evaluate(t),
        };

    private static float InExpo(float t) => MathF.Pow(2, 10 * (t - 1));

    private static float InElastic(float t) => InExpo(t) * MathF.Cos((t - 1) * MathF.Tau / 0.3f);

    private static float EaseInThenOut(Func<float, float> easeIn, float t) => t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
}

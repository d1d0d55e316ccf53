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
            _ when !Enum.IsDefined(ease) => null,
            Ease.InExpo => InExpoWithoutExactZero,
            Ease.OutExpo => t => 1 - InExpoWithoutExactZero(1 - t),
            Ease.InOutExpo => t => EaseInThenOut(InExpoWithoutExactZero, t),
            Ease.InElastic => InElasticWithoutExactZero,
            Ease.OutElastic => t => 1 - InElasticWithoutExactZero(1 - t),
            Ease.InOutElastic => t => EaseInThenOut(InElasticWithoutExactZero, t),
            Ease.InOutBack => t => EaseInThenOut(InBackWithNormalOvershoot, t),
            _ => t => ease.Evaluate(t),
        };

    private static float InExpoWithoutExactZero(float t) => MathF.Pow(2, 10 * (t - 1));

    private static float InElasticWithoutExactZero(float t) => InExpoWithoutExactZero(t) * MathF.Cos((t - 1) * MathF.Tau / 0.3f);

    private static float InBackWithNormalOvershoot(float t) => Ease.InBack.Evaluate(t);

    private static float EaseInThenOut(Func<float, float> easeIn, float t) => t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
}

namespace Groundwork;

/// <summary>How loud a clip seems, in decibels below full scale: bass counts less and treble more, as in the ear.</summary>
public static class Loudness
{
    public const float OfEffects = -17;
    public const float OfMusic = -28;

    private const int Block = Audio.SampleRate / 100;
    private const int BlocksInAMoment = 10;

    /// <summary>Music is judged as a whole, an effect by its loudest moment.</summary>
    public static float Measure(float[] samples, bool isMusic)
    {
        var powers = new double[samples.Length / Block + 1];
        var (bass, middle) = (0f, 0f);
        for (var i = 0; i < samples.Length; i++)
        {
            bass += 0.015f * (samples[i] - bass);
            middle += 0.2f * (samples[i] - middle);
            var heard = samples[i] - bass + 0.7f * (samples[i] - middle);
            powers[i / Block] += heard * heard / Block;
        }
        var power = isMusic
            ? powers.Average()
            : powers.Select((_, at) => powers.Skip(at).Take(BlocksInAMoment).Sum()).Max() / BlocksInAMoment;
        return 10 * (float)Math.Log10(power);
    }

    public static float Wanted(SoundRecipe recipe) => (recipe.Loop ? OfMusic : OfEffects) + recipe.Level;
}

namespace Groundwork;

/// <summary>How loud a clip seems, in decibels below full scale: bass counts less and treble more, as in the ear.</summary>
public static class Loudness
{
    public const float EffectDecibels = -17;
    public const float MusicDecibels = -28;

    private const int SamplesPerBlock = Audio.SampleRate / 100;
    private const int BlocksPerWindow = 10;

    /// <summary>Music is judged as a whole, an effect by its loudest moment.</summary>
    public static float MeasureDecibels(float[] samples, bool isMusic)
    {
        var powers = new double[samples.Length / SamplesPerBlock + 1];
        var (bass, middle) = (0f, 0f);
        for (var i = 0; i < samples.Length; i++)
        {
            bass += 0.015f * (samples[i] - bass);
            middle += 0.2f * (samples[i] - middle);
            var heard = samples[i] - bass + 0.7f * (samples[i] - middle);
            powers[i / SamplesPerBlock] += heard * heard / SamplesPerBlock;
        }
        var windowSums = powers.Select((_, start) => powers.Skip(start).Take(BlocksPerWindow).Sum());
        var power = isMusic ? powers.Average() : windowSums.Max() / BlocksPerWindow;
        return 10 * (float)Math.Log10(power);
    }

    public static float GetTargetDecibels(SoundRecipe recipe) => (recipe.Loop ? MusicDecibels : EffectDecibels) + recipe.Level;
}

namespace Groundwork;

/// <summary>
/// Measures how loud a clip sounds, in decibels relative to full scale. High frequencies count more, as in human hearing.
/// </summary>
public static class SoundLoudness
{
    public const float EffectTargetDecibels = -17;
    public const float MusicTargetDecibels = -28;

    private const int SamplesPerMeasuredBlock = Audio.SampleRate / 100;
    private const int BlocksPerWindow = 10;
    private const float BassFilterCoefficient = 0.015f,
        TrebleFilterCoefficient = 0.2f,
        TrebleBoostFactor = 0.7f;

    /// <summary>Returns the loudness of a clip: the average for music, the loudest moment for an effect.</summary>
    public static float MeasureDecibels(float[] samples, bool isMusic)
    {
        var powers = MeasurePowersOfBlocks(samples);
        var windowSums = powers.Select((_, start) => powers.Skip(start).Take(BlocksPerWindow).Sum());
        var power = isMusic ? powers.Average() : windowSums.Max() / BlocksPerWindow;
        return 10 * (float)Math.Log10(power);
    }

    private static double[] MeasurePowersOfBlocks(float[] samples)
    {
        var powers = new double[samples.Length / SamplesPerMeasuredBlock + 1];
        var bass = 0f;
        var belowTreble = 0f;
        for (var i = 0; i < samples.Length; i++)
        {
            bass += BassFilterCoefficient * (samples[i] - bass);
            belowTreble += TrebleFilterCoefficient * (samples[i] - belowTreble);
            var treble = samples[i] - belowTreble;
            var weightedSample = samples[i] - bass + TrebleBoostFactor * treble;
            powers[i / SamplesPerMeasuredBlock] += weightedSample * weightedSample / SamplesPerMeasuredBlock;
        }
        return powers;
    }

    public static float GetTargetDecibels(SynthesizedSoundRecipe recipe) =>
        (recipe.Loop ? MusicTargetDecibels : EffectTargetDecibels) + recipe.Level;
}

namespace Groundwork;

/// <summary>
/// Creates the sound of a note from fading sine waves (partials) and noise. Very high partials are left out, because they would cause
/// aliasing.
/// </summary>
public sealed class Instrument
{
    private const float SampleRate = Audio.SampleRate;
    private const float MaxPartialHertz = 10_000;
    private const float VibratoHertz = 5,
        VibratoRisePerSecond = 2;
    private const int SineTableSize = 4096;

    private static readonly float[] SineTable =
    [
        .. Enumerable.Range(0, SineTableSize + 2).Select(i => (float)Math.Sin(Math.Tau * i / SineTableSize)),
    ];

    /// <summary>
    /// The partials. Each consists of its frequency as a multiple of the note's frequency, its level, and the seconds in which it falls to
    /// about a third.
    /// </summary>
    public float[][] Partials = [];

    /// <summary>The noise around a frequency, in the same format as a partial.</summary>
    public float[]? Noise;

    /// <summary>The width of the noise: 1 sounds like a breath, 10 almost like a whistle.</summary>
    public float Resonance = 2;

    public float Attack = 0.003f;

    /// <summary>The seconds in which the sound fades out after the end of the note.</summary>
    public float Release = 0.3f;

    /// <summary>The frequency in Hertz above which partials become quieter, so that high notes don't sound sharp.</summary>
    public float Cutoff = 4000;

    /// <summary>
    /// The number of semitones by which the pitch is off when the note starts. It returns to the correct pitch in about
    /// <see cref="BendTime"/> seconds.
    /// </summary>
    public float Bend;
    public float BendTime = 0.03f;

    /// <summary>The strength of the vibrato in semitones. It increases slowly after the start of the note.</summary>
    public float Vibrato;

    public float[] RenderNote(int pitch, float heldSeconds)
    {
        var samples = new float[(int)((heldSeconds + Release) * SampleRate)];
        var hertz = 440 * MathF.Pow(2, (pitch - 69) / 12f);
        var cycles = GetCyclesPerSample(hertz, samples.Length);
        foreach (var partial in Partials)
        {
            var (ratio, level, decay) = (partial[0], partial[1], partial[2]);
            var frequency = hertz * ratio;
            var highestFrequency = frequency * MathF.Pow(2, Math.Max(0, Bend) / 12);
            if (highestFrequency > MaxPartialHertz)
                continue;
            var softenedLevel = level / MathF.Sqrt(1 + MathF.Pow(frequency / Cutoff, 4));
            AddSine(samples, cycles, ratio, softenedLevel, decay);
        }
        if (Noise is [var noiseRatio, var noiseLevel, var noiseDecay])
            AddNoise(samples, cycles, noiseRatio, noiseLevel, noiseDecay, (uint)pitch);

        var attackSamples = Math.Min((int)(Attack * SampleRate), samples.Length);
        for (var i = 0; i < attackSamples; i++)
            samples[i] *= SmoothStep((float)i / attackSamples);
        var releaseSamples = (int)(Release * SampleRate);
        for (var i = 0; i < releaseSamples; i++)
            samples[^(i + 1)] *= SmoothStep((float)i / releaseSamples);
        return samples;
    }

    private static float SmoothStep(float share) => share * share * (3 - 2 * share);

    private static float GetDecayPerSample(float decay) => MathF.Exp(-1 / (decay * SampleRate));

    private float[] GetCyclesPerSample(float hertz, int count)
    {
        const int Block = 16;
        var cycles = new float[count];
        for (var i = 0; i < count; i += Block)
        {
            var time = i / SampleRate;
            var semitones =
                Bend * MathF.Exp(-time / BendTime)
                + Vibrato * Math.Min(1, time * VibratoRisePerSecond) * MathF.Sin(MathF.Tau * VibratoHertz * time);
            Array.Fill(cycles, hertz * MathF.Pow(2, semitones / 12) / SampleRate, i, Math.Min(Block, count - i));
        }
        return cycles;
    }

    private static void AddSine(float[] samples, float[] cycles, float ratio, float level, float decay)
    {
        var (phase, fall, sine) = (0f, GetDecayPerSample(decay), SineTable);
        for (var i = 0; i < samples.Length && level > 1e-5f; i++, level *= fall)
        {
            var index = (int)phase;
            samples[i] += level * (sine[index] + (sine[index + 1] - sine[index]) * (phase - index));
            phase += cycles[i] * ratio * SineTableSize;
            if (phase >= SineTableSize)
                phase -= SineTableSize;
        }
    }

    // Adds noise through a band-pass filter and two low-pass filters. The random numbers only depend on the seed, so a recipe always sounds
    // the same.
    private void AddNoise(float[] samples, float[] cycles, float ratio, float level, float decay, uint seed)
    {
        var (low, band, soft, softer) = (0f, 0f, 0f, 0f);
        var (fall, softening) = (GetDecayPerSample(decay), 1 - MathF.Exp(-MathF.Tau * Cutoff / SampleRate));
        for (var i = 0; i < samples.Length && level > 1e-5f; i++, level *= fall)
        {
            seed = seed * 1664525 + 1013904223;
            var tuning = Math.Min(0.9f, MathF.Tau * cycles[i] * ratio);
            low += tuning * band;
            band += tuning * ((int)seed / (float)int.MaxValue - low - band / Resonance);
            soft += softening * (band - soft);
            softer += softening * (soft - softer);
            samples[i] += level * softer * 2 / MathF.Sqrt(tuning * Resonance);
        }
    }
}

namespace Groundwork;

/// <summary>
/// Creates the sound of a note from fading sine waves (partials) and noise. Very high partials are left out, because they would cause
/// aliasing.
/// </summary>
public sealed class SynthesizedInstrument
{
    private const float SampleRate = Audio.SampleRate;
    private const float MaxPartialToneHertz = 10_000;
    private const float VibratoHertz = 5,
        VibratoStrengthRisePerSecond = 2;
    private const int SineCycleLength = 4096;
    private const float InaudibleLevel = 1e-5f;

    // The note A4, in the numbering of MIDI.
    private const int ReferencePitch = 69;
    private const float ReferenceHertz = 440;

    private static readonly float[] SineCycleAndFirstSamplesOfNextCycle =
    [
        .. Enumerable.Range(0, SineCycleLength + 2).Select(i => (float)Math.Sin(Math.Tau * i / SineCycleLength)),
    ];

    /// <summary>
    /// The partials. Each consists of its frequency as a multiple of the note's frequency, its level, and the seconds in which it falls to
    /// about a third.
    /// </summary>
    public float[][] Partials = [];

    /// <summary>The noise around a frequency, in the same format as a partial.</summary>
    public float[]? Noise;

    /// <summary>How narrow the frequency band of the noise is: 1 sounds like a breath, 10 almost like a whistle.</summary>
    public float Resonance = 2;

    public float Attack = 0.003f;

    /// <summary>The seconds in which the sound fades out after the end of the note.</summary>
    public float Release = 0.3f;

    /// <summary>The frequency in Hertz above which partials become quieter, so that high notes don't sound sharp.</summary>
    public float Cutoff = 4000;

    /// <summary>The semitones by which the pitch is off when the note starts. This lasts about <see cref="BendTime"/> seconds.</summary>
    public float Bend;
    public float BendTime = 0.03f;

    /// <summary>The strength of the vibrato in semitones. It increases slowly.</summary>
    public float Vibrato;

    public float[] RenderNote(int pitch, float heldSeconds)
    {
        var samples = new float[(int)((heldSeconds + Release) * SampleRate)];
        var hertz = ReferenceHertz * MathF.Pow(2, (pitch - ReferencePitch) / 12f);
        var cycles = GetCyclesPerSample(hertz, samples.Length);
        foreach (var partial in Partials)
            AddPartialTone(samples, cycles, hertz, frequencyRatio: partial[0], level: partial[1], decaySeconds: partial[2]);
        if (Noise is [var noiseRatio, var noiseLevel, var noiseDecay])
            AddFilteredNoise(samples, cycles, noiseRatio, noiseLevel, noiseDecay, seed: (uint)pitch);
        FadeInAndOut(samples);
        return samples;
    }

    private void AddPartialTone(
        float[] samples,
        float[] cyclesPerSample,
        float hertz,
        float frequencyRatio,
        float level,
        float decaySeconds
    )
    {
        var frequency = hertz * frequencyRatio;
        var highestFrequency = frequency * MathF.Pow(2, Math.Max(0, Bend) / 12);
        if (highestFrequency > MaxPartialToneHertz)
            return;
        var softenedLevel = level / MathF.Sqrt(1 + MathF.Pow(frequency / Cutoff, 4));
        AddSineWave(samples, cyclesPerSample, frequencyRatio, softenedLevel, decaySeconds);
    }

    private void FadeInAndOut(float[] samples)
    {
        var attackSamples = Math.Min((int)(Attack * SampleRate), samples.Length);
        for (var i = 0; i < attackSamples; i++)
            samples[i] *= SmoothStep((float)i / attackSamples);
        var releaseSamples = (int)(Release * SampleRate);
        for (var i = 0; i < releaseSamples; i++)
            samples[^(i + 1)] *= SmoothStep((float)i / releaseSamples);
    }

    private static float SmoothStep(float fraction) => fraction * fraction * (3 - 2 * fraction);

    private static float GetDecayFactorPerSample(float decaySeconds) => MathF.Exp(-1 / (decaySeconds * SampleRate));

    private float[] GetCyclesPerSample(float hertz, int count)
    {
        const int SamplesPerBlock = 16;
        var cycles = new float[count];
        for (var i = 0; i < count; i += SamplesPerBlock)
        {
            var time = (float)i / SampleRate;
            var bend = Bend * MathF.Exp(-time / BendTime);
            var vibratoStrength = Vibrato * Math.Min(1, time * VibratoStrengthRisePerSecond);
            var semitones = bend + vibratoStrength * MathF.Sin(MathF.Tau * VibratoHertz * time);
            var cyclesPerSample = hertz * MathF.Pow(2, semitones / 12) / SampleRate;
            Array.Fill(cycles, cyclesPerSample, i, Math.Min(SamplesPerBlock, count - i));
        }
        return cycles;
    }

    private static void AddSineWave(float[] samples, float[] cyclesPerSample, float frequencyRatio, float level, float decaySeconds)
    {
        var table = SineCycleAndFirstSamplesOfNextCycle;
        var decayPerSample = GetDecayFactorPerSample(decaySeconds);
        var positionInTable = 0f;
        for (var i = 0; i < samples.Length && level > InaudibleLevel; i++)
        {
            var index = (int)positionInTable;
            var sine = table[index] + (table[index + 1] - table[index]) * (positionInTable - index);
            samples[i] += level * sine;
            positionInTable += cyclesPerSample[i] * frequencyRatio * SineCycleLength;
            if (positionInTable >= SineCycleLength)
                positionInTable -= SineCycleLength;
            level *= decayPerSample;
        }
    }

    // Adds filtered noise. It only depends on the seed, so a recipe always sounds the same.
    private void AddFilteredNoise(
        float[] samples,
        float[] cyclesPerSample,
        float frequencyRatio,
        float level,
        float decaySeconds,
        uint seed
    )
    {
        var randomState = seed;
        var decayPerSample = GetDecayFactorPerSample(decaySeconds);
        var lowPassShare = 1 - MathF.Exp(-MathF.Tau * Cutoff / SampleRate);
        var belowBand = 0f;
        var band = 0f;
        var softened = 0f;
        var softenedTwice = 0f;
        for (var i = 0; i < samples.Length && level > InaudibleLevel; i++)
        {
            var whiteNoise = GetNextRandomSample(ref randomState);
            var tuning = Math.Min(0.9f, MathF.Tau * cyclesPerSample[i] * frequencyRatio);
            belowBand += tuning * band;
            band += tuning * (whiteNoise - belowBand - band / Resonance);
            softened += lowPassShare * (band - softened);
            softenedTwice += lowPassShare * (softened - softenedTwice);
            var bandLoudness = MathF.Sqrt(tuning * Resonance);
            samples[i] += level * softenedTwice * 2 / bandLoudness;
            level *= decayPerSample;
        }
    }

    /// <summary>Returns a random number from -1 to 1.</summary>
    private static float GetNextRandomSample(ref uint randomState)
    {
        randomState = randomState * 1664525 + 1013904223;
        return (int)randomState / (float)int.MaxValue;
    }
}

namespace Groundwork;

/// <summary>Converts a sound recipe to audio samples. Can run on any thread.</summary>
public static class SoundSynthesizer
{
    /// <summary>Samples up to this amplitude count as silence.</summary>
    public const float MaxSilenceAmplitude = 0.0005f;

    private const float EffectReverbSeconds = 0.9f;
    private const float MusicReverbSeconds = 1.8f;
    private const float MaxGainDecibels = 60;
    private const double MaxRandomNoteDelaySeconds = 0.012;
    private const float MaxRandomVolumeReduction = 0.18f;

    public static float[] RenderSound(SynthesizedSoundRecipe recipe, IReadOnlyDictionary<string, SynthesizedInstrument> instruments)
    {
        var score = new MusicNotationReader(recipe);
        var reverbSeconds = recipe.Loop ? MusicReverbSeconds : EffectReverbSeconds;
        var length = GetSampleCount(score.LengthInTimeSteps * (double)recipe.Step);
        var ringingSeconds = score.Notes.Max(note => GetInstrument(note.Instrument).Release) + recipe.Step + reverbSeconds;
        var samples = new float[length + GetSampleCount(ringingSeconds)];

        // Equal notes are rendered only once and mixed in wherever one of them starts.
        foreach (var equalNotes in score.Notes.GroupBy(note => (note.Instrument, note.Pitch, note.LengthInTimeSteps)))
        {
            var (instrument, pitch, steps) = equalNotes.Key;
            var sound = GetInstrument(instrument).RenderNote(pitch, steps * recipe.Step);
            foreach (var note in equalNotes)
                AddNoteToSound(samples, sound, note, recipe);
        }
        Reverb.AddReverb(samples, recipe.Reverb, reverbSeconds);

        // Notes that still sound at the end of a loop are mixed into its beginning, so that the loop has no audible seam.
        if (recipe.Loop)
            samples = MixLoopTailIntoStart(samples, length);
        AdjustToTargetLoudness(samples, recipe);
        return recipe.Loop ? samples : TrimSilence(samples);

        SynthesizedInstrument GetInstrument(string name) =>
            instruments.GetValueOrDefault(name) ?? throw new FormatException($"there is no instrument '{name}'");
    }

    private static float[] MixLoopTailIntoStart(float[] samples, int loopLength)
    {
        var soundAfterEnd = samples.AsSpan(loopLength);
        AddSamples(samples, soundAfterEnd, gain: 1);
        return samples[..loopLength];
    }

    private static void AddNoteToSound(float[] samples, float[] noteSamples, MusicNote note, SynthesizedSoundRecipe recipe)
    {
        // In music, notes are a little softer and later than written, as if a musician played them. The variation depends only on the note.
        var variation = recipe.Loop ? (note.StartInTimeSteps * 0.618f + note.Pitch * 0.377f) % 1 : 0;
        var start =
            (note.StartInTimeSteps + note.StartInTimeSteps % 2 * recipe.Swing) * (double)recipe.Step
            + variation * MaxRandomNoteDelaySeconds;
        AddSamples(samples.AsSpan(GetSampleCount(start)), noteSamples, note.VolumeFactor * (1 - MaxRandomVolumeReduction * variation));
    }

    private static void AdjustToTargetLoudness(float[] samples, SynthesizedSoundRecipe recipe)
    {
        var missingDecibels = SoundLoudness.GetTargetDecibels(recipe) - SoundLoudness.MeasureDecibels(samples, recipe.Loop);
        var gain = MathF.Pow(10, Math.Min(MaxGainDecibels, missingDecibels) / 20);
        foreach (ref var sample in samples.AsSpan())
            sample *= gain;
    }

    private static int GetSampleCount(double seconds) => (int)(seconds * Audio.SampleRate);

    private static void AddSamples(Span<float> target, ReadOnlySpan<float> sound, float gain)
    {
        for (var i = 0; i < sound.Length; i++)
            target[i] += gain * sound[i];
    }

    private static float[] TrimSilence(float[] samples)
    {
        var lastAudibleSample = Array.FindLastIndex(samples, sample => MathF.Abs(sample) > MaxSilenceAmplitude);
        samples = samples[..(lastAudibleSample + 1)];
        var fade = Math.Min(samples.Length, GetSampleCount(0.02));
        for (var i = 0; i < fade; i++)
            samples[^(i + 1)] *= (float)i / fade;
        return samples;
    }
}

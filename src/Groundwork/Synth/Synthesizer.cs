/*
 * Renders each distinct note once, mixes it into one buffer wherever it occurs, then adds reverb
 * and sets the loudness. The buffer is longer than the score, so late notes and reverb can ring
 * out. A loop's tail is folded into its start after the reverb and before the loudness is
 * measured, so both count. Other sounds are trimmed last, because the silence threshold applies to
 * the final level.
 */
namespace Groundwork;

/// <summary>Turns a recipe into samples. It touches nothing of the game, so it may run on any thread.</summary>
public static class Synthesizer
{
    private const float EffectReverbSeconds = 0.9f;
    private const float MusicReverbSeconds = 1.8f;
    private const float MaxInaudibleLevel = 0.0005f;
    private const float MaxGainDecibels = 60;

    public static float[] Render(SoundRecipe recipe, IReadOnlyDictionary<string, Instrument> instruments)
    {
        var score = new NotationReader(recipe);
        var room = recipe.Loop ? MusicReverbSeconds : EffectReverbSeconds;
        var length = CountSamples(score.StepCount * (double)recipe.Step);
        // The extra step leaves room for notes that swing delays.
        var ringing = score.Notes.Max(note => Named(note.Instrument).Release) + recipe.Step + room;
        var samples = new float[length + CountSamples(ringing)];

        foreach (var alike in score.Notes.GroupBy(note => (note.Instrument, note.Pitch, note.Length)))
        {
            var sound = Named(alike.Key.Instrument).RenderNote(alike.Key.Pitch, alike.Key.Length * recipe.Step);
            foreach (var note in alike)
            {
                // No hand strikes twice alike: in music each note is a little softer or later than written.
                var whim = recipe.Loop ? (note.Start * 0.618f + note.Pitch * 0.377f) % 1 : 0;
                // With a step of 0.06 and a swing of 0.5, step 3 starts at 3.5 * 0.06 = 0.21
                // seconds. The whim adds less than 12 milliseconds.
                var start = (note.Start + note.Start % 2 * recipe.Swing) * (double)recipe.Step + whim * 0.012;
                MixIn(samples.AsSpan(CountSamples(start)), sound, note.Gain * (1 - 0.18f * whim));
            }
        }
        Reverb.AddReverb(samples, recipe.Reverb, room);

        // What rings past the end of a loop sounds in its beginning, so there is no seam.
        if (recipe.Loop)
        {
            MixIn(samples, samples.AsSpan(length), 1);
            samples = samples[..length];
        }
        // 20 decibels make a factor of 10. The limit keeps the factor at 1000 or less for nearly
        // silent samples.
        var gain = MathF.Pow(
            10,
            Math.Min(MaxGainDecibels, Loudness.GetTargetDecibels(recipe) - Loudness.MeasureDecibels(samples, recipe.Loop)) / 20
        );
        foreach (ref var sample in samples.AsSpan())
            sample *= gain;
        return recipe.Loop ? samples : TrimSilence(samples);

        Instrument Named(string name) =>
            instruments.GetValueOrDefault(name) ?? throw new FormatException($"there is no instrument '{name}'");
    }

    private static int CountSamples(double seconds) => (int)(seconds * Audio.SampleRate);

    private static void MixIn(Span<float> target, ReadOnlySpan<float> sound, float gain)
    {
        for (var i = 0; i < sound.Length; i++)
            target[i] += gain * sound[i];
    }

    private static float[] TrimSilence(float[] samples)
    {
        // If no sample is loud enough, the index is -1 and the result is empty.
        samples = samples[..(Array.FindLastIndex(samples, sample => MathF.Abs(sample) > MaxInaudibleLevel) + 1)];
        var fade = Math.Min(samples.Length, CountSamples(0.02));
        // Counts from the end, so the last sample becomes exactly 0 and the cut doesn't click.
        for (var i = 0; i < fade; i++)
            samples[^(i + 1)] *= (float)i / fade;
        return samples;
    }
}

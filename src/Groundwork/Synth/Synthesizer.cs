namespace Groundwork;

/// <summary>Turns a recipe into samples. It touches nothing of the game, so it may run on any thread.</summary>
public static class Synthesizer
{
    private const float EffectRoomSeconds = 0.9f;
    private const float MusicRoomSeconds = 1.8f;
    private const float Inaudible = 0.0005f;
    private const float MostDecibelsUp = 60;

    public static float[] Render(SoundRecipe recipe, IReadOnlyDictionary<string, Instrument> instruments)
    {
        var score = new Notation(recipe);
        var room = recipe.Loop ? MusicRoomSeconds : EffectRoomSeconds;
        var length = Count(score.Steps * (double)recipe.Step);
        var ringing = score.Notes.Max(note => Named(note.Instrument).Release) + recipe.Step + room;
        var samples = new float[length + Count(ringing)];

        foreach (var alike in score.Notes.GroupBy(note => (note.Instrument, note.Pitch, note.Length)))
        {
            var sound = Named(alike.Key.Instrument).Play(alike.Key.Pitch, alike.Key.Length * recipe.Step);
            foreach (var note in alike)
            {
                // No hand strikes twice alike: in music each note is a little softer or later than written.
                var whim = recipe.Loop ? (note.Start * 0.618f + note.Pitch * 0.377f) % 1 : 0;
                var start = (note.Start + note.Start % 2 * recipe.Swing) * (double)recipe.Step + whim * 0.012;
                Add(samples.AsSpan(Count(start)), sound, note.Gain * (1 - 0.18f * whim));
            }
        }
        Reverb.Apply(samples, recipe.Reverb, room);

        // What rings past the end of a loop sounds in its beginning, so there is no seam.
        if (recipe.Loop)
        {
            Add(samples, samples.AsSpan(length), 1);
            samples = samples[..length];
        }
        var gain = MathF.Pow(10, Math.Min(MostDecibelsUp, Loudness.Wanted(recipe) - Loudness.Measure(samples, recipe.Loop)) / 20);
        foreach (ref var sample in samples.AsSpan())
            sample *= gain;
        return recipe.Loop ? samples : Trim(samples);

        Instrument Named(string name) =>
            instruments.GetValueOrDefault(name) ?? throw new FormatException($"there is no instrument '{name}'");
    }

    private static int Count(double seconds) => (int)(seconds * Audio.SampleRate);

    private static void Add(Span<float> target, ReadOnlySpan<float> sound, float gain)
    {
        for (var i = 0; i < sound.Length; i++)
            target[i] += gain * sound[i];
    }

    private static float[] Trim(float[] samples)
    {
        samples = samples[..(Array.FindLastIndex(samples, sample => MathF.Abs(sample) > Inaudible) + 1)];
        var fade = Math.Min(samples.Length, Count(0.02));
        for (var i = 0; i < fade; i++)
            samples[^(i + 1)] *= (float)i / fade;
        return samples;
    }
}

namespace Groundwork;

/// <summary>Adds the reverb of a small room. It consists of eight echoes that feed each other and lose their high frequencies.</summary>
public static class Reverb
{
    private const float Damping = 0.45f;

    // The delays are prime numbers, so that the echoes don't coincide regularly.
    private static readonly int[] DelaySamples = [1009, 1237, 1471, 1699, 1951, 2203, 2539, 2857];

    /// <param name="samples">The sound. It must end with enough silence for the reverb.</param>
    /// <param name="amount">The volume of the reverb relative to the sound.</param>
    /// <param name="seconds">The seconds until the reverb has faded out.</param>
    public static void AddReverb(float[] samples, float amount, float seconds)
    {
        var lines = Array.ConvertAll(DelaySamples, delay => new float[delay]);
        var gains = Array.ConvertAll(DelaySamples, delay => MathF.Pow(0.001f, delay / (seconds * Audio.SampleRate)));
        var (places, echoes, bass) = (new int[lines.Length], new float[lines.Length], 0f);
        for (var i = 0; i < samples.Length; i++)
        {
            // Low frequencies get no reverb, because they would sound muffled. The tiny offset avoids denormal numbers during silence,
            // which are slow to process.
            bass += 0.03f * (samples[i] + 1e-12f - bass);
            var (input, sum, heard) = (samples[i] - bass + 1e-12f, 0f, 0f);
            for (var n = 0; n < lines.Length; n++)
            {
                echoes[n] += Damping * (lines[n][places[n]] * gains[n] - echoes[n]);
                sum += echoes[n];
                heard += n % 2 == 0 ? echoes[n] : -echoes[n];
            }
            for (var n = 0; n < lines.Length; n++)
            {
                lines[n][places[n]] = input + echoes[(n + 3) & 7] - sum / 4;
                if (++places[n] == lines[n].Length)
                    places[n] = 0;
            }
            samples[i] += amount * heard / 4;
        }
    }
}

namespace Groundwork;

/// <summary>Adds the reverb of a small room.</summary>
public static class Reverb
{
    private const float EchoDampingFactor = 0.45f,
        BassFilterCoefficient = 0.03f,
        DenormalOffset = 1e-12f;

    // The delays are prime numbers, so that the echoes don't coincide regularly.
    private static readonly int[] EchoDelaysInSamples = [1009, 1237, 1471, 1699, 1951, 2203, 2539, 2857];

    /// <param name="samples">The sound. It must end with enough silence for the reverb.</param>
    /// <param name="reverbVolume">The volume of the reverb relative to the sound.</param>
    /// <param name="fadeOutSeconds">The seconds until the reverb has faded out.</param>
    public static void AddReverb(float[] samples, float reverbVolume, float fadeOutSeconds)
    {
        var delayLines = Array.ConvertAll(EchoDelaysInSamples, delay => new float[delay]);
        var gains = Array.ConvertAll(EchoDelaysInSamples, delay => MathF.Pow(0.001f, delay / (fadeOutSeconds * Audio.SampleRate)));
        var positions = new int[delayLines.Length];
        var echoes = new float[delayLines.Length];
        var bass = 0f;
        for (var i = 0; i < samples.Length; i++)
        {
            // Low frequencies with reverb would sound muffled. The tiny offset avoids denormal numbers, which are slow to process.
            bass += BassFilterCoefficient * (samples[i] + DenormalOffset - bass);
            var input = samples[i] - bass + DenormalOffset;
            var sumOfEchoes = 0f;
            var reverb = 0f;
            for (var n = 0; n < delayLines.Length; n++)
            {
                var delayedSound = delayLines[n][positions[n]] * gains[n];
                echoes[n] += EchoDampingFactor * (delayedSound - echoes[n]);
                sumOfEchoes += echoes[n];
                reverb += n % 2 == 0 ? echoes[n] : -echoes[n];
            }
            for (var n = 0; n < delayLines.Length; n++)
            {
                // After the last of the eight delay lines, the index starts again at 0.
                var echoOfOtherLine = echoes[(n + 3) & 7];
                delayLines[n][positions[n]] = input + echoOfOtherLine - sumOfEchoes / 4;
                positions[n]++;
                if (positions[n] == delayLines[n].Length)
                    positions[n] = 0;
            }
            samples[i] += reverbVolume * reverb / 4;
        }
    }
}

namespace Groundwork;

/// <summary>Adds the reverb of a small room.</summary>
public static class Reverb
{
    private const float EchoDampingFactor = 0.45f,
        BassFilterCoefficient = 0.03f,
        TinyValueAddedToSamples = 1e-12f,
        VolumeAfterFadeOut = 0.001f,
        MixedEchoesVolume = 0.25f;

    private const int DelayLineCount = 8;

    // With this share, mixing the echoes does not change their total energy.
    private const float ShareOfEchoSumSubtractedFromEachEcho = 2f / DelayLineCount;

    // The delays are prime numbers, so that the echoes don't coincide regularly.
    private static readonly int[] EchoDelaysInSamples = [1009, 1237, 1471, 1699, 1951, 2203, 2539, 2857];

    /// <param name="samples">The sound. It must end with enough silence for the reverb.</param>
    /// <param name="reverbVolume">The volume of the reverb relative to the sound.</param>
    /// <param name="fadeOutSeconds">The seconds until the reverb has faded out.</param>
    public static void AddReverb(float[] samples, float reverbVolume, float fadeOutSeconds)
    {
        var delayLines = Array.ConvertAll(EchoDelaysInSamples, delay => new float[delay]);
        var fadeOutSamples = fadeOutSeconds * Audio.SampleRate;
        var gains = Array.ConvertAll(EchoDelaysInSamples, delay => MathF.Pow(VolumeAfterFadeOut, delay / fadeOutSamples));
        var positions = new int[DelayLineCount];
        var echoes = new float[DelayLineCount];
        var bass = 0f;
        for (var i = 0; i < samples.Length; i++)
        {
            // Low frequencies get no reverb, because they would sound muffled. The tiny offset avoids denormal numbers, which are slow to
            // process.
            bass += BassFilterCoefficient * (samples[i] + TinyValueAddedToSamples - bass);
            var soundWithoutBass = samples[i] - bass + TinyValueAddedToSamples;
            var mixedEchoes = 0f;
            for (var n = 0; n < delayLines.Length; n++)
            {
                var delayedSound = delayLines[n][positions[n]] * gains[n];
                echoes[n] += EchoDampingFactor * (delayedSound - echoes[n]);
                mixedEchoes += n % 2 == 0 ? echoes[n] : -echoes[n];
            }
            FeedIntoDelayLines(delayLines, positions, soundWithoutBass, echoes);
            samples[i] += reverbVolume * mixedEchoes * MixedEchoesVolume;
        }
    }

    /// <summary>Writes the sound and its echoes to the delay lines, from which they are read again later.</summary>
    private static void FeedIntoDelayLines(float[][] delayLines, int[] positions, float sound, float[] echoes)
    {
        var sumOfEchoes = 0f;
        foreach (var echo in echoes)
            sumOfEchoes += echo;
        for (var n = 0; n < delayLines.Length; n++)
        {
            var echoOfOtherLine = echoes[(n + 3) % DelayLineCount];
            delayLines[n][positions[n]] = sound + echoOfOtherLine - sumOfEchoes * ShareOfEchoSumSubtractedFromEachEcho;
            positions[n]++;
            if (positions[n] == delayLines[n].Length)
                positions[n] = 0;
        }
    }
}

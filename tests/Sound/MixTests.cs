namespace Tests.SoundTests;

/// <summary>What reaches the loudspeaker when clips are played.</summary>
public sealed class MixTests : IDisposable
{
    private readonly Bench _bench = new();

    public void Dispose() => _bench.Dispose();

    /// <summary>Each wave keeps its shape: louder stays louder, and what points down still does.</summary>
    [Fact]
    public void ManySoundsAtOnceBendSoftly()
    {
        var wave = new AudioClip("wave", [.. Enumerable.Range(0, 100).Select(i => 0.16f * MathF.Sin(i * MathF.Tau / 100))]);
        var alone = Mixed(wave, 1);
        Assert.Equal(0.16f, alone.Max(), 0.01f);
        var crowd = Mixed(wave, 10);
        Assert.InRange(crowd.Max(), 0.9f, 0.999f);
        Assert.Equal(-crowd.Max(), crowd.Min(), 0.001f);
        for (var i = 1; i < alone.Length; i++)
            Assert.Equal(Math.Sign(alone[i] - alone[i - 1]), Math.Sign(crowd[i] - crowd[i - 1]));
        Assert.Equal(4 * alone[10], Mixed(wave, 4)[10], 0.001f);
    }

    private static float[] Mixed(AudioClip clip, int times)
    {
        for (var i = 0; i < times; i++)
            Audio.Play(clip);
        var samples = new float[clip.Samples.Length];
        Audio.Mix(samples);
        Audio.Mix(new float[1]);
        return samples;
    }
}

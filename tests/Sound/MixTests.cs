/*
 * Compares what Audio.MixSamples writes into an array with samples worked out by hand from very
 * short clips. Mixing is driven by the tests themselves: a voice moves on by as many samples as
 * are asked for, so where a test splits its mixes decides what is heard before and after a change.
 * Audio is static, while xUnit builds a new HeadlessEngine with every test and disposes it at the
 * end. Fading and the choice of a voice are read from the voice itself.
 */
using SDL;
using static SDL.SDL3;

namespace Tests.SoundTests;

/// <summary>What reaches the loudspeaker when clips are played.</summary>
public sealed class MixTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    /// <summary>Each wave keeps its shape: louder stays louder, and what points down still does.</summary>
    [Fact]
    public void ManySoundsAtOnceBendSoftly()
    {
        var wave = new AudioClip("wave", [.. Enumerable.Range(0, 100).Select(i => 0.16f * MathF.Sin(i * MathF.Tau / 100))]);
        var alone = Mixed(wave, 1);
        Assert.Equal(0.16f, alone.Max(), 0.01f);
        // Ten waves of 0.16 would add up to 1.6, beyond the limit of 1, so the sum has to be bent
        // to fit.
        var crowd = Mixed(wave, 10);
        Assert.InRange(crowd.Max(), 0.9f, 0.999f);
        Assert.Equal(-crowd.Max(), crowd.Min(), 0.001f);
        // Comparing the direction of every step finds a flattened peak, where the sign would be 0.
        for (var i = 1; i < alone.Length; i++)
            Assert.Equal(Math.Sign(alone[i] - alone[i - 1]), Math.Sign(crowd[i] - crowd[i - 1]));
        // Four waves at sample 10 make only about 0.376, which must remain a plain sum.
        Assert.Equal(4 * alone[10], Mixed(wave, 4)[10], 0.001f);
    }

    /// <summary>Four samples that rise, then silence.</summary>
    [Theory]
    [InlineData("", "1 2 3 4 - -")]
    [InlineData("half as loud", "0.5 1 1.5 2 - -")]
    [InlineData("an octave up", "1 3 - - - -")]
    [InlineData("an octave down", "1 1.5 2 2.5 3 3.5")]
    [InlineData("for ever", "1 2 3 4 1 2")]
    [InlineData("paused", "- - 1 2 3 4")]
    [InlineData("stopped", "1 2 - - - -")]
    [InlineData("played anew", "1 2 1 2 3 4")]
    public void AClipIsHeardAsItIsPlayed(string how, string heard)
    {
        var clip = new AudioClip("steps", [0.1f, 0.2f, 0.3f, 0.4f]);
        // Volume and pitch are given at the start and hold from the first sample: half of 0.1 is
        // heard as 0.5 tenths.
        var voice = Audio.Play(
            clip,
            how == "half as loud" ? 0.5f : 1,
            how == "an octave up" ? 2
                : how == "an octave down" ? 0.5f
                : 1
        );
        (voice.IsLooping, voice.IsPaused) = (how == "for ever", how == "paused");
        // What happens to the voice falls between these two pieces. A stopped clip is therefore
        // heard as 1 2 and then four silences, one played anew as 1 2 and then 1 2 3 4.
        var (first, rest) = (new float[2], new float[4]);
        Audio.MixSamples(first);
        // Continues the paused voice, which must still be at its first sample; the other cases are
        // not paused, so nothing changes for them.
        voice.IsPaused = false;
        if (how == "stopped")
            voice.Stop();
        if (how == "played anew")
            voice.Play(clip);
        Audio.MixSamples(rest);
        // Shows tenths, rounded to halves: 0.35 * 20 = 7, and 7 / 2 is 3.5. Silence has to be
        // exactly 0 to be written as "-".
        Assert.Equal(heard, string.Join(' ', first.Concat(rest).Select(sample => sample == 0 ? "-" : $"{MathF.Round(sample * 20) / 2}")));
    }

    /// <summary>Two tunes, one of which may be fading into the other, a jingle and an effect.</summary>
    [Fact]
    public void EachVoiceIsHeardUntilTheGameStartsAnew()
    {
        var clip = new AudioClip("long", [.. Enumerable.Repeat(0.1f, 1000)]);
        // The voices of earlier rounds go on playing, so round 3 expects 0.3. Four rounds use at
        // most 40 of the clip's 1000 samples.
        foreach (var count in new[] { 1, 2, 3, 4 })
        {
            if (count == 4)
                Audio.Play(clip);
            else
            {
                // An earlier game may have left it soft.
                var voice = count == 3 ? Audio.Jingle : Audio.MusicChannels[count - 1];
                (voice.Volume, voice.Pitch) = (1, 1);
                voice.Play(clip);
            }
            Assert.Equal(0.1f * count, Heard(), 0.001f);
        }
        // All four voices are still in the middle of their clip here, so the silence can only come
        // from the restart.
        _bench.RestartProcess();
        Assert.Equal(0, Heard());

        static float Heard()
        {
            var samples = new float[10];
            Audio.MixSamples(samples);
            return samples[^1];
        }
    }

    [Fact]
    public void ALoudVoiceIsLoweredWithoutAClick()
    {
        var voice = Audio.Play(new AudioClip("steady", [.. Enumerable.Repeat(0.5f, 5000)]));
        var samples = new float[4000];
        Audio.MixSamples(samples.AsSpan(0, 100));
        voice.Volume = 0.2f;
        Audio.MixSamples(samples.AsSpan(100));
        // The two errors are added and must stay below 0.001 together. The last sample is 0.5 *
        // 0.2 = 0.1.
        Assert.Equal((0.5f, 0.1f), (samples[0], samples[^1]), (a, b) =>
            MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.001f
        );
        // The volume takes 0.4 off the samples, which needs at least 40 steps of 0.01. The pairs
        // also include samples 99 and 100, where the two mixes meet.
        Assert.All(samples.Zip(samples.Skip(1)), pair => Assert.Equal(pair.First, pair.Second, 0.01f));
    }

    /// <summary>A tune fades also while a popup holds the game's time.</summary>
    [Fact]
    public void AVoiceFadesInRealTime()
    {
        var voice = Audio.Play(new AudioClip("long", new float[1000]));
        voice.Fade(0, 0.5f);
        // Stopped only after the fade has begun, so the fade must carry on by itself through the
        // 0.6 seconds.
        Time.TimeScale = 0;
        _bench.RunFor(0.6f);
        Assert.Equal(0, voice.Volume);
    }

    /// <summary>It would crackle, or go on for ever.</summary>
    [Fact]
    public void AnEffectThatIsTooLoudIsCutAndEndsWhateverItsVoiceDidBefore()
    {
        var clip = new AudioClip("loud", [1.5f, -1.5f]);
        var voice = Audio.Play(clip);
        voice.IsLooping = true;
        voice.Stop();
        // The same voice must come back, since only that one could still be set to loop.
        Assert.Same(voice, Audio.Play(clip));
        var samples = new float[4];
        Audio.MixSamples(samples);
        // A wrong loop would show 1 and -1 again in place of the zeros, and a value that wraps
        // around would change its sign.
        Assert.Equal([1, -1, 0, 0], samples.Select(sample => MathF.Sign(sample)));
    }

    /// <summary>The first of them gives way to the last.</summary>
    [Fact]
    public void OfTooManySoundsTheNewestAreHeard()
    {
        var voices = Enumerable.Range(0, 30).Select(i => Audio.Play(new AudioClip($"{i}", new float[9]))).ToList();
        // Clips 0 to 23 fill the voices, clip 24 takes the place of clip 0 and clip 29 that of
        // clip 5.
        Assert.Equal(["29", "24"], new[] { voices[5], voices[0] }.Select(voice => voice.Clip?.Name));
    }

    /// <summary>The system asks for a piece at a time; together they are the clip.</summary>
    [Fact]
    public unsafe void TheSystemGetsEverySampleOnce()
    {
        var clip = new AudioClip("rising", [.. Enumerable.Range(0, 4000).Select(i => i / 10_000f)]);
        var format = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_F32LE,
            channels = 1,
            freq = Audio.SampleRate,
        };
        var stream = SDL_CreateAudioStream(&format, &format);
        Audio.Play(clip);
        // Three pieces of different length, 4000 samples in all, requested in bytes as a device
        // would.
        foreach (var samples in new[] { 100, 1500, 2400 })
            SoundDevice.WriteSamples(stream, samples * sizeof(float));
        var heard = new float[clip.Samples.Length];
        fixed (float* first = heard)
            Assert.Equal(heard.Length * sizeof(float), SDL_GetAudioStreamData(stream, (nint)first, heard.Length * sizeof(float)));
        SDL_DestroyAudioStream(stream);
        // Every sample has its own value, so a piece that is skipped or sent twice shifts all that
        // follow.
        for (var i = 0; i < heard.Length; i++)
            Assert.Equal(i / 10_000f, heard[i], 0.0001f);
    }

    private static float[] Mixed(AudioClip clip, int times)
    {
        for (var i = 0; i < times; i++)
            Audio.Play(clip);
        var samples = new float[clip.Samples.Length];
        Audio.MixSamples(samples);
        // One sample more than the clip has, so that no copy is left over for the next call.
        Audio.MixSamples(new float[1]);
        return samples;
    }
}

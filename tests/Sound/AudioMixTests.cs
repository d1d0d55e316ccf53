/*
 * Checks the numbers that Audio produces from playing clips, so no loudspeaker is needed. A test
 * plays short clips with known samples, lets Audio.MixSamples fill an array and compares the
 * result; the fade and replacement tests read a sound's Volume or Clip instead. Successive mixes
 * continue where the last one stopped, so the size and order of the calls belong to the expected
 * values. Audio is static and shared by the tests, while xUnit creates this class, and with it a
 * HeadlessGame, anew for every test and disposes it afterwards.
 */
using SDL;
using static SDL.SDL3;

namespace Tests.SoundTests;

public sealed class AudioMixTests : IDisposable
{
    private const float SineWaveLoudness = 0.16f,
        SteadyLoudness = 0.1f;

    /// <summary>
    /// At a constant level any single sample tells the loudness, and 1000 samples outlast the few
    /// mixes of ten that a test makes.
    /// </summary>
    private static readonly AudioClip SteadyClip = new("steady", [.. Enumerable.Repeat(SteadyLoudness, 1000)]);

    /// <summary>
    /// One full period: sample 25 is the peak of 0.16 and sample 75 the trough of -0.16.
    /// </summary>
    private static readonly AudioClip SineWave = new(
        "wave",
        [.. Enumerable.Range(0, 100).Select(i => SineWaveLoudness * MathF.Sin(i * MathF.Tau / 100))]
    );

    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>Ten sine waves add up to 1.6, but the audio device cuts off everything above 1.</summary>
    [Fact]
    public void ManyLoudSoundsTogetherAreCompressedInsteadOfClipped()
    {
        Assert.Equal(SineWaveLoudness, PlayAndMixCopies(SineWave, 1).Max(), 0.01f);
        var compressed = PlayAndMixCopies(SineWave, 10);
        const float StillLoud = 0.9f,
            BelowLimit = 0.999f;
        // The upper bound shows that the peak stays below the limit, the lower one that the crowd
        // is still loud and not merely turned down.
        Assert.InRange(compressed.Max(), StillLoud, BelowLimit);
        Assert.Equal(-compressed.Max(), compressed.Min(), 0.001f);
    }

    [Fact]
    public void ACompressedWaveRisesAndFallsLikeTheOriginal()
    {
        var original = PlayAndMixCopies(SineWave, 1);
        var compressed = PlayAndMixCopies(SineWave, 10);
        // A wave that is cut off has a flat top, where the difference between neighbours has the
        // sign 0 and no longer matches the single wave.
        for (var i = 1; i < original.Length; i++)
            Assert.Equal(Math.Sign(original[i] - original[i - 1]), Math.Sign(compressed[i] - compressed[i - 1]));
    }

    [Fact]
    public void FourEqualSoundsAreFourTimesAsLoud()
    {
        const int AnySample = 10;
        // Sample 10 is 0.16 * sin(0.2π), about 0.094, so four copies give about 0.376. Sums of
        // this size must pass through without compression.
        Assert.Equal(4 * PlayAndMixCopies(SineWave, 1)[AnySample], PlayAndMixCopies(SineWave, 4)[AnySample], 0.001f);
    }

    /// <summary>
    /// Creates a new clip at every access, so two uses in one test are different objects with equal
    /// samples.
    /// </summary>
    private static AudioClip ClipWithRisingSamples => new("steps", [0.1f, 0.2f, 0.3f, 0.4f]);

    /// <summary>The clip has the samples 1, 2, 3 and 4, in tenths of the full volume. "-" is silence.</summary>
    [Theory]
    [InlineData(1, 1, "1 2 3 4 - -")]
    [InlineData(0.5f, 1, "0.5 1 1.5 2 - -")]
    [InlineData(1, 2, "1 3 - - - -")]
    [InlineData(1, 0.5f, "1 1.5 2 2.5 3 3.5")]
    public void VolumeAndPitchOfASoundChangeItsSamples(float volume, float pitch, string expectedSamples)
    {
        // Pitch is the step through the clip per mixed sample. At 2 it reads samples 0 and 2 and
        // is then past the end; at 0.5 it also reads halfway between neighbours, which gives 1.5
        // between 1 and 2.
        Audio.Play(ClipWithRisingSamples, volume, pitch);
        Assert.Equal(expectedSamples, MixAndDescribeSixSamples());
    }

    [Fact]
    public void ALoopingSoundStartsAgainAfterItsEnd()
    {
        Audio.Play(ClipWithRisingSamples).IsLooping = true;
        // The end of the clip falls inside the second mix, so the jump back to the start happens
        // without a gap within one call.
        Assert.Equal("1 2 3 4 1 2", MixAndDescribeSixSamples());
    }

    [Fact]
    public void APausedSoundIsSilentUntilItContinues()
    {
        var sound = Audio.Play(ClipWithRisingSamples);
        sound.IsPaused = true;
        // These two silent samples must not move the sound forward, or it would go on with 3
        // instead of 1.
        Assert.Equal("- -", MixAndDescribeSamples(2));
        sound.IsPaused = false;
        Assert.Equal("1 2 3 4", MixAndDescribeSamples(4));
    }

    [Fact]
    public void AStoppedSoundIsSilent()
    {
        var sound = Audio.Play(ClipWithRisingSamples);
        Assert.Equal("1 2", MixAndDescribeSamples(2));
        sound.Stop();
        Assert.Equal("- - - -", MixAndDescribeSamples(4));
    }

    [Fact]
    public void ASoundThatIsPlayedAgainBeginsAtItsStart()
    {
        var sound = Audio.Play(ClipWithRisingSamples);
        Assert.Equal("1 2", MixAndDescribeSamples(2));
        // Played on the same sound without stopping it first; the position 2 that it had reached
        // must be forgotten.
        sound.Play(ClipWithRisingSamples);
        Assert.Equal("1 2 3 4", MixAndDescribeSamples(4));
    }

    private static string MixAndDescribeSamples(int sampleCount)
    {
        var samples = new float[sampleCount];
        Audio.MixSamples(samples);
        // Rounds to half tenths, which hides float errors: 0.15 * 20 = 3, and 3 / 2 is shown as
        // 1.5. Only an exact 0 becomes "-"; a faint rest of sound would be shown as a number and
        // fail the test.
        return string.Join(' ', samples.Select(sample => sample == 0 ? "-" : $"{MathF.Round(sample * 20) / 2}"));
    }

    [Fact]
    public void MusicJingleAndEffectsAreMixedTogether()
    {
        // The channels keep playing from step to step, so the expected loudness grows by 0.1 with
        // each one added.
        PlayAtFullVolume(Audio.MusicChannels[0]);
        Assert.Equal(SteadyLoudness, MixAndGetLoudness(), 0.001f);
        PlayAtFullVolume(Audio.MusicChannels[1]);
        Assert.Equal(2 * SteadyLoudness, MixAndGetLoudness(), 0.001f);
        PlayAtFullVolume(Audio.JingleChannel);
        Assert.Equal(3 * SteadyLoudness, MixAndGetLoudness(), 0.001f);
        Audio.Play(SteadyClip);
        Assert.Equal(4 * SteadyLoudness, MixAndGetLoudness(), 0.001f);
    }

    [Fact]
    public void MusicJingleAndEffectsAreSilentAfterARestart()
    {
        foreach (var channel in new[] { Audio.MusicChannels[0], Audio.MusicChannels[1], Audio.JingleChannel })
            PlayAtFullVolume(channel);
        Audio.Play(SteadyClip);
        _game.SimulateProcessRestart();
        Assert.Equal(0, MixAndGetLoudness());
    }

    private static void PlayAtFullVolume(SoundChannel channel)
    {
        // Another test may have changed these values.
        (channel.Volume, channel.Pitch) = (1, 1);
        channel.Play(SteadyClip);
    }

    private static float MixAndGetLoudness()
    {
        var samples = new float[10];
        Audio.MixSamples(samples);
        return samples[^1];
    }

    [Fact]
    public void LoweringTheVolumeChangesTheSamplesGradually()
    {
        const float Loudness = 0.5f,
            LowerVolume = 0.2f;
        var sound = Audio.Play(new AudioClip("steady", [.. Enumerable.Repeat(Loudness, 5000)]));
        var samples = new float[4000];
        // The first 100 samples are mixed at full volume, so that the change happens in the middle
        // of a sounding clip. The clip's 5000 samples outlast the 4000 that are mixed.
        Audio.MixSamples(samples.AsSpan(0, 100));
        sound.Volume = LowerVolume;
        Audio.MixSamples(samples.AsSpan(100));
        Assert.Equal(Loudness, samples[0], 0.001f);
        Assert.Equal(Loudness * LowerVolume, samples[^1], 0.001f);
        // A jump would be heard as a click.
        Assert.All(samples.Zip(samples.Skip(1)), pair => Assert.Equal(pair.First, pair.Second, 0.01f));
    }

    [Fact]
    public void ASoundFadesOutEvenWhileTheGameTimeIsStopped()
    {
        var sound = Audio.Play(new AudioClip("long", new float[1000]));
        const float FadeSeconds = 0.5f;
        sound.Fade(0, FadeSeconds);
        Time.TimeScale = 0;
        // Runs a little longer than the fade, so that its last step is surely included.
        _game.RunFor(FadeSeconds + 0.1f);
        Assert.Equal(0, sound.Volume);
    }

    /// <summary>A finished sound is used again for the next clip.</summary>
    [Fact]
    public void AClipDoesNotLoopJustBecauseAnEarlierClipLooped()
    {
        var clip = new AudioClip("short", [0.5f, -0.5f]);
        var sound = Audio.Play(clip);
        sound.IsLooping = true;
        sound.Stop();
        // Without this check the test could pass on a different sound, which never looped.
        Assert.Same(sound, Audio.Play(clip));

        // If the loop were left over, the signs would be 1, -1, 1, -1.
        Assert.Equal([1, -1, 0, 0], MixAndGetSampleSigns(4));
    }

    [Fact]
    public void SamplesThatAreTooLoudKeepTheirSign()
    {
        Audio.Play(new AudioClip("too loud", [1.5f, -1.5f]));
        // The two samples of the clip, and then silence.
        Assert.Equal([1, -1, 0, 0], MixAndGetSampleSigns(4));
    }

    [Fact]
    public void ANewSoundReplacesTheOldestWhenTooManySoundsPlay()
    {
        const int MaxSounds = 24,
            SurplusSounds = 6;
        // Nothing is mixed in between, so no sound ends and frees its place before the surplus
        // ones start.
        var sounds = Enumerable.Range(0, MaxSounds + SurplusSounds).Select(i => Audio.Play(new AudioClip($"{i}", new float[9]))).ToList();
        // The first sounds now play the clips of the surplus sounds.
        Assert.Equal($"{MaxSounds}", sounds[0].Clip?.Name);
        // Clip 29 is in the sixth sound: the surplus clips take over the sounds in the order in
        // which these were started.
        Assert.Equal($"{MaxSounds + SurplusSounds - 1}", sounds[SurplusSounds - 1].Clip?.Name);
    }

    [Fact]
    public unsafe void TheAudioDeviceGetsEverySampleOnceEvenIfItRequestsThemInParts()
    {
        var clip = new AudioClip("rising", [.. Enumerable.Range(0, 4000).Select(i => i / 10_000f)]);
        var format = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_F32LE,
            channels = 1,
            freq = Audio.SampleRate,
        };
        // Input and output have the same format, so the stream passes the samples on without
        // converting them.
        var stream = SDL_CreateAudioStream(&format, &format);
        Audio.Play(clip);
        // The requests add up to the 4000 samples of the clip. They are counted in bytes, four for
        // each float.
        foreach (var samples in new[] { 100, 1500, 2400 })
            SoundDevice.WriteRequestedSamples(stream, samples * sizeof(float));
        var heard = new float[clip.Samples.Length];
        fixed (float* first = heard)
            Assert.Equal(heard.Length * sizeof(float), SDL_GetAudioStreamData(stream, (nint)first, heard.Length * sizeof(float)));
        SDL_DestroyAudioStream(stream);
        // The rising values reveal a gap: if samples 100 to 199 were lost, heard[100] would be
        // 0.02 instead of 0.01.
        for (var i = 0; i < heard.Length; i++)
            Assert.Equal(i / 10_000f, heard[i], 0.0001f);
    }

    /// <summary>
    /// Mixes in two calls, so that the position in the clip must also survive from one call to the
    /// next.
    /// </summary>
    private static string MixAndDescribeSixSamples() => $"{MixAndDescribeSamples(2)} {MixAndDescribeSamples(4)}";

    private static IEnumerable<int> MixAndGetSampleSigns(int sampleCount)
    {
        var samples = new float[sampleCount];
        Audio.MixSamples(samples);
        return samples.Select(sample => MathF.Sign(sample));
    }

    private static float[] PlayAndMixCopies(AudioClip clip, int copyCount)
    {
        for (var i = 0; i < copyCount; i++)
            Audio.Play(clip);
        var samples = new float[clip.Samples.Length];
        Audio.MixSamples(samples);
        // Goes one sample past the end of the clip, so that these copies are over before the same
        // test plays the next ones.
        Audio.MixSamples(new float[1]);
        return samples;
    }
}

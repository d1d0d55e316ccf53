namespace Engine;

public sealed class SoundChannel
{
    private double _samplePosition;
    private float _smoothedVolume;

    public AudioClip? Clip { get; private set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;
    public bool IsLooping { get; set; }
    public bool IsPaused { get; set; }

    public void Play(AudioClip clip)
    {
        lock (Audio.MixLock)
        {
            Clip = clip;
            _samplePosition = 0;
            _smoothedVolume = Volume;
            IsPaused = false;
        }
    }

    public void Stop()
    {
        lock (Audio.MixLock)
            Clip = null;
    }

    public Tween Fade(float to, float seconds) =>
        Tween.AnimateValue(() => Volume, volume => Volume = volume, to, seconds, target: this).UseRealTime();

    internal void AddSamplesTo(Span<float> output)
    {
        if (IsPaused || Clip is not { Samples: var samples })
            return;
        for (var i = 0; i < output.Length; i++)
        {
            var isAtEnd = _samplePosition >= samples.Length;
            if (isAtEnd && !TryStartNextLoop(samples.Length))
                return;

            // The volume changes gradually, because a sudden change is audible as a click.
            const float VolumeChangePerSample = 0.005f;
            _smoothedVolume += (Volume - _smoothedVolume) * VolumeChangePerSample;
            var index = (int)_samplePosition;
            var nextIndex = (index + 1) % samples.Length;
            var sample = Maths.Lerp(samples[index], samples[nextIndex], (float)(_samplePosition - index));
            output[i] += _smoothedVolume / AudioClip.MaxSampleValue * sample;
            _samplePosition += Pitch;
        }
    }

    private bool TryStartNextLoop(int sampleCount)
    {
        if (!IsLooping || sampleCount == 0)
        {
            Clip = null;
            return false;
        }
        _samplePosition %= sampleCount;
        return true;
    }
}

/// <summary>Mixes sounds and music for the sound device. Without a device, nothing is played.</summary>
public static class Audio
{
    public const int SampleRate = 44100;

    internal static readonly Lock MixLock = new();

    private static readonly PerGame<AudioChannels> Channels = new(static () => new());

    /// <summary>Two channels, so that one piece of music can fade into another.</summary>
    public static IReadOnlyList<SoundChannel> MusicChannels => Channels.Value.Music;

    /// <summary>
    /// The channel for a jingle that plays over the music. No other sound uses this channel, so the jingle can be stopped later.
    /// </summary>
    public static SoundChannel JingleChannel => Channels.Value.Jingle;

    public static bool HasDevice { get; set; }

    public static SoundChannel Play(AudioClip clip, float volume = 1, float pitch = 1)
    {
        var channels = Channels.Value;
        var channel = Array.Find(channels.SoundEffects, channel => channel.Clip is null);
        if (channel is null)
        {
            channel = channels.SoundEffects[channels.NextSoundEffectIndex % channels.SoundEffects.Length];
            channels.NextSoundEffectIndex++;
        }
        channel.Volume = volume;
        channel.Pitch = pitch;
        channel.IsLooping = false;
        channel.Play(clip);
        return channel;
    }

    /// <summary>Writes the next samples to the output. Called on the thread of the sound device.</summary>
    public static void MixSamples(Span<float> output)
    {
        output.Clear();
        lock (MixLock)
        {
            var channels = Channels.Value;
            foreach (var channel in channels.SoundEffects)
                channel.AddSamplesTo(output);
            foreach (var channel in channels.Music)
                channel.AddSamplesTo(output);
            channels.Jingle.AddSamplesTo(output);
        }
        CompressLoudSamples(output);
    }

    private static void CompressLoudSamples(Span<float> output)
    {
        // If many sounds play at once, loud samples are compressed softly instead of being cut off.
        const float Knee = 0.7f;
        foreach (ref var sample in output)
        {
            var excess = MathF.Abs(sample) - Knee;
            if (excess > 0)
                sample = MathF.CopySign(Knee + (1 - Knee) * MathF.Tanh(excess / (1 - Knee)), sample);
        }
    }

    private sealed class AudioChannels
    {
        public readonly SoundChannel[] SoundEffects = [.. Enumerable.Range(0, 24).Select(_ => new SoundChannel())];
        public readonly SoundChannel[] Music = [new() { IsLooping = true }, new() { IsLooping = true }];
        public readonly SoundChannel Jingle = new();
        public int NextSoundEffectIndex;
    }
}

namespace Engine;

/// <summary>One clip being played.</summary>
public sealed class PlayingSound
{
    private double _position;
    private float _heard;

    public AudioClip? Clip { get; private set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;
    public bool Loop { get; set; }
    public bool Paused { get; set; }

    public void Play(AudioClip clip)
    {
        lock (Audio.Gate)
            (Clip, _position, _heard, Paused) = (clip, 0, Volume, false);
    }

    public void Stop()
    {
        lock (Audio.Gate)
            Clip = null;
    }

    public Tween Fade(float to, float seconds) =>
        Tween.Value(() => Volume, volume => Volume = volume, to, seconds, target: this).RealTime();

    internal void MixInto(Span<float> output)
    {
        if (Paused || Clip is not { Samples: var samples })
            return;
        for (var i = 0; i < output.Length; i++, _position += Pitch)
        {
            if (_position >= samples.Length)
            {
                if (!Loop || samples.Length == 0)
                {
                    Clip = null;
                    return;
                }
                _position %= samples.Length;
            }

            // The volume glides, since a step in it is heard as a click.
            _heard += (Volume - _heard) * 0.005f;
            var index = (int)_position;
            output[i] +=
                _heard / AudioClip.Full * Maths.Lerp(samples[index], samples[(index + 1) % samples.Length], (float)(_position - index));
        }
    }
}

/// <summary>Mixes one-shots and music for the host's sound device. Without one, all is silently dropped.</summary>
public static class Audio
{
    public const int SampleRate = 44100;

    internal static readonly Lock Gate = new();

    private static readonly PlayingSound[] OneShots = [.. Enumerable.Range(0, 24).Select(_ => new PlayingSound())];
    private static int _next;

    /// <summary>Two, so that one tune can fade into another.</summary>
    public static IReadOnlyList<PlayingSound> Music { get; } = [new() { Loop = true }, new() { Loop = true }];

    /// <summary>Plays once over the music. It is never handed to another sound, so it can be stopped later.</summary>
    public static PlayingSound Jingle { get; } = new();

    /// <summary>Whether anybody could hear; if not, sounds need not be made at all.</summary>
    public static bool HasDevice { get; set; }

    public static PlayingSound Play(AudioClip clip, float volume = 1, float pitch = 1)
    {
        var voice = Array.Find(OneShots, voice => voice.Clip is null) ?? OneShots[_next++ % OneShots.Length];
        (voice.Volume, voice.Pitch, voice.Loop) = (volume, pitch, false);
        voice.Play(clip);
        return voice;
    }

    /// <summary>The next samples; called by the device's thread.</summary>
    public static void Mix(Span<float> output)
    {
        output.Clear();
        lock (Gate)
        {
            foreach (var voice in OneShots)
                voice.MixInto(output);
            for (var i = 0; i < Music.Count; i++)
                Music[i].MixInto(output);
            Jingle.MixInto(output);
        }

        // Many sounds at once bend softly instead of clipping; below the knee nothing is distorted.
        const float Knee = 0.7f;
        foreach (ref var sample in output)
            if (MathF.Abs(sample) - Knee is > 0 and var over)
                sample = MathF.CopySign(Knee + (1 - Knee) * MathF.Tanh(over / (1 - Knee)), sample);
    }

    internal static void Reset()
    {
        foreach (var voice in OneShots.Concat(Music).Append(Jingle))
            voice.Stop();
        _next = 0;
    }
}

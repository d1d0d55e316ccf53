/*
 * Opens the default playback device and feeds it mono float samples from the mixer. SDL asks for
 * samples through a callback, which mixes blocks until the request is met.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Sends the mixed sound of the game to the sound device of the system.</summary>
internal sealed unsafe class SoundDevice(SDL_AudioStream* stream) : IDisposable
{
    /// <summary>Returns null if there is no sound device. The game then continues silently.</summary>
    public static SoundDevice? TryOpen()
    {
        // Sound is started apart from video, so a failure here leaves the window usable.
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var format = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_F32LE,
            channels = 1,
            freq = Audio.SampleRate,
        };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &WriteRequestedSamples, 0);
        if (stream is null)
            return null;
        Audio.HasDevice = true;
        // The device opens paused, and the callback delivers sound once it is resumed.
        SDL_ResumeAudioStreamDevice(stream);
        return new SoundDevice(stream);
    }

    public bool IsPaused => SDL_AudioStreamDevicePaused(stream);

    public void SetPaused(bool paused) => _ = paused ? SDL_PauseAudioStreamDevice(stream) : SDL_ResumeAudioStreamDevice(stream);

    /// <summary>
    /// This also closes the device, because it was opened together with the stream.
    /// </summary>
    public void Dispose() => SDL_DestroyAudioStream(stream);

    /// <summary>
    /// Managed code cannot call a method with this attribute, so the work is in the overload below.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void WriteRequestedSamples(nint unused, SDL_AudioStream* stream, int bytesNeeded, int bytesInAll) =>
        WriteRequestedSamples(stream, bytesNeeded);

    internal static void WriteRequestedSamples(SDL_AudioStream* stream, int bytesNeeded)
    {
        const int Block = 512;
        var samples = stackalloc float[Block];
        // Whole blocks of 2048 bytes are written: a request for 3000 bytes gets 4096, and the
        // stream keeps the rest for later. A request for 0 writes nothing.
        while (bytesNeeded > 0)
        {
            Audio.MixSamples(new Span<float>(samples, Block));
            SDL_PutAudioStreamData(stream, (nint)samples, Block * sizeof(float));
            bytesNeeded -= Block * sizeof(float);
        }
    }
}

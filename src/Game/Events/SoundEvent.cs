/*
 * Senders describe a sound by value instead of calling a player directly; the optional arguments
 * let them name just the sound.
 */
namespace Tavrel;

/// <summary>Requests to play and stop sounds and music.</summary>
public static partial class SoundEvent
{
    public record struct PlayOneShot(SoundController.Sounds Sound, int DezovLevel = 0) : IEvent;

    public record struct Play(SoundController.Sounds Sound, SFXItem? SoundFile = null) : IEvent;

    /// <summary>
    /// Secondary music is included only when the sender asks for it.
    /// </summary>
    public record struct Stop(bool StopSecondaryMusic = false) : IEvent;

    public record struct AddSFXDataList(List<SFXData>? SFXDataList) : IEvent;

    public record struct PlayTaskGoSound : IEvent;
}

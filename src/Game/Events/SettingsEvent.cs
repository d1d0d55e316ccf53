namespace Tavrel;

/// <summary>The player has thrown a switch in the settings.</summary>
public static partial class SettingsEvent
{
    public record struct MusicSettings(bool IsMuted, bool IsMeta, SFXItem? SoundFile = null) : IEvent;
}

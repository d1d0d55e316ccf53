namespace Tavrel;

/// <summary>Requests to make the device vibrate.</summary>
public static partial class HapticEvent
{
    public record struct PlayHaptic(CustomHapticController.Haptics Haptic) : IEvent;
}

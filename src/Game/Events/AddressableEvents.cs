namespace Tavrel;

/// <summary>Moments at which content may be fetched.</summary>
public static partial class AddressableEvents
{
    public record struct Level2GreaterCameraRequest : IEvent;
}

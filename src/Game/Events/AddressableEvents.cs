namespace Tavrel;

/// <summary>Moments at which content may be fetched.</summary>
public static partial class AddressableEvents
{
    public record struct Level2GreaterCameraRequest : IEvent;

    /// <summary>The player will soon be old enough for an album.</summary>
    public record struct CardCollectionCameraRequest : IEvent;

    public record struct DailyChallengeCameraRequest : IEvent;
}

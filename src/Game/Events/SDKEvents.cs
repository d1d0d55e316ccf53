namespace Tavrel;

/// <summary>What the game and the outside services tell each other.</summary>
public static partial class SDKEvents
{
    public record struct SaveAnalyticsEntity : IEvent;
}

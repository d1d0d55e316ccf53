namespace RibbonRoom;

/// <summary>A service that knows which advertisement brought a player.</summary>
public interface IAdAttributionService : IAnalyticsService
{
    /// <summary>
    /// Returns data about the advertisement that brought the player. The keys are those in
    /// <see cref="AdAttributionController.SavedAttributionKeys"/>.
    /// </summary>
    Task<IReadOnlyDictionary<string, string>> GetAttributionData();
}

namespace RibbonRoom;

/// <summary>A service that knows which advertisement brought a player. It also takes reports, to judge what the advertisement was worth.</summary>
public interface IAttributionService : IReportService
{
    /// <summary>Where this player came from, by the names in <see cref="AttributionController.AttributeKeys"/>.</summary>
    Task<IReadOnlyDictionary<string, string>> GetConversionData();
}

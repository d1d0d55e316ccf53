namespace RibbonRoom;

/// <summary>A service that receives the game's reports.</summary>
public interface IAnalyticsService
{
    /// <summary>Connects to the service. Returns true if it accepts reports. The game asks only once, when it starts.</summary>
    Task<bool> ConnectToService();

    void SetPlayerId(string id);

    /// <summary>Sets a property of the player that is added to all later reports.</summary>
    void SetUserProperty(string name, string value);

    void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values);
}

namespace RibbonRoom;

/// <summary>A service that keeps what the game reports of its play.</summary>
public interface IReportService
{
    /// <summary>Answers whether it takes reports in this run.</summary>
    Task<bool> Connect();

    void SetPlayerId(string id);

    /// <summary>Says something about the player that goes with every later report.</summary>
    void SetProperty(string name, string value);

    void Send(string report, IReadOnlyList<ReportController.EventParam> values);
}

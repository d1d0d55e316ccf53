namespace RibbonRoom;

/// <summary>
/// Reports of one part of the game, a row for each. A derived class with a parameterless constructor is found by itself, so a
/// feature keeps its rows in its own folder. docs/REPORTS.md shows how.
/// </summary>
public abstract class ReportTable
{
    private static readonly Lazy<Report[]> LazyReports = new(() =>
        [
            .. typeof(ReportTable)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(ReportTable)) && !type.IsAbstract)
                .OrderBy(type => type.Name, StringComparer.Ordinal)
                .SelectMany(type => ((ReportTable)Activator.CreateInstance(type)!)._reports),
        ]
    );

    private readonly List<Report> _reports = [];

    /// <summary>Every report that the game knows.</summary>
    public static IReadOnlyList<Report> AllReports => LazyReports.Value;

    /// <summary>Whether a value tells only how the player stands, and nothing of what is reported.</summary>
    public static bool IsPlayerValue(string report, string value) =>
        Array.Find(LazyReports.Value, row => row.Name == report)?.IsPlayerValue(value) == true;

    /// <summary>The tag of the event on whose board the player is; empty on the main board.</summary>
    protected static string EventTag => CurrentGame.ShownBoard?.BoardData.EventData?.EventTag ?? "";

    /// <summary>By the set that the player's chain has reached; "0_0" for none.</summary>
    protected static string GetActiveItemKey(BoardItemData? item) => item == null ? "0_0" : $"{item.ToItemInfo().GetActiveItemInfo()}";

    /// <summary>By the set as it was first made, whichever generation the chain has reached.</summary>
    protected static string GetDefaultItemKey(BoardItemData? item) =>
        item == null ? "0_0" : $"{ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID)}_{item.Level}";

    /// <summary>What a feature says of itself; empty where it has nothing to say.</summary>
    protected static string GetFeatureParameters(int featureID, int point = 0) =>
        CurrentGame.Features?.GetHandler<IProgressReportHandler>(featureID)?.GetReportedProgress(point) ?? "";

    protected Report<T> AddReport<T>(string name)
        where T : struct, IEvent
    {
        var row = new Report<T>(name);
        _reports.Add(row);
        return row;
    }
}

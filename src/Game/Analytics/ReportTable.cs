namespace RibbonRoom;

/// <summary>
/// The reports of one part of the game. Derived classes need a constructor without parameters and are found automatically, so features can
/// define reports in their own folders. See docs/REPORTS.md.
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

    /// <summary>All reports of the game.</summary>
    public static IReadOnlyList<Report> AllReports => LazyReports.Value;

    /// <summary>True if this value of the report only describes the player, and not the event.</summary>
    public static bool IsPlayerValue(string report, string value) =>
        Array.Find(LazyReports.Value, row => row.Name == report)?.IsPlayerValue(value) == true;

    /// <summary>The tag of the event whose board is shown, or empty on the main board.</summary>
    protected static string EventTag => CurrentGame.ShownBoard?.BoardData.EventData?.EventTag ?? "";

    /// <summary>Returns the item's key with the item set that the player's chain has reached, or "0_0" for null.</summary>
    protected static string GetActiveItemKey(BoardItemData? item) =>
        item == null ? "0_0" : $"{item.ToItemInfo().GetItemInCurrentGeneration()}";

    /// <summary>Returns the item's key with the original item set of its chain, or "0_0" for null.</summary>
    protected static string GetDefaultItemKey(BoardItemData? item) =>
        item == null ? "0_0" : $"{ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID)}_{item.Level}";

    /// <summary>Returns the progress that the feature reports, or an empty text.</summary>
    protected static string GetReportedFeatureProgress(int featureID, int point = 0) =>
        CurrentGame.Features?.GetHandler<IProgressReportHandler>(featureID)?.GetReportedProgress(point) ?? "";

    protected Report<T> AddReport<T>(string name)
        where T : struct, IEvent
    {
        var row = new Report<T>(name);
        _reports.Add(row);
        return row;
    }
}

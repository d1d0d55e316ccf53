namespace RibbonRoom;

/// <summary>
/// Reports of one part of the game, a row for each. A derived class with a parameterless constructor is found by itself, so a
/// feature keeps its rows in its own folder. docs/REPORTS.md shows how.
/// </summary>
public abstract class ReportTable
{
    private static readonly Lazy<Report[]> Rows = new(() =>
        [
            .. typeof(ReportTable)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(ReportTable)) && !type.IsAbstract)
                .OrderBy(type => type.Name, StringComparer.Ordinal)
                .SelectMany(type => ((ReportTable)Activator.CreateInstance(type)!)._rows),
        ]
    );

    private readonly List<Report> _rows = [];

    /// <summary>Every report that the game knows.</summary>
    public static IReadOnlyList<Report> All => Rows.Value;

    /// <summary>Whether a value tells only how the player stands, and nothing of what is reported.</summary>
    public static bool IsCommon(string report, string value) => Array.Find(Rows.Value, row => row.Name == report)?.IsCommon(value) == true;

    /// <summary>The tag of the event on whose board the player is; empty on the main board.</summary>
    protected static string EventTag => CurrentGame.ShownBoard?.BoardData.EventData?.EventTag ?? "";

    /// <summary>By the set that the player's chain has reached; "0_0" for none.</summary>
    protected static string ActiveItem(BoardItemData? item) => item == null ? "0_0" : $"{item.ToItemInfo().GetActiveItemInfo()}";

    /// <summary>By the set as it was first made, whichever generation the chain has reached.</summary>
    protected static string DefaultItem(BoardItemData? item) =>
        item == null ? "0_0" : $"{ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID)}_{item.Level}";

    /// <summary>What a feature says of itself; empty where it has nothing to say.</summary>
    protected static string FeatureParams(int featureID, int point = 0) =>
        CurrentGame.Features?.GetHandler<IReportHandler>(featureID)?.GetScrollableFeatureParams(point) ?? "";

    protected Report<T> Row<T>(string name)
        where T : struct, IEvent
    {
        var row = new Report<T>(name);
        _rows.Add(row);
        return row;
    }
}

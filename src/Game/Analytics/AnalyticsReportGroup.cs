namespace RibbonRoom;

/// <summary>
/// The reports of one part of the game. Derived classes need a constructor without parameters and are found automatically. See
/// docs/REPORTS.md.
/// </summary>
public abstract class AnalyticsReportGroup
{
    private static readonly Lazy<AnalyticsReport[]> LazyAllReports = new(() =>
        [
            .. typeof(AnalyticsReportGroup)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(AnalyticsReportGroup)) && !type.IsAbstract)
                .OrderBy(type => type.Name, StringComparer.Ordinal)
                .SelectMany(type => ((AnalyticsReportGroup)Activator.CreateInstance(type)!)._reportsOfGroup),
        ]
    );

    private readonly List<AnalyticsReport> _reportsOfGroup = [];

    public static IReadOnlyList<AnalyticsReport> AllReports => LazyAllReports.Value;

    public static bool IsValueAboutPlayer(string reportName, string valueName) =>
        Array.Find(LazyAllReports.Value, row => row.Name == reportName)?.IsValueAboutPlayer(valueName) == true;

    /// <summary>The tag of the event whose board is shown, or empty on the main board.</summary>
    protected static string TimedEventTagOfShownBoard => CurrentGame.ShownBoardData.EventData?.EventTag ?? "";

    /// <summary>
    /// Returns the key of an item, which consists of its item set and level, or "0_0" for null. The key contains the set that replaces the
    /// item's set at the player's current level.
    /// </summary>
    protected static string GetItemKeyInCurrentChainVersion(BoardItemData? item) =>
        item == null ? "0_0" : $"{item.ToItemInfo().GetItemInCurrentChainVersion()}";

    /// <summary>
    /// Like <see cref="GetItemKeyInCurrentChainVersion"/>, but the key contains the set from the first version of the item chain.
    /// </summary>
    protected static string GetItemKeyInFirstChainVersion(BoardItemData? item) =>
        item == null ? "0_0" : $"{ItemChainManager.GetSetIdInFirstChainVersion(item.SetID)}_{item.Level}";

    /// <summary>Returns the player's progress in a feature as the feature reports it, or an empty text.</summary>
    protected static string GetFeatureProgressText(int featureID, int receivedPoints = 0) =>
        CurrentGame.Features?.GetHandler<IFeatureWithReportedProgress>(featureID)?.GetProgressForAnalytics(receivedPoints) ?? "";

    protected AnalyticsReport<T> AddReport<T>(string name)
        where T : struct, IBusEvent
    {
        var row = new AnalyticsReport<T>(name);
        _reportsOfGroup.Add(row);
        return row;
    }
}

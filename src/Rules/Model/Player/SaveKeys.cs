namespace RibbonRoom;

/// <summary>The names under which the parts of the save are stored on the disk.</summary>
public static class SaveKeys
{
    public const string Player = "BoardController";
    public const string LevelAnalytics = "LevelAnalytics";
    public const string Analytics = "AnalyticsController";
}

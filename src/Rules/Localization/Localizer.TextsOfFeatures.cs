namespace RibbonRoom;

/// <summary>
/// A feature whose content may contain its own table of texts, which is searched before the table with the feature's number.
/// </summary>
public interface IFeatureWithTextTable : IFeatureHandler
{
    /// <summary>The name of the table in the content. Null or empty if there is none.</summary>
    string? TextTableNameInContentPack { get; }

    /// <summary>The table that is searched last. Null for most features.</summary>
    string? FallbackTextTableName => null;
}

// Finds the table that contains a feature's texts.
public sealed partial class Localizer
{
    public static string GetDefaultTextTableName() => DefaultTextTableName;

    public static string GetBoardWeekTextTableName(int boardWeekId) => $"Feature_{boardWeekId}";

    /// <summary>Returns the name of the table with the texts of one season.</summary>
    public static string GetSeasonTextTableName(int seasonID) => $"SeasonPass{seasonID}Strings";

    public static string GetRecurringEventTextTableName(int featureID) => GetTextTableNameOfFeature(featureID);

    public static string GetDailyChallengeTextTableName(int featureID) => GetTextTableNameOfFeature(featureID);

    private static string GetTextTableNameOfFeature(int featureID)
    {
        var tableName = CurrentGame.RunningFeatures?.GetHandler<IFeatureWithTextTable>(featureID)?.TextTableNameInContentPack;
        return string.IsNullOrEmpty(tableName) ? GetTextTableNameWithFeatureId(featureID) : tableName;
    }

    private static string GetTextTableNameWithFeatureId(int featureID) =>
        featureID switch
        {
            < 100 => $"RecurringEvent{featureID}Strings",
            < 200 => $"DailyChallenge{featureID}Strings",
            _ => $"CardCollection{featureID}Strings",
        };

    // Searches the content's own table, then the feature's numbered table, then the fallback table.
    private static string? FindFeatureSpecificText(string tableName, string key)
    {
        if (tableName == DefaultTextTableName)
            return null;
        if (LocalizedTexts.Find($"{tableName}/{key}") is { } text)
            return text;
        var owner = CurrentGame
            .RunningFeatures?.GetHandlers<IFeatureWithTextTable>()
            .Find(handler => handler.TextTableNameInContentPack == tableName);
        if (owner == null)
            return null;
        return LocalizedTexts.Find($"{GetTextTableNameWithFeatureId(owner.ID)}/{key}")
            ?? LocalizedTexts.Find($"{owner.FallbackTextTableName}/{key}");
    }
}

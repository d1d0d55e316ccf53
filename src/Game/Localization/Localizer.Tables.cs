namespace RibbonRoom;

/// <summary>
/// A feature whose content may contain its own table of texts, which is searched before the table with the feature's number.
/// </summary>
public interface IFeatureWithTextTable : IFeatureHandler
{
    /// <summary>The name of the table in the content. Null or empty if there is none.</summary>
    string? ContentTextTableName { get; }

    /// <summary>The table that is searched last. Null for most features.</summary>
    string? FallbackTextTableName => null;
}

// Finds the table that contains a feature's texts.
public sealed partial class Localizer
{
    public static string GetDefaultTableName() => DefaultTableName;

    public static string GetBoardEventTableName(int boardWeekIndex) => $"Feature_{boardWeekIndex}";

    /// <summary>Returns the name of the table with the texts of one season.</summary>
    public static string GetSeasonPassTableName(int seasonID) => $"SeasonPass{seasonID}Strings";

    public static string GetRecurringEventTableName(int featureID) => GetTableNameOfFeature(featureID);

    public static string GetDailyChallengeTableName(int featureID) => GetTableNameOfFeature(featureID);

    private static string GetTableNameOfFeature(int featureID)
    {
        var tableName = CurrentGame.Features?.GetHandler<IFeatureWithTextTable>(featureID)?.ContentTextTableName;
        return string.IsNullOrEmpty(tableName) ? GetNumberedTableName(featureID) : tableName;
    }

    private static string GetNumberedTableName(int featureID) =>
        featureID switch
        {
            < 100 => $"RecurringEvent{featureID}Strings",
            < 200 => $"DailyChallenge{featureID}Strings",
            _ => $"CardCollection{featureID}Strings",
        };

    // Searches the content's own table, then the feature's numbered table, then the fallback table.
    private static string? FindTextInTable(string tableName, string key)
    {
        if (tableName == DefaultTableName)
            return null;
        if (LocalizedTexts.Find($"{tableName}/{key}") is { } text)
            return text;
        var owner = CurrentGame.Features?.GetHandlers<IFeatureWithTextTable>().Find(handler => handler.ContentTextTableName == tableName);
        if (owner == null)
            return null;
        return LocalizedTexts.Find($"{GetNumberedTableName(owner.ID)}/{key}")
            ?? LocalizedTexts.Find($"{owner.FallbackTextTableName}/{key}");
    }
}

namespace RibbonRoom;

/// <summary>A feature whose content may bring a table of texts, which goes before the one that is numbered after the feature.</summary>
public interface IContentTextsHandler : IFeatureHandler
{
    /// <summary>Empty where the content brings none.</summary>
    string? LocalizationTableName { get; }

    /// <summary>The table for what neither the content's own nor the numbered one has; none for most.</summary>
    string? FallbackTextTable => null;
}

// Which table holds a feature's texts.
public sealed partial class Localizer
{
    public static string GetDefaultTable() => DefaultTable;

    public static string GetBoardEventTable(int eventIndex) => $"Feature_{eventIndex}";

    /// <summary>For the words of one season; those of its look go before them.</summary>
    public static string GetSeasonPassTable(int seasonID) => $"SeasonPass{seasonID}Strings";

    public static string GetRecurringEventTable(int featureID) => GetTableOfFeature(featureID);

    public static string GetDailyChallengeTable(int featureID) => GetTableOfFeature(featureID);

    private static string GetTableOfFeature(int featureID)
    {
        var tableName = CurrentGame.Features?.GetHandler<IContentTextsHandler>(featureID)?.LocalizationTableName;
        return string.IsNullOrEmpty(tableName) ? GetNumberedTable(featureID) : tableName;
    }

    private static string GetNumberedTable(int featureID) =>
        featureID switch
        {
            < 100 => $"RecurringEvent{featureID}Strings",
            < 200 => $"DailyChallenge{featureID}Strings",
            _ => $"CardCollection{featureID}Strings",
        };

    // What the content's own table leaves out is read in the numbered one.
    private static string? FindInTable(string tableName, string key)
    {
        if (tableName == DefaultTable)
            return null;
        if (LocalizedTexts.Find($"{tableName}/{key}") is { } text)
            return text;
        var owner = CurrentGame.Features?.GetHandlers<IContentTextsHandler>().Find(handler => handler.LocalizationTableName == tableName);
        if (owner == null)
            return null;
        return LocalizedTexts.Find($"{GetNumberedTable(owner.ID)}/{key}") ?? LocalizedTexts.Find($"{owner.FallbackTextTable}/{key}");
    }
}

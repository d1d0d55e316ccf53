/*
 * Holds the shared Localizer, whose two lookups return the key itself and ignore table and
 * argument.
 */
namespace VevazAzovaz.Localization;

public sealed partial class Localizer
{
    public static Localizer Instance { get; } = new();
    public string GetLocalizedString(string key, object? argument = null) => key;
    public string GetLocalizedStringFromTable(string tableName, string key, object? argument = null) => key;
}

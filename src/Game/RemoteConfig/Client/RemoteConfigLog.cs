/*
 * Writes the environment, the user attributes and the activated features to the log, in that
 * order. The public method starts a background task and returns without waiting for its end.
 * Attributes are formatted into a few large messages, except those known to grow, which are split
 * by lines. Features come last and are spread over frames, one entry at a time.
 */
namespace RibbonRoom;

/// <summary>Logs the active features and the user attributes for testers.</summary>
public static class RemoteConfigLog
{
    private const string LogTag = " Vesk-Client ",
        SeparatorLineInLog = "\n--------------------";

    /// <summary>
    /// Counts lines, not characters: a value of 40 lines becomes three messages of 16, 16 and 8
    /// lines.
    /// </summary>
    private const int MaxLinesPerLogMessage = 16;

    private static readonly string[] PredefinedUserAttributeNames =
    [
        UserAttributes.INSTALL_VERSION,
        UserAttributes.APP_VERSION,
        UserAttributes.USER_ID,
        UserAttributes.SESSION_START,
        UserAttributes.INACTIVE_DAY_COUNT,
        UserAttributes.INSTALL_DATE,
        UserAttributes.COUNTRY,
        UserAttributes.INSTALL_COUNTRY,
        UserAttributes.IDFA,
        UserAttributes.LEVEL,
    ];

    /// <summary>These attributes get longer with every experiment that the player enters, so they are logged in several parts.</summary>
    private static readonly string[] NamesOfAttributesLoggedInParts =
    [
        UserAttributes.ENTERED_EXPERIMENT_NAMES,
        UserAttributes.ENTERED_EXPERIMENT_VARIATIONS,
        UserAttributes.CONFIG_VALUE_SOURCES,
    ];

    /// <summary>
    /// Reads the names by reflection, so a new public field is logged without a change here unless
    /// it is added to the exceptions. Each such field must be a static string, or the read or the
    /// cast fails.
    /// </summary>
    private static IEnumerable<string> CustomAttributeNames =>
        typeof(CustomUserAttributeNames)
            .GetFields()
            .Select(name => (string)name.GetValue(null)!)
            .Except([
                CustomUserAttributeNames.LocalAbTestGroup,
                CustomUserAttributeNames.PlayerLevelAtVersion400,
                CustomUserAttributeNames.GuessWhoBoardVariant,
                CustomUserAttributeNames.DateNightVariant,
                CustomUserAttributeNames.MiniBoardVariant,
            ]);

    /// <summary>Logs the environment, all attributes and all features for testers. Only one feature is logged per frame.</summary>
    public static void LogAttributesAndFeatures() => LogAttributesAndFeaturesInBackground().FireAndForget();

    /// <summary>
    /// Runs on the caller's frame up to the first wait, which comes after the first feature, so the
    /// attributes are all logged before the caller continues.
    /// </summary>
    private static async Task LogAttributesAndFeaturesInBackground()
    {
        LogConfigEnvironment();
        LogManager.Log(FormatAttributes("Custom", CustomAttributeNames));
        LogManager.LogAlways(FormatAttributes("Appsflyer", AdAttributionController.SavedAttributionKeys));
        foreach (string name in NamesOfAttributesLoggedInParts)
            LogAttributeInParts(name);
        var positions = ConfigClient
            .GetAssignmentHashesByExperimentNamespace()
            .Select(position => $" {position.Key} -> {position.Value}\n");
        LogManager.Log(FormatAttributes("Predefined", PredefinedUserAttributeNames, $"\nnamespace_values [\n{string.Concat(positions)}]"));
        await LogActivatedFeatures();
    }

    /// <summary>
    /// A key that is neither the production nor the dev key, null included, is logged as qa.
    /// </summary>
    private static void LogConfigEnvironment()
    {
        var clientKey = ConfigClient.ActiveClientKey;
        var environment =
            clientKey == ConfigClient.ProdClientKey ? "production"
            : clientKey == ConfigClient.DevClientKey ? "dev"
            : "qa";
        var api = ConfigClient.ActiveServiceUrl == ConfigClient.ServiceUrlBypassingCache ? "fast_api" : "cached_api";
        LogManager.Log($"Vesk environment: {environment} api: {api}");
    }

    /// <summary>
    /// ToArray takes a snapshot, because the values may change between frames and a changed
    /// dictionary cannot be enumerated further. Without an engine the list is empty and only the
    /// heading appears.
    /// </summary>
    private static async Task LogActivatedFeatures()
    {
        LogManager.Log($"{LogTag} Features:{SeparatorLineInLog}");
        foreach (var (key, activated) in RemoteConfigEngine.GetInstance()?.ActivatedValues.ToArray() ?? [])
        {
            if (key != RemoteFeatures.BalanceTestGroup.Key)
                LogManager.Log($"{LogTag}{key} {activated.Value?.ToString(Formatting.None)}");
            // Stands outside the condition, so the skipped balance group costs a frame too.
            await Async.WaitForNextFrame();
        }
    }

    /// <summary>
    /// Index counts from 0, so 1 is added and the parts are numbered from 1. An attribute without a
    /// value yields no lines and therefore no message.
    /// </summary>
    private static void LogAttributeInParts(string attributeName)
    {
        foreach (var (index, lines) in SplitAttributeValueIntoLines(attributeName).Chunk(MaxLinesPerLogMessage).Index())
            LogManager.Log($"Predefined Attributes: {attributeName}{index + 1}  {string.Concat(lines.Select(line => line + "\n"))}");
    }

    private static string[] SplitAttributeValueIntoLines(string attributeName) =>
        UserAttributes.Current.GetAttribute(attributeName) is { } value ? $"{value}".Split('\n') : [];

    /// <summary>
    /// An attribute without a value still gets its line, with nothing after the name.
    /// Formatting.None keeps a structured value on one line.
    /// </summary>
    private static string FormatAttributes(string title, IEnumerable<string> names, string end = "") =>
        $"{LogTag}{title} Attributes:{SeparatorLineInLog}"
        + string.Concat(names.Select(name => $"\n{name} {UserAttributes.Current.GetAttribute(name)?.ToString(Formatting.None)}"))
        + $"{end}{SeparatorLineInLog}\n";
}

namespace Groundwork;

/// <summary>
/// Normal messages of the game are only logged for developers and testers. Errors, and messages of methods whose names end in "Always", are
/// logged for everybody.
/// </summary>
public static class LogManager
{
    public const string DeveloperLogsEnabledKey = "zq_developer_logs";

    private const string GameTag = App.NameWithoutSpace;
    private const string DebugTag = GameTag + "Debug";
    private const string DebugPanelTag = GameTag + "[DP]";
    private const string DeveloperLogPrefix = "DeveloperLog";

    private static readonly PerGame<Func<bool>?> TesterCheck = new(static () => null);

    /// <summary>
    /// Returns true if the player is a tester, who can see the normal messages. If this property is null, only developers can see them.
    /// </summary>
    public static Func<bool>? IsPlayerTester
    {
        get => TesterCheck.Value;
        set => TesterCheck.Value = value;
    }

    public static void LogAlways(string message) => Engine.Log.Write(LogLevel.Info, $"{GameTag} : {message}");

    public static void LogWarningAlways(string message) => Engine.Log.Write(LogLevel.Warning, $"{GameTag} : {message}");

    public static void Log(string message) => WriteLineIfLoggingEnabled(LogLevel.Info, GameTag, message);

    public static void LogDebug(string message) => WriteLineIfLoggingEnabled(LogLevel.Info, DebugTag, message);

    public static void LogWarning(string message) => WriteLineIfLoggingEnabled(LogLevel.Warning, GameTag, message);

    /// <summary>Logs an error for all players, because support reads the log. Tests fail if it is called.</summary>
    public static void LogError(string message) => Engine.Log.Write(LogLevel.Error, $"{GameTag}: {message}");

    /// <summary>Logs an exception that the game can survive. Cancellations are ignored.</summary>
    public static void LogFailedAction(string failedAction, Exception failure)
    {
        if (failure is not OperationCanceledException)
            LogError($"{failedAction}: {failure}");
    }

    public static void LogDebugPanelMessage(string message) => WriteLineIfLoggingEnabled(LogLevel.Info, DebugPanelTag, message);

    public static void LogDebugPanelChange(string message) => WriteLineIfLoggingEnabled(LogLevel.Info, DebugPanelTag + " ", message);

    public static void LogDebugPanelWarning(string message) => WriteLineIfLoggingEnabled(LogLevel.Warning, DebugPanelTag, message);

    public static void LogIfDeveloperLogsEnabled(object? message)
    {
        if (AreDeveloperLogsEnabled())
            Log($"{DeveloperLogPrefix} {message ?? "object is NULL"}");
    }

    public static bool IsLoggingEnabled()
    {
        try
        {
            return App.IsDeveloperMode || IsPlayerTester?.Invoke() == true;
        }
        catch (Exception)
        {
            // A log message must not interrupt the action that it describes.
            return false;
        }
    }

    public static bool AreDeveloperLogsEnabled() => KeyValueStore.GetInt(DeveloperLogsEnabledKey) == 1 && IsLoggingEnabled();

    private static void WriteLineIfLoggingEnabled(LogLevel level, string tag, string message)
    {
        if (IsLoggingEnabled())
            Engine.Log.Write(level, $"{tag}: {message}");
    }
}

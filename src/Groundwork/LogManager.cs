namespace Groundwork;

/// <summary>The game's log. Ordinary lines appear for developers and testers; errors and the lines to all appear everywhere.</summary>
public static class LogManager
{
    private const string Tag = "RibbonRoom";
    private const string DebugTag = "RibbonRoomDebug";
    private const string DebugPanelTag = "RibbonRoom[DP]";
    private const string DeveloperLogPrefix = "DeveloperLog";

    /// <summary>For the debug panel, which shows what its buttons log. Comes from any thread.</summary>
    public static event Action<string>? LineWritten;

    /// <summary>Whether the player may read the ordinary lines, too. Without an answer only developers do.</summary>
    public static Func<bool>? IsTester { get; set; }

    public static void LogAlways(string message) => WriteLine(LogLevel.Info, $"{Tag} : {message}");

    public static void LogWarningAlways(string message) => WriteLine(LogLevel.Warning, $"{Tag} : {message}");

    public static void Log(string message) => WriteIfEnabled(LogLevel.Info, Tag, message);

    public static void LogDebug(string message) => WriteIfEnabled(LogLevel.Info, DebugTag, message);

    public static void LogWarning(string message) => WriteIfEnabled(LogLevel.Warning, Tag, message);

    /// <summary>A fault of the game is told to everybody: support reads the log, and tests fail on it.</summary>
    public static void LogError(string message) => WriteLine(LogLevel.Error, $"{Tag}: {message}");

    /// <summary>The game lives on without what has failed.</summary>
    public static void LogFailure(string what, Exception failure)
    {
        if (failure is not OperationCanceledException)
            LogError($"{what}: {failure}");
    }

    public static void LogDebugPanelMessage(string message) => WriteIfEnabled(LogLevel.Info, DebugPanelTag, message);

    /// <summary>Tells of a state that the panel has changed. The log knows it by the longer tag.</summary>
    public static void LogDebugPanelState(string message) => WriteIfEnabled(LogLevel.Info, DebugPanelTag + " ", message);

    public static void LogDebugPanelWarning(string message) => WriteIfEnabled(LogLevel.Warning, DebugPanelTag, message);

    public static void LogForDevelopers(object? message)
    {
        if (AreDeveloperLogsEnabled())
            Log($"{DeveloperLogPrefix} {message ?? "object is NULL"}");
    }

    public static bool IsLoggingEnabled() => App.IsDeveloper || IsTester?.Invoke() == true;

    public static bool AreDeveloperLogsEnabled() => Store.GetInt(JsonUtils.DeveloperLogs) == 1 && IsLoggingEnabled();

    private static void WriteIfEnabled(LogLevel level, string tag, string message)
    {
        if (IsLoggingEnabled())
            WriteLine(level, $"{tag}: {message}");
    }

    private static void WriteLine(LogLevel level, string line)
    {
        Engine.Log.Writer(level, line);
        LineWritten?.Invoke(line);
    }
}

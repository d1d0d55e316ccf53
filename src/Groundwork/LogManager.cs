namespace Groundwork;

/// <summary>The game's log. Ordinary lines appear for developers and testers; errors and the lines to all appear everywhere.</summary>
public static class LogManager
{
    private const string Tag = "RibbonRoom";
    private const string DebugTag = "RibbonRoomDebug";
    private const string PanelTag = "RibbonRoom[DP]";
    private const string DeveloperLabel = "DeveloperLog";

    /// <summary>For the debug panel, which shows what its buttons log. Comes from any thread.</summary>
    public static event Action<string>? Written;

    /// <summary>Whether the player may read the ordinary lines, too. Without an answer only developers do.</summary>
    public static Func<bool>? IsTester { get; set; }

    public static void LogToAll(string message) => Say(LogLevel.Info, $"{Tag} : {message}");

    public static void LogWarningToAll(string message) => Say(LogLevel.Warning, $"{Tag} : {message}");

    public static void Log(string message) => Write(LogLevel.Info, Tag, message);

    public static void LogDebug(string message) => Write(LogLevel.Info, DebugTag, message);

    public static void LogWarning(string message) => Write(LogLevel.Warning, Tag, message);

    /// <summary>A fault of the game is told to everybody: support reads the log, and tests fail on it.</summary>
    public static void LogError(string message) => Say(LogLevel.Error, $"{Tag}: {message}");

    /// <summary>The game lives on without what has failed.</summary>
    public static void LogFailure(string what, Exception failure)
    {
        if (failure is not OperationCanceledException)
            LogError($"{what}: {failure}");
    }

    public static void LogPanel(string message) => Write(LogLevel.Info, PanelTag, message);

    /// <summary>Tells of a state that the panel has changed. The log knows it by the longer tag.</summary>
    public static void LogPanelState(string message) => Write(LogLevel.Info, PanelTag + " ", message);

    public static void LogPanelWarning(string message) => Write(LogLevel.Warning, PanelTag, message);

    public static void DeveloperLog(object? message)
    {
        if (IsDeveloperLogsEnabled())
            Log($"{DeveloperLabel} {message ?? "object is NULL"}");
    }

    public static bool IsLoggingEnabled() => App.IsDeveloper || IsTester?.Invoke() == true;

    public static bool IsDeveloperLogsEnabled() => Store.GetInt(JsonUtils.DeveloperLogs) == 1 && IsLoggingEnabled();

    private static void Write(LogLevel level, string tag, string message)
    {
        if (IsLoggingEnabled())
            Say(level, $"{tag}: {message}");
    }

    private static void Say(LogLevel level, string line)
    {
        Engine.Log.Sink(level, line);
        Written?.Invoke(line);
    }
}

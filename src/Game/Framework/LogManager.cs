/*
 * Writes each message to the console behind a tag, either directly in the two "All" methods or
 * through Write in the others. Ordinary lines, warnings and errors share one tag, so only the
 * message can tell how serious a line is.
 */
namespace Tavrel;

/// <summary>The game's log. Ordinary lines appear in debug builds and on testers' devices; the "All" lines appear everywhere.</summary>
public static partial class LogManager
{
    private const string LOGTAG = "Brindle";
    private const string LOGTAG_DEBUG = "BrindleDebug";
    private const string LOGTAG_DP = "Brindle[DP]";
    private const string DEVELOPER_LOG_LABEL = "DeveloperLog";

    public static void LogAll(string message) => Console.WriteLine($"{LOGTAG} : {message}");
    public static void LogWarningAll(string message) => Console.WriteLine($"{LOGTAG} : {message}");
    public static void Log(string message) => Write(LOGTAG, message);
    public static void LogDebug(string message) => Write(LOGTAG_DEBUG, message);
    public static void LogWarning(string message) => Write(LOGTAG, message);
    public static void LogError(string message) => Write(LOGTAG, message);
    public static void LogDP(string message) => Write(LOGTAG_DP, message);
    /// <summary>
    /// Keeps the main tag and puts the label before the message, as in "Brindle: DeveloperLog
    /// text".
    /// </summary>
    public static void DeveloperLog(string message) => Write(LOGTAG, $"{DEVELOPER_LOG_LABEL} {message}");
    public static bool IsLoggingEnabled() => true;
    /// <summary>
    /// Has no space before the colon, unlike the "All" methods, which matters when the log is
    /// searched by prefix.
    /// </summary>
    private static void Write(string tag, string message) => Console.WriteLine($"{tag}: {message}");
}

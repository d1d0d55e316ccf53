/*
 * Writes the SDK's messages to the engine's log and passes them to subscribers of MessageLogged.
 * Log and LogWarning check the switch, which is off at first, and then call their "Always"
 * counterparts. LogAndReportError ignores the switch, so errors are logged even when logging is
 * disabled.
 */
namespace ConfigSdk;

/// <summary>The SDK's log. Methods whose names end in "Always" log even if logging is disabled.</summary>
public static class ConfigLogger
{
    private const string LOGTAG = "VeskSDK";

    private static readonly PerGame<Action<string>?> MessageListeners = new(static () => null);
    private static readonly PerGame<bool> IsEnabled = new(static () => false);

    public static event Action<string>? MessageLogged
    {
        add => MessageListeners.Value += value;
        remove => MessageListeners.Value -= value;
    }

    public static bool IsLoggingEnabled => IsEnabled.Value;

    public static void SetLoggingEnabled(bool isEnabled) => IsEnabled.Value = isEnabled;

    public static void Log(string message)
    {
        if (IsLoggingEnabled)
            LogAlways(message);
    }

    public static void LogWarning(string message)
    {
        if (IsLoggingEnabled)
            LogWarningAlways(message);
    }

    public static void LogAlways(string message)
    {
        Engine.Log.Info($"{LOGTAG} : {message}");
        // Subscribers get the message without the tag, and cannot tell information from warnings.
        // The delegate is null while nobody has subscribed.
        MessageListeners.Value?.Invoke(message);
    }

    public static void LogWarningAlways(string message)
    {
        Engine.Log.Warning($"{LOGTAG} : {message}");
        MessageListeners.Value?.Invoke(message);
    }

    /// <summary>Logs an error and passes it to the game's error reporter.</summary>
    public static void LogAndReportError(ConfigError name, string message, Exception? failure = null)
    {
        LogWarningAlways(message + failure?.Message);
        // The log gets both texts joined, but the reporter gets the exception's message alone, or
        // the given message if there is no exception.
        ConfigErrorReporter.ReportErrorOncePerSession(name, failure?.Message ?? message, 0);
    }
}

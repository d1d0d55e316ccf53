namespace ConfigSdk;

/// <summary>The SDK's log. Ordinary lines appear only while it is switched on; those to all always.</summary>
public static class ConfigLogger
{
    private const string LOGTAG = "VeskSDK";

    /// <summary>For whoever shows the log beside the console.</summary>
    public static event Action<string>? MessageLogged;

    public static bool IsLogEnabled { get; private set; }

    public static void SetLoggingEnabled(bool enable) => IsLogEnabled = enable;

    public static void Log(string message)
    {
        if (IsLogEnabled)
            LogAlways(message);
    }

    public static void LogWarning(string message)
    {
        if (IsLogEnabled)
            LogWarningAlways(message);
    }

    public static void LogAlways(string message)
    {
        Engine.Log.Info($"{LOGTAG} : {message}");
        MessageLogged?.Invoke(message);
    }

    public static void LogWarningAlways(string message)
    {
        Engine.Log.Warning($"{LOGTAG} : {message}");
        MessageLogged?.Invoke(message);
    }

    /// <summary>Logs a failure and hands it to the host's reporter.</summary>
    public static void LogAndReport(ConfigError name, string message, Exception? failure = null)
    {
        LogWarningAlways(message + failure?.Message);
        ConfigExceptionHandler.ReportFailure(name, failure?.Message ?? message, 0);
    }
}

namespace ConfigSdk;

/// <summary>The SDK's log. Ordinary lines appear only while it is switched on; those to all always.</summary>
public static class ConfigLogger
{
    private const string LOGTAG = "VeskSDK";

    /// <summary>For whoever shows the log beside the console.</summary>
    public static event Action<string>? Written;

    public static bool IsLogEnabled { get; private set; }

    public static void SetLoggingEnabled(bool enable) => IsLogEnabled = enable;

    public static void Log(string message)
    {
        if (IsLogEnabled)
            LogToAll(message);
    }

    public static void LogWarning(string message)
    {
        if (IsLogEnabled)
            LogWarningToAll(message);
    }

    public static void LogToAll(string message)
    {
        Engine.Log.Info($"{LOGTAG} : {message}");
        Written?.Invoke(message);
    }

    public static void LogWarningToAll(string message)
    {
        Engine.Log.Warning($"{LOGTAG} : {message}");
        Written?.Invoke(message);
    }

    /// <summary>Logs a failure and hands it to the host's reporter.</summary>
    public static void Report(ConfigError name, string message, Exception? failure = null)
    {
        LogWarningToAll(message + failure?.Message);
        ConfigExceptionHandler.ReportFailure(name, failure?.Message ?? message, 0);
    }
}

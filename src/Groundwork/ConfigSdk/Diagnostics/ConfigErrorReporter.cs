namespace ConfigSdk;

/// <summary>Passes errors to the game's error reporter. Each kind of error is only reported once per session.</summary>
public static class ConfigErrorReporter
{
    private static readonly List<ConfigError> ReportedErrors = [];
    private static IConfigErrorReceiver? _errorReceiver;

    public static void Initialize(IConfigErrorReceiver errorReceiver)
    {
        _errorReceiver = errorReceiver;
        ReportedErrors.Clear();
    }

    public static void ReportErrorOncePerSession(ConfigError errorName, string message, int code)
    {
        if (_errorReceiver is null || ReportedErrors.Contains(errorName))
            return;
        ReportedErrors.Add(errorName);
        _errorReceiver.ReportConfigError(errorName, message, code);
    }
}

/// <summary>The game's reporter for errors of the SDK.</summary>
public interface IConfigErrorReceiver
{
    void ReportConfigError(ConfigError errorName, string message, int code);
}

/// <summary>The kinds of errors, named after the step in which they occur.</summary>
public enum ConfigError
{
    None,
    PrintFeaturesAndAttributes,
    LoadDataFromLocalFileWithRetryAsync,
    SaveDataToLocalFileWithRetryAsync,
    ForceSerializeToJson,
    SaveDataToLocalFileAsync,
    LoadDataFromLocalFileAsync,
    GetCachedFeatures,
    FetchFeaturesInner,
    GetFeatures,
    FetchFeatureProcess,
    ProcessFeatureConditions,
    GetFeatureValueInternal,
    GetFeatureValueInternalStruct,
    ProcessExperiment,
    DecompressGzip,
    FetchFeatureUpdateTimes,
}

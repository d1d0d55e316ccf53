namespace ConfigSdk;

/// <summary>Passes errors to the game's error reporter. Each kind of error is only reported once per session.</summary>
public static class ConfigExceptionHandler
{
    private static readonly List<ConfigError> ReportedErrors = [];
    private static IConfigExceptionLogger? _logger;

    public static void Initialize(IConfigExceptionLogger logger)
    {
        _logger = logger;
        ReportedErrors.Clear();
    }

    public static void ReportFailure(ConfigError errorName, string message, int code)
    {
        if (_logger is null || ReportedErrors.Contains(errorName))
            return;
        ReportedErrors.Add(errorName);
        _logger.ReportFailure(errorName, message, code);
    }
}

/// <summary>The game's reporter for errors of the SDK.</summary>
public interface IConfigExceptionLogger
{
    void ReportFailure(ConfigError errorName, string message, int code);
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

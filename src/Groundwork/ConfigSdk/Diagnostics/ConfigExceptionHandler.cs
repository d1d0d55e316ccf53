namespace ConfigSdk;

/// <summary>Hands the first failure of each kind in a run to the host's reporter.</summary>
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

/// <summary>The host's reporter of SDK failures.</summary>
public interface IConfigExceptionLogger
{
    void ReportFailure(ConfigError errorName, string message, int code);
}

/// <summary>The kinds of failure, named after the step that meets them.</summary>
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

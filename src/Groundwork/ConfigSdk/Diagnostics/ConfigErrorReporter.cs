namespace ConfigSdk;

/// <summary>Passes errors to the game's error reporter. Each kind of error is only reported once per session.</summary>
public static class ConfigErrorReporter
{
    private static readonly PerGame<(IConfigErrorReceiver? Receiver, List<ConfigError> ReportedErrors)> State = new(static () =>
        (null, [])
    );

    public static void Initialize(IConfigErrorReceiver errorReceiver) => State.Value = (errorReceiver, []);

    public static void ReportErrorOncePerSession(ConfigError errorName, string message, int code)
    {
        var (receiver, reportedErrors) = State.Value;
        if (receiver is null || reportedErrors.Contains(errorName))
            return;
        reportedErrors.Add(errorName);
        receiver.ReportConfigError(errorName, message, code);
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

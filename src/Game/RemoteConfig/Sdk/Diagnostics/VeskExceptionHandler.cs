namespace VeskSDK;

/// <summary>Hands the first failure of each kind in a run to the host's reporter.</summary>
public static class VeskExceptionHandler
{
    private static readonly List<VeskSDKErrorName> SendLogErrorNameList = [];
    private static IVeskExceptionLogger? _logger;

    public static void Initialize(IVeskExceptionLogger logger)
    {
        _logger = logger;
        SendLogErrorNameList.Clear();
    }

    public static void LogFirebaseEvent(VeskSDKErrorName errorName, string message, int code)
    {
        if (_logger is null || SendLogErrorNameList.Contains(errorName))
            return;
        SendLogErrorNameList.Add(errorName);
        _logger.LogFirebaseEvent(errorName, message, code);
    }
}

/// <summary>The host's reporter of SDK failures.</summary>
public interface IVeskExceptionLogger
{
    void LogFirebaseEvent(VeskSDKErrorName errorName, string message, int code);
}

/// <summary>The kinds of failure, named after the step that meets them.</summary>
public enum VeskSDKErrorName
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

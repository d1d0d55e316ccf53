namespace ConfigSdk;

/// <summary>
/// Sends the requests to the configuration service. If a request fails, the error is logged and reported, and the result is null.
/// </summary>
public static class ConfigServerRequests
{
    private const int NoConnectionStatusCode = 550;

    /// <summary>The response to <see cref="SendGetRequest"/>.</summary>
    public readonly record struct ConfigServerResponse(bool IsSuccess, long StatusCode, string? Body, string? Error);

    public static Task<string?> FetchConfigDefinitionsJson(string url, int timeoutSeconds) =>
        SendGetRequestAndLogResult(url, timeoutSeconds, "FetchFeatures", ConfigError.FetchFeaturesInner);

    public static async Task<ConfigUpdateTimes?> FetchConfigUpdateTimes(string url, int timeoutSeconds)
    {
        var body = await SendGetRequestAndLogResult(url, timeoutSeconds, "FetchFeatureUpdateTimes", ConfigError.FetchFeatureUpdateTimes);
        try
        {
            return body is null ? null : ConfigJsonConverter.Convert<ConfigUpdateTimes>(ConfigJsonConverter.Parse(body));
        }
        catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            ConfigLogger.LogAndReportError(ConfigError.FetchFeatureUpdateTimes, "FetchFeatureUpdateTimes Parse Fail: ", failure);
            return null;
        }
    }

    /// <summary>Sends a GET request to any URL. If the device is offline, nothing is sent.</summary>
    public static async Task<ConfigServerResponse> SendGetRequest(string uri, int timeoutSeconds)
    {
        if (!Device.IsOnline)
            return new(IsSuccess: false, NoConnectionStatusCode, Body: null, "VeskResponse Error: No internet connection");
        var answer = await Http.Send(new(uri) { TimeoutSeconds = timeoutSeconds });
        return new(answer.IsSuccess, answer.StatusCode, answer.IsSuccess ? answer.Text : null, answer.Error);
    }

    // Sends a request and logs its result. The URL and error pages, which may quote it, are not logged, because the URL contains the client
    // key.
    private static async Task<string?> SendGetRequestAndLogResult(string url, int timeoutSeconds, string requestName, ConfigError error)
    {
        var started = ConfigUtils.GetDeviceTimeMs();
        var answer = await Http.Send(new(url) { TimeoutSeconds = timeoutSeconds });
        var elapsed = ConfigUtils.GetDeviceTimeMs() - started;
        if (answer.IsSuccess)
            ConfigLogger.Log($"{requestName} Success in {elapsed}ms");
        else if (answer.IsTimeout)
            ConfigLogger.Log($"{requestName} timeout {elapsed}");
        else if (answer.StatusCode == 0)
            ConfigLogger.LogAndReportError(error, $"{requestName} Fail Exception ErrorMessage {answer.Error}");
        else
            ConfigLogger.LogAndReportError(error, $"{requestName} Fail RequestException Code: {answer.StatusCode} {answer.Error}");
        return answer.IsSuccess ? answer.Text : null;
    }
}

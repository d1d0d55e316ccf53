namespace ConfigSdk;

/// <summary>The two requests of the service. Each is answered exactly once; a failure is logged, reported and answered with null.</summary>
public static class ConfigRestClient
{
    private const int NoConnection = 550;
    private const int DefaultTimeout = 10;

    /// <summary>The answer to <see cref="GetRequest"/>.</summary>
    public readonly record struct ConfigResponse(bool IsSuccess, long StatusCode, string? Response, string? Error);

    public static Task<string?> FetchFeatures(string url, int timeout) =>
        Get(url, timeout, "FetchFeatures", ConfigError.FetchFeaturesInner);

    public static async Task<FeatureUpdateTime?> GetFeatureUpdateTimes(string url, int timeout)
    {
        var body = await Get(url, timeout, "FetchFeatureUpdateTimes", ConfigError.FetchFeatureUpdateTimes);
        try
        {
            return body is null ? null : ConfigJson.Convert<FeatureUpdateTime>(ConfigJson.Parse(body));
        }
        catch (Exception failure) when (ConfigJson.IsMalformed(failure))
        {
            ConfigLogger.Report(ConfigError.FetchFeatureUpdateTimes, "FetchFeatureUpdateTimes Parse Fail: ", failure);
            return null;
        }
    }

    /// <summary>Any other request. Without a connection nothing is sent.</summary>
    public static async Task<ConfigResponse> GetRequest(string uri)
    {
        if (!Device.IsOnline)
            return new(IsSuccess: false, NoConnection, Response: null, "VeskResponse Error: No internet connection");
        var answer = await Http.Send(new(uri) { TimeoutSeconds = ConfigEngine.GetInstance()?.Timeout ?? DefaultTimeout });
        return new(answer.IsSuccess, answer.Status, answer.IsSuccess ? answer.Text : null, answer.Error);
    }

    // The address holds the client key, so it stays out of the log, and so does an error page, which may quote it.
    private static async Task<string?> Get(string url, int timeout, string request, ConfigError error)
    {
        var started = ConfigUtils.CurrentMillisecond();
        var answer = await Http.Send(new(url) { TimeoutSeconds = timeout });
        var elapsed = ConfigUtils.CurrentMillisecond() - started;
        if (answer.IsSuccess)
            ConfigLogger.Log($"{request} Success in {elapsed}ms");
        else if (answer.IsTimeout)
            ConfigLogger.Log($"{request} timeout {elapsed}");
        else if (answer.Status == 0)
            ConfigLogger.Report(error, $"{request} Fail Exception ErrorMessage {answer.Error}");
        else
            ConfigLogger.Report(error, $"{request} Fail RequestException Code: {answer.Status} {answer.Error}");
        return answer.IsSuccess ? answer.Text : null;
    }
}

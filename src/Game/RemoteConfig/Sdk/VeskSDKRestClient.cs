namespace VeskSDK;

/// <summary>The two requests of the service. Each is answered exactly once; a failure is logged, reported and answered with null.</summary>
public static class VeskSDKRestClient
{
    private const int NoConnection = 550;
    private const int DefaultTimeout = 10;

    /// <summary>The answer to <see cref="GetRequest"/>.</summary>
    public readonly record struct VeskResponse(bool IsSuccess, long StatusCode, string? Response, string? Error);

    public static Task<string?> FetchFeatures(string url, int timeout) =>
        Get(url, timeout, "FetchFeatures", VeskSDKErrorName.FetchFeaturesInner);

    public static async Task<FeatureUpdateTime?> GetFeatureUpdateTimes(string url, int timeout)
    {
        var body = await Get(url, timeout, "FetchFeatureUpdateTimes", VeskSDKErrorName.FetchFeatureUpdateTimes);
        try
        {
            return body is null ? null : VeskJson.Convert<FeatureUpdateTime>(VeskJson.Parse(body));
        }
        catch (Exception failure) when (VeskJson.IsMalformed(failure))
        {
            VeskLogger.Report(VeskSDKErrorName.FetchFeatureUpdateTimes, "FetchFeatureUpdateTimes Parse Fail: ", failure);
            return null;
        }
    }

    /// <summary>Any other request. Without a connection nothing is sent.</summary>
    public static async Task<VeskResponse> GetRequest(string uri)
    {
        if (!Device.IsOnline)
            return new(false, NoConnection, null, "VeskResponse Error: No internet connection");
        var answer = await Http.Send(new(uri) { TimeoutSeconds = Vesk.GetInstance()?.Timeout ?? DefaultTimeout });
        return new(answer.IsSuccess, answer.Status, answer.IsSuccess ? answer.Text : null, answer.Error);
    }

    // The address holds the client key, so it stays out of the log, and so does an error page, which may quote it.
    private static async Task<string?> Get(string url, int timeout, string request, VeskSDKErrorName error)
    {
        var started = VeskUtils.CurrentMillisecond();
        var answer = await Http.Send(new(url) { TimeoutSeconds = timeout });
        var elapsed = VeskUtils.CurrentMillisecond() - started;
        if (answer.IsSuccess)
            VeskLogger.Log($"{request} Success in {elapsed}ms");
        else if (answer.IsTimeout)
            VeskLogger.Log($"{request} timeout {elapsed}");
        else if (answer.Status == 0)
            VeskLogger.Report(error, $"{request} Fail Exception ErrorMessage {answer.Error}");
        else
            VeskLogger.Report(error, $"{request} Fail RequestException Code: {answer.Status} {answer.Error}");
        return answer.IsSuccess ? answer.Text : null;
    }
}

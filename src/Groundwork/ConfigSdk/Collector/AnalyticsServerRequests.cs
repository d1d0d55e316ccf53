using System.Security.Cryptography;
using System.Text;

namespace ConfigSdk;

/// <summary>The requests to the event service. Its URL is the setting "VeskEventAddress".</summary>
public static class AnalyticsServerRequests
{
    private const int RequestTimeoutSeconds = 20;

    private const string NormalBatchEndpoint = "/event/batch";
    private const string CriticalBatchEndpoint = "/event/critical";

    public static readonly string[] BatchEndpoints = [NormalBatchEndpoint, CriticalBatchEndpoint];

    public static Task<HttpResponse> SendGetRequest(string path) => Http.Send(CreateRequest(path));

    public static HttpRequest CreateBatchRequest(AnalyticsEventBatch batch, bool isCritical, string secretKey)
    {
        var body = JsonConvert.SerializeObject(batch);
        return CreateRequest(isCritical ? CriticalBatchEndpoint : NormalBatchEndpoint) with
        {
            Method = "POST",
            Body = body,
            Headers = new()
            {
                ["Request-Signature"] = CreateSignature(secretKey, batch.user_id, batch.app, batch.version, batch.batch_ts, body),
                ["App-Name"] = batch.app,
                ["App-Version"] = batch.version,
            },
        };
    }

    /// <summary>Signs a request with a key that is derived for this user, so that a stolen key is useless for other users.</summary>
    public static string CreateSignature(string secretKey, string userId, string app, string version, long timestamp, string body)
    {
        var userKey = HMACSHA256.HashData(Encoding.UTF8.GetBytes(secretKey), Encoding.UTF8.GetBytes(app + userId + version));
        return Convert.ToBase64String(HMACSHA256.HashData(userKey, Encoding.UTF8.GetBytes($"{timestamp}|{body}")));
    }

    /// <summary>Returns the object in the response, or null if there is none.</summary>
    public static T? ParseResponse<T>(HttpResponse response, bool parsesErrorResponses = false)
        where T : class
    {
        try
        {
            return response.IsSuccess || (parsesErrorResponses && response.StatusCode != 0)
                ? ConfigJsonConverter.Convert<T>(ConfigJsonConverter.Parse(response.Text))
                : null;
        }
        catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            return null;
        }
    }

    private static HttpRequest CreateRequest(string path) =>
        new(AppSettings.Get("VeskEventAddress") + path) { TimeoutSeconds = RequestTimeoutSeconds };
}

/// <summary>The server's time in Unix milliseconds.</summary>
public class ServerTimeResponse
{
    public long ts;
}

public class AnalyticsBatchResponse
{
    public string? error;
    public int status;
}

/*
 * Asks the rating service for ratings over a signed POST and hands the outcome to a callback.
 * RequestRatings waits for pending saves, SendRequest sends and waits, CreateSignedRequest adds
 * the headers, and ReadResponse turns the answer into an object. A missing URL, a timeout, a
 * failed status and an unreadable body reach the callback as null, while an error reported by the
 * service itself arrives as a response whose error field is filled.
 */
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>Sends signed requests to the rating service. If no URL is set, the response is null and the ratings do not change.</summary>
public class SkillRatingClient : ISkillRatingService
{
    private const int RequestTimeoutSeconds = 10;
    /// <summary>
    /// Shorter than the request's own timeout, so the caller hears after 7 seconds even if the
    /// request is still running; an answer that comes later is not read.
    /// </summary>
    private const float ResponseTimeoutSeconds = 7;

    /// <summary>
    /// Gives lowercase hex, unlike the uppercase hash of PlayerLevelSignature, so the two are not
    /// interchangeable.
    /// </summary>
    public static string CreateHmacSignature(string message, string key) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(message)));

    public static bool IsProductionEnvironment() => ConfigClient.ActiveClientKey == ConfigClient.ProdClientKey;

    /// <summary>
    /// The device id is set on a copy made by the with expression, so the caller's request stays as
    /// it was and any id in it is replaced.
    /// </summary>
    public void RequestRatings(SkillRatingRequest request, Action<SkillRatingResponse?> callback) =>
        SaveChanges.RunWhenComplete(() => SendRequest(request with { corvane_id = Installation.DeviceId }, callback).FireAndForget());

    private async Task SendRequest(SkillRatingRequest request, Action<SkillRatingResponse?> callback)
    {
        string url = BackendApiConfig.GetSkillRatingServiceUrl();
        if (url == "")
        {
            // Waiting a frame keeps the callback asynchronous here too, so callers don't get it in
            // the middle of their own call.
            await Async.WaitForNextFrame();
            callback(null);
            return;
        }
        var httpResponse = Http.Send(CreateSignedRequest(url, JsonUtils.SerializeWithRetries(request)));
        bool isCompleted = await Async.WaitUntil(() => httpResponse.IsCompleted, ResponseTimeoutSeconds);
        var response = isCompleted ? ReadResponse(await httpResponse) : LogFailureAndReturnNull("GetRating timeout exception:");
        callback(response);
    }

    private HttpRequest CreateSignedRequest(string url, string body)
    {
        // The suffix picks the app key and the signing key together; a key of one environment must
        // not be paired with that of the other.
        string environment = IsProductionEnvironment() ? "Prod" : "Dev",
            timestamp = $"{DateUtils.ToUnixMilliseconds(Device.UtcNow) / 1000}";
        // The signature covers the timestamp in whole seconds directly followed by the body. Both
        // must be the very strings that are sent: serializing the body again, or reading the clock
        // twice, could break the match.
        return new(url, "POST", body)
        {
            Headers =
            {
                ["App-Key"] = AppSettings.Get("RatingAppKey" + environment),
                ["Timestamp"] = timestamp,
                ["Request-Signature"] = CreateHmacSignature(timestamp + body, AppSettings.Get("RatingApiKey" + environment)),
            },
            TimeoutSeconds = RequestTimeoutSeconds,
        };
    }

    private static SkillRatingResponse? ReadResponse(HttpResponse httpResponse)
    {
        // Status 0 has no server answer to quote, so the transport error is logged in place of the
        // body.
        if (!httpResponse.IsSuccess)
            return LogFailureAndReturnNull(
                httpResponse.StatusCode == 0
                    ? $"GetRating error: {httpResponse.Error}"
                    : $"GetRating error:{httpResponse.Text} code:{httpResponse.StatusCode}"
            );
        var response = JsonUtils.Deserialize<SkillRatingResponse>(httpResponse.Text);
        if (response == null)
            return LogFailureAndReturnNull("GetRating error: response == null");
        // A reported error is logged but still returned, so callers must look at the error field
        // as well as for null.
        if (string.IsNullOrEmpty(response.error))
            LogManager.Log("GetRating success");
        else
            LogManager.LogWarning("GetRating backend error: " + response.error);
        return response;
    }

    private static SkillRatingResponse? LogFailureAndReturnNull(string warning)
    {
        LogManager.LogWarning(warning);
        return null;
    }
}

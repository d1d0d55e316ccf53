/*
 * Saves the revenue of each reported ad to a queue on disk and posts the queue to the server in
 * signed batches, one request at a time. A send is tried on creation, every 30 seconds, when the
 * app pauses or resumes, after each new ad and after each batch that is settled.
 * PendingAdRevenueQueue holds the events, and this component decides from the HTTP status whether
 * a batch is removed or put back. TakeBatchToSend must be followed by one of these two, or the
 * batch stays in flight until the next take picks it up again.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>Sends the revenue of each ad to the server in the setting <c>AdRevenueAddress</c>, in signed batches.</summary>
public sealed class AdRevenueReporter : Component, IAppListener
{
    private const string EndpointPath = "/api/v1/admob/";
    private const float SendIntervalSeconds = 30,
        RequestTimeoutSeconds = 20;

    /// <summary>
    /// True from the start of a request until its answer. It keeps a second send from taking the
    /// batch in flight, which TakeBatchToSend would treat as left over from an earlier run.
    /// </summary>
    private bool _isSending;

    private static string ServerUrl => AppSettings.Get("AdRevenueAddress");

    /// <summary>Returns null if no server is configured.</summary>
    public static AdRevenueReporter? CreateIfConfigured(Node node) => ServerUrl == "" ? null : node.AddComponent<AdRevenueReporter>();

    /// <summary>Returns the signature that proves to the server that the request body and its time come from the game.</summary>
    /// <param name="timestampMillis">The time in the request's header.</param>
    /// <param name="secretKey">The secret key, encoded in Base64. If it is not valid Base64, its UTF-8 bytes are used.</param>
    public static string ComputeSignature(byte[] body, long timestampMillis, string secretKey)
    {
        // The signed text is the time, a line break and the lowercase hex SHA-256 of the body.
        // Changing the body or the time therefore changes the signature, and the server must build
        // the same text to compare.
        var key = DecodeSecretKey(secretKey);
        var hash = Convert.ToHexStringLower(SHA256.HashData(body));
        return Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{timestampMillis}\n{hash}")));
    }

    private static byte[] DecodeSecretKey(string secretKey)
    {
        // Base64 turns four characters into at most three bytes, so a buffer as long as the text
        // is large enough: 44 characters with one padding sign give 32 bytes.
        var buffer = new byte[secretKey.Length];
        if (Convert.TryFromBase64String(secretKey, buffer, out int length))
            return buffer[..length];
        LogManager.LogWarning("Mediation - AdMob - AdRevenueReporter - secret key is not base64. Falling back to UTF-8 bytes.");
        return Encoding.UTF8.GetBytes(secretKey);
    }

    public void ReportAdRevenue(AdEvent adEvent, AdInfo ad)
    {
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter - AdPaid received. adUnit={adEvent.AdUnitId} revenue={ad.Revenue:F6}");
        // The event is on disk before a send is tried. If a request is already running, the event
        // waits in the pending list and goes with a later batch.
        PendingAdRevenueQueue.AddEvent(AdRevenueEvent.CreateFromAdEvent(adEvent, ad));
        SendPendingEvents();
    }

    /// <summary>
    /// Runs on pausing and on resuming alike, since the flag is not looked at.
    /// </summary>
    public void OnApplicationPause(bool paused) => SendPendingEvents();

    public void OnApplicationQuit() { }

    protected override void OnCreate() => SendPendingEventsPeriodically().FireAndForget();

    private async Task SendPendingEventsPeriodically()
    {
        while (true)
        {
            // Sending comes before the delay, so events saved by an earlier run go out at once.
            SendPendingEvents();
            await Async.DelayInRealTime(SendIntervalSeconds, DestroyToken);
        }
    }

    private void SendPendingEvents()
    {
        if (_isSending)
            return;
        // Taking the batch also moves it to the in-flight list, so this must come after the check
        // above.
        var batch = PendingAdRevenueQueue.TakeBatchToSend();
        if (batch.Count > 0)
            SendBatch(batch).FireAndForget();
    }

    private async Task SendBatch(List<AdRevenueEvent> batch)
    {
        // Set before the first await, so the flag already holds when SendPendingEvents returns.
        _isSending = true;
        HttpResponse response;
        try
        {
            response = await PostBatch(batch);
        }
        finally
        {
            // Also runs when the request throws, for example when it is cancelled. The batch then
            // stays in the in-flight list, and the next TakeBatchToSend puts it first.
            _isSending = false;
        }
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter RESPONSE HTTP {response.StatusCode} err={response.Error}");

        // Network and server errors are temporary, so the batch is sent again later. If the server rejects the batch, it is dropped.
        const int TooManyRequests = 429;
        // For example, 0, 429 and 503 keep the batch, while 200 and 400 settle it.
        bool isErrorTemporary = response.StatusCode is < 1 or TooManyRequests or >= 500;
        if (isErrorTemporary)
        {
            LogManager.LogWarning(
                $"Mediation - AdMob - AdRevenueReporter - HTTP {response.StatusCode} {response.Error}. {batch.Count} event(s) wait."
            );
            // There is no immediate retry here: the next timer tick, pause or ad triggers it, so a
            // failing server is not called in a tight loop.
            PendingAdRevenueQueue.ReturnUnsentBatchToQueue();
            return;
        }
        if (!response.IsSuccess)
            LogManager.LogWarning($"Mediation - AdMob - AdRevenueReporter - server responded with HTTP {response.StatusCode} (non-2xx).");
        PendingAdRevenueQueue.RemoveSentBatch();
        // Sends what arrived during the request. The chain ends when TakeBatchToSend returns an
        // empty batch.
        SendPendingEvents();
    }

    private async Task<HttpResponse> PostBatch(List<AdRevenueEvent> batch)
    {
        var body = JsonUtils.SerializeWithRetries(new ReportAdRevenueRequest(Installation.DeviceId, batch));
        // One time value serves both the header and the signature. Reading the clock twice could
        // make them differ, and the signature would not match.
        long now = DateUtils.GetCurrentUnixMilliseconds();
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter REQUEST POST {EndpointPath} {batch.Count} event(s)");
        // The signature covers the UTF-8 bytes of the same body string that is sent, so the body
        // must not be serialized again or altered after this point.
        return await Http.Send(
            new(ServerUrl.TrimEnd('/') + EndpointPath, "POST", body)
            {
                Headers =
                {
                    ["X-Key-Id"] = AppSettings.Get("AdRevenueKeyId"),
                    ["X-Timestamp"] = now.ToString(CultureInfo.InvariantCulture),
                    ["X-Signature"] = ComputeSignature(Encoding.UTF8.GetBytes(body), now, AppSettings.Get("AdRevenueSecret")),
                },
                TimeoutSeconds = RequestTimeoutSeconds,
                FollowsRedirects = false,
            },
            DestroyToken
        );
    }
}

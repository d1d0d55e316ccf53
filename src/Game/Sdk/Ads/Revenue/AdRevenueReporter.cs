using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>Tells the server at the setting <c>AdRevenueAddress</c> what each ad has earned, in signed batches.</summary>
public sealed class AdRevenueReporter : Component, IAppListener
{
    private const string EndpointPath = "/api/v1/admob/";
    private const float FlushIntervalSeconds = 30,
        TimeoutSeconds = 20;

    private bool _isSending;

    private static string ServerUrl => Settings.Get("AdRevenueAddress");

    /// <summary>Null where nobody wants to know.</summary>
    public static AdRevenueReporter? CreateIfConfigured(Node node) => ServerUrl == "" ? null : node.AddComponent<AdRevenueReporter>();

    /// <summary>Signs exactly what is sent, and when.</summary>
    /// <param name="body">The bytes that are posted.</param>
    /// <param name="timestampMillis">The time in the header.</param>
    /// <param name="secretKey">Base64; any other text counts as it stands.</param>
    public static string ComputeSignature(byte[] body, long timestampMillis, string secretKey)
    {
        var key = new byte[secretKey.Length];
        if (Convert.TryFromBase64String(secretKey, key, out int length))
            key = key[..length];
        else
        {
            LogManager.LogWarning("Mediation - AdMob - AdRevenueReporter - secret key is not base64. Falling back to UTF-8 bytes.");
            key = Encoding.UTF8.GetBytes(secretKey);
        }
        var hash = Convert.ToHexStringLower(SHA256.HashData(body));
        return Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{timestampMillis}\n{hash}")));
    }

    public void ReportAdPaid(AdEvent adEvent, AdInfo ad)
    {
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter - AdPaid received. adUnit={adEvent.Unit} revenue={ad.Revenue:F6}");
        AdRevenuePendingQueue.AddEvent(AdPaidEvent.CreateFromAdEvent(adEvent, ad));
        SendPendingEvents();
    }

    public void OnApplicationPause(bool paused) => SendPendingEvents();

    public void OnApplicationQuit() { }

    protected override void OnCreate() => SendPendingPeriodically().FireAndForget();

    private async Task SendPendingPeriodically()
    {
        while (true)
        {
            SendPendingEvents();
            await Async.DelayInRealTime(FlushIntervalSeconds, DestroyToken);
        }
    }

    private void SendPendingEvents()
    {
        if (_isSending)
            return;
        var batch = AdRevenuePendingQueue.StartSendingBatch();
        if (batch.Count > 0)
            SendBatch(batch).FireAndForget();
    }

    private async Task SendBatch(List<AdPaidEvent> batch)
    {
        _isSending = true;
        var body = JsonUtils.SerializeWithRetries(new AdRevenueRequest(MasterController.GetDeviceUniqueIdentifier(), batch));
        long now = DateUtils.GetCurrentMilliseconds();
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter REQUEST POST {EndpointPath} {batch.Count} event(s)");
        var response = await Http.Send(
            new(ServerUrl.TrimEnd('/') + EndpointPath, "POST", body)
            {
                Headers =
                {
                    ["X-Key-Id"] = Settings.Get("AdRevenueKeyId"),
                    ["X-Timestamp"] = now.ToString(CultureInfo.InvariantCulture),
                    ["X-Signature"] = ComputeSignature(Encoding.UTF8.GetBytes(body), now, Settings.Get("AdRevenueSecret")),
                },
                TimeoutSeconds = TimeoutSeconds,
                FollowsRedirects = false,
            },
            DestroyToken
        );
        _isSending = false;
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter RESPONSE HTTP {response.Status} err={response.Error}");

        // A busy or broken server may take it later; one that refuses it always will.
        if (response.Status is < 1 or 429 or >= 500)
        {
            LogManager.LogWarning(
                $"Mediation - AdMob - AdRevenueReporter - HTTP {response.Status} {response.Error}. {batch.Count} event(s) wait."
            );
            AdRevenuePendingQueue.ReturnBatchToQueue();
            return;
        }
        if (!response.IsSuccess)
            LogManager.LogWarning($"Mediation - AdMob - AdRevenueReporter - server responded with HTTP {response.Status} (non-2xx).");
        AdRevenuePendingQueue.RemoveSentBatch();
        SendPendingEvents();
    }
}

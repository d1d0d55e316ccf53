using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace RibbonRoom;

/// <summary>Tells the server at the setting <c>AdRevenueAddress</c> what each ad has earned, in signed batches.</summary>
public sealed class AdRevenueReporter : Component, IAppListener
{
    private const string Path = "/api/v1/admob/";
    private const float FlushIntervalSeconds = 30,
        TimeoutSeconds = 20;

    private bool _inFlight;

    private static string Address => Settings.Get("AdRevenueAddress");

    /// <summary>Null where nobody wants to know.</summary>
    public static AdRevenueReporter? Open(Node node) => Address == "" ? null : node.Add<AdRevenueReporter>();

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

    public void ReportAdPaid(AdEvent notice, AdInfo ad)
    {
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter - AdPaid received. adUnit={notice.Unit} revenue={ad.Revenue:F6}");
        AdRevenuePendingQueue.Add(AdPaidEvent.From(notice, ad));
        TryFlushPending();
    }

    public void OnApplicationPause(bool paused) => TryFlushPending();

    public void OnApplicationQuit() { }

    protected override void OnCreate() => FlushNowAndThen().Forget();

    private async Task FlushNowAndThen()
    {
        while (true)
        {
            TryFlushPending();
            await Async.RealDelay(FlushIntervalSeconds, Life);
        }
    }

    private void TryFlushPending()
    {
        if (!_inFlight && AdRevenuePendingQueue.TakeForSend() is { Count: > 0 } batch)
            ExecuteSend(batch).Forget();
    }

    private async Task ExecuteSend(List<AdPaidEvent> batch)
    {
        _inFlight = true;
        var body = JsonUtils.ForceSerializeToJson(new AdRevenueRequest(MasterController.GetDeviceUniqueIdentifier(), batch));
        long now = DateUtils.CurrentMillisecond();
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter REQUEST POST {Path} {batch.Count} event(s)");
        var response = await Http.Send(
            new(Address.TrimEnd('/') + Path, "POST", body)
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
            Life
        );
        _inFlight = false;
        LogManager.Log($"Mediation - AdMob - AdRevenueReporter RESPONSE HTTP {response.Status} err={response.Error}");

        // A busy or broken server may take it later; one that refuses it always will.
        if (response.Status is < 1 or 429 or >= 500)
        {
            LogManager.LogWarning(
                $"Mediation - AdMob - AdRevenueReporter - HTTP {response.Status} {response.Error}. {batch.Count} event(s) wait."
            );
            AdRevenuePendingQueue.Requeue();
            return;
        }
        if (!response.IsSuccess)
            LogManager.LogWarning($"Mediation - AdMob - AdRevenueReporter - server responded with HTTP {response.Status} (non-2xx).");
        AdRevenuePendingQueue.ConfirmSent();
        TryFlushPending();
    }
}

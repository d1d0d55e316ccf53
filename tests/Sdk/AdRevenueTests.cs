using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>The reports of ad revenue to the game's own server.</summary>
public class AdRevenueTests : ScreenTestBase
{
    private const string RevenueServerUrl = "https://revenue.test";

    private readonly List<HttpRequest> _revenueRequests = [];

    private const int NoResponseStatus = 0;

    [Theory]
    [InlineData(429)]
    [InlineData(503)]
    [InlineData(NoResponseStatus)]
    public void RevenueIsSentAgainWithTheSameIdAfterATemporaryError(int status)
    {
        EarnAdRevenueAndWaitForRetry(status);
        Assert.Equal(2, _revenueRequests.Count);
        Assert.Single(_revenueRequests.SelectMany(GetRevenueEventIds).Distinct());
    }

    [Theory]
    [InlineData(200)]
    [InlineData(400)]
    public void RevenueIsNotSentAgainIfTheServerAcceptedOrRefusedIt(int status)
    {
        EarnAdRevenueAndWaitForRetry(status);
        Assert.Single(_revenueRequests);
        Assert.Single(_revenueRequests.SelectMany(GetRevenueEventIds));
    }

    private void EarnAdRevenueAndWaitForRetry(int status)
    {
        StartGame(_ => new(status));
        EarnAdRevenue();
        const int SecondsUntilRetry = 30;
        Game.RunFor(SecondsUntilRetry + 1);
    }

    [Fact]
    public void RevenueThatWasBeingSentDuringACrashIsSentAgainWithTheSameId()
    {
        StartGame(_ => null);
        // The second event waits until the request with the first one is answered.
        EarnAdRevenue();
        EarnAdRevenue();
        Game.RunFor(1);
        Assert.Single(_revenueRequests);
        Game.SimulateCrash();
        StartGame(_ => new(200));
        Assert.Equal(2, GetRevenueEventIds(_revenueRequests[1]).Count());
        Assert.Equal(GetRevenueEventIds(_revenueRequests[0]).Single(), GetRevenueEventIds(_revenueRequests[1]).First());
    }

    [Fact]
    public void RevenueEarnedDuringARequestIsSentInTheNextOne()
    {
        StartGame(_ => new(200) { SimulatedDelaySeconds = 1 });
        EarnAdRevenue();
        EarnAdRevenue();
        Game.RunFor(3);
        Assert.Equal([1, 1], _revenueRequests.Select(request => GetRevenueEventIds(request).Count()));
        // The server has accepted both events, so a crash does not send them again.
        Game.SimulateCrash();
        StartGame(_ => new(200));
        Game.RunFor(1);
        Assert.Equal(2, _revenueRequests.Count);
    }

    [Fact]
    public void TheQueueKeepsOnlyTheNewestFiftyRevenueEvents()
    {
        const int Capacity = 50,
            EventCount = 53;
        for (var id = 0; id < EventCount; id++)
            AddEvent(id);
        Assert.Equal(Enumerable.Range(EventCount - Capacity, Capacity), StartSendingAndGetIds());

        // Another event is added while the others are being sent. Sending fails, so they return to the queue.
        AddEvent(id: EventCount);
        PendingAdRevenueQueue.ReturnUnsentBatchToQueue();
        Assert.Equal(Enumerable.Range(EventCount + 1 - Capacity, Capacity), StartSendingAndGetIds());

        static void AddEvent(int id) => PendingAdRevenueQueue.AddEvent(new() { event_id = $"{id}" });
        static IEnumerable<int> StartSendingAndGetIds() =>
            PendingAdRevenueQueue.StartSendingBatch().Select(each => int.Parse(each.event_id));
    }

    [Fact]
    public void TheSignatureIsTheHmacOfBodyAndTime()
    {
        // Calculated with openssl for the key "secret!", the body "{}" and the time 1.
        Assert.Equal(
            "f8a9cdfd4d211749f3e4e505532d400bdc6c9e4e9eda010fe592347372ccd3b1",
            AdRevenueReporter.ComputeSignature("{}"u8.ToArray(), 1, "secret!")
        );
    }

    private static IEnumerable<string> GetRevenueEventIds(HttpRequest request) =>
        JObject.Parse(request.Body!)["events"]!.Select(paid => (string)paid["event_id"]!);

    private static void EarnAdRevenue() =>
        AdController.AdNetwork.TryCallPlugin(ads => ((TestAdNetwork)ads).RaiseEvent(AdEventType.RevenuePaid, 0.02));

    private void StartGame(Func<HttpRequest, HttpResponse?> answer)
    {
        Game.Close();
        AppSettings.OverridingValues["AdRevenueAddress"] = RevenueServerUrl;
        var network = new TestAdNetwork();
        network.ShowAd(new(AdKind.Rewarded, "test"));
        AdController.PlatformAdNetworkFactory = () => network;
        var config = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = new JObject { ["Mediation"] = "admob" } }) };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [RemoteFeatures.MainSwitches.Key] = config } }.ToString())
        );
        Http.AddLocalServer(RevenueServerUrl, request =>
        {
            _revenueRequests.Add(request);
            return answer(request);
        });
        Game.Start();
    }
}

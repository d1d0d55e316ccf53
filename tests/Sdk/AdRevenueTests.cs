using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

public class AdRevenueTests : ScreenTest
{
    private const string Address = "https://revenue.test";

    private readonly List<HttpRequest> _requests = [];

    [Theory]
    [InlineData(200, 1)]
    [InlineData(400, 1)]
    [InlineData(429, 2)]
    [InlineData(503, 2)]
    [InlineData(0, 2)]
    public void OnlyWhatTheServerMayTakeLaterIsSentAgain(int status, int sends)
    {
        Start(_ => new(status));
        Earn();
        Game.RunFor(31);
        Assert.Equal(sends, _requests.Count);
        Assert.Single(_requests.SelectMany(Events).Distinct());
    }

    [Fact]
    public void WhatWasBeingSentAtACrashGoesOutWithTheSameNumberAndWhatCameMeanwhileToo()
    {
        Start(_ => null);
        Earn();
        Earn();
        Game.RunFor(1);
        Assert.Single(_requests);
        Game.SimulateCrash();
        Start(_ => new(200));
        Assert.Equal(2, Events(_requests[1]).Count());
        Assert.Equal(Events(_requests[0]).Single(), Events(_requests[1]).First());
    }

    [Fact]
    public void WhatIsEarnedDuringAnAnswerFollowsItAndNothingGoesOutTwice()
    {
        Start(_ => new(200) { DelaySeconds = 1 });
        Earn();
        Earn();
        Game.RunFor(3);
        Assert.Equal([1, 1], _requests.Select(request => Events(request).Count()));
        Game.SimulateCrash();
        Start(_ => new(200));
        Game.RunFor(1);
        Assert.Equal(2, _requests.Count);
    }

    [Fact]
    public void OfWhatNobodyTakesTheNewestFiftyWait()
    {
        for (var paid = 0; paid < 53; paid++)
            Pay(paid);
        Assert.Equal(Enumerable.Range(3, 50), Waiting());
        // It comes while the others cannot be sent.
        Pay(53);
        AdRevenuePendingQueue.ReturnBatchToQueue();
        Assert.Equal(Enumerable.Range(4, 50), Waiting());

        static void Pay(int number) => AdRevenuePendingQueue.AddEvent(new() { event_id = $"{number}" });
        static IEnumerable<int> Waiting() => AdRevenuePendingQueue.StartSendingBatch().Select(paid => int.Parse(paid.event_id));
    }

    [Fact]
    public void TheSignatureCoversBodyAndTime()
    {
        // Worked out with openssl for the key "secret!", the body "{}" and the time 1.
        Assert.Equal(
            "f8a9cdfd4d211749f3e4e505532d400bdc6c9e4e9eda010fe592347372ccd3b1",
            AdRevenueReporter.ComputeSignature("{}"u8.ToArray(), 1, "secret!")
        );
    }

    private static IEnumerable<string> Events(HttpRequest request) =>
        JObject.Parse(request.Body!)["events"]!.Select(paid => (string)paid["event_id"]!);

    private static void Earn() => AdController.AdNetwork.TryCall(ads => ((TestNetwork)ads).Tell(AdEventType.RevenuePaid, 0.02));

    private void Start(Func<HttpRequest, HttpResponse?> answer)
    {
        Game.Close();
        Settings.Overrides["AdRevenueAddress"] = Address;
        var network = new TestNetwork();
        network.ShowAd(new(AdKind.Rewarded, "test"));
        AdController.PlatformAdsFactory = () => network;
        var config = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = new JObject { ["Mediation"] = "admob" } }) };
        Http.AddLocalServer(LocalConfigService.Url, _ =>
            new(200, new JObject { ["features"] = new JObject { [RemoteFeatures.MainSwitches.Key] = config } }.ToString())
        );
        Http.AddLocalServer(Address, request =>
        {
            _requests.Add(request);
            return answer(request);
        });
        Game.Start();
    }
}

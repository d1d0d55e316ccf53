/*
 * Checks that revenue from ads reaches the server once per event, under an id that survives
 * temporary errors and crashes. StartGame puts a FakeAdNetwork and a local server in place, and
 * the server's handler appends what it receives to _revenueRequests. EarnAdRevenue then raises a
 * paid event, Game.RunFor lets time pass, and the tests compare the event ids in the recorded
 * bodies. The queue tests leave out the server and call the static PendingAdRevenueQueue directly,
 * and the signature test compares a single computed value.
 */
using System.Net;
using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>The reports of ad revenue to the game's own server.</summary>
public class AdRevenueTests : ScreenTestBase
{
    private const string RevenueServerUrl = "https://revenue.test";

    /// <summary>
    /// Filled by the handler in StartGame and kept when StartGame runs again, so after a simulated
    /// crash index 0 is the request from before it and index 1 the first one after it. xUnit
    /// creates a new instance for each test case, so it starts empty.
    /// </summary>
    private readonly List<HttpRequest> _revenueRequests = [];

    /// <summary>
    /// Zero is not a real HTTP status, so it can go through the same parameter as 429 and 503
    /// without being mistaken for an answer.
    /// </summary>
    private const int HttpStatusIfNoResponseArrives = 0;

    [Theory]
    [InlineData((int)HttpStatusCode.TooManyRequests)]
    [InlineData((int)HttpStatusCode.ServiceUnavailable)]
    [InlineData(HttpStatusIfNoResponseArrives)]
    public void RevenueIsSentAgainWithTheSameIdAfterATemporaryError(int httpStatus)
    {
        SendAdRevenueAndWaitForRetry(httpStatus);
        // The server gives the same error to the retry, so exactly two requests also means that a
        // second retry has not followed within the 31 seconds.
        Assert.Equal(2, _revenueRequests.Count);
        // The ids of both requests are flattened into one list; a retry under a new id would leave
        // two distinct values.
        Assert.Single(_revenueRequests.SelectMany(GetRevenueEventIds).Distinct());
    }

    [Theory]
    [InlineData((int)HttpStatusCode.OK)]
    [InlineData((int)HttpStatusCode.BadRequest)]
    public void RevenueIsNotSentAgainIfTheServerAcceptedOrRefusedIt(int httpStatus)
    {
        SendAdRevenueAndWaitForRetry(httpStatus);
        // The wait is as long as in the test of temporary errors, so a retry would have shown up
        // by now.
        Assert.Single(_revenueRequests);
        Assert.Single(_revenueRequests.SelectMany(GetRevenueEventIds));
    }

    private void SendAdRevenueAndWaitForRetry(int httpStatus)
    {
        StartGame(_ => new(httpStatus));
        EarnAdRevenue();
        const int SecondsUntilRetry = 30;
        // One second more than the delay, so a retry due at 30 seconds has been sent when the
        // caller counts the requests.
        Game.RunFor(SecondsUntilRetry + 1);
    }

    [Fact]
    public void RevenueThatWasBeingSentDuringACrashIsSentAgainWithTheSameId()
    {
        // With null as the answer the first request stays open, so the second event has to wait in
        // the queue until the crash.
        const HttpResponse? NoResponse = null;
        StartGame(_ => NoResponse);
        EarnAdRevenue();
        EarnAdRevenue();
        Game.RunFor(1);
        Assert.Single(_revenueRequests);

        Game.SimulateCrash();
        // No RunFor follows, so the request at index 1 must be sent while the game starts.
        StartGame(_ => new(200));
        HttpRequest requestBeforeCrash = _revenueRequests[0],
            requestAfterCrash = _revenueRequests[1];
        // The new batch holds the interrupted event and the one that was waiting, with the
        // interrupted one first.
        Assert.Equal(2, GetRevenueEventIds(requestAfterCrash).Count());
        Assert.Equal(GetRevenueEventIds(requestBeforeCrash).Single(), GetRevenueEventIds(requestAfterCrash).First());
    }

    [Fact]
    public void RevenueEarnedDuringARequestIsSentInTheNextOne()
    {
        EarnMoreRevenueDuringSuccessfulRequest();
        Assert.Equal(2, _revenueRequests.Count);
        Assert.All(_revenueRequests, request => Assert.Single(GetRevenueEventIds(request)));
    }

    [Fact]
    public void RevenueThatTheServerHasAcceptedIsNotSentAgainAfterACrash()
    {
        EarnMoreRevenueDuringSuccessfulRequest();
        Game.SimulateCrash();
        StartGame(_ => new(200));
        Game.RunFor(1);
        const int RequestsBeforeCrash = 2;
        Assert.Equal(RequestsBeforeCrash, _revenueRequests.Count);
    }

    private void EarnMoreRevenueDuringSuccessfulRequest()
    {
        // No game time passes between the two earnings, so the second falls into the one-second
        // delay of the first request. Three seconds are enough for two such requests in a row.
        StartGame(_ => new(200) { SimulatedDelaySeconds = 1 });
        EarnAdRevenue();
        EarnAdRevenue();
        Game.RunFor(3);
    }

    /// <summary>
    /// Must equal the limit that PendingAdRevenueQueue applies, as the expected id ranges are
    /// calculated from it.
    /// </summary>
    private const int MaxQueuedRevenueEvents = 50;

    [Fact]
    public void TheQueueKeepsOnlyTheNewestFiftyRevenueEvents()
    {
        const int EventCount = 53;
        QueueRevenueEvents(EventCount);
        // Ids 0 to 52 are queued and 0, 1 and 2 are dropped, which leaves Range(3, 50), the ids 3
        // to 52.
        var idsOfNewestEvents = Enumerable.Range(EventCount - MaxQueuedRevenueEvents, MaxQueuedRevenueEvents);
        Assert.Equal(idsOfNewestEvents, StartSendingAndGetEventIds());
    }

    [Fact]
    public void AFullQueueDropsTheOldestOfTheEventsThatCouldNotBeSent()
    {
        QueueRevenueEvents(MaxQueuedRevenueEvents);
        // Called for its effect: it takes ids 0 to 49 out of the queue as a batch, which makes
        // room for id 50.
        StartSendingAndGetEventIds();
        const int IdOfNewEvent = MaxQueuedRevenueEvents;
        QueueRevenueEvent(IdOfNewEvent);
        // The queue now has one event too many.
        PendingAdRevenueQueue.ReturnUnsentBatchToQueue();
        // Returning the batch makes 51 events, ids 0 to 50. Id 0 has to go, although id 50 was in
        // the queue before the others came back, so 1 to 50 remain in order.
        const int SecondOldestId = 1;
        Assert.Equal(Enumerable.Range(SecondOldestId, MaxQueuedRevenueEvents), StartSendingAndGetEventIds());
    }

    private static void QueueRevenueEvents(int count)
    {
        for (var id = 0; id < count; id++)
            QueueRevenueEvent(id);
    }

    private static void QueueRevenueEvent(int id) => PendingAdRevenueQueue.AddEvent(new() { event_id = $"{id}" });

    /// <summary>
    /// Takes the batch out of the queue as well as reading it, so a second call gives other events.
    /// The ids must be numeric, as QueueRevenueEvent makes them.
    /// </summary>
    private static List<int> StartSendingAndGetEventIds() =>
        [.. PendingAdRevenueQueue.TakeBatchToSend().Select(each => int.Parse(each.event_id))];

    /// <summary>
    /// A fixed digest for fixed input: a change in how body, time and key are combined or encoded
    /// gives another value and fails here.
    /// </summary>
    [Fact]
    public void TheSignatureIsTheHmacOfBodyAndTime()
    {
        // Calculated with openssl.
        Assert.Equal(
            "f8a9cdfd4d211749f3e4e505532d400bdc6c9e4e9eda010fe592347372ccd3b1",
            AdRevenueReporter.ComputeSignature("{}"u8.ToArray(), timestampMillis: 1, secretKey: "secret!")
        );
    }

    private static IEnumerable<string> GetRevenueEventIds(HttpRequest request) =>
        JObject.Parse(request.Body!)["events"]!.Select(paid => (string)paid["event_id"]!);

    /// <summary>
    /// Works after StartGame, which makes the network a FakeAdNetwork and shows an ad on it;
    /// RaiseAdEvent takes the kind and the unit from the last ad shown.
    /// </summary>
    private static void EarnAdRevenue() =>
        AdController.AdNetwork.TryCallPlugin(ads => ((FakeAdNetwork)ads).RaiseAdEvent(AdEventType.RevenuePaid, 0.02));

    private void StartGame(Func<HttpRequest, HttpResponse?> getServerResponse)
    {
        // The running game is closed first, because the address, the network factory and the
        // servers must be in place before Game.Start.
        Game.Close();
        AppSettings.SettingOverridesByName["AdRevenueAddress"] = RevenueServerUrl;
        var network = new FakeAdNetwork();
        network.ShowAd(new(AdKind.Rewarded, "test"));
        // The factory returns this one instance at each call, so the ad shown above is still in
        // its list when revenue is raised.
        PlatformServices.Current.AdNetworkFactory = () => network;
        var config = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = new JObject { ["Mediation"] = "admob" } }) };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [RemoteFeatures.MainSwitches.Key] = config } }.ToString())
        );
        Http.AddLocalServer(RevenueServerUrl, request =>
        {
            // Recorded before the answer is made, so requests that get an error or no answer count
            // too.
            _revenueRequests.Add(request);
            return getServerResponse(request);
        });
        Game.Start();
    }
}

using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class EventCollectorTests : IDisposable
{
    private const string CollectorUrl = "https://events.invalid";

    private readonly HeadlessEngine _bench = new();
    private readonly List<HttpRequest> _posts = [];
    private int _status = 202,
        _timeRequests;
    private bool _isServerFailing,
        _isServerTooSlow;
    private long _serverLeadMs;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void EventsAreSentInSignedBatchesAndCriticalEventsFirst()
    {
        StartCollector();
        for (var i = 0; i < 50; i++)
            EventCollectorService.LogEvent($"e{i}");
        EventCollectorService.LogEvent("paid", isCritical: true);
        _bench.RunFor(1);

        Assert.Equal([CollectorUrl + "/event/critical", CollectorUrl + "/event/batch"], _posts.Select(post => post.Url));
        var batch = JsonConvert.DeserializeObject<EventBatch>(_posts[1].Body!)!;
        Assert.Equal(50, batch.event_list.Count);
        Assert.Equal(
            EventServerRequests.CreateSignature("secret", "user", "app", "1", batch.batch_ts, _posts[1].Body!),
            _posts[1].Headers["Request-Signature"]
        );
        Assert.Equal("{}", Store.GetString("PendingBatches"));
    }

    [Theory]
    [InlineData(409, null, 1)]
    [InlineData(500, null, 6)]
    [InlineData(500, 1, 2)]
    public void ABatchThatFailsIsDeletedAfterItsLastAttempt(int status, int? limit, int attempts)
    {
        _status = status;
        StartCollector();
        EventCollectorService.UpdateBatchLimits(attemptCount: limit);
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        Assert.Equal(attempts, _posts.Count);
        Assert.Equal("{}", Store.GetString("PendingBatches"));
    }

    [Fact]
    public void ABatchThatTimesOutIsSentLater()
    {
        _isServerTooSlow = true;
        StartCollector();
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        _isServerTooSlow = false;
        _bench.RunFrames(300, secondsEach: 1);
        Assert.Equal("{}", Store.GetString("PendingBatches"));
        Assert.Single(_posts);
    }

    [Fact]
    public void AFailingServerGetsFewRequests()
    {
        _isServerFailing = true;
        StartCollector();
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        // In 1200 seconds the clock requests the time every five seconds. Other requests must be rare.
        Assert.InRange(_timeRequests, 195, 245);
        _isServerFailing = false;
        _bench.RunFrames(300, secondsEach: 1);
        Assert.Single(_posts);
    }

    [Fact]
    public void OfflineTheNewestBatchesAreKeptAndADamagedOneDoesNotBlockTheOthers()
    {
        Device.IsOnline = false;
        StartCollector();
        EventCollectorService.UpdateBatchLimits(batchSize: 1, batchCount: 1);
        for (var i = 0; i < 70; i++)
            EventCollectorService.LogEvent($"{i}");
        var stored = JObject.Parse(Store.GetString("PendingBatches")).Properties().Select(entry => entry.Name).ToList();
        Assert.Equal(5, stored.Count);

        Store.SetString(stored[0], "{ damaged");
        Device.IsOnline = true;
        StartCollector();
        // Four batches of ten events are left.
        Assert.Equal(40, _posts.Sum(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count));
        Assert.Contains("\"event_name\":\"69\"", string.Concat(_posts.Select(post => post.Body)));
        Assert.Equal("{}", Store.GetString("PendingBatches"));
    }

    [Fact]
    public void OfflineCriticalEventsAreCollectedInBatches()
    {
        Device.IsOnline = false;
        StartCollector();
        EventCollectorService.UpdateBatchLimits(criticalBatchSize: 1);
        for (var i = 0; i < 12; i++)
            EventCollectorService.LogEvent("paid", isCritical: true);
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal([10, 2], _posts.Select(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count));
    }

    [Fact]
    public void ParametersOfEventsAreAlwaysValidJson()
    {
        var text = CollectedEvent
            .Create("e", [new("k\"ey", "a\u0001\"b"), new("list", "[1,2]"), new("half", "{a:1}"), new("n", 0 / 0.0)])
            .ep;
        Assert.Equal("""{"k\"ey":"a\u0001\"b","list":[1,2],"half":"{a:1}","n":null}""", text);
        Assert.Equal(
            """{"n":5,"yes":True,"text":"5"}""",
            CollectedEvent.Create("e", [new("n", 5L), new("yes", Value: true), new("text", "5")]).ep
        );
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(-3600, true)]
    [InlineData(600, true)]
    public void AClockThatIsChangedBetweenOfflineSessionsIsDetectedAndIgnored(int shiftSeconds, bool isCheat)
    {
        Device.IsOnline = false;
        StartCollector();
        _bench.RunFor(5);
        var timeBefore = ConfigUtils.GetDeviceTimeMs();
        _bench.ShiftClock(shiftSeconds);
        StartCollector();
        Assert.Equal(isCheat, TimeCorrectionService.HasTimeCheat());
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - timeBefore, -2000, 3000);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(-3600, true)]
    [InlineData(3600, true)]
    public void AClockThatIsChangedWhileTheGameIsMinimizedIsDetectedAndIgnored(int shiftSeconds, bool isCheat)
    {
        Device.IsOnline = false;
        StartCollector();
        var (engine, timeBefore) = (Node.Root.GetComponentInChildren<ConfigSdkUpdater>()!, TimeCorrectionService.GetTimeMillis());
        engine.OnApplicationPause(paused: true);
        const int AwaySeconds = 600;
        Device.AdvanceVirtualTime(AwaySeconds);
        _bench.ShiftClock(shiftSeconds);
        engine.OnApplicationPause(paused: false);
        Assert.Equal(isCheat, TimeCorrectionService.HasTimeCheat());
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - timeBefore, (AwaySeconds - 1) * 1000, (AwaySeconds + 1) * 1000);
        EventCollectorService.LogEvent("e");
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal(isCheat, Assert.Single(_posts).Body!.Contains("time_cheat"));
    }

    [Fact]
    public void EventsAndPropertiesFromBeforeTheCollectorStartsAreSentToo()
    {
        StartCollector(beforeInit: () =>
        {
            EventCollectorService.LogEvent("early");
            EventCollectorService.SetUserProperty("level", "7");
        });
        EventCollectorService.SetCurrentScreen("home");
        EventCollectorService.SetCurrentScreen("board");
        EventCollectorService.LogEvent("late");
        EventCollectorService.UpdateBatchLimits(sendIntervalMillis: 1);
        _bench.RunFrames(25, secondsEach: 1);
        Assert.Empty(_posts);
        _bench.RunFrames(10, secondsEach: 1);
        var events = JsonConvert.DeserializeObject<EventBatch>(Assert.Single(_posts).Body!)!.event_list;
        Assert.Equal(["early", "late"], events.Select(collectedEvent => collectedEvent.event_name));
        Assert.Contains("\"level\":\"7\"", events[1].up);
        Assert.Equal(("home", "board"), (events[1].previous_screen, events[1].screen));
    }

    /// <summary>
    /// The last session ended 1000 seconds after the computer was started, when its clock showed 5000. The new session starts at the given
    /// uptime and clock. The time goes on from the last session if the server had confirmed that time, or if the clock did not run ahead.
    /// </summary>
    [Theory]
    [InlineData(true, 1100, 5100, 5100, 5100, true, false)]
    [InlineData(true, 1100, 4000, 5100, 5100, false, true)] // The clock was set back.
    [InlineData(true, 5000, 9500, 9000, 9000, false, true)] // The clock was set forward.
    [InlineData(true, 1100, 9000, 9000, 9000, false, false)] // The clock was set forward, or the computer was off in between.
    [InlineData(true, 100, 6000, 6000, 6000, false, false)]
    [InlineData(true, 100, 4000, 5100, 5100, false, true)]
    [InlineData(false, 1100, 5100, 5100, 5100, false, false)]
    [InlineData(false, 1100, 4000, 4000, 4000, false, true)]
    [InlineData(false, 5000, 9500, 9500, 9000, false, true)]
    [InlineData(false, 100, 4000, 4000, 5100, false, true)]
    public void TheTimeOfAnOfflineSessionFollowsFromTheLastSession(
        bool wasOnline,
        int uptime,
        int clock,
        int local,
        int calculated,
        bool isTrusted,
        bool isCheat
    )
    {
        var last = new SessionTimeData
        {
            uptime = 1000,
            localTime = 5000,
            calculatedTime = wasOnline ? 5000 : 4000,
            isSessionOnline = wasOnline,
        };
        Assert.Equal((local, calculated, isTrusted, isCheat), last.CalculateNextStartTime(uptime, clock, maxDrift: 30));
    }

    [Fact]
    public void TheServersTimeReplacesTheCalculatedTimeWhenTheServerIsReachable()
    {
        // The server's clock is 500 seconds ahead.
        (Device.IsOnline, _serverLeadMs) = (false, 500_000);
        StartCollector();
        Device.IsOnline = true;
        _bench.RunFor(6);
        Assert.InRange(TimeCorrectionService.GetSessionTimeData().sessionTimeCorrection, 498, 502);
        var device = ConfigUtils.GetDeviceTimeMs();
        Assert.InRange(TimeCorrectionService.GetCalculatedTimeMillis() - device, 498_000, 502_000);
        Assert.InRange(CollectedEvent.Create("e", []).ts * 1000 - device, 498_000, 502_000);
        Assert.InRange(TimeCorrectionService.ActiveHandler!.GetRemoteTimeMillis() - TimeCorrectionService.GetLocalTimeMillis(), -1, 1);
    }

    [Fact]
    public void OfflineBatchesGetTheServersTimeBeforeTheyAreSent()
    {
        // The player's clock is 500 seconds ahead.
        (Device.IsOnline, _serverLeadMs) = (false, -500_000);
        List<long> logged = [];
        for (var session = 0; session < 3; session++)
        {
            StartCollector();
            EventCollectorService.LogEvent("e");
            logged.Add(ConfigUtils.GetDeviceTimeMs());
            _bench.RunFor(3);
        }
        Device.IsOnline = true;
        StartCollector();
        var sent = _posts.ConvertAll(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.batch_ts);
        Assert.Equal(sent.Order(), sent);
        Assert.All(logged.Zip(sent), batch => Assert.InRange(batch.Second - batch.First, -510_000, -490_000));
        Assert.Equal(3, sent.Count);
    }

    [Fact]
    public void TheConfigDemoFetchesItsOwnFeaturesAndSendsItsEvents()
    {
        StartCollector();
        Settings.OverriddenValues["VeskDemoDomain"] = "https://demo.invalid";
        Http.AddLocalServer("https://demo.invalid", _ =>
            new(200, "{ features: { sdk_test_balance: { Rules: [{ Force: { Group: 'C' } }] } } }")
        );
        var demo = new Node("Demo").AddComponent<ConfigSdkDemo>();
        _bench.RunFor(1);
        demo.FetchAndActivateChangedFeatures();
        demo.LogCriticalEvent();
        _bench.RunFor(1);
        demo.GetFeatureValue();
        Assert.Contains(_bench.LogMessages, line => line.EndsWith("""BalanceFeature {"Group":"C"}"""));
        Assert.Contains("critical_event", Assert.Single(_posts).Body);
    }

    [Fact]
    public void ButtonsOfTheConfigDemoShowAndChangeTheBalanceGroup()
    {
        Settings.OverriddenValues["ServiceProfile"] = ConfigDemo.ProfileName;
        ViewFactory.Create("ConfigSdkDemo");
        _bench.RunFor(1);
        _bench.Tap("GetFeatureValue");
        _bench.Tap("FetchAndActivateFeatures");
        _bench.RunFor(1);
        _bench.Tap("GetFeatureValue");
        Assert.Equal(["A", "B"], _bench.LogMessages.Where(line => line.Contains("BalanceFeature {")).Select(line => line.Split('"')[3]));
    }

    private void StartCollector(Action? beforeInit = null)
    {
        Store.Flush();
        _bench.RestartProcess();
        Settings.OverriddenValues["VeskEventAddress"] = CollectorUrl;
        Http.AddLocalServer(CollectorUrl, request =>
        {
            if (request.Method == "GET")
                _timeRequests++;
            if (_isServerFailing)
                return new(500);
            if (request.Method == "GET")
                return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs() + _serverLeadMs}} }""");
            if (_isServerTooSlow)
                return null;
            _posts.Add(request);
            return new(_status, $$"""{ "status": {{_status}} }""");
        });
        new Node("Configuration").AddComponent<ConfigSdkUpdater>();
        beforeInit?.Invoke();
        EventCollectorService.Init("user", "app", "1", advertisingId: null, enabled: true, "secret");
        _bench.RunFor(1);
    }
}

using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class CollectorTests : IDisposable
{
    private const string Address = "https://events.invalid";

    private readonly HeadlessEngine _bench = new();
    private readonly List<HttpRequest> _posts = [];
    private int _status = 202,
        _questions;
    private bool _isInTrouble,
        _isTooSlow;
    private long _serverLeadMs;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void AFullBatchIsSentSignedAndCriticalEventsGoFirst()
    {
        Start();
        for (var i = 0; i < 50; i++)
            EventCollectorService.LogEvent($"e{i}");
        EventCollectorService.LogEvent("paid", isCritical: true);
        _bench.RunFor(1);

        Assert.Equal([Address + "/event/critical", Address + "/event/batch"], _posts.Select(post => post.Url));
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
    public void AFailedBatchIsTriedSomeTimesAndThenLeavesTheStore(int status, int? limit, int attempts)
    {
        _status = status;
        Start();
        EventCollectorService.UpdateBatchLimits(attemptCount: limit);
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        Assert.Equal((attempts, "{}"), (_posts.Count, Store.GetString("PendingBatches")));
    }

    [Fact]
    public void ALineThatIsTooSlowCostsNoReport()
    {
        _isTooSlow = true;
        Start();
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        _isTooSlow = false;
        _bench.RunFrames(300, secondsEach: 1);
        Assert.Equal("{}", Store.GetString("PendingBatches"));
        Assert.Single(_posts);
    }

    [Fact]
    public void AServerInTroubleIsLeftInPeace()
    {
        _isInTrouble = true;
        Start();
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        // The clock asks for the time every five seconds, and nobody else more than once in a while.
        Assert.InRange(_questions, 195, 245);
        _isInTrouble = false;
        _bench.RunFrames(300, secondsEach: 1);
        Assert.Single(_posts);
    }

    [Fact]
    public void OfflineTheNewestBatchesAreKeptAndAnUnreadableOneBlocksNothing()
    {
        Device.IsOnline = false;
        Start();
        EventCollectorService.UpdateBatchLimits(batchSize: 1, batchCount: 1);
        for (var i = 0; i < 70; i++)
            EventCollectorService.LogEvent($"{i}");
        var stored = JObject.Parse(Store.GetString("PendingBatches")).Properties().Select(entry => entry.Name).ToList();
        Assert.Equal(5, stored.Count);

        Store.SetString(stored[0], "{ damaged");
        Device.IsOnline = true;
        Start();
        Assert.Equal(40, _posts.Sum(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count));
        Assert.Contains("\"event_name\":\"69\"", string.Concat(_posts.Select(post => post.Body)));
        Assert.Equal("{}", Store.GetString("PendingBatches"));
    }

    [Fact]
    public void CriticalEventsGatherOnlyOffline()
    {
        Device.IsOnline = false;
        Start();
        EventCollectorService.UpdateBatchLimits(criticalBatchSize: 1);
        for (var i = 0; i < 12; i++)
            EventCollectorService.LogEvent("paid", isCritical: true);
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal([10, 2], _posts.Select(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count));
    }

    [Fact]
    public void ParametersAreAlwaysReadable()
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
    public void AClockSetBetweenOfflineSessionsIsNoticedAndIgnored(int shift, bool cheat)
    {
        Device.IsOnline = false;
        Start();
        _bench.RunFor(5);
        var honest = ConfigUtils.GetDeviceTimeMs();
        _bench.ShiftClock(shift);
        Start();
        Assert.Equal(cheat, TimeCorrectionService.HasTimeCheat());
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - honest, -2000, 3000);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(-3600, true)]
    [InlineData(3600, true)]
    public void AClockSetWhileTheWindowIsAwayIsNoticedAndIgnored(int shift, bool cheat)
    {
        Device.IsOnline = false;
        Start();
        var (engine, honest) = (Node.Root.GetComponentInChildren<ConfigSdkUpdater>()!, TimeCorrectionService.GetTimeMillis());
        engine.OnApplicationPause(paused: true);
        Device.AdvanceVirtualTime(600);
        _bench.ShiftClock(shift);
        engine.OnApplicationPause(paused: false);
        Assert.Equal(cheat, TimeCorrectionService.HasTimeCheat());
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - honest, 599_000, 601_000);
        EventCollectorService.LogEvent("e");
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal(cheat, Assert.Single(_posts).Body!.Contains("time_cheat"));
    }

    [Fact]
    public void WhatIsToldBeforeTheCollectorStandsIsNotLost()
    {
        Start(beforehand: () =>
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
        Assert.Equal(["early", "late"], events.Select(told => told.event_name));
        Assert.Contains("\"level\":\"7\"", events[1].up);
        Assert.Equal(("home", "board"), (events[1].previous_screen, events[1].screen));
    }

    /// <summary>
    /// The last session ended 1000 s after the machine's start, at 5000 by its clock. Where the server knew it, or the clock had not run ahead, that
    /// time counts.
    /// </summary>
    [Theory]
    [InlineData(true, 1100, 5100, 5100, 5100, true, false)]
    [InlineData(true, 1100, 4000, 5100, 5100, false, true)] // The clock was set back.
    [InlineData(true, 5000, 9500, 9000, 9000, false, true)] // It was set forward.
    [InlineData(true, 1100, 9000, 9000, 9000, false, false)] // Or the machine was off in between.
    [InlineData(true, 100, 6000, 6000, 6000, false, false)]
    [InlineData(true, 100, 4000, 5100, 5100, false, true)]
    [InlineData(false, 1100, 5100, 5100, 5100, false, false)]
    [InlineData(false, 1100, 4000, 4000, 4000, false, true)]
    [InlineData(false, 5000, 9500, 9500, 9000, false, true)]
    [InlineData(false, 100, 4000, 4000, 5100, false, true)]
    public void AnOfflineStartGoesOnFromTheLastSession(
        bool isKnown,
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
            calculatedTime = isKnown ? 5000 : 4000,
            isSessionOnline = isKnown,
        };
        Assert.Equal((local, calculated, isTrusted, isCheat), last.CalculateNextStartTime(uptime, clock, maxDrift: 30));
    }

    [Fact]
    public void TheServersTimeReplacesTheCalculatedOneWhenItCanBeReached()
    {
        (Device.IsOnline, _serverLeadMs) = (false, 500_000);
        Start();
        Device.IsOnline = true;
        _bench.RunFor(6);
        Assert.InRange(TimeCorrectionService.GetSessionTimeData().sessionTimeCorrection, 498, 502);
        var device = ConfigUtils.GetDeviceTimeMs();
        Assert.InRange(TimeCorrectionService.GetCalculatedTimeMillis() - device, 498_000, 502_000);
        Assert.InRange(CollectedEvent.Create("e", []).ts * 1000 - device, 498_000, 502_000);
        Assert.InRange(TimeCorrectionService.ActiveHandler!.GetRemoteTimeMillis() - TimeCorrectionService.GetLocalTimeMillis(), -1, 1);
    }

    [Fact]
    public void TheBatchesOfAllSessionsWhoseClockRanAheadAreMovedBackBeforeTheyAreSent()
    {
        (Device.IsOnline, _serverLeadMs) = (false, -500_000);
        List<long> logged = [];
        for (var session = 0; session < 3; session++)
        {
            Start();
            EventCollectorService.LogEvent("e");
            logged.Add(ConfigUtils.GetDeviceTimeMs());
            _bench.RunFor(3);
        }
        Device.IsOnline = true;
        Start();
        var sent = _posts.ConvertAll(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.batch_ts);
        Assert.Equal(sent.Order(), sent);
        Assert.All(logged.Zip(sent), batch => Assert.InRange(batch.Second - batch.First, -510_000, -490_000));
        Assert.Equal(3, sent.Count);
    }

    [Fact]
    public void TheDemoFetchesItsOwnFeaturesAndSendsItsEvents()
    {
        Start();
        Settings.Overrides["VeskDemoDomain"] = "https://demo.invalid";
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
    public void InItsWindowTheDemoTurnsItsGroupByPointer()
    {
        Settings.Overrides["ServiceProfile"] = ConfigDemo.ProfileName;
        Views.Create("ConfigSdkDemo");
        _bench.RunFor(1);
        _bench.Tap("GetFeatureValue");
        _bench.Tap("FetchAndActivateFeatures");
        _bench.RunFor(1);
        _bench.Tap("GetFeatureValue");
        Assert.Equal(["A", "B"], _bench.LogMessages.Where(line => line.Contains("BalanceFeature {")).Select(line => line.Split('"')[3]));
    }

    private void Start(Action? beforehand = null)
    {
        Store.Flush();
        _bench.RestartProcess();
        Settings.Overrides["VeskEventAddress"] = Address;
        Http.AddLocalServer(Address, request =>
        {
            if (request.Method == "GET")
                _questions++;
            if (_isInTrouble)
                return new(500);
            if (request.Method == "GET")
                return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs() + _serverLeadMs}} }""");
            if (_isTooSlow)
                return null;
            _posts.Add(request);
            return new(_status, $$"""{ "status": {{_status}} }""");
        });
        new Node("Configuration").AddComponent<ConfigSdkUpdater>();
        beforehand?.Invoke();
        EventCollectorService.Init("user", "app", "1", advertisingId: null, enabled: true, "secret");
        _bench.RunFor(1);
    }
}

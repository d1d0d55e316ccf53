/*
 * Runs the event collector, its time correction and the config demo against a local server, with a
 * simulated device and clock. StartCollector begins a new session and registers the server, which
 * answers time requests (GET) and records event batches (POST) in _posts. The fields for status,
 * failure, slowness and clock lead steer the answers, and are read at each request, so a test can
 * change them while a session runs. Unsent batches are kept in Store under "PendingBatches" and
 * survive a new StartCollector. The tests of SessionTimeData need no session and check the
 * calculation directly.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class EventCollectorTests : IDisposable
{
    private const string CollectorUrl = "https://events.invalid";
    private const int OneHour = 3600,
        TenMinutes = 600;

    private readonly HeadlessEngine _bench = new();
    private readonly List<HttpRequest> _posts = [];
    /// <summary>
    /// The status answers event batches only; time requests get 200 unless the server fails. The
    /// counter also includes time requests that fail.
    /// </summary>
    private int _status = 202,
        _timeRequests;
    /// <summary>
    /// A failing server answers all requests with 500. A slow one leaves just the event batches
    /// without an answer. In both cases the batch is not added to _posts.
    /// </summary>
    private bool _isServerFailing,
        _isServerTooSlow;
    /// <summary>
    /// The server's clock minus the device's clock. It is negative if the player's clock is ahead.
    /// </summary>
    private long _serverLeadMs;

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void CriticalEventsAreSentBeforeTheOthers()
    {
        StartCollector();
        FillBatch();
        // Logged last but expected first, so the order of the posts shows the priority.
        EventCollectorService.LogEvent("paid", isCritical: true);
        _bench.RunFor(1);

        Assert.Equal([CollectorUrl + "/event/critical", CollectorUrl + "/event/batch"], _posts.Select(post => post.Url));
    }

    [Fact]
    public void EventsAreSentTogetherInASignedBatch()
    {
        StartCollector();
        FillBatch();
        _bench.RunFor(1);

        var post = Assert.Single(_posts);
        var batch = JsonConvert.DeserializeObject<EventBatch>(post.Body!)!;
        Assert.Equal(EventsInFullBatch, batch.event_list.Count);
        // The signature is calculated again from the values that StartCollector passes to Init, so
        // both places must change together.
        Assert.Equal(
            EventServerRequests.CreateSignature("secret", "user", "app", "1", batch.batch_ts, post.Body!),
            post.Headers["Request-Signature"]
        );
        AssertNoBatchIsPending();
    }

    /// <summary>
    /// Must equal the collector's default batch size. With fewer events, the batch would wait for
    /// the send interval, which is longer than the one second that the tests run.
    /// </summary>
    private const int EventsInFullBatch = 50;

    /// <summary>A full batch is sent without a delay.</summary>
    private static void FillBatch()
    {
        for (var i = 0; i < EventsInFullBatch; i++)
            EventCollectorService.LogEvent($"e{i}");
    }

    [Fact]
    public void ABatchThatTheServerRefusesIsSentOnlyOnce()
    {
        const int Conflict = 409;
        // Unlike a server error, a refusal such as 409 leads to no retry, and the batch is deleted
        // at once.
        LogEventWithAnswer(Conflict, configuredRetries: null);
        Assert.Single(_posts);
        AssertNoBatchIsPending();
    }

    [Theory]
    [InlineData(null, 5)]
    [InlineData(1, 1)]
    public void ABatchIsDeletedWhenAllRetriesEndInAServerError(int? configuredRetries, int expectedRetries)
    {
        const int InternalServerError = 500;
        LogEventWithAnswer(InternalServerError, configuredRetries);
        // The first attempt is not a retry: the default of 5 retries gives 6 posts, and a
        // configured 1 gives 2.
        Assert.Equal(1 + expectedRetries, _posts.Count);
        AssertNoBatchIsPending();
    }

    /// <summary>Logs an event, and waits so long that all retries are over.</summary>
    private void LogEventWithAnswer(int status, int? configuredRetries)
    {
        _status = status;
        StartCollector();
        // Null leaves the default number of retries in place.
        EventCollectorService.UpdateBatchLimits(attemptCount: configuredRetries);
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
    }

    /// <summary>
    /// The entry is a JSON object with one member per waiting batch, so an empty object means that
    /// each was sent or given up.
    /// </summary>
    private static void AssertNoBatchIsPending() => Assert.Equal("{}", Store.GetString("PendingBatches"));

    [Fact]
    public void ABatchThatTimesOutIsSentLater()
    {
        // Attempts without an answer are not recorded, so the single post at the end is the one
        // made after the server recovered.
        _isServerTooSlow = true;
        StartCollector();
        EventCollectorService.LogEvent("e");
        _bench.RunFrames(1200, secondsEach: 1);
        _isServerTooSlow = false;
        _bench.RunFrames(300, secondsEach: 1);
        AssertNoBatchIsPending();
        Assert.Single(_posts);
    }

    [Fact]
    public void AFailingServerGetsFewRequestsAndTheEventsWhenItWorksAgain()
    {
        // Here the time requests fail as well, and the batch outlives the failure. When only the
        // batches get a 500, it is deleted after the last retry.
        _isServerFailing = true;
        StartCollector();
        EventCollectorService.LogEvent("e");
        const int SecondsOfFailure = 1200,
            SecondsBetweenTimeRequests = 5;
        _bench.RunFrames(SecondsOfFailure, secondsEach: 1);
        // 1200 / 5 = 240 requests, so between 195 and 245 are accepted.
        const int UsualTimeRequests = SecondsOfFailure / SecondsBetweenTimeRequests;
        Assert.InRange(_timeRequests, UsualTimeRequests - 45, UsualTimeRequests + 5);

        _isServerFailing = false;
        _bench.RunFrames(300, secondsEach: 1);
        Assert.Single(_posts);
    }

    [Fact]
    public void OnlyTheNewestBatchesAreKeptOffline()
    {
        // 70 events fill 7 batches of 10. The 5 newest stay, with the events 20 to 69.
        LogMoreEventsThanAreKeptOffline();
        Assert.Equal(MaxBatches, GetPendingBatchNames().Count);

        Device.IsOnline = true;
        StartCollector();
        Assert.Contains($"\"event_name\":\"{LastEvent}\"", string.Concat(_posts.Select(post => post.Body)));
        AssertNoBatchIsPending();
    }

    [Fact]
    public void ADamagedBatchDoesNotBlockTheOthers()
    {
        LogMoreEventsThanAreKeptOffline();
        // The pending list holds only names. The content of a batch has its own entry in Store
        // under that name, and this one is made unreadable.
        Store.SetString(GetPendingBatchNames()[0], "{ damaged");

        Device.IsOnline = true;
        StartCollector();
        // Four of the five batches arrive, which makes 40 events. The damaged one must also leave
        // the pending list, or it would be tried again.
        Assert.Equal(
            (MaxBatches - 1) * EventsPerBatch,
            _posts.Sum(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count)
        );
        Assert.Contains($"\"event_name\":\"{LastEvent}\"", string.Concat(_posts.Select(post => post.Body)));
        AssertNoBatchIsPending();
    }

    /// <summary>The lowest limits that the collector accepts.</summary>
    private const int MaxBatches = 5,
        EventsPerBatch = 10;
    /// <summary>
    /// Counting starts at 0, so this makes 70 events, more than the 5 * 10 that are kept. It must
    /// stay the last number of a full batch.
    /// </summary>
    private const int LastEvent = 69;

    private void LogMoreEventsThanAreKeptOffline()
    {
        Device.IsOnline = false;
        StartCollector();
        // Both values are below the minimum, so the collector uses 10 events and 5 batches
        // instead. The call follows StartCollector, because that restarts the process.
        EventCollectorService.UpdateBatchLimits(batchSize: 1, batchCount: 1);
        for (var i = 0; i <= LastEvent; i++)
            EventCollectorService.LogEvent($"{i}");
    }

    private static List<string> GetPendingBatchNames() =>
        [.. JObject.Parse(Store.GetString("PendingBatches")).Properties().Select(entry => entry.Name)];

    [Fact]
    public void OfflineCriticalEventsAreCollectedInBatches()
    {
        Device.IsOnline = false;
        StartCollector();
        // The 1 is raised to the minimum of 10, so 12 events make one batch of 10 and one of 2.
        EventCollectorService.UpdateBatchLimits(criticalBatchSize: 1);
        for (var i = 0; i < EventsPerBatch + 2; i++)
            EventCollectorService.LogEvent("paid", isCritical: true);
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal([EventsPerBatch, 2], _posts.Select(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.event_list.Count));
    }

    [Fact]
    public void SpecialCharactersInParametersAreEscaped() =>
        Assert.Equal("""{"k\"ey":"a\u0001\"b"}""", FormatParameters(("k\"ey", "a\u0001\"b")));

    /// <summary>
    /// "[1,2]" is inserted as it is. "{a:1}" looks like JSON, but its key has no quotes, so it
    /// stays a text.
    /// </summary>
    [Fact]
    public void AParameterThatIsJsonIsNotQuotedUnlessItIsInvalid() =>
        Assert.Equal("""{"list":[1,2],"half":"{a:1}"}""", FormatParameters(("list", "[1,2]"), ("half", "{a:1}")));

    /// <summary>
    /// JSON has no form for NaN.
    /// </summary>
    [Fact]
    public void AParameterThatIsNotANumberBecomesNull() => Assert.Equal("""{"n":null}""", FormatParameters(("n", double.NaN)));

    /// <summary>The service expects booleans with a capital letter.</summary>
    [Fact]
    public void NumbersAndBooleansInParametersAreNotQuotedButTextsAre() =>
        Assert.Equal("""{"n":5,"yes":True,"text":"5"}""", FormatParameters(("n", 5L), ("yes", true), ("text", "5")));

    /// <summary>
    /// Returns the parameters as the event stores them, which is text and not a parsed object, so
    /// the tests can compare quotes and escapes exactly.
    /// </summary>
    private static string FormatParameters(params (string Key, object Value)[] parameters) =>
        CollectedEvent.Create("e", [.. parameters.Select(parameter => new CollectedParam(parameter.Key, parameter.Value))]).ep;

    [Theory]
    [InlineData(0, false)]
    [InlineData(-OneHour, true)]
    [InlineData(TenMinutes, true)]
    public void AClockThatIsChangedBetweenOfflineSessionsIsDetectedAndIgnored(int shiftSeconds, bool isCheat)
    {
        Device.IsOnline = false;
        StartCollector();
        _bench.RunFor(5);
        // Read before the shift, so the corrected time can be compared with a clock that nobody
        // changed.
        var timeBefore = ConfigUtils.GetDeviceTimeMs();
        _bench.ShiftClock(shiftSeconds);
        StartCollector();
        Assert.Equal(isCheat, TimeCorrectionService.HasTimeCheat());
        // The second start takes about a second, so the difference stays near 1000 ms even if the
        // clock moved by an hour.
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - timeBefore, -2000, 3000);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(-OneHour, true)]
    [InlineData(OneHour, true)]
    public void AClockThatIsChangedWhileTheGameIsMinimizedIsDetectedAndIgnored(int shiftSeconds, bool isCheat)
    {
        Device.IsOnline = false;
        StartCollector();
        var (engine, timeBefore) = (Node.Root.GetComponentInChildren<ConfigSdkUpdater>()!, TimeCorrectionService.GetTimeMillis());
        engine.OnApplicationPause(paused: true);
        const int AwaySeconds = 600;
        // Real time passes first, and the shift is added on top. The collector has to tell the two
        // apart when the game resumes.
        Device.AdvanceVirtualTime(AwaySeconds);
        _bench.ShiftClock(shiftSeconds);
        engine.OnApplicationPause(paused: false);
        Assert.Equal(isCheat, TimeCorrectionService.HasTimeCheat());
        // 600 seconds away must count as 599 to 601, whatever the clock says.
        Assert.InRange(TimeCorrectionService.GetTimeMillis() - timeBefore, (AwaySeconds - 1) * 1000, (AwaySeconds + 1) * 1000);
        // The next event reports the cheat.
        EventCollectorService.LogEvent("e");
        Device.IsOnline = true;
        _bench.RunFrames(140, secondsEach: 1);
        Assert.Equal(isCheat, Assert.Single(_posts).Body!.Contains("time_cheat"));
    }

    [Fact]
    public void EventsAndPropertiesFromBeforeTheCollectorStartsAreSentToo()
    {
        // The callback runs after the updater exists but before Init, so the collector has to hold
        // the event and the property back.
        StartCollector(beforeInit: () =>
        {
            EventCollectorService.LogEvent("early");
            EventCollectorService.SetUserProperty("level", "7");
        });
        EventCollectorService.LogEvent("late");

        var events = GetEventsOfNextBatch();
        Assert.Equal(["early", "late"], events.Select(collectedEvent => collectedEvent.event_name));
        // The property was set after the early event, so the late one is checked.
        Assert.Contains("\"level\":\"7\"", events[1].up);
    }

    [Fact]
    public void AnEventNamesTheCurrentAndThePreviousScreen()
    {
        StartCollector();
        EventCollectorService.SetCurrentScreen("home");
        EventCollectorService.SetCurrentScreen("board");
        EventCollectorService.LogEvent("e");

        var collectedEvent = Assert.Single(GetEventsOfNextBatch());
        Assert.Equal("home", collectedEvent.previous_screen);
        Assert.Equal("board", collectedEvent.screen);
    }

    [Fact]
    public void EventsAreSentAtMostEveryThirtySeconds()
    {
        StartCollector(beforeInit: () => EventCollectorService.LogEvent("e"));
        // An interval of 1 ms is raised to 30 seconds. With the second that StartCollector runs,
        // 26 seconds have passed at the first check and 36 at the second.
        EventCollectorService.UpdateBatchLimits(sendIntervalMillis: 1);
        _bench.RunFrames(25, secondsEach: 1);
        Assert.Empty(_posts);
        _bench.RunFrames(10, secondsEach: 1);
        Assert.Single(_posts);
    }

    private List<CollectedEvent> GetEventsOfNextBatch()
    {
        // A batch that is not full waits for its interval, and 140 seconds are enough for that.
        // Exactly one post is allowed, so all events must have travelled together.
        _bench.RunFrames(140, secondsEach: 1);
        return [.. JsonConvert.DeserializeObject<EventBatch>(Assert.Single(_posts).Body!)!.event_list];
    }

    /// <summary>The end of the last session: the seconds since the start of the computer, and the time on its clock.</summary>
    private const int LastUptime = 1000,
        LastClock = 5000;

    /// <summary>
    /// Uptime and clock both advanced by 100 seconds, so nothing points to a change.
    /// </summary>
    [Fact]
    public void TheClockIsTrustedIfItWasNotChangedSinceAnOnlineSession() =>
        AssertNextStartTime(
            wasOnline: true,
            (LastUptime + 100, LastClock + 100),
            local: LastClock + 100,
            calculated: LastClock + 100,
            isTrusted: true,
            isCheat: false
        );

    /// <summary>
    /// In the second case 4000 seconds of uptime passed but 4500 on the clock. A restart cannot
    /// explain it, because an uptime of 5000 does not fit into 4500 seconds. The time continues at
    /// 5000 + 4000 = 9000.
    /// </summary>
    [Theory]
    // The clock was set back.
    [InlineData(LastUptime + 100, LastClock - 1000, LastClock + 100)]
    // The clock was set forward by 500 seconds.
    [InlineData(LastUptime + 4000, LastClock + 4500, LastClock + 4000)]
    // The computer was started again 100 seconds ago, and the clock was set back.
    [InlineData(100, LastClock - 1000, LastClock + 100)]
    public void IfTheClockWasChangedTheTimeContinuesFromTheLastOnlineSession(int uptime, int clock, int expectedTime) =>
        AssertNextStartTime(wasOnline: true, (uptime, clock), expectedTime, expectedTime, isTrusted: false, isCheat: true);

    /// <summary>
    /// An uptime of 1100 also fits a computer that was restarted within the 4000 seconds that the
    /// clock advanced, so the clock may be right. It is used, but not trusted.
    /// </summary>
    [Theory]
    [InlineData(LastUptime + 100, LastClock + 4000)]
    [InlineData(100, LastClock + 1000)]
    public void AClockAheadIsNoCheatIfTheComputerMayHaveBeenOffMeanwhile(int uptime, int clock) =>
        AssertNextStartTime(wasOnline: true, (uptime, clock), local: clock, calculated: clock, isTrusted: false, isCheat: false);

    /// <summary>
    /// The same numbers as after an online session, but no server confirmed the earlier clock. The
    /// calculated time follows the clock to 5100 instead of continuing from the stored 4000.
    /// </summary>
    [Fact]
    public void TheClockIsNotTrustedAfterAnOfflineSession() =>
        AssertNextStartTime(
            wasOnline: false,
            (LastUptime + 100, LastClock + 100),
            local: LastClock + 100,
            calculated: LastClock + 100,
            isTrusted: false,
            isCheat: false
        );

    /// <summary>
    /// The local time stays at the changed clock here, whereas after an online session it is
    /// corrected too. In the second case the clock shows 9500, but the calculated time is 9000.
    /// </summary>
    [Theory]
    [InlineData(LastUptime + 100, LastClock - 1000, LastClock - 1000)]
    [InlineData(LastUptime + 4000, LastClock + 4500, LastClock + 4000)]
    [InlineData(100, LastClock - 1000, LastClock + 100)]
    public void AChangedClockIsDetectedAfterAnOfflineSessionToo(int uptime, int clock, int calculatedTime) =>
        AssertNextStartTime(wasOnline: false, (uptime, clock), local: clock, calculatedTime, isTrusted: false, isCheat: true);

    /// <param name="start">The uptime and the time on the clock when the next session starts.</param>
    /// <param name="local">The expected local time.</param>
    /// <param name="calculated">The expected calculated time, which is the server's time as far as it is known.</param>
    private static void AssertNextStartTime(
        bool wasOnline,
        (int Uptime, int Clock) start,
        int local,
        int calculated,
        bool isTrusted,
        bool isCheat
    )
    {
        // After an offline session the calculated time differs from the local time by 1000
        // seconds, so a result that is based on the wrong one of them is noticed.
        var last = new SessionTimeData
        {
            uptime = LastUptime,
            localTime = LastClock,
            calculatedTime = wasOnline ? LastClock : LastClock - 1000,
            isSessionOnline = wasOnline,
        };
        // Compares all four results at once. Uptime and clock may differ by up to 30 seconds, far
        // less than the shifts in the tests.
        Assert.Equal((local, calculated, isTrusted, isCheat), last.CalculateNextStartTime(start.Uptime, start.Clock, maxDrift: 30));
    }

    [Fact]
    public void TheServersTimeReplacesTheDevicesTimeWhenTheServerIsReachable()
    {
        const int ServerLeadSeconds = 500,
            Tolerance = 2;
        (Device.IsOnline, _serverLeadMs) = (false, ServerLeadSeconds * 1000);
        // Starts offline, so the session begins with the device's time and has to change over
        // while it runs.
        StartCollector();
        Device.IsOnline = true;
        // Time requests are 5 seconds apart, so 6 seconds include one that reaches the server.
        _bench.RunFor(6);

        Assert.InRange(
            TimeCorrectionService.GetSessionTimeData().sessionTimeCorrection,
            ServerLeadSeconds - Tolerance,
            ServerLeadSeconds + Tolerance
        );
        AssertIsServerTime(TimeCorrectionService.GetCalculatedTimeMillis());
        // Events get this time as well.
        AssertIsServerTime(CollectedEvent.Create("e", []).ts * 1000);
        // Once the server's time is known, the local time must agree with it to the millisecond.
        Assert.InRange(TimeCorrectionService.ActiveHandler!.GetRemoteTimeMillis() - TimeCorrectionService.GetLocalTimeMillis(), -1, 1);

        static void AssertIsServerTime(double milliseconds)
        {
            var leadMs = milliseconds - ConfigUtils.GetDeviceTimeMs();
            Assert.InRange(leadMs, (ServerLeadSeconds - Tolerance) * 1000, (ServerLeadSeconds + Tolerance) * 1000);
        }
    }

    [Fact]
    public void OfflineBatchesGetTheServersTimeBeforeTheyAreSent()
    {
        const int PlayerLeadMs = 500_000,
            ToleranceMs = 10_000,
            Sessions = 3;
        (Device.IsOnline, _serverLeadMs) = (false, -PlayerLeadMs);
        List<long> timesOnPlayersClock = [];
        for (var session = 0; session < Sessions; session++)
        {
            // Each start flushes Store and restarts the process, so the batch of the previous
            // session waits there as a separate one.
            StartCollector();
            EventCollectorService.LogEvent("e");
            timesOnPlayersClock.Add(ConfigUtils.GetDeviceTimeMs());
            _bench.RunFor(3);
        }
        Device.IsOnline = true;
        StartCollector();

        var sentTimes = _posts.ConvertAll(post => JsonConvert.DeserializeObject<EventBatch>(post.Body!)!.batch_ts);
        Assert.Equal(Sessions, sentTimes.Count);
        Assert.Equal(sentTimes.Order(), sentTimes);
        // The n-th clock time belongs to the n-th post, which holds because the number and the
        // order were checked above. The player's clock is 500 seconds ahead, so 490 to 510 seconds
        // must have been taken off.
        Assert.All(timesOnPlayersClock.Zip(sentTimes), batch =>
        {
            var (playersTime, sentTime) = batch;
            Assert.InRange(playersTime - sentTime, PlayerLeadMs - ToleranceMs, PlayerLeadMs + ToleranceMs);
        });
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
        // The answer to the fetch needs time to arrive. Without this step the value would be read
        // too early.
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
        // The first tap shows the group before the fetch, the second the one after it. Splitting
        // {"Group":"A"} at the quotes leaves the group at index 3.
        Assert.Equal(["A", "B"], _bench.LogMessages.Where(line => line.Contains("BalanceFeature {")).Select(line => line.Split('"')[3]));
    }

    private void StartCollector(Action? beforeInit = null)
    {
        // Saves pending batches before the restart, so that the next session finds them.
        Store.Flush();
        _bench.RestartProcess();
        Settings.OverriddenValues["VeskEventAddress"] = CollectorUrl;
        // The order of the checks matters: time requests are counted even if the server fails, and
        // a slow server still tells the time. Batches are recorded whatever _status is, so refused
        // attempts count as posts.
        Http.AddLocalServer(CollectorUrl, request =>
        {
            if (request.Method == "GET")
                _timeRequests++;
            if (_isServerFailing)
                return new(500);
            if (request.Method == "GET")
                return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs() + _serverLeadMs}} }""");
            // No answer at all, which the collector sees as a timeout.
            if (_isServerTooSlow)
                return null;
            _posts.Add(request);
            return new(_status, $$"""{ "status": {{_status}} }""");
        });
        new Node("Configuration").AddComponent<ConfigSdkUpdater>();
        beforeInit?.Invoke();
        EventCollectorService.Init("user", "app", "1", advertisingId: null, enabled: true, "secret");
        // Gives the new session a second for its first requests. Batches left from earlier
        // sessions are sent in this time if the device is online.
        _bench.RunFor(1);
    }
}

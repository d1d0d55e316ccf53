/*
 * Tests how analytics events are batched, signed, stored and sent, and how the time of a session
 * is corrected when the device's clock is wrong. StartCollector simulates a new process and sets
 * up a local server, whose answers depend on the fields of the class and which records the batches
 * it receives. Tests log events, let virtual time pass and examine these requests or the batches
 * pending in KeyValueStore. Stored values outlive StartCollector, so a second call acts as the
 * next session of the same player. The rules for clocks across sessions are also tested directly
 * on SessionTimesOnAllClocks.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>
/// xUnit creates a new instance for each test case, so the game, the counters and the recorded
/// requests are not shared between tests.
/// </summary>
public sealed class AnalyticsEventCollectorTests : IDisposable
{
    /// <summary>
    /// The top-level domain "invalid" is reserved and never resolves, so only the local server can
    /// answer.
    /// </summary>
    private const string CollectorUrl = "https://events.invalid";
    private const int OneHourInSeconds = 3600,
        TenMinutesInSeconds = 600;

    private readonly HeadlessGame _game = new();
    /// <summary>
    /// Holds the batches that were answered with _batchResponseHttpStatus, even if that status is
    /// an error. Requests that time out or meet a failing server are not added.
    /// </summary>
    private readonly List<HttpRequest> _batchRequests = [];
    /// <summary>
    /// The request count includes the requests for the server's time and those that fail, so the
    /// difference between the two counters is the number of attempts to send a batch.
    /// </summary>
    private int _batchResponseHttpStatus = 202,
        _requestCount,
        _serverTimeRequestCount;
    /// <summary>
    /// A failing server answers every request with status 500, but a slow one still tells its time
    /// and only leaves batches unanswered.
    /// </summary>
    private bool _isServerFailing,
        _isServerTooSlow;
    /// <summary>
    /// Added to the device's time in the server's answer, so a positive value means that the server
    /// is ahead.
    /// </summary>
    private long _serverTimeOffsetMs;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void CriticalEventsAreSentBeforeTheOthers()
    {
        StartCollector();
        // Both a full batch and a critical event are sent without a delay.
        LogFullBatchOfEvents();
        // Logged last but expected first, so the order of the requests proves the priority.
        AnalyticsEventCollector.LogEvent("paid", isCritical: true);
        _game.RunFor(1);

        Assert.Equal([CollectorUrl + "/event/critical", CollectorUrl + "/event/batch"], _batchRequests.Select(post => post.Url));
    }

    [Fact]
    public void EventsAreSentTogetherInASignedBatch()
    {
        StartCollector();
        LogFullBatchOfEvents();
        _game.RunFor(1);

        var post = Assert.Single(_batchRequests);
        var batch = JsonConvert.DeserializeObject<AnalyticsEventBatch>(post.Body!)!;
        Assert.Equal(MaxEventsPerOnlineBatch, batch.event_list.Count);
        // The signature covers the batch's own timestamp and the body exactly as it was sent, so
        // the test takes both from the request. The other values must equal those that
        // StartCollector passes to the collector.
        Assert.Equal(
            AnalyticsServerRequests.CreateSignature("secret", "user", "app", "1", batch.batch_ts, post.Body!),
            post.Headers["Request-Signature"]
        );
        AssertNoBatchIsPending();
    }

    /// <summary>
    /// Must match the collector's own limit. With fewer events the batch would wait for the send
    /// interval, and the tests that run for one second would see no request.
    /// </summary>
    private const int MaxEventsPerOnlineBatch = 50;

    private static void LogFullBatchOfEvents()
    {
        for (var i = 0; i < MaxEventsPerOnlineBatch; i++)
            AnalyticsEventCollector.LogEvent($"e{i}");
    }

    [Fact]
    public void ABatchThatTheServerRefusesIsSentOnlyOnce()
    {
        const int Conflict = 409;
        // The status 409 blames the request, so sending it again would not help. The 20 minutes
        // that pass would be long enough for retries to show up.
        LogEventAndWaitForRetries(Conflict, configuredRetries: null);
        Assert.Single(_batchRequests);
        AssertNoBatchIsPending();
    }

    [Theory]
    [InlineData(null, DefaultRetryCount)]
    [InlineData(1, 1)]
    public void ABatchIsDeletedWhenAllRetriesEndInAServerError(int? configuredRetries, int expectedRetries)
    {
        const int InternalServerError = 500;
        LogEventAndWaitForRetries(InternalServerError, configuredRetries);
        // The limit counts only the repetitions and not the first attempt: the default of 5 leads
        // to 6 requests, and a configured 1 to 2.
        Assert.Equal(1 + expectedRetries, _batchRequests.Count);
        AssertNoBatchIsPending();
    }

    private const int DefaultRetryCount = 5;

    private void LogEventAndWaitForRetries(int httpStatus, int? configuredRetries)
    {
        _batchResponseHttpStatus = httpStatus;
        StartCollector();
        // Null keeps the collector's default limit.
        AnalyticsEventCollector.UpdateBatchLimits(maxSendAttempts: configuredRetries);
        AnalyticsEventCollector.LogEvent("e");
        RunForMinutes(20);
    }

    /// <summary>
    /// The entry is a JSON object with one property per stored batch, so "{}" means that none is
    /// left.
    /// </summary>
    private static void AssertNoBatchIsPending() => Assert.Equal("{}", KeyValueStore.GetString("PendingBatches"));

    [Fact]
    public void ABatchThatTimesOutIsSentLater()
    {
        _isServerTooSlow = true;
        StartCollector();
        AnalyticsEventCollector.LogEvent("e");
        // Twenty minutes are enough to use up all retries after server errors. That the batch is
        // still sent afterwards shows that timeouts do not lead to its deletion.
        RunForMinutes(20);
        _isServerTooSlow = false;
        RunForMinutes(5);
        AssertNoBatchIsPending();
        // The list does not contain the requests that timed out.
        Assert.Single(_batchRequests);
    }

    /// <summary>
    /// Much longer than the thirty seconds between two batches, so several batches can follow each
    /// other.
    /// </summary>
    private void WaitUntilBatchesAreSent() => _game.RunFrames(140, secondsPerFrame: 1);

    private void RunForMinutes(int minutes) => _game.RunFrames(60 * minutes, secondsPerFrame: 1);

    [Fact]
    public void WhileTheServerFailsOnlyItsTimeIsRequestedAndEventsWaitUntilItWorksAgain()
    {
        const int MinutesOfFailure = 20,
            SecondsBetweenTimeRequests = 5,
            MaxSecondsPerRequest = 1,
            Tolerance = 5;
        _isServerFailing = true;
        StartCollector();
        AnalyticsEventCollector.LogEvent("e");
        RunForMinutes(MinutesOfFailure);
        // A request is due every 5 seconds and may itself take up to 1 second. In 1200 seconds
        // this gives between 1200 / 6 = 200 and 1200 / 5 = 240 requests, or 195 to 245 with the
        // tolerance.
        Assert.InRange(
            _serverTimeRequestCount,
            MinutesOfFailure * 60 / (SecondsBetweenTimeRequests + MaxSecondsPerRequest) - Tolerance,
            MinutesOfFailure * 60 / SecondsBetweenTimeRequests + Tolerance
        );
        // Equal counters mean that no batch was even attempted while the server's time could not
        // be fetched.
        Assert.Equal(_serverTimeRequestCount, _requestCount);

        _isServerFailing = false;
        RunForMinutes(5);
        Assert.Single(_batchRequests);
    }

    [Fact]
    public void OnlyTheNewestBatchesAreKeptOffline()
    {
        LogMoreOfflineEventsThanAreSaved();
        // The 70 events fill seven batches of 10, of which only five may be kept.
        Assert.Equal(MaxOfflineBatches, GetPendingBatchNames().Count);

        Device.IsOnline = true;
        StartCollector();
        // The last event must be among those sent, which shows that the oldest batches were
        // dropped and not the newest.
        Assert.Contains($"\"event_name\":\"{LastOfflineEventNumber}\"", string.Concat(_batchRequests.Select(post => post.Body)));
        AssertNoBatchIsPending();
    }

    [Fact]
    public void ADamagedBatchDoesNotBlockTheOthers()
    {
        LogMoreOfflineEventsThanAreSaved();
        // Overwrites the content of one batch but leaves its name in the list, so the collector
        // still tries to load it.
        KeyValueStore.SetString(GetPendingBatchNames()[0], "{ damaged");

        Device.IsOnline = true;
        StartCollector();
        // Four of the five batches can be read, so 40 events arrive.
        Assert.Equal(
            (MaxOfflineBatches - 1) * MaxEventsPerOfflineBatch,
            _batchRequests.Sum(post => JsonConvert.DeserializeObject<AnalyticsEventBatch>(post.Body!)!.event_list.Count)
        );
        Assert.Contains($"\"event_name\":\"{LastOfflineEventNumber}\"", string.Concat(_batchRequests.Select(post => post.Body)));
        AssertNoBatchIsPending();
    }

    /// <summary>The lowest limits that the collector accepts.</summary>
    private const int MaxOfflineBatches = 5,
        MaxEventsPerOfflineBatch = 10;
    /// <summary>
    /// Counting starts at 0, so 70 events are logged.
    /// </summary>
    private const int LastOfflineEventNumber = 69;

    private void LogMoreOfflineEventsThanAreSaved()
    {
        // Must precede StartCollector, or events could be sent before they pile up.
        Device.IsOnline = false;
        StartCollector();
        // Both values are below the minimum, so the collector raises them to 10 events per batch
        // and 5 batches.
        AnalyticsEventCollector.UpdateBatchLimits(maxEventsPerBatch: 1, maxSavedBatchCount: 1);
        for (var i = 0; i <= LastOfflineEventNumber; i++)
            AnalyticsEventCollector.LogEvent($"{i}");
    }

    /// <summary>
    /// The property names of the list are also the keys under which the batches themselves are
    /// stored.
    /// </summary>
    private static List<string> GetPendingBatchNames() =>
        [.. JObject.Parse(KeyValueStore.GetString("PendingBatches")).Properties().Select(entry => entry.Name)];

    [Fact]
    public void CriticalEventsLoggedOfflineAreSentInBatches()
    {
        const int EventsInSecondBatch = 2;
        Device.IsOnline = false;
        StartCollector();
        // This limit is too low, so the collector uses the limit for offline batches.
        AnalyticsEventCollector.UpdateBatchLimits(maxEventsPerCriticalBatch: 1);
        // Twelve events exceed one offline batch of 10, so two are left for a second one.
        for (var i = 0; i < MaxEventsPerOfflineBatch + EventsInSecondBatch; i++)
            AnalyticsEventCollector.LogEvent("paid", isCritical: true);
        Device.IsOnline = true;
        WaitUntilBatchesAreSent();
        Assert.Equal(
            [MaxEventsPerOfflineBatch, EventsInSecondBatch],
            _batchRequests.Select(post => JsonConvert.DeserializeObject<AnalyticsEventBatch>(post.Body!)!.event_list.Count)
        );
    }

    [Fact]
    public void SpecialCharactersInParametersAreEscaped() =>
        Assert.Equal("""{"k\"ey":"a\u0001\"b"}""", FormatParameters(("k\"ey", "a\u0001\"b")));

    /// <summary>
    /// "[1,2]" is valid JSON and is inserted as it is. "{a:1}" has a key without quotes, which
    /// strict JSON does not allow, so it is sent as text.
    /// </summary>
    [Fact]
    public void OnlyValidJsonParametersAreSentWithoutQuotes() =>
        Assert.Equal("""{"list":[1,2],"half":"{a:1}"}""", FormatParameters(("list", "[1,2]"), ("half", "{a:1}")));

    /// <summary>
    /// JSON has no value for "not a number", so writing it out would make the whole event
    /// unreadable.
    /// </summary>
    [Fact]
    public void ANotANumberParameterIsSentAsNull() => Assert.Equal("""{"n":null}""", FormatParameters(("n", double.NaN)));

    /// <summary>The service expects booleans with a capital letter.</summary>
    [Fact]
    public void TextParametersAreQuotedButNumbersAndBooleansAreNot() =>
        Assert.Equal("""{"n":5,"yes":True,"text":"5"}""", FormatParameters(("n", 5L), ("yes", true), ("text", "5")));

    /// <summary>
    /// Returns the text in which the event carries its parameters, exactly as it would be sent.
    /// </summary>
    private static string FormatParameters(params (string Key, object Value)[] parameters) =>
        CollectedAnalyticsEvent
            .Create("e", [.. parameters.Select(parameter => new AnalyticsEventParameter(parameter.Key, parameter.Value))])
            .ep;

    [Theory]
    [InlineData(-OneHourInSeconds)]
    [InlineData(TenMinutesInSeconds)]
    public void AClockThatIsChangedBetweenOfflineSessionsIsDetectedAndIgnored(int shiftSeconds) =>
        AssertCorrectedTimeAfterClockShiftBetweenSessions(shiftSeconds, isClockChangeDetected: true);

    [Fact]
    public void AnUnchangedClockBetweenOfflineSessionsIsNotDetectedAsAClockChange() =>
        AssertCorrectedTimeAfterClockShiftBetweenSessions(shiftSeconds: 0, isClockChangeDetected: false);

    private void AssertCorrectedTimeAfterClockShiftBetweenSessions(int shiftSeconds, bool isClockChangeDetected)
    {
        // Stays offline, so that no server time can correct the clock and only the stored times of
        // the first session can reveal the change.
        Device.IsOnline = false;
        StartCollector();
        _game.RunFor(5);
        var timeBefore = ConfigUtils.GetDeviceTimeMs();
        _game.ShiftClock(shiftSeconds);
        StartCollector();
        Assert.Equal(isClockChangeDetected, TimeCorrectionService.WasDeviceClockChanged());
        // The corrected time must continue from the first session, within a few seconds. A shift
        // of 600 or 3600 seconds that had been taken over would be far outside this range.
        Assert.InRange(TimeCorrectionService.GetCorrectedTimeMillis() - timeBefore, -2000, 3000);
    }

    [Theory]
    [InlineData(-OneHourInSeconds)]
    [InlineData(OneHourInSeconds)]
    public void AClockChangeDuringAPauseIsReportedAndDoesNotAffectTheGamesTime(int shiftSeconds) =>
        AssertCorrectedTimeAfterClockShiftDuringPause(shiftSeconds, isClockChangeReported: true);

    [Fact]
    public void APauseWithAnUnchangedClockIsNotReportedAsAClockChange() =>
        AssertCorrectedTimeAfterClockShiftDuringPause(shiftSeconds: 0, isClockChangeReported: false);

    private void AssertCorrectedTimeAfterClockShiftDuringPause(int shiftSeconds, bool isClockChangeReported)
    {
        Device.IsOnline = false;
        StartCollector();
        // StartCollector has added this component, which receives the engine's pause messages. The
        // test calls it directly in place of the engine.
        var engine = Node.Root.GetComponentInChildren<ConfigSdkFrameUpdater>()!;
        var timeBefore = TimeCorrectionService.GetCorrectedTimeMillis();
        // The clock must change between the two pause calls, because the length of the pause is
        // judged when the game resumes.
        engine.OnApplicationPause(paused: true);
        const int AwaySeconds = 600;
        Device.AdvanceVirtualTime(AwaySeconds);
        _game.ShiftClock(shiftSeconds);
        engine.OnApplicationPause(paused: false);
        Assert.Equal(isClockChangeReported, TimeCorrectionService.WasDeviceClockChanged());
        // The 600 seconds away must count in full and the shift not at all, so the range is
        // 599,000 to 601,000 milliseconds.
        Assert.InRange(TimeCorrectionService.GetCorrectedTimeMillis() - timeBefore, (AwaySeconds - 1) * 1000, (AwaySeconds + 1) * 1000);

        AnalyticsEventCollector.LogEvent("e");
        Device.IsOnline = true;
        WaitUntilBatchesAreSent();
        // The event is logged after the pause and sent only once the device is online. It carries
        // the mark "time_cheat" exactly when the clock was changed.
        Assert.Equal(isClockChangeReported, Assert.Single(_batchRequests).Body!.Contains("time_cheat"));
    }

    [Fact]
    public void EventsAndPropertiesSetBeforeTheCollectorStartsAreAlsoSent()
    {
        // The callback runs after the simulated restart but before InitializeCollector, so the
        // collector has to keep what it is given until then.
        StartCollector(beforeInit: () =>
        {
            AnalyticsEventCollector.LogEvent("early");
            AnalyticsEventCollector.SetUserProperty("level", "7");
        });
        AnalyticsEventCollector.LogEvent("late");

        var events = GetEventsOfNextBatch();
        Assert.Equal(["early", "late"], events.Select(collectedEvent => collectedEvent.event_name));
        Assert.Contains("\"level\":\"7\"", events[1].up);
    }

    [Fact]
    public void AnEventContainsTheNamesOfTheCurrentAndThePreviousScreen()
    {
        StartCollector();
        AnalyticsEventCollector.SetCurrentScreen("home");
        AnalyticsEventCollector.SetCurrentScreen("board");
        AnalyticsEventCollector.LogEvent("e");

        var collectedEvent = Assert.Single(GetEventsOfNextBatch());
        Assert.Equal("home", collectedEvent.previous_screen);
        Assert.Equal("board", collectedEvent.screen);
    }

    [Fact]
    public void EventsAreSentAtMostEveryThirtySeconds()
    {
        // Logged before the start, so that the event is already waiting when the interval begins.
        StartCollector(beforeInit: () => AnalyticsEventCollector.LogEvent("e"));
        // Shorter intervals are raised to thirty seconds.
        AnalyticsEventCollector.UpdateBatchLimits(sendIntervalMillis: 1);
        // StartCollector has already run for one second. Nothing may be sent by second 26, and the
        // batch must have been sent by second 36, which encloses the limit of thirty seconds.
        _game.RunFrames(25, secondsPerFrame: 1);
        Assert.Empty(_batchRequests);
        _game.RunFrames(10, secondsPerFrame: 1);
        Assert.Single(_batchRequests);
    }

    /// <summary>
    /// Expects exactly one batch since the start of the test, and fails if there are none or
    /// several.
    /// </summary>
    private List<CollectedAnalyticsEvent> GetEventsOfNextBatch()
    {
        WaitUntilBatchesAreSent();
        return [.. JsonConvert.DeserializeObject<AnalyticsEventBatch>(Assert.Single(_batchRequests).Body!)!.event_list];
    }

    /// <summary>The end of the previous session, by the computer's uptime and by the system clock.</summary>
    private const int UptimeSecondsAtPreviousSessionEnd = 1000,
        ClockSecondsAtPreviousSessionEnd = 5000;

    /// <summary>
    /// The uptime and the clock have both advanced by 100 seconds, to 1100 and 5100, so they
    /// confirm each other.
    /// </summary>
    [Fact]
    public void TheClockIsTrustedIfItWasNotChangedSinceAnOnlineSession() =>
        AssertClockTimesAtNextSessionStart(
            wasPreviousSessionOnline: true,
            (Uptime: UptimeSecondsAtPreviousSessionEnd + 100, Clock: ClockSecondsAtPreviousSessionEnd + 100),
            expectedTime: ClockSecondsAtPreviousSessionEnd + 100,
            isTimeTrusted: true,
            isClockCheat: false
        );

    /// <summary>
    /// The expected time is the trusted 5000 plus the uptime that has passed: 5100 and 9000, and
    /// 5100 after the restart, which counts only the 100 seconds since then. In the second case the
    /// uptime of 5000 is longer than the clock's advance of 4500, so the extra 500 seconds cannot
    /// be time during which the computer was off.
    /// </summary>
    [Theory]
    // The clock was set back.
    [InlineData(UptimeSecondsAtPreviousSessionEnd + 100, ClockSecondsAtPreviousSessionEnd - 1000, ClockSecondsAtPreviousSessionEnd + 100)]
    // The clock was set forward by 500 seconds.
    [InlineData(UptimeSecondsAtPreviousSessionEnd + 4000, ClockSecondsAtPreviousSessionEnd + 4500, ClockSecondsAtPreviousSessionEnd + 4000)]
    // The computer was restarted, and the clock was set back.
    [InlineData(100, ClockSecondsAtPreviousSessionEnd - 1000, ClockSecondsAtPreviousSessionEnd + 100)]
    public void TheTimeContinuesFromTheLastOnlineSessionIfTheClockWasChanged(int uptime, int clock, int expectedTime) =>
        AssertClockTimesAtNextSessionStart(
            wasPreviousSessionOnline: true,
            (uptime, clock),
            expectedTime,
            isTimeTrusted: false,
            isClockCheat: true
        );

    /// <summary>The clock has advanced by more than the time since the computer's last start.</summary>
    [Theory]
    [InlineData(UptimeSecondsAtPreviousSessionEnd + 100, ClockSecondsAtPreviousSessionEnd + 4000)]
    [InlineData(100, ClockSecondsAtPreviousSessionEnd + 1000)]
    public void AClockThatIsAheadIsNotACheatIfTheComputerMayHaveBeenOff(int uptime, int clock) =>
        AssertClockTimesAtNextSessionStart(
            wasPreviousSessionOnline: true,
            (uptime, clock),
            expectedTime: clock,
            isTimeTrusted: false,
            isClockCheat: false
        );

    /// <summary>
    /// Both clocks agree here as well, but the previous session had no server to confirm its time.
    /// So the time is used without being trusted, and no cheat is reported.
    /// </summary>
    [Fact]
    public void TheClockIsNotTrustedAfterAnOfflineSession() =>
        AssertClockTimesAtNextSessionStart(
            wasPreviousSessionOnline: false,
            (Uptime: UptimeSecondsAtPreviousSessionEnd + 100, Clock: ClockSecondsAtPreviousSessionEnd + 100),
            expectedTime: ClockSecondsAtPreviousSessionEnd + 100,
            isTimeTrusted: false,
            isClockCheat: false
        );

    /// <summary>Without a trusted earlier time, the session starts at the time of the changed clock.</summary>
    [Theory]
    // The clock was set back, and the time calculated from the uptime follows it.
    [InlineData(UptimeSecondsAtPreviousSessionEnd + 100, ClockSecondsAtPreviousSessionEnd - 1000, ClockSecondsAtPreviousSessionEnd - 1000)]
    // The clock was set forward, but the calculated time advances only as much as the uptime.
    [InlineData(UptimeSecondsAtPreviousSessionEnd + 4000, ClockSecondsAtPreviousSessionEnd + 4500, ClockSecondsAtPreviousSessionEnd + 4000)]
    // The computer was restarted 100 seconds ago, and the clock was set back.
    [InlineData(100, ClockSecondsAtPreviousSessionEnd - 1000, ClockSecondsAtPreviousSessionEnd + 100)]
    public void AChangedClockIsDetectedAfterAnOfflineSession(int uptime, int clock, int expectedCalculatedTime) =>
        AssertClockTimesAtNextSessionStart(
            wasPreviousSessionOnline: false,
            (uptime, clock),
            expectedTime: clock,
            isTimeTrusted: false,
            isClockCheat: true,
            expectedCalculatedTime
        );

    /// <param name="start">The uptime and the time on the clock when the next session starts.</param>
    /// <param name="expectedTime">The time from which the session continues to count the time on the computer's clock.</param>
    /// <param name="expectedCalculatedTime">The best estimate of the server's time, or null if it equals the expected time.</param>
    private static void AssertClockTimesAtNextSessionStart(
        bool wasPreviousSessionOnline,
        (int Uptime, int Clock) start,
        int expectedTime,
        bool isTimeTrusted,
        bool isClockCheat,
        int? expectedCalculatedTime = null
    )
    {
        // After an offline session the calculated time lies 1000 seconds behind the clock. A
        // session that wrongly continued from it would start at 4100 instead of the expected 5100
        // when the clock is unchanged.
        var last = new SessionTimesOnAllClocks
        {
            uptime = UptimeSecondsAtPreviousSessionEnd,
            localTime = ClockSecondsAtPreviousSessionEnd,
            calculatedTime = wasPreviousSessionOnline ? ClockSecondsAtPreviousSessionEnd : ClockSecondsAtPreviousSessionEnd - 1000,
            isSessionOnline = wasPreviousSessionOnline,
        };
        // In the test cases the clock and the uptime differ by nothing or by at least 500 seconds,
        // so none of them is close to the allowed drift of 30 seconds.
        Assert.Equal(
            (expectedTime, expectedCalculatedTime ?? expectedTime, isTimeTrusted, isClockCheat),
            last.CalculateStartOfNextSession(start.Uptime, start.Clock, maxDriftSeconds: 30)
        );
    }

    [Fact]
    public void TheServersTimeReplacesTheDevicesTimeWhenTheServerIsReachable()
    {
        const int ServerLeadSeconds = 500,
            Tolerance = 2;
        _serverTimeOffsetMs = ServerLeadSeconds * 1000;
        // The session begins with the device's time, so the correction can only come from the
        // server's answer after the connection returns.
        Device.IsOnline = false;
        StartCollector();
        Device.IsOnline = true;
        // The server's time is requested about every five seconds, so six seconds include at least
        // one request.
        _game.RunFor(6);

        Assert.InRange(
            TimeCorrectionService.GetCurrentSessionTimes().sessionTimeCorrection,
            ServerLeadSeconds - Tolerance,
            ServerLeadSeconds + Tolerance
        );
        AssertIsServerTime(TimeCorrectionService.GetUptimeBasedTimeMillis());
        // The event's timestamp is in seconds, while the check expects milliseconds.
        AssertIsServerTime(CollectedAnalyticsEvent.Create("e", []).ts * 1000);
        // The service's own device time must already include the correction, unlike
        // ConfigUtils.GetDeviceTimeMs, which serves as the uncorrected clock in this test. One
        // millisecond is allowed because the two values are read one after the other.
        Assert.InRange(TimeCorrectionService.ActiveHandler!.GetServerTimeMillis() - TimeCorrectionService.GetDeviceTimeMillis(), -1, 1);

        static void AssertIsServerTime(double milliseconds)
        {
            var leadMs = milliseconds - ConfigUtils.GetDeviceTimeMs();
            Assert.InRange(leadMs, (ServerLeadSeconds - Tolerance) * 1000, (ServerLeadSeconds + Tolerance) * 1000);
        }
    }

    [Fact]
    public void OfflineBatchesAreSentInTheirOrderAndWithTheServersTime()
    {
        const int PlayerLeadMs = 500_000,
            ToleranceMs = 10_000,
            Sessions = 3;
        // The negative offset puts the server 500 seconds behind the player's clock.
        _serverTimeOffsetMs = -PlayerLeadMs;
        Device.IsOnline = false;
        List<long> timesOnPlayersClock = [];
        for (var session = 0; session < Sessions; session++)
        {
            StartCollector();
            AnalyticsEventCollector.LogEvent("e");
            timesOnPlayersClock.Add(ConfigUtils.GetDeviceTimeMs());
            // Keeps the sessions a few seconds apart, so that their batches have different times
            // and their order can be checked.
            _game.RunFor(3);
        }
        Device.IsOnline = true;
        StartCollector();

        var sentTimes = _batchRequests.ConvertAll(post => JsonConvert.DeserializeObject<AnalyticsEventBatch>(post.Body!)!.batch_ts);
        // Each offline session has left one batch.
        Assert.Equal(Sessions, sentTimes.Count);
        // The times are listed in the order of the requests, so a sorted list means that the
        // oldest batch was sent first.
        Assert.Equal(sentTimes.Order(), sentTimes);
        Assert.All(timesOnPlayersClock.Zip(sentTimes), batch =>
        {
            var (playersTime, sentTime) = batch;
            // Pairs each session with its batch. The batch must carry the server's time, 490 to
            // 510 seconds before the player's clock, although it was created offline.
            Assert.InRange(playersTime - sentTime, PlayerLeadMs - ToleranceMs, PlayerLeadMs + ToleranceMs);
        });
    }

    [Fact]
    public void TheConfigDemoFetchesItsOwnFeaturesAndSendsItsEvents()
    {
        // Must come first, because it restarts the process. The demo's settings, server and node
        // are set up in the new one.
        StartCollector();
        AppSettings.SettingOverridesByName["VeskDemoDomain"] = "https://demo.invalid";
        Http.AddLocalServer("https://demo.invalid", _ =>
            new(200, "{ features: { sdk_test_balance: { Rules: [{ Force: { Group: 'C' } }] } } }")
        );
        var demo = new Node("Demo").AddComponent<ConfigSdkDemo>();
        _game.RunFor(1);
        demo.FetchAndActivateChangedFeatures();
        _game.RunFor(1);
        demo.LogFeatureValues();
        // Only the demo's server assigns group C, so this line proves that the fetched config was
        // activated.
        Assert.Contains(_game.LogMessages, line => line.EndsWith("""BalanceFeature {"Group":"C"}"""));

        demo.LogCriticalEvent();
        _game.RunFor(1);
        Assert.Contains("critical_event", Assert.Single(_batchRequests).Body);
    }

    [Fact]
    public void ButtonsOfTheConfigDemoShowAndChangeTheBalanceTestGroup()
    {
        // Set before the view is created, so that the demo starts with its own service profile.
        AppSettings.SettingOverridesByName["ServiceProfile"] = ConfigSdkDemoCommand.ProfileName;
        ViewFactory.Create("ConfigSdkDemo");
        _game.RunFor(1);
        _game.Tap("GetFeatureValue");
        // The demo starts with group A, and its config service assigns group B.
        Assert.Equal(["A"], GetLoggedBalanceTestGroups());

        _game.Tap("FetchAndActivateFeatures");
        _game.RunFor(1);
        _game.Tap("GetFeatureValue");
        Assert.Equal(["A", "B"], GetLoggedBalanceTestGroups());

        // Splitting {"Group":"A"} at the quotes puts the group's name at index 3. The log is read
        // anew on each call and keeps its earlier lines, so the second check finds both groups.
        IEnumerable<string> GetLoggedBalanceTestGroups() =>
            _game.LogMessages.Where(line => line.Contains("BalanceFeature {")).Select(line => line.Split('"')[3]);
    }

    private void StartCollector(Action? beforeInit = null)
    {
        // Writes the stored values before the process ends, so that the next session finds the
        // pending batches and times.
        KeyValueStore.Flush();
        _game.SimulateProcessRestart();
        // The address and the server are set after each restart and before InitializeCollector, so
        // that the collector's first request already reaches the local server.
        AppSettings.SettingOverridesByName["VeskEventAddress"] = CollectorUrl;
        Http.AddLocalServer(CollectorUrl, request =>
        {
            _requestCount++;
            // Only requests for the server's time use GET; what remains below is a batch.
            if (request.Method == "GET")
                _serverTimeRequestCount++;
            if (_isServerFailing)
                return new(500);
            if (request.Method == "GET")
                return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs() + _serverTimeOffsetMs}} }""");
            // Without a response the request runs into its timeout.
            if (_isServerTooSlow)
                return null;
            _batchRequests.Add(request);
            return new(_batchResponseHttpStatus, $$"""{ "status": {{_batchResponseHttpStatus}} }""");
        });
        // Added before beforeInit runs and before the collector is initialized. The tests of
        // pauses look this component up again.
        new Node("Configuration").AddComponent<ConfigSdkFrameUpdater>();
        beforeInit?.Invoke();
        AnalyticsEventCollector.InitializeCollector("user", "app", "1", advertisingId: null, enabled: true, "secret");
        // Gives a device that is online time to fetch the server's time and to send batches left
        // by earlier sessions.
        _game.RunFor(1);
    }
}

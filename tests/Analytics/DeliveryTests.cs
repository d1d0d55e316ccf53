/*
 * Plays a headless game against a local HTTP handler and checks which reports reach it when the
 * line is cut, an upload fails, an answer is missing, or the game crashes, closes or is minimized.
 * Start registers Answer for the address and then starts the game; Answer reads the three flags at
 * each request and collects uploaded events in _arrived. The tests flip the flags between
 * stretches of game time. Where a test calls Start a second time, _arrived still holds the events
 * of the first run, so losses and repeats show across both.
 */
namespace Tests.AnalyticsTests;

/// <summary>Reports on their way to the service for events.</summary>
public sealed class DeliveryTests : IDisposable
{
    private const string Address = "https://events.invalid";

    private readonly HeadlessGame _game = new();
    private readonly List<CollectedEvent> _arrived = [];
    private bool _isCut,
        _isUnanswered,
        _dies;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void NeitherACutLineNorACrashLosesAReport()
    {
        Start();
        _game.Drag("1,5", "2,5");
        _isCut = true;
        _game.RunFor(20);
        _game.PutTaskItems();
        _game.RunFor(1);
        _game.Tap("DoneButton");
        _game.RunFor(40);
        (_isCut, _dies) = (false, true);
        // Answer clears _dies when it drops an upload, so this waits until one batch has failed
        // after the line came back.
        _game.RunUntil(() => !_dies, 300);
        _game.Tap("AvatarButton");
        _game.RunFor(1.5f);
        // Read before the crash, because the report of the popup must carry this balance even if
        // the next run delivers it.
        var coins = _game.User.Coin;
        _game.SimulateCrash();

        Start();
        _game.RunFor(130);
        string[] expected = ["session_start_summary", "first_dezov", "item_task_done", "coin_get", "screen_shown"];
        // Except leaves the expected names that did not arrive, so further or repeated reports do
        // not matter here.
        Assert.Empty(expected.Except(_arrived.Select(report => report.event_name)));
        var served = _arrived.Find(report => report.event_name == "item_task_done")!;
        Assert.Equal("board_main", served.screen);
        Assert.All(_arrived.Where(report => report.event_name == "screen_view"), view =>
            Assert.Contains($"\"screen_name\":\"{view.screen}\"", view.ep)
        );
        Assert.Contains("\"zq_level\":\"1\"", served.up);
        Assert.Contains($"\"zq_coin\":\"{coins}\"", _arrived.FindLast(report => report.event_name == "screen_shown")!.up);
    }

    /// <summary>Only where no answer comes may a batch come again.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void TheReportsOfALeavingPlayerArriveOnce(bool closes, bool isUnanswered)
    {
        Start();
        _game.RunFor(3);
        _game.Drag("1,5", "2,5");
        _game.RunFor(8);
        _isUnanswered = isUnanswered;
        if (closes)
            _game.Close();
        else
            _game.MinimizeFor(60);
        Assert.Contains(_arrived, report => report.event_name == "first_dezov");
        _isUnanswered = false;
        if (closes)
            Start();
        _game.RunFor(130);
        // An event_id that was counted twice came in two uploads. Without an answer the repeat is
        // required here, not just allowed.
        Assert.Equal(isUnanswered, _arrived.CountBy(report => report.event_id).Any(report => report.Value > 1));
        Assert.Contains(_arrived, report => report.event_name == "app_pause");
    }

    private void Start()
    {
        Settings.Overrides["VeskEventAddress"] = Address;
        Http.AddLocalServer(Address, Answer);
        _game.Start();
    }

    private HttpResponse? Answer(HttpRequest request)
    {
        if (_isCut)
            return new(0, "");
        if (request.Method == "GET")
            return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs()}} }""");
        // Checked after the GET branch, so a request for the time does not use up the one failure.
        if (_dies)
        {
            // The line is up, and the game ends before it hears that the batch has arrived.
            _dies = false;
            return new(0, "");
        }
        // Stored before the answer is chosen: an unanswered batch has still arrived, and sending
        // it again shows as a repeated event_id.
        _arrived.AddRange(JsonConvert.DeserializeObject<EventBatch>(request.Body!)!.event_list);
        return _isUnanswered ? null : new(202, """{ "status": 202 }""");
    }
}

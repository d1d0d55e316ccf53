/*
 * Checks that analytics reports reach a server unchanged despite a lost connection, a failed
 * upload or a crash, and that they come twice only when the response was lost.
 * StartGameWithReportServer directs the game to RespondToRequest, which obeys the three flags and
 * gathers uploaded reports in _receivedReports. That list lives as long as the test, so it spans
 * both runs where a test starts the game again. One test uses the journal instead of the server,
 * to show that a change of the save that is undone leaves no report.
 */
namespace Tests.AnalyticsTests;

public sealed class ReportDeliveryTests : IDisposable
{
    private const string ServerUrl = "https://events.invalid",
        FirstMergeReportName = "first_dezov",
        PauseReportName = "app_pause";
    /// <summary>
    /// Game time after which nothing should be waiting any more. Both missing and repeated reports
    /// can be judged only then.
    /// </summary>
    private const float SecondsUntilAllReportsAreSent = 130;

    private readonly HeadlessGame _game = new();
    private readonly List<CollectedAnalyticsEvent> _receivedReports = [];
    /// <summary>
    /// The flags take effect at the next request, so a test can change the connection while the
    /// game runs. The first two hold until a test clears them; _failsNextUpload clears itself after
    /// one upload.
    /// </summary>
    private bool _isOffline,
        _areResponsesLost,
        _failsNextUpload;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ABrokenConnectionOrACrashNeitherLosesNorChangesReports()
    {
        StartGameWithReportServer();
        _game.Drag("1,5", "2,5");
        // No time passes between the merge and the loss of the connection, so the report of the
        // merge has to wait as well.
        CompleteTaskWithoutConnection();
        // The connection works again, but the next upload still fails.
        _failsNextUpload = true;
        // RespondToRequest clears the flag when it refuses an upload, so this ends once the
        // failure has really happened.
        _game.RunUntil(() => !_failsNextUpload, 300);
        // The report of this popup is not delivered before the crash.
        _game.Tap("AvatarButton");
        _game.RunFor(1.5f);
        // The balance at the time of the popup, kept because its report is checked only after the
        // game has been started again.
        var coins = _game.User.Coin;
        _game.SimulateCrash();

        StartGameWithReportServer();
        _game.RunFor(SecondsUntilAllReportsAreSent);
        string[] expected = ["session_start_summary", FirstMergeReportName, "item_task_done", "coin_get", "screen_shown"];
        // Lists the expected names that are missing; reports of other names are allowed.
        Assert.Empty(expected.Except(_receivedReports.Select(report => report.event_name)));
        AssertReportsDescribeTheTimeBeforeTheCrash();

        void CompleteTaskWithoutConnection()
        {
            _isOffline = true;
            _game.RunFor(20);
            _game.PutItemsForNextTaskOnBoard();
            _game.RunFor(1);
            _game.Tap("DoneButton");
            _game.RunFor(40);
            _isOffline = false;
        }

        // Each report contains the screen and the player's properties from the time of its event.
        void AssertReportsDescribeTheTimeBeforeTheCrash()
        {
            var taskReport = _receivedReports.Find(report => report.event_name == "item_task_done")!;
            Assert.Equal("board_main", taskReport.screen);
            Assert.Contains("\"zq_level\":\"1\"", taskReport.up);
            // Takes the last one, as the popup before the crash is meant. Its properties must hold
            // the balance from then, although the report is sent in the next run.
            var popupReport = _receivedReports.FindLast(report => report.event_name == "screen_shown")!;
            Assert.Contains($"\"zq_coin\":\"{coins}\"", popupReport.up);
            Assert.All(_receivedReports.Where(report => report.event_name == "screen_view"), view =>
                Assert.Contains($"\"screen_name\":\"{view.screen}\"", view.ep)
            );
        }
    }

    [Fact]
    public void AChangeOfTheSaveIsReportedOnlyIfItIsNotUndone()
    {
        var reports = _game.StartAnalyticsReportJournal();
        _game.Start();
        var gems = _game.User.Gem;
        // The exception must pass through ChangeSaveOrRestore, which takes back the 5 gems and
        // drops their report.
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 5, "undone");
                throw new InvalidOperationException();
            })
        );
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 1, "first");
            CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 2, "second");
        });
        // The reports of the completed change come in the order of its steps, with no "undone"
        // among them.
        Assert.Equal(["first", "second"], reports.GetReportsSinceLastCall("gem_get").Select(report => report["trigger"]));
        // Only 1 + 2 = 3 gems are added; with the undone 5 it would be 8.
        Assert.Equal($"{gems + 3}", reports.ReportedPlayerProperties["zq_gem"]);
    }

    [Fact]
    public void ReportsArriveOnceWhenThePlayerClosesTheGame()
    {
        StartGameAndMergeItems();
        _game.Close();
        // No game time passes after closing, so the reports of the merge and of the pause must
        // have been sent during the closing itself.
        Assert.Contains(_receivedReports, report => report.event_name == FirstMergeReportName);
        Assert.Contains(_receivedReports, report => report.event_name == PauseReportName);

        // The next start would send again whatever the game still holds as unsent, so it is needed
        // to reveal repeats.
        StartGameWithReportServer();
        _game.RunFor(SecondsUntilAllReportsAreSent);
        Assert.False(HasDuplicateReports());
    }

    [Fact]
    public void ReportsArriveOnceWhenThePlayerMinimizesTheGame()
    {
        StartGameAndMergeItems();
        // The game goes on after 60 seconds without a new start, so the repeats are looked for in
        // the same run.
        _game.MinimizeWindowFor(60);
        Assert.Contains(_receivedReports, report => report.event_name == FirstMergeReportName);
        Assert.Contains(_receivedReports, report => report.event_name == PauseReportName);

        _game.RunFor(SecondsUntilAllReportsAreSent);
        Assert.False(HasDuplicateReports());
    }

    [Fact]
    public void ReportsAreSentAgainAtTheNextStartIfTheResponseToThemWasLost()
    {
        StartGameAndMergeItems();
        // Set only now, so that reports sent earlier had their response, and the batch sent on
        // closing gets none.
        _areResponsesLost = true;
        _game.Close();
        Assert.Contains(_receivedReports, report => report.event_name == FirstMergeReportName);
        _areResponsesLost = false;
        StartGameWithReportServer();
        _game.RunFor(SecondsUntilAllReportsAreSent);
        // The server has the batch, but the game had no confirmation of it. It must send the
        // reports again under the same event_id instead of risking their loss.
        Assert.True(HasDuplicateReports());
        Assert.Contains(_receivedReports, report => report.event_name == PauseReportName);
    }

    /// <summary>The first merge of a player has its own report.</summary>
    private void StartGameAndMergeItems()
    {
        StartGameWithReportServer();
        _game.RunFor(3);
        _game.Drag("1,5", "2,5");
        _game.RunFor(8);
    }

    /// <summary>
    /// Reports are told apart by event_id, not by name, since a name can rightly occur many times.
    /// </summary>
    private bool HasDuplicateReports() => _receivedReports.CountBy(report => report.event_id).Any(report => report.Value > 1);

    /// <summary>
    /// The address and the server are set before the start, so that even the first request of the
    /// game reaches RespondToRequest.
    /// </summary>
    private void StartGameWithReportServer()
    {
        AppSettings.SettingOverridesByName["VeskEventAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, RespondToRequest);
        _game.Start();
    }

    /// <summary>
    /// The order of the checks matters: being offline also blocks the request for the time, while a
    /// failing upload does not. Status 0 stands for a failed connection, and null for a response
    /// that never comes.
    /// </summary>
    private HttpResponse? RespondToRequest(HttpRequest request)
    {
        if (_isOffline)
            return new(0, "");
        if (request.Method == "GET")
            return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs()}} }""");
        if (_failsNextUpload)
        {
            _failsNextUpload = false;
            return new(0, "");
        }
        // Recorded before the response is chosen, so a batch whose response is lost still counts
        // as received.
        _receivedReports.AddRange(JsonConvert.DeserializeObject<AnalyticsEventBatch>(request.Body!)!.event_list);
        return _areResponsesLost ? null : new(202, """{ "status": 202 }""");
    }
}

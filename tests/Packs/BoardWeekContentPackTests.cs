/*
 * Checks that a board event delivered as two content packs can be downloaded, resumed, updated and
 * played offline without harming the player's save or holding up those who do not need it. The
 * tests drive a headless game against a local host that can be stopped, cut off after a fraction
 * of the bytes or told to withhold files. Whether the event has been entered decides the course of
 * a start: StartEvent enters it, and a later start without the packs then stops at the download
 * popup. The names requested from the host show which files were fetched, and the event's name
 * shows which version is in use.
 */
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.PacksTests;

/// <summary>The board event "Midnight Bakery" has two packs, which are downloaded during its week.</summary>
public sealed class BoardWeekContentPackTests : IDisposable
{
    private const string ThemePackLabel = "board_event_eventdata_10200",
        BoardPackLabel = "board_event_boarddata_10200";

    private const string EventNameBeforeUpdate = "Midnight Bakery",
        EventNameAfterUpdate = "Noon Bakery";

    /// <summary>This file gives the event another name.</summary>
    private const string EventTextsFilePath = "content/texts/en/bakery.json",
        EventTextsAfterUpdateJson = $$"""{ "Feature_10200/key_event_name": "{{EventNameAfterUpdate}}" }""";

    /// <summary>
    /// Belongs to one test alone, since xUnit creates the class anew for each. The packs are
    /// published here, so tests that need an unreachable host stop it before creating the game.
    /// </summary>
    private readonly ContentPackHost _host = new ContentPackHost()
        .AddPackFromProject(ThemePackLabel)
        .AddPackFromProject(BoardPackLabel)
        .PublishPacks();
    private BoardWeekTestGame? _game;

    /// <summary>
    /// May be used only after _game has been set, which StartEvent and the helpers built on it do.
    /// </summary>
    private BoardWeekTestGame Game => _game!;

    /// <summary>
    /// Copes with a test that failed before it had a game, and closes the game while its host still
    /// exists.
    /// </summary>
    public void Dispose()
    {
        _game?.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void AnEventWithoutItsPacksIsHiddenAndKeepsItsSave()
    {
        _host.StopServer();
        _game = new BoardWeekTestGame(host: _host);
        Assert.False(BoardWeekTestGame.IsHomeIconVisible);
        // Without this check the test would also pass if there were no save at all, because null
        // before and null after give the same text.
        Assert.NotNull(Game.EventSave);
        var save = JsonUtils.SerializeWithRetries(Game.EventSave);
        Game.Restart();
        Game.GoHome();
        Assert.Equal(save, JsonUtils.SerializeWithRetries(Game.EventSave));
    }

    [Fact]
    public void AnEventDownloadedWhileTheGameRunsCanBePlayedAtOnceAndLaterOffline()
    {
        _host.StopServer();
        _game = new BoardWeekTestGame(host: _host);

        _host.StartServer();
        Game.Tap("PlayButton");
        Game.RunFor(3);
        Game.GoHome();
        // The download runs alongside the game, so its end is awaited through the icon. The popup
        // is then expected on the next visit to the home screen.
        Game.RunUntil(() => BoardWeekTestGame.IsHomeIconVisible);
        Game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), Game.PopupName);
        Game.OpenEventBoard();
        Game.CompleteFirstTask();
        Assert.True(Game.EventSave.Progress > 0);
        AssertSpawnersOfEventWork();
        AssertItemsAreKeptOffline();

        // The balance values have no entry for these spawners.
        void AssertSpawnersOfEventWork()
        {
            const int Taps = 3;
            var spawner = Game
                .Board.BoardData.GetAllItemSets()
                .SelectMany(set => set.Items)
                .OfType<TapSpawnerBoardItem>()
                .First()
                .ToItemInfo();
            var cell = Game.Board.Grid.GetFreeCells()[0].BoardIndex;
            // Must come before the count below, so that the spawner is included in it and only
            // what the taps produce makes the number grow.
            var spawnerOnBoard = Game.PutItem($"{spawner} full", cell.x, cell.y);
            var itemCount = GetItemsOnBoard().Count;
            // The loop runs the game for 0.7 seconds after each tap, the last one included, so
            // that the item from the third tap has time to appear before the count.
            for (var tap = 0; tap < Taps; tap++, Game.RunFor(0.7f))
                Game.TapNode(spawnerOnBoard.Node);
            Assert.True(GetItemsOnBoard().Count > itemCount);
            Assert.InRange(Game.EventSave.LevelEnergySpend, 1, Taps);
        }

        void AssertItemsAreKeptOffline()
        {
            _host.StopServer();
            Game.RunFor(4);
            // The items are noted before the crash and compared with a board that is loaded
            // without a host, which shows that both the packs and the save were on the device.
            var items = GetItemsOnBoard();
            Game.SimulateCrash();
            Game.Start();
            Game.GoHome();
            Game.OpenEventBoard();
            Assert.Equal(items, GetItemsOnBoard());
        }
    }

    [Fact]
    public void TheLoadingBarShowsHowMuchOfAnInterruptedDownloadIsDone()
    {
        const int BarBeforeDownload = 65,
            BarAfterDownload = 98;
        StartGameWithInterruptedDownload(downloadedFraction: 0.4f);
        var missingBytes = ContentPacks.GetMissingByteCount(ThemePackLabel, BoardPackLabel);
        // The result is rounded down by rounding the missing part up. If 645 of 1000 bytes are
        // missing, 64.5 becomes 65 and 35 % counts as done.
        var donePercentage = 100 - (int)Math.Ceiling(100f * missingBytes / _host.ByteCountOfPublishedPackFiles);
        // Only complete files count.
        Assert.InRange(donePercentage, 30, 40);
        // The download fills the 33 points between 65 and 98. At 35 % that is 33 * 35 / 100 = 11
        // after whole-number division, so 76 is expected.
        Assert.Equal(
            BarBeforeDownload + (BarAfterDownload - BarBeforeDownload) * donePercentage / 100,
            Game.GameRoot.SplashScreen.LoadingBar.LoadingPercentage
        );
    }

    [Fact]
    public void TheSupportPopupCanBeOpenedAndClosedAfterAnInterruptedDownload()
    {
        StartGameWithInterruptedDownload(downloadedFraction: 0.4f);
        // The help button appears some time after a second attempt to download.
        Game.Tap("ContinueButton");
        Game.RunUntil(() => HeadlessEngine.FindVisibleNode("HelpButton/Button") != null, 40);
        Game.Tap("HelpButton/Button");
        Game.RunFor(0.5f);
        // The button has to vanish while the popup is open and return afterwards. Checking only
        // the end would not notice a popup that never opened.
        Assert.Null(HeadlessEngine.FindVisibleNode("ContinueButton"));
        Game.Tap("SplashScreenSupportPopup/CloseButton");
        Game.RunFor(0.5f);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("ContinueButton"));
    }

    [Fact]
    public void AnInterruptedDownloadCannotBeContinuedOffline()
    {
        StartGameWithInterruptedDownload(downloadedFraction: 0.4f);
        TryToContinueDownloadOffline();
        // The attempt must end in a message about the connection rather than in silence.
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text.Contains("connection"));
    }

    [Fact]
    public void AnInterruptedDownloadIsContinuedOnlineWithTheMissingFilesOnly()
    {
        StartGameWithInterruptedDownload(downloadedFraction: 0.4f);
        TryToContinueDownloadOffline();
        Device.IsOnline = true;
        _host.EnableFileDownloads();
        // Cleared after the failed attempts and before the successful one, so that the checks
        // below see the requests of the continuation alone.
        _host.RequestedFileNames.Clear();
        Game.Tap("ContinueButton");
        Game.RunUntil(() => Game.AcceptsInput);
        Assert.Distinct(_host.RequestedFileNames);
        // Files differ in size, so 40 % of the bytes can be fewer than 40 % of the files.
        AssertOnlyMissingFilesAreRequested(minPercentageOfDownloadedFiles: 25);
        AssertEventCanBePlayed();

        void AssertEventCanBePlayed()
        {
            Game.GoHome();
            Game.OpenEventBoard();
        }
    }

    [Fact]
    public void FilesThatArrivedBeforeACrashAreNotDownloadedAgain()
    {
        StartGameWithInterruptedDownload(downloadedFraction: 0.6f);
        // There is no orderly shutdown, so the files count as kept only if they were stored as
        // they arrived.
        Game.SimulateCrash();

        _host.EnableFileDownloads();
        _host.RequestedFileNames.Clear();
        Game.Start();
        AssertOnlyMissingFilesAreRequested(minPercentageOfDownloadedFiles: 40);
        Game.GoHome();
        Assert.True(BoardWeekTestGame.IsHomeIconVisible);
    }

    [Fact]
    public void AHostThatDoesNotRespondDoesNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertDownloadsDoNotDelayGameStart(responseTransformer: (_, _) => null);

    [Fact]
    public void AnInvalidResponseDoesNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertDownloadsDoNotDelayGameStart(responseTransformer: (_, _) => "<html>"u8.ToArray());

    /// <summary>
    /// Here the game receives a valid catalog and then gets none of the files listed in it.
    /// </summary>
    [Fact]
    public void MissingFilesDoNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertDownloadsDoNotDelayGameStart(responseTransformer: (name, bytes) => name == "catalog" ? bytes : null);

    /// <summary>
    /// Creating the game includes its first start, so the transformer has to be in place before. If
    /// that start waited for the packs, the download popup would be showing. The event is not
    /// entered, which sets this player apart from the one in StartGameWithInterruptedDownload.
    /// </summary>
    private void AssertDownloadsDoNotDelayGameStart(Func<string, byte[], byte[]?> responseTransformer)
    {
        _host.ResponseTransformer = responseTransformer;
        _game = new BoardWeekTestGame(host: _host);
        Assert.False(BoardWeekTestGame.IsHomeIconVisible);
        Assert.Null(DownloadPopup);
    }

    [Fact]
    public void AHostThatDoesNotRespondDoesNotDelayAPlayerWhoHasAllPacks()
    {
        StartEvent();
        Game.Close();
        // Puts a server that answers null at the host's address, once the packs are on the device.
        // The start may ask it for news but must not wait long for a reply.
        Http.AddLocalServer(_host.Url, _ => null);
        GameBoot.StartGame();
        Game.RunUntil(() => Game.AcceptsInput);
        // The value is used without subtracting a starting time, so the check relies on the clock
        // counting from the start of the game.
        var secondsUntilPlayable = Time.RealSeconds;
        Assert.InRange(secondsUntilPlayable, 0, 2);
        Game.GoHome();
        Assert.True(BoardWeekTestGame.IsHomeIconVisible);
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterARestart()
    {
        StartEventAndPublishNewEventName();
        Game.Restart();
        Assert.Equal(EventNameAfterUpdate, GetEventName());
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterALongBreak()
    {
        StartEventAndPublishNewEventName();
        // The game restarts if the player comes back after more than four hours.
        const int FiveHours = 5 * 3600;
        Game.MinimizeWindowFor(FiveHours);
        Assert.Equal(EventNameAfterUpdate, GetEventName());
    }

    /// <summary>
    /// Brings the game to the point where a new version is published but the old one is still
    /// shown. The final check matters to both callers: if the name had already changed, their
    /// restart or break would prove nothing.
    /// </summary>
    private void StartEventAndPublishNewEventName()
    {
        StartEvent();
        _host.AddFile(ThemePackLabel, EventTextsFilePath, EventTextsAfterUpdateJson).PublishPacks();
        Game.RunFor(1);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal(EventNameBeforeUpdate, GetEventName());
    }

    [Fact]
    public void ANewThemeIsNotUsedUntilTheNewBoardIsDownloadedToo()
    {
        const string BoardFile = "events/10200/board.json";
        StartEvent();
        Game.ReturnToMainBoard();
        // The new board differs only by a line break.
        var newBoard = Assets.ReadText(BoardFile) + "\n";
        _host
            .AddFile(ThemePackLabel, EventTextsFilePath, EventTextsAfterUpdateJson)
            .AddFile(BoardPackLabel, $"content/{BoardFile}", newBoard)
            .PublishPacks();
        // The theme can be downloaded but its board cannot. Using the theme alone would combine
        // packs from two versions.
        _host.DisableDownloadOfFile(newBoard);
        // Even the second start, when the new theme has long been downloaded, uses the old one.
        Game.Restart();
        Game.Restart();
        Assert.Equal(EventNameBeforeUpdate, GetEventName());

        // This start downloads the missing board before the event begins.
        _host.EnableFileDownloads();
        Game.Restart();
        Assert.Equal(EventNameAfterUpdate, GetEventName());
    }

    /// <summary>
    /// The name comes from the theme pack's text file, which the update tests replace, so it serves
    /// as the mark of the version in use.
    /// </summary>
    private static string GetEventName() => Localizer.Instance.GetLocalizedStringFromBoardWeekTable(10200, "key_event_name");

    private static DownloadContentPopup? DownloadPopup =>
        Node.Root.GetComponentsInChildren<DownloadContentPopup>(activeOnly: true).FirstOrDefault();

    private void StartEvent()
    {
        _game = new BoardWeekTestGame(host: _host);
        Game.OpenEventBoard();
    }

    private void TryToContinueDownloadOffline()
    {
        Device.IsOnline = false;
        Game.RunFor(1);
        Game.Tap("ContinueButton");
        Game.RunFor(0.5f);
    }

    private void AssertOnlyMissingFilesAreRequested(int minPercentageOfDownloadedFiles)
    {
        // Whole-number division rounds the limit down. With 21 files and at least 25 % downloaded,
        // 21 * 75 / 100 gives 15 files that may still be requested.
        var maxMissingFiles = _host.PathsOfPublishedPackFiles.Count() * (100 - minPercentageOfDownloadedFiles) / 100;
        Assert.InRange(_host.RequestedFileNames.Count, 2, maxMissingFiles);
    }

    /// <summary>The player has played the event but lost its packs.</summary>
    private void StartGameWithInterruptedDownload(float downloadedFraction)
    {
        StartEvent();
        Game.Close();
        ContentPacks.Initialize(_host.Url, GameBoot.ContentPackFileReadersByFolder);
        ContentPacks.RemovePack(ThemePackLabel);
        ContentPacks.RemovePack(BoardPackLabel);
        Game.Close();

        _host.DisconnectAfterSendingFractionOfBytes(downloadedFraction);
        GameBoot.StartGame();
        Game.RunUntil(() => DownloadPopup != null);
    }

    /// <summary>
    /// Strings do not depend on the board, so a list can be compared with one from a later start.
    /// </summary>
    private List<string> GetItemsOnBoard() => [.. Game.Board.Items.Select(item => $"{item.Entity}")];
}

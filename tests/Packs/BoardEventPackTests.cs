/*
 * Tests how the packs of a downloadable board event reach the player, from a first download during
 * play to interrupted downloads, crashes and new versions. A local host serves the packs, and
 * ChangeResponse decides what it really sends for a requested file. StartEvent creates a player
 * who has entered the event, and StartGameWithInterruptedDownload builds on it to bring her to the
 * download popup with part of the files stored. From there a test restores the responses, clears
 * RequestedFiles and continues, so that the list shows what was still missing.
 */
using System.Text;
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.PacksTests;

/// <summary>
/// The board event "Midnight Bakery" is not built in. Its two packs are downloaded during its week, while the player is on the home screen.
/// </summary>
public sealed class BoardEventPackTests : IDisposable
{
    private const string ThemePackLabel = "board_event_eventdata_10200",
        BoardPackLabel = "board_event_boarddata_10200";

    private const string OldName = "Midnight Bakery",
        NewName = "Noon Bakery";

    /// <summary>A file for the theme pack that renames the event.</summary>
    private const string NewNameFilePath = "content/texts/en/bakery.json",
        NewNameJson = $$"""{ "Feature_10200/key_event_name": "{{NewName}}" }""";

    /// <summary>
    /// Publish comes after both packs are added. Tests that add a file later have to call it again
    /// before the game can find the new version.
    /// </summary>
    private readonly PackHost _host = new PackHost().AddProjectPack(ThemePackLabel).AddProjectPack(BoardPackLabel).Publish();
    private BoardWeekGame? _game;

    /// <summary>
    /// The exclamation mark only silences the compiler: using this before a test has created the
    /// game fails with a null reference.
    /// </summary>
    private BoardWeekGame Game => _game!;

    /// <summary>
    /// The game may be null here if a test fails before creating it. It is disposed before the host
    /// that it was given.
    /// </summary>
    public void Dispose()
    {
        _game?.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void WithoutItsPacksTheEventIsNotShownAndItsSaveDoesNotChange()
    {
        _host.StopServer();
        _game = new BoardWeekGame(host: _host);
        Assert.False(BoardWeekGame.IsIconVisible);
        // The save is compared as text, so a field that changes during a start without packs makes
        // the test fail, whichever field it is.
        var save = JsonUtils.SerializeWithRetries(Game.EventSave);
        Game.Restart();
        Game.GoHome();
        Assert.Equal(save, JsonUtils.SerializeWithRetries(Game.EventSave));
    }

    [Fact]
    public void AnEventThatIsDownloadedWhileTheGameRunsCanBePlayedAndWorksOfflineLater()
    {
        _host.StopServer();
        _game = new BoardWeekGame(host: _host);

        // The download starts when the player comes home.
        _host.StartServer();
        Game.Tap("PlayButton");
        Game.RunFor(3);
        Game.GoHome();
        // Waits for the icon instead of a fixed time, since the icon is the sign that both packs
        // have arrived. Going home once more then brings up the event popup.
        Game.RunUntil(() => BoardWeekGame.IsIconVisible);
        Game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), Game.PopupName);
        Game.OpenEventBoard();
        Game.CompleteFirstTask();
        Assert.True(Game.EventSave.Progress > 0);
        AssertSpawnersOfEventWork();
        AssertItemsAreKeptOffline();

        // The balance values do not mention these spawners.
        void AssertSpawnersOfEventWork()
        {
            const int Taps = 3;
            var spawner = Game
                .Board.BoardData.GetAllItemSets()
                .SelectMany(set => set.Items)
                .OfType<BoardItemTapSpawner>()
                .First()
                .ToItemInfo();
            var cell = Game.Board.GetFreeCells()[0].BoardIndex;
            // The spawner is put on the board before the items are counted. Otherwise it would
            // itself raise the count and the test would pass without a single spawned item.
            var spawnerOnBoard = Game.PutItem($"{spawner} full", cell.x, cell.y);
            var itemCount = GetItemsOnBoard().Count;
            for (var tap = 0; tap < Taps; tap++, Game.RunFor(0.7f))
                Game.TapOn(spawnerOnBoard.Node);
            Assert.True(GetItemsOnBoard().Count > itemCount);
            // Three taps may cost between 1 and 3 energy: tapping is not free, and it does not
            // cost more than one per tap on average.
            Assert.InRange(Game.EventSave.LevelEnergySpend, 1, Taps);
        }

        void AssertItemsAreKeptOffline()
        {
            _host.StopServer();
            Game.RunFor(4);
            // Taken while the board still exists. After the crash the list is built anew from the
            // loaded board, and both lists must agree in order as well as in content.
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
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        var missingBytes = Packs.GetMissingBytes(ThemePackLabel, BoardPackLabel);
        // The missing share is rounded up so that the bar never promises too much: if 61.2 % is
        // missing, 62 is subtracted and 38 counts as done.
        var donePercentage = 100 - (int)Math.Ceiling(100f * missingBytes / _host.PublishedBytes);
        // Only complete files count, so it may be a little less than 40 %.
        Assert.InRange(donePercentage, 30, 40);
        // The same whole-number arithmetic as the bar is needed for an exact match. With 38 %
        // done, 33 * 38 / 100 is 12 and the bar shows 65 + 12 = 77.
        Assert.Equal(
            BarBeforeDownload + (BarAfterDownload - BarBeforeDownload) * donePercentage / 100,
            Game.Master.SplashScreen.LoadingPercentage
        );
    }

    [Fact]
    public void AfterAnInterruptedDownloadThePlayerCanOpenAndCloseTheSupportPopup()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        // The help button appears some time after a second attempt to download.
        Game.Tap("ContinueButton");
        Game.RunUntil(() => HeadlessEngine.FindVisibleNode("HelpButton/Button") != null, 40);
        Game.Tap("HelpButton/Button");
        Game.RunFor(0.5f);
        // The popup hides the continue button while it is open. The check after closing makes sure
        // that the player gets the button back and is not stuck on the splash screen.
        Assert.Null(HeadlessEngine.FindVisibleNode("ContinueButton"));
        Game.Tap("SplashScreenSupportPopup/CloseButton");
        Game.RunFor(0.5f);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("ContinueButton"));
    }

    [Fact]
    public void WithoutANetworkConnectionAnInterruptedDownloadCannotBeContinued()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        TryToContinueOffline();
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text.Contains("connection"));
    }

    [Fact]
    public void AnInterruptedDownloadIsContinuedWithTheMissingFilesOnlyOnceThePlayerIsOnline()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        TryToContinueOffline();
        Device.IsOnline = true;
        // Sending the bytes unchanged ends the interruption. The request list is cleared next,
        // because it still holds the names from the first attempt.
        _host.ChangeResponse = (_, bytes) => bytes;
        _host.RequestedFiles.Clear();
        Game.Tap("ContinueButton");
        Game.RunUntil(() => Game.AcceptsInput);
        // Equal counts mean that no file was requested twice.
        Assert.Equal(_host.RequestedFiles.Count, _host.RequestedFiles.Distinct().Count());
        // At least a quarter of the files had arrived before the interruption.
        Assert.InRange(_host.RequestedFiles.Count, 2, _host.PublishedFiles.Count() * 3 / 4);
        Game.GoHome();
        Game.OpenEventBoard();
    }

    [Fact]
    public void FilesThatArrivedBeforeACrashAreNotDownloadedAgain()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.6f);
        // The crash comes when the popup is already open, so whatever arrived must have been
        // stored during the download and not at an orderly end.
        Game.SimulateCrash();

        _host.ChangeResponse = (_, bytes) => bytes;
        _host.RequestedFiles.Clear();
        Game.Start();
        // At least two fifths of the files had arrived before the crash.
        Assert.InRange(_host.RequestedFiles.Count, 2, _host.PublishedFiles.Count() * 3 / 5);
        Game.GoHome();
        Assert.True(BoardWeekGame.IsIconVisible);
    }

    [Fact]
    public void AHostThatDoesNotRespondDoesNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertStartIsNotDelayedBy(changeResponse: (_, _) => null);

    [Fact]
    public void AnInvalidResponseDoesNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertStartIsNotDelayedBy(changeResponse: (_, _) => "<html>"u8.ToArray());

    /// <summary>
    /// The catalog arrives, so the game learns that there are packs, but the files it lists do not.
    /// </summary>
    [Fact]
    public void MissingFilesDoNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertStartIsNotDelayedBy(changeResponse: (name, bytes) => name == "catalog" ? bytes : null);

    /// <summary>
    /// The response is set before the game is created, because creating it already runs the first
    /// start. The event board is never opened here, so this player has nothing to wait for.
    /// </summary>
    private void AssertStartIsNotDelayedBy(Func<string, byte[], byte[]?> changeResponse)
    {
        _host.ChangeResponse = changeResponse;
        _game = new BoardWeekGame(host: _host);
        Assert.False(BoardWeekGame.IsIconVisible);
        Assert.Null(DownloadPopup);
    }

    [Fact]
    public void AHostThatDoesNotRespondDoesNotDelayAPlayerWhoHasAllPacks()
    {
        StartEvent();
        Game.Close();
        // From here on the host's address answers null. The packs were downloaded by StartEvent,
        // so the start has to manage with what is stored.
        Http.AddLocalServer(_host.Url, _ => null);
        GameBoot.StartGame();
        Game.RunUntil(() => Game.AcceptsInput);
        var secondsUntilPlayable = Time.RealSeconds;
        Assert.InRange(secondsUntilPlayable, 0, 2);
        Game.GoHome();
        Assert.True(BoardWeekGame.IsIconVisible);
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterARestart()
    {
        PublishNewNameDuringEvent();
        Game.Restart();
        Assert.Equal(NewName, GetEventName());
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterALongBreak()
    {
        PublishNewNameDuringEvent();
        const int FiveHours = 5 * 3600;
        Game.MinimizeWindowFor(FiveHours);
        Assert.Equal(NewName, GetEventName());
    }

    /// <summary>
    /// Leaves the game running with the old name although a new version has been published. The
    /// last check makes sure that the change seen by the callers comes from their restart or break.
    /// </summary>
    private void PublishNewNameDuringEvent()
    {
        StartEvent();
        _host.AddFile(ThemePackLabel, NewNameFilePath, NewNameJson).Publish();
        Game.RunFor(1);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal(OldName, GetEventName());
    }

    [Fact]
    public void ANewThemeIsNotUsedUntilTheNewBoardIsDownloadedToo()
    {
        const string BoardFile = "events/10200/board.json";
        StartEvent();
        Game.ReturnToMainBoard();
        var newBoard = Assets.ReadText(BoardFile) + "\n";
        // The host names files by the hash of their content. The extra line break gives the board
        // a new hash, and thereby a new file to download, without changing its meaning as JSON.
        var fileNameOfNewBoard = Packs.GetHash(Encoding.UTF8.GetBytes(newBoard));
        _host.AddFile(ThemePackLabel, NewNameFilePath, NewNameJson).AddFile(BoardPackLabel, $"content/{BoardFile}", newBoard).Publish();
        _host.ChangeResponse = (name, bytes) => name == fileNameOfNewBoard ? null : bytes;
        // A new version is used one start after its download at the latest.
        Game.Restart();
        Game.Restart();
        Assert.Equal(OldName, GetEventName());

        _host.ChangeResponse = (_, bytes) => bytes;
        // One restart is enough now: it fetches the board that was held back and uses both new
        // packs together.
        Game.Restart();
        Assert.Equal(NewName, GetEventName());
    }

    private static string GetEventName() => Localizer.Instance.GetLocalizedStringFromBoardEventTable(10200, "key_event_name");

    private static DownloadCharacterPopup? DownloadPopup =>
        Node.Root.GetComponentsInChildren<DownloadCharacterPopup>(activeOnly: true).FirstOrDefault();

    private void StartEvent()
    {
        _game = new BoardWeekGame(host: _host);
        Game.OpenEventBoard();
    }

    private void TryToContinueOffline()
    {
        Device.IsOnline = false;
        Game.RunFor(1);
        Game.Tap("ContinueButton");
        Game.RunFor(0.5f);
    }

    /// <summary>Starts the game of a player who has played the event but lost its packs. The new download is interrupted.</summary>
    private void StartGameWithInterruptedDownload(float shareOfBytes)
    {
        StartEvent();
        Game.Close();
        Packs.Open(_host.Url, GameBoot.PackFileReadersByFolder);
        Packs.RemoveLabel(ThemePackLabel);
        Packs.RemoveLabel(BoardPackLabel);
        Game.Close();

        _host.DisconnectAfterShare(shareOfBytes);
        GameBoot.StartGame();
        Game.RunUntil(() => DownloadPopup != null);
    }

    /// <summary>
    /// Turns the items into strings, so that a list stays unchanged when the board it came from is
    /// gone.
    /// </summary>
    private List<string> GetItemsOnBoard() => [.. Game.Board.Items.Select(item => $"{item.Entity}")];
}

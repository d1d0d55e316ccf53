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

    /// <summary>A file for the theme pack that renames the event.</summary>
    private const string NewNameFilePath = "content/texts/en/bakery.json",
        NewNameJson = """{ "Feature_10200/key_event_name": "Noon Bakery" }""";

    private readonly PackHost _host = new PackHost().AddProjectPack(ThemePackLabel).AddProjectPack(BoardPackLabel).Publish();
    private BoardWeekGame? _game;

    private BoardWeekGame Game => _game!;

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
        var save = JsonUtils.SerializeWithRetries(Game.EventSave);
        Game.Restart();
        Game.GoHome();
        Assert.Equal(save, JsonUtils.SerializeWithRetries(Game.EventSave));
    }

    [Fact]
    public void TheEventOpensInARunningGameAfterItsDownloadAndWorksOfflineLater()
    {
        _host.StopServer();
        _game = new BoardWeekGame(host: _host);

        _host.StartServer();
        Game.Tap("PlayButton");
        Game.RunFor(3);
        Game.GoHome();
        Game.RunUntil(() => BoardWeekGame.IsIconVisible);
        Game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), Game.PopupName);
        Game.OpenEventBoard();
        Game.CompleteFirstTask();
        Assert.True(Game.EventSave.Progress > 0);
        // The spawners of the event work, although the balance values do not mention them.
        var spawner = Game.Board.BoardData.GetAllItemSets().SelectMany(set => set.Items).OfType<BoardItemTapSpawner>().First().ToItemInfo();
        var cell = Game.Board.GetFreeCells()[0].BoardIndex;
        var spawnerOnBoard = Game.PutItem($"{spawner} full", cell.x, cell.y);
        var itemCount = GetItemsOnBoard().Count;
        for (var taps = 0; taps < 3; taps++, Game.RunFor(0.7f))
            Game.TapOn(spawnerOnBoard.Node);
        Assert.True(GetItemsOnBoard().Count > itemCount);
        Assert.InRange(Game.EventSave.LevelEnergySpend, 1, 3);

        _host.StopServer();
        Game.RunFor(4);
        var items = GetItemsOnBoard();
        Game.SimulateCrash();
        Game.Start();
        Game.GoHome();
        Game.OpenEventBoard();
        Assert.Equal(items, GetItemsOnBoard());
    }

    [Fact]
    public void TheLoadingBarShowsHowMuchOfAnInterruptedDownloadIsDone()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        var missingBytes = Packs.GetMissingBytes(ThemePackLabel, BoardPackLabel);
        var percentage = 100 - (int)Math.Ceiling(100f * missingBytes / _host.PublishedBytes);
        Assert.InRange(percentage, 30, 40);
        // The download takes the loading bar from 65 % to 98 %.
        Assert.Equal(65 + 33 * percentage / 100, Game.Master.SplashScreen.LoadingPercentage);
    }

    [Fact]
    public void AfterAnInterruptedDownloadThePlayerCanOpenTheSupportPopup()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        Game.Tap("ContinueButton");
        Game.RunUntil(() => HeadlessEngine.FindVisibleNode("HelpButton/Button") != null, 40);
        Game.Tap("HelpButton/Button");
        Game.RunFor(0.5f);
        Assert.Null(HeadlessEngine.FindVisibleNode("ContinueButton"));
        Game.Tap("SplashScreenSupportPopup/CloseButton");
        Game.RunFor(0.5f);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("ContinueButton"));
    }

    [Fact]
    public void AnInterruptedDownloadContinuesWithTheMissingFilesOnceThePlayerIsOnline()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.4f);
        Device.IsOnline = false;
        Game.RunFor(1);
        Game.Tap("ContinueButton");
        Game.RunFor(0.5f);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text.Contains("connection"));

        Device.IsOnline = true;
        _host.ChangeResponse = (_, bytes) => bytes;
        _host.RequestedFiles.Clear();
        Game.Tap("ContinueButton");
        Game.RunUntil(() => Game.AcceptsInput);
        Assert.Equal(_host.RequestedFiles.Count, _host.RequestedFiles.Distinct().Count());
        Assert.InRange(_host.RequestedFiles.Count, 2, _host.PublishedFiles.Count() * 3 / 4);
        Game.GoHome();
        Game.OpenEventBoard();
    }

    [Fact]
    public void FilesThatArrivedBeforeACrashAreNotDownloadedAgain()
    {
        StartGameWithInterruptedDownload(shareOfBytes: 0.6f);
        Game.SimulateCrash();

        _host.ChangeResponse = (_, bytes) => bytes;
        _host.RequestedFiles.Clear();
        Game.Start();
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

    [Fact]
    public void MissingFilesDoNotDelayPlayersWhoHaveNotStartedTheEvent() =>
        AssertStartIsNotDelayedBy(changeResponse: (name, bytes) => name == "catalog" ? bytes : null);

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
        Http.AddLocalServer(_host.Url, _ => null);
        GameBoot.StartGame();
        Game.RunUntil(() => Game.AcceptsInput);
        Assert.InRange(Time.RealSeconds, 0, 2);
        Game.GoHome();
        Assert.True(BoardWeekGame.IsIconVisible);
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterARestart()
    {
        PublishNewNameDuringEvent();
        Game.Restart();
        Assert.Equal("Noon Bakery", GetEventName());
    }

    [Fact]
    public void ANewVersionOfTheEventIsUsedAfterALongBreak()
    {
        PublishNewNameDuringEvent();
        Game.MinimizeWindowFor(5 * 3600);
        Assert.Equal("Noon Bakery", GetEventName());
    }

    private void PublishNewNameDuringEvent()
    {
        StartEvent();
        _host.AddFile(ThemePackLabel, NewNameFilePath, NewNameJson).Publish();
        Game.RunFor(1);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal("Midnight Bakery", GetEventName());
    }

    [Fact]
    public void ANewThemeIsOnlyUsedTogetherWithTheNewBoard()
    {
        const string BoardFile = "events/10200/board.json";
        StartEvent();
        Game.ReturnToMainBoard();
        var newBoard = Assets.ReadText(BoardFile) + "\n";
        _host.AddFile(ThemePackLabel, NewNameFilePath, NewNameJson).AddFile(BoardPackLabel, $"content/{BoardFile}", newBoard).Publish();
        _host.ChangeResponse = (name, bytes) => name == Packs.GetHash(Encoding.UTF8.GetBytes(newBoard)) ? null : bytes;
        for (var start = 0; start < 2; start++)
            Game.Restart();
        Assert.Equal("Midnight Bakery", GetEventName());

        _host.ChangeResponse = (_, bytes) => bytes;
        Game.Restart();
        Assert.Equal("Noon Bakery", GetEventName());
    }

    private static string GetEventName() => Localizer.Instance.GetLocalizedStringFromBoardEventTable(10200, "key_event_name");

    private static DownloadCharacterPopup? DownloadPopup =>
        Node.Root.GetComponentsInChildren<DownloadCharacterPopup>(activeOnly: true).FirstOrDefault();

    private void StartEvent()
    {
        _game = new BoardWeekGame(host: _host);
        Game.OpenEventBoard();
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

    private List<string> GetItemsOnBoard() => [.. Game.Board.Items.Select(item => $"{item.Entity}")];
}

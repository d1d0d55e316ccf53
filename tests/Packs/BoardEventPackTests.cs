using System.Text;
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.PacksTests;

/// <summary>An event that the game has never seen comes over the wire, played by a player who is at home in its week.</summary>
public sealed class BakeryTests : IDisposable
{
    private const string Look = "board_event_eventdata_10200",
        Board = "board_event_boarddata_10200";

    private readonly PackHost _host = new PackHost().PutProjectPack(Look).PutProjectPack(Board).Publish();
    private EventPlay? _game;

    private EventPlay Game => _game!;

    public void Dispose()
    {
        _game?.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void It_opens_while_the_game_runs_and_stays_without_the_host()
    {
        _host.TurnOff();
        _game = new EventPlay(host: _host);
        Assert.False(EventPlay.ShowsIcon);
        var record = JsonUtils.SerializeWithRetries(Game.Record);
        Game.Restart();
        Game.GoHome();
        Assert.Equal(record, JsonUtils.SerializeWithRetries(Game.Record));

        _host.TurnOn();
        Game.Tap("PlayButton");
        Game.RunFor(3);
        Game.GoHome();
        Game.RunUntil(() => EventPlay.ShowsIcon);
        Game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), Game.PopupName);
        Game.Enter();
        Game.Deliver();
        Assert.True(Game.Record.Progress > 0);
        // It has no balance of its own, and yet its oven gives what is baked there.
        var kind = Game.Board.BoardData.GetAllItemSets().SelectMany(set => set.Items).OfType<BoardItemTapSpawner>().First().ToItemInfo();
        var cell = Game.Board.GetFreeCells()[0].BoardIndex;
        var (oven, baked) = (Game.PutItem($"{kind} full", cell.x, cell.y), Items().Count);
        for (var taps = 0; taps < 3; taps++, Game.RunFor(0.7f))
            Game.TapOn(oven.Node);
        Assert.True(Items().Count > baked);
        Assert.InRange(Game.Record.LevelEnergySpend, 1, 3);

        _host.TurnOff();
        Game.RunFor(4);
        var items = Items();
        Game.SimulateCrash();
        Game.Start();
        Game.GoHome();
        Game.Enter();
        Assert.Equal(items, Items());
    }

    [Fact]
    public void A_start_that_breaks_off_goes_on_from_there()
    {
        PlayTheBakery();
        Clear();
        _host.BreakOffAt(0.4f);
        GameBoot.StartGame();
        Game.RunUntil(() => DownloadPopup != null);
        var missing = Packs.GetMissingBytes(Look, Board);
        var share = 100 - (int)Math.Ceiling(100f * missing / _host.Size);
        Assert.InRange(share, 30, 40);
        Assert.Equal(65 + 33 * share / 100, Game.Master.SplashScreen.Percentage);

        // It breaks off again, and after a while she is offered help, for which the popup makes room.
        Game.Tap("ContinueButton");
        Game.RunUntil(() => HeadlessEngine.FindVisibleNode("HelpButton/Button") != null, 40);
        Game.Tap("HelpButton/Button");
        Game.RunFor(0.5f);
        Assert.Null(HeadlessEngine.FindVisibleNode("ContinueButton"));
        Game.Tap("SplashScreenSupportPopup/CloseButton");
        Game.RunFor(0.5f);

        Device.IsOnline = false;
        Game.RunFor(1);
        Game.Tap("ContinueButton");
        Game.RunFor(0.5f);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text.Contains("connection"));

        Device.IsOnline = true;
        _host.Spoil = (_, bytes) => bytes;
        _host.Asked.Clear();
        Game.Tap("ContinueButton");
        Game.RunUntil(() => Game.AcceptsInput);
        Assert.Equal(_host.Asked.Count, _host.Asked.Distinct().Count());
        Assert.InRange(_host.Asked.Count, 2, _host.Files.Count() * 3 / 4);
        Game.GoHome();
        Game.Enter();
    }

    [Fact]
    public void A_crash_in_mid_download_costs_nothing_that_has_come()
    {
        PlayTheBakery();
        Clear();
        _host.BreakOffAt(0.6f);
        GameBoot.StartGame();
        Game.RunUntil(() => DownloadPopup != null);
        Game.SimulateCrash();

        _host.Spoil = (_, bytes) => bytes;
        _host.Asked.Clear();
        Game.Start();
        Assert.InRange(_host.Asked.Count, 2, _host.Files.Count() * 3 / 5);
        Game.GoHome();
        Assert.True(EventPlay.ShowsIcon);
    }

    [Theory]
    [InlineData("no answer")]
    [InlineData("garbage")]
    [InlineData("only the catalog")]
    public void Who_has_not_seen_it_yet_gets_into_the_game_whatever_the_host_does(string fault)
    {
        _host.Spoil = (name, bytes) =>
            fault switch
            {
                "garbage" => "<html>"u8.ToArray(),
                "only the catalog" when name == "catalog" => bytes,
                _ => null,
            };
        _game = new EventPlay(host: _host);
        Assert.False(EventPlay.ShowsIcon);
        Assert.Null(DownloadPopup);
    }

    [Fact]
    public void A_host_that_never_answers_does_not_keep_a_player_waiting_who_has_it_all()
    {
        PlayTheBakery();
        Game.Close();
        Http.AddLocalServer(_host.Address, _ => null);
        GameBoot.StartGame();
        Game.RunUntil(() => Game.AcceptsInput);
        Assert.InRange(Time.RealSeconds, 0, 2);
        Game.GoHome();
        Assert.True(EventPlay.ShowsIcon);
    }

    [Theory]
    [InlineData("a start")]
    [InlineData("a return after hours")]
    public void A_new_version_waits_until_nobody_plays_the_old_one(string end)
    {
        PlayTheBakery();
        var board = Game.Board.BoardData;
        _host.Put(Look, "content/texts/en/bakery.json", "{ \"Feature_10200/key_event_name\": \"Noon Bakery\" }").Publish();
        Game.RunFor(1);
        Game.Tap("HomeButton");
        Game.RunFor(8);
        Assert.Equal("Midnight Bakery", Name());
        if (end == "a start")
            Game.Restart();
        else
            Game.MinimizeFor(5 * 3600);
        Assert.Equal("Noon Bakery", Name());
    }

    [Fact]
    public void ANewLookWaitsForTheBoardThatGoesWithIt()
    {
        const string Cells = "content/events/10200/board.json";
        PlayTheBakery();
        Game.Leave();
        var cells = Assets.ReadText("events/10200/board.json") + "\n";
        _host
            .Put(Look, "content/texts/en/bakery.json", "{ \"Feature_10200/key_event_name\": \"Noon Bakery\" }")
            .Put(Board, Cells, cells)
            .Publish();
        _host.Spoil = (name, bytes) => name == Packs.GetHash(Encoding.UTF8.GetBytes(cells)) ? null : bytes;
        for (var start = 0; start < 2; start++)
            Game.Restart();
        Assert.Equal("Midnight Bakery", Name());

        _host.Spoil = (_, bytes) => bytes;
        Game.Restart();
        Assert.Equal("Noon Bakery", Name());
    }

    private static string Name() => Localizer.Instance.GetLocalizedFromBoardEventTable(10200, "key_event_name");

    private static DownloadCharacterPopup? DownloadPopup =>
        Node.Root.GetComponentsInChildren<DownloadCharacterPopup>(activeOnly: true).FirstOrDefault();

    private void PlayTheBakery()
    {
        _game = new EventPlay(host: _host);
        Game.Enter();
    }

    private void Clear()
    {
        Game.Close();
        Packs.Open(_host.Address, GameBoot.PackFileReadersByFolder);
        Packs.RemoveLabel(Look);
        Packs.RemoveLabel(Board);
        Game.Close();
    }

    private List<string> Items() => [.. Game.Board.Items.Select(item => $"{item.Entity}")];
}

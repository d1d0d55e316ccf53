/*
 * Plays a board event whose two packs come from a test host, and checks what the player meets when
 * that host is off, breaks off, answers nonsense or publishes something newer. PlayTheBakery makes
 * a player who has started the event, which matters because her next start waits for missing
 * packs, while a newcomer's does not. Clear then takes the packs away, so that the following start
 * has to download them again. Tests that want a broken download to succeed later must first set
 * Spoil to pass the bytes through.
 */
using System.Text;
using Tests.BoardWeeksTests;
using Tests.TasksTests;

namespace Tests.PacksTests;

/// <summary>An event that the game has never seen comes over the wire, played by a player who is at home in its week.</summary>
public sealed class BakeryTests : IDisposable
{
    private const string Look = "board_event_eventdata_10200",
        Board = "board_event_boarddata_10200";

    /// <summary>
    /// xUnit creates a new instance for each test and each theory case, so a host that one test
    /// turns off or spoils does not carry over to the next.
    /// </summary>
    private readonly PackHost _host = new PackHost().PutProjectPack(Look).PutProjectPack(Board).Publish();
    private EventPlay? _game;

    /// <summary>
    /// Null until a test has set _game, directly or through PlayTheBakery.
    /// </summary>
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
        // Kept as text so that the two states are compared by value, even if the restart loads the
        // record into a new object.
        var record = JsonUtils.ForceSerializeToJson(Game.Record);
        Game.Reopen();
        Game.GoHome();
        Assert.Equal(record, JsonUtils.ForceSerializeToJson(Game.Record));

        _host.TurnOn();
        Game.Tap("PlayButton");
        Game.Step(3);
        Game.GoHome();
        Game.StepUntil(() => EventPlay.ShowsIcon);
        Game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), Game.PopupName);
        Game.Enter();
        Game.Deliver();
        Assert.True(Game.Record.Progress > 0);
        // It has no balance of its own, and yet its oven gives what is baked there.
        var kind = Game.Board.BoardData.GetAllSets().SelectMany(set => set.Items).OfType<BoardItemDefaultSpawner>().First().ToItemInfo();
        var cell = Game.Board.GetAvailableCells()[0].BoardIndex;
        // The tuple is evaluated from left to right: the oven is put down before the items are
        // counted, so it is already in the count and does not pass for something baked.
        var (oven, baked) = (Game.Put($"{kind} full", cell.x, cell.y), Items().Count);
        for (var taps = 0; taps < 3; taps++, Game.Step(0.7f))
            Game.TapOn(oven.Node);
        Assert.True(Items().Count > baked);
        Assert.InRange(Game.Record.LevelEnergySpend, 1, 3);

        _host.TurnOff();
        Game.Step(4);
        // Read before the kill, because Items looks at the running board.
        var items = Items();
        Game.Kill();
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
        GameBoot.Start();
        Game.StepUntil(() => DownloadPopup != null);
        var missing = Packs.MissingBytes(Look, Board);
        // Rounding the missing part up rounds the finished part down: with 61.2 % missing, 62 is
        // subtracted and 38 remains.
        var share = 100 - (int)Math.Ceiling(100f * missing / _host.Size);
        Assert.InRange(share, 30, 40);
        // The download moves the bar from 65 to 98. A share of 38 gives 33 * 38 / 100 = 12 in
        // whole numbers, so the bar stands at 77.
        Assert.Equal(65 + 33 * share / 100, Game.Master.SplashScreen.Percentage);

        // It breaks off again, and after a while she is offered help, for which the popup makes room.
        Game.Tap("ContinueButton");
        Game.StepUntil(() => HeadlessEngine.Visible("HelpButton/Button") != null, 40);
        Game.Tap("HelpButton/Button");
        Game.Step(0.5f);
        Assert.Null(HeadlessEngine.Visible("ContinueButton"));
        Game.Tap("SplashScreenSupportPopup/CloseButton");
        Game.Step(0.5f);

        Device.IsOnline = false;
        Game.Step(1);
        Game.Tap("ContinueButton");
        Game.Step(0.5f);
        Assert.Contains(Node.Root.GetAllInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text.Contains("connection"));

        Device.IsOnline = true;
        _host.Spoil = (_, bytes) => bytes;
        _host.Asked.Clear();
        Game.Tap("ContinueButton");
        Game.StepUntil(() => Game.TakesInput);
        Assert.Equal(_host.Asked.Count, _host.Asked.Distinct().Count());
        // Asked was cleared before the continuation, so files from before the break must not show
        // up here. Of 20 files, at most 15 may be requested.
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
        GameBoot.Start();
        Game.StepUntil(() => DownloadPopup != null);
        Game.Kill();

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
        // The host sends what this returns. "no answer" matches no arm of its own and falls
        // through to null, also for the catalog, whereas "garbage" replaces even the catalog.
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
        // Takes over the host's address with a server that answers null, after the packs have
        // already been downloaded.
        Http.Serve(_host.Address, _ => null);
        GameBoot.Start();
        Game.StepUntil(() => Game.TakesInput);
        Assert.InRange(Time.RealNow, 0, 2);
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
        Game.Step(1);
        Game.Tap("HomeButton");
        Game.Step(8);
        Assert.Equal("Midnight Bakery", Name());
        if (end == "a start")
            Game.Reopen();
        else
            Game.Minimise(5 * 3600);
        Assert.Equal("Noon Bakery", Name());
    }

    [Fact]
    public void ANewLookWaitsForTheBoardThatGoesWithIt()
    {
        const string Cells = "content/events/10200/board.json";
        PlayTheBakery();
        Game.Leave();
        var cells = Assets.Text("events/10200/board.json") + "\n";
        _host
            .Put(Look, "content/texts/en/bakery.json", "{ \"Feature_10200/key_event_name\": \"Noon Bakery\" }")
            .Put(Board, Cells, cells)
            .Publish();
        // Files are requested by the hash of their content, so the new board is recognised by
        // hashing its text. The added line break is enough to change that hash.
        _host.Spoil = (name, bytes) => name == Packs.HashOf(Encoding.UTF8.GetBytes(cells)) ? null : bytes;
        for (var start = 0; start < 2; start++)
            Game.Reopen();
        Assert.Equal("Midnight Bakery", Name());

        _host.Spoil = (_, bytes) => bytes;
        Game.Reopen();
        Assert.Equal("Noon Bakery", Name());
    }

    /// <summary>
    /// The published text file changes just this key, so the name tells which version of the look
    /// is in use.
    /// </summary>
    private static string Name() => Localizer.Instance.GetLocalizedFromBoardEventTable(10200, "key_event_name");

    private static DownloadCharPopup? DownloadPopup => Node.Root.GetAllInChildren<DownloadCharPopup>(activeOnly: true).FirstOrDefault();

    private void PlayTheBakery()
    {
        _game = new EventPlay(host: _host);
        Game.Enter();
    }

    /// <summary>
    /// The packs can be cleared only while they are open, hence Packs.Open between the two closes.
    /// The second close leaves nothing running for the start that follows.
    /// </summary>
    private void Clear()
    {
        Game.Close();
        Packs.Open(_host.Address, GameBoot.PackFolders);
        Packs.Clear(Look);
        Packs.Clear(Board);
        Game.Close();
    }

    private List<string> Items() => [.. Game.Board.Items.Select(item => $"{item.Entity}")];
}

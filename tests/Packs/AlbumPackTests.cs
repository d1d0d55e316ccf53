namespace Tests.PacksTests;

/// <summary>An album and a party that the game has never seen come over the wire, on a Wednesday in spring.</summary>
public sealed class AlbumPackTests : IDisposable
{
    private const string Album = "postcards",
        Party = "feature_109";

    private const int Kites = 109;

    /// <summary>From the bench's first day to the Wednesday after the postcards begin.</summary>
    private const int UntilPostcards = 35 * 24 * 3600;

    private readonly PackHost _host = new PackHost().PutProjectPack(Album).PutProjectPack(Party).Publish();
    private readonly HeadlessGame _game = new();

    public AlbumPackTests()
    {
        HeadlessEngine.AlsoRun("CardAlbum");
        HeadlessEngine.AlsoRun("DailyChallenge");
        Settings.Overrides["AddressableCdnHost"] = _host.Address;
        Settings.Overrides["ServiceProfile"] = "packs";
    }

    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    private static CardCollectionHandler? Shown => CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler;

    private static int? PartyToday => DailyChallengeHandlerManager.Current?.Day?.ID;

    [Fact]
    public void They_open_in_a_running_game_and_stay_without_the_host()
    {
        _host.TurnOff();
        _game.ReturnAt(12, UntilPostcards);
        _game.Step(2);
        Assert.Equal((null, null), (Shown, PartyToday));

        _host.TurnOn();
        _game.ComeHomeTo(() => false);
        _game.StepUntil(() => Shown != null && PartyToday != null);
        Assert.Equal((CardCollectionState.Active, Kites), (Shown!.CollectionState, PartyToday));
        Assert.Equal(36, Shown.Album.GetTotalCardCount());
        Assert.Equal("Postcards!", Shown.Text("key_main_popup_title"));
        // What the book does not word itself is said as usual.
        Assert.Equal("Joker", Shown.Text("key_joker_popup_title_common"));

        _game.Step(4);
        _host.TurnOff();
        _game.Kill();
        _game.Start();
        Assert.Equal((CardCollectionState.Active, Kites), (Shown!.CollectionState, PartyToday));
    }

    [Fact]
    public void They_are_fetched_before_their_day_and_who_is_offline_then_misses_nothing()
    {
        _game.ReturnAt(12);
        _game.Step(3);
        Assert.Equal("gossip", Shown!.Album.ContentLabel);
        _host.TurnOff();
        _game.Reopen(UntilPostcards);
        _game.Step(1);
        Assert.Equal((Album, Kites), (Shown!.Album.ContentLabel, PartyToday));
    }

    [Fact]
    public void A_book_with_cards_in_it_is_waited_for_when_its_pictures_are_lost()
    {
        _game.ReturnAt(12, UntilPostcards);
        _game.StepUntil(() => Shown != null);
        Shown!.StartCollection();
        _game.Step(4);
        Packs.Clear(Album);
        _game.Close();

        _host.Spoil = (name, bytes) => name == "catalog" ? bytes : null;
        GameBoot.Start();
        _game.StepUntil(() => HeadlessEngine.Visible("DownloadCharPopup/ContinueButton") != null);
        _host.Spoil = (_, bytes) => bytes;
        _game.Tap("DownloadCharPopup/ContinueButton");
        _game.StepUntil(() => _game.TakesInput);
        Assert.Equal((Album, CardCollectionState.Active), (Shown!.Album.ContentLabel, Shown.CollectionState));
    }
}

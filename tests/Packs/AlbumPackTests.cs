/*
 * A headless game gets an album and a daily challenge from a local pack host, and the tests check
 * that both open on their day, survive a crash offline and are waited for if their files are gone.
 * The constructor sets the host's address before any test starts the game. Each test then controls
 * two things: whether the host answers, and how far the clock has moved.
 */
namespace Tests.PacksTests;

/// <summary>An album and a party that the game has never seen come over the wire, on a Wednesday in spring.</summary>
public sealed class AlbumPackTests : IDisposable
{
    private const string Album = "postcards",
        Party = "feature_109";

    private const int Kites = 109;

    /// <summary>From the bench's first day to the Wednesday after the postcards begin.</summary>
    private const int UntilPostcards = 35 * 24 * 3600;

    /// <summary>
    /// Must be published before the constructor body reads `Address`; initializers run first, which
    /// ensures that.
    /// </summary>
    private readonly PackHost _host = new PackHost().PutProjectPack(Album).PutProjectPack(Party).Publish();
    private readonly HeadlessGame _game = new();

    public AlbumPackTests()
    {
        HeadlessEngine.EnableFeatures("CardAlbum");
        HeadlessEngine.EnableFeatures("DailyChallenge");
        Settings.Overrides["AddressableCdnHost"] = _host.Address;
        Settings.Overrides["ServiceProfile"] = "packs";
    }

    /// <summary>
    /// The game is closed before the host that it may still be using.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    private static CardAlbumHandler? Shown => CardAlbumManager.Current?.CurrentAlbum;

    private static int? PartyToday => DailyChallengeManager.Current?.CurrentDay?.ID;

    [Fact]
    public void They_open_in_a_running_game_and_stay_without_the_host()
    {
        _host.TurnOff();
        _game.ReturnAt(12, UntilPostcards);
        _game.RunFor(2);
        Assert.Equal((null, null), (Shown, PartyToday));

        _host.TurnOn();
        _game.ComeHomeTo(() => false);
        _game.RunUntil(() => Shown != null && PartyToday != null);
        Assert.Equal((CardAlbumState.Active, Kites), (Shown!.AlbumState, PartyToday));
        Assert.Equal(36, Shown.AlbumConfig.GetTotalCardCount());
        Assert.Equal("Postcards!", Shown.GetText("key_main_popup_title"));
        // What the book does not word itself is said as usual.
        Assert.Equal("Joker", Shown.GetText("key_joker_popup_title_common"));

        // Time for the game to save, since the simulated crash skips a regular exit.
        _game.RunFor(4);
        _host.TurnOff();
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal((CardAlbumState.Active, Kites), (Shown!.AlbumState, PartyToday));
    }

    [Fact]
    public void They_are_fetched_before_their_day_and_who_is_offline_then_misses_nothing()
    {
        _game.ReturnAt(12);
        _game.RunFor(3);
        Assert.Equal("gossip", Shown!.AlbumConfig.ContentLabel);
        // From here on nothing can be fetched, so the album seen after the jump of 35 days was
        // stored beforehand.
        _host.TurnOff();
        _game.Restart(UntilPostcards);
        _game.RunFor(1);
        Assert.Equal((Album, Kites), (Shown!.AlbumConfig.ContentLabel, PartyToday));
    }

    [Fact]
    public void A_book_with_cards_in_it_is_waited_for_when_its_pictures_are_lost()
    {
        _game.ReturnAt(12, UntilPostcards);
        _game.RunUntil(() => Shown != null);
        Shown!.StartAlbum();
        _game.RunFor(4);
        Packs.RemoveLabel(Album);
        _game.Close();

        // The catalog passes unchanged and every other file becomes null, so the game learns what
        // exists but cannot load it.
        _host.Spoil = (name, bytes) => name == "catalog" ? bytes : null;
        GameBoot.StartGame();
        _game.RunUntil(() => HeadlessEngine.FindVisibleNode("DownloadCharacterPopup/ContinueButton") != null);
        // Files pass again before the tap, so that the download it triggers can succeed.
        _host.Spoil = (_, bytes) => bytes;
        _game.Tap("DownloadCharacterPopup/ContinueButton");
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal((Album, CardAlbumState.Active), (Shown!.AlbumConfig.ContentLabel, Shown.AlbumState));
    }
}

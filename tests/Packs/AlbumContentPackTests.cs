/*
 * The tests run a headless game against a local pack host and check when a downloaded album and
 * its daily challenge become available. Field initializers publish the packs, and the constructor
 * points the game's settings to the host; the game itself is started only in the tests. They then
 * switch the server or its file downloads off and on, move the clock and restart the game.
 * `CurrentAlbum` and `CurrentDailyChallengeId` read the managers afresh each time, so they stay
 * valid across restarts.
 */
namespace Tests.PacksTests;

/// <summary>The album and the daily challenge both start on a Wednesday in spring.</summary>
public sealed class AlbumContentPackTests : IDisposable
{
    private const string AlbumPackLabel = "postcards",
        DailyChallengePackLabel = "feature_109";

    private const int KitesDailyChallengeId = 109;

    /// <summary>The time from the first day of the simulated calendar to the album's first Wednesday.</summary>
    private const int SecondsUntilAlbumHasStarted = 35 * 24 * 3600;

    /// <summary>
    /// Initializers run before the constructor's body, so the host has its packs and its URL when
    /// the settings are written.
    /// </summary>
    private readonly ContentPackHost _host = new ContentPackHost()
        .AddPackFromProject(AlbumPackLabel)
        .AddPackFromProject(DailyChallengePackLabel)
        .PublishPacks();
    private readonly HeadlessGame _game = new();

    public AlbumContentPackTests()
    {
        HeadlessGame.EnableGameFeatures("CardAlbum");
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = _host.Url;
        AppSettings.SettingOverridesByName["ServiceProfile"] = "packs";
    }

    /// <summary>
    /// The game goes first, so the host is still there while the game shuts down.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    private static CardAlbum? CurrentAlbum => CardAlbumManager.Current?.CurrentAlbum;

    private static int? CurrentDailyChallengeId => DailyChallengeManager.Current?.CurrentDayHandler?.ID;

    [Fact]
    public void ADownloadedAlbumAndItsChallengeStartAtOnceAndLaterWorkOffline()
    {
        // The server is off before the first start, so nothing can be fetched early. The two null
        // checks then prove that the album and challenge are not available without a download.
        _host.StopServer();
        _game.StartAtLevel(12, SecondsUntilAlbumHasStarted);
        _game.RunFor(2);
        Assert.Null(CurrentAlbum);
        Assert.Null(CurrentDailyChallengeId);

        DownloadPacksAtHome();
        AssertAlbumAndChallengeAreRunning();
        AssertAlbumHasItsCardsAndTexts();

        CrashAndStartOffline();
        AssertAlbumAndChallengeAreRunning();

        void DownloadPacksAtHome()
        {
            _host.StartServer();
            // The condition is never true, so it cannot end the call early.
            _game.GoHomeAndClosePopupsUntil(() => false);
            _game.RunUntil(() => CurrentAlbum != null && CurrentDailyChallengeId != null);
        }

        void CrashAndStartOffline()
        {
            const int SecondsUntilSaved = 4;
            // A crash gives the game no chance to save on exit, so the state must be saved while
            // it runs.
            _game.RunFor(SecondsUntilSaved);
            _host.StopServer();
            _game.SimulateCrash();
            _game.Start();
        }

        static void AssertAlbumAndChallengeAreRunning()
        {
            Assert.Equal(CardAlbumState.Active, CurrentAlbum!.AlbumState);
            Assert.Equal(KitesDailyChallengeId, CurrentDailyChallengeId);
        }

        static void AssertAlbumHasItsCardsAndTexts()
        {
            const int CardsOfAlbum = 36;
            Assert.Equal(CardsOfAlbum, CurrentAlbum!.AlbumConfig.GetTotalCardCount());
            Assert.Equal("Postcards!", CurrentAlbum.GetAlbumText("key_main_popup_title"));
            // The album has no text of its own for this key.
            Assert.Equal("Joker", CurrentAlbum.GetAlbumText("key_joker_popup_title_common"));
        }
    }

    [Fact]
    public void AlbumAndChallengeAreDownloadedInAdvanceAndStartOffline()
    {
        const string PreviousAlbum = "gossip";
        const int SecondsToDownloadPacks = 3;
        // Without a time offset the album has not started yet, so the previous one is current
        // while the new packs are loaded. The host stops before the restart, so what appears 35
        // days later comes from storage.
        _game.StartAtLevel(12);
        _game.RunFor(SecondsToDownloadPacks);
        Assert.Equal(PreviousAlbum, CurrentAlbum!.AlbumConfig.ContentLabel);
        _host.StopServer();
        _game.Restart(SecondsUntilAlbumHasStarted);
        _game.RunFor(1);
        Assert.Equal(AlbumPackLabel, CurrentAlbum!.AlbumConfig.ContentLabel);
        Assert.Equal(KitesDailyChallengeId, CurrentDailyChallengeId);
    }

    [Fact]
    public void IfTheFilesOfAStartedAlbumAreLostTheGameWaitsForTheirDownload()
    {
        StartAlbumAndLoseItsFiles();

        // Only file downloads fail here; the server keeps running. They must work again before the
        // button is tapped, or the game could not get past the popup.
        _host.DisableFileDownloads();
        GameBoot.StartGame();
        _game.RunUntil(() => HeadlessEngine.FindVisibleNode("DownloadContentPopup/ContinueButton") != null);
        _host.EnableFileDownloads();
        _game.Tap("DownloadContentPopup/ContinueButton");
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(AlbumPackLabel, CurrentAlbum!.AlbumConfig.ContentLabel);
        Assert.Equal(CardAlbumState.Active, CurrentAlbum.AlbumState);

        void StartAlbumAndLoseItsFiles()
        {
            _game.StartAtLevel(12, SecondsUntilAlbumHasStarted);
            _game.RunUntil(() => CurrentAlbum != null);
            // Starting the album and letting the game run for a while makes it part of the saved
            // state. The pack is removed afterwards, so the next start knows the album but lacks
            // its files.
            CurrentAlbum!.StartAlbum();
            _game.RunFor(4);
            ContentPacks.RemovePack(AlbumPackLabel);
            _game.Close();
        }
    }
}

/*
 * Starts a season whose theme lies in a pack on a local host, once with the download in a running
 * game and once with the theme fetched ahead and the host gone. The constructor writes the
 * calendar, publishes the pack and sets the host's address before a test starts the game.
 */
using Tests.StartupTests;

namespace Tests.PacksTests;

/// <summary>The theme of the sixteenth season has to be downloaded.</summary>
public sealed class SeasonContentPackTests : IDisposable
{
    private const string PackLabel = "season_pass_moon";

    private const int SeasonId = 16,
        MinPlayerLevelForSeason = 9;

    /// <summary>The time from the first day of the simulated calendar.</summary>
    private const int SecondsUntilSeasonHasStarted = 8 * 24 * 3600;

    private readonly ContentFolderCopy _content = new();
    private readonly ContentPackHost _host = new();
    private readonly HeadlessGame _game = new();

    public SeasonContentPackTests()
    {
        // The two themes take turns, counted from ID 1. Season 16 has the index (16 - 1) % 2 = 1,
        // which is the moon, and begins 15 * 28 = 420 days after the anchor.
        _content.WriteFile(
            $"service/default/{RemoteFeatures.FeatureCalendar.Key}.json",
            $$"""
            { "Rules": [{ "Force": { "$base": "default_feature_calendar_config", "SeasonPassCycle": {
                "AnchorYear": 2025, "AnchorMonth": 1, "AnchorDay": 15, "StartHourUTC": 8, "SeasonDurationDays": 28,
                "SeasonsPerCycle": 2, "StartingID": 1,
                "Seasons": [{ "AddressableLabel": "season_pass_1" }, { "AddressableLabel": "{{PackLabel}}" }] } } }] }
            """
        );
        _host.AddFile(PackLabel, $"content/seasons/{PackLabel}.json", Assets.ReadText("seasons/season_pass_2.json")).PublishPacks();
        HeadlessGame.EnableGameFeatures("SeasonPass");
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = _host.Url;
    }

    private static Season? Season => CurrentGame.Season;

    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void ASeasonStartsInARunningGameAfterItsDownload()
    {
        // The season is due, but its theme cannot be had, so it must not start.
        _host.StopServer();
        _game.StartAtLevel(MinPlayerLevelForSeason, SecondsUntilSeasonHasStarted);
        _game.RunFor(2);
        Assert.Null(Season);

        _host.StartServer();
        _game.GoHomeAndCloseAllPopups();
        _game.RunUntil(() => Season != null);
        Assert.Equal(SeasonId, Season!.Config.ID);
        Assert.Equal(PackLabel, Season.Config.ContentLabel);
    }

    [Fact]
    public void ASeasonCanStartOfflineBecauseItsThemeIsDownloadedInAdvance()
    {
        const int PlayerLevelOfThemeDownload = MinPlayerLevelForSeason - 2,
            SecondsToDownloadTheme = 3;
        // Level 7 is too low for the season but near enough for its theme to be fetched.
        _game.StartAtLevel(PlayerLevelOfThemeDownload);
        _game.RunFor(SecondsToDownloadTheme);
        Assert.Null(Season);
        _host.StopServer();
        _game.User.Level = MinPlayerLevelForSeason;
        // With the host off, the theme can only come from the earlier download.
        _game.Restart(SecondsUntilSeasonHasStarted);
        _game.RunFor(1);
        Assert.Equal(SeasonId, Season?.Config.ID);
    }
}

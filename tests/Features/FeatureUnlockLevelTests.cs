/*
 * Compares the level at which each feature really opens with the level in its configuration, and
 * checks that opened features survive a drop in level. Both tests start a game at a time when the
 * features run, so that only the player's level decides. The first raises the level one by one and
 * notes when each feature's condition first holds. The second opens features by going back and
 * forth between home and board, then lowers and saves the level and restarts.
 */
using Tests.StartupTests;

namespace Tests.FeaturesTests;

public sealed class FeatureUnlockLevelTests
{
    /// <summary>All features run on the first Saturday of a test game.</summary>
    private const double SecondsUntilAllFeaturesRun = 2.95 * 86400;

    private static FeatureManager FeatureManager => CurrentGame.Features!;

    /// <summary>
    /// Null while there is no current album. Comparing null with a state gives false, so the album
    /// then counts as not open.
    /// </summary>
    private static CardAlbumState? AlbumState => CardAlbumManager.Current!.CurrentAlbum?.AlbumState;

    [Fact]
    public void EachFeatureOpensExactlyAtItsUnlockLevel()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        // The start is moved by 2.95 * 86400 = 254880 seconds, just short of three days.
        game.StartAtLevel(2, SecondsUntilAllFeaturesRun);
        // The handler is looked up once and kept by the conditions below, whereas most other
        // conditions look up their handler anew at each call.
        var party = FeatureManager.FindRecurringEvent<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        var album = CardAlbumFeature.RemoteConfig.Value.Collections[0];
        (string Name, int Level, Func<bool> IsOpen)[] features =
        [
            ("hot sales", HotSalesHandler.Current!.UnlockLevel, () => HotSalesHandler.Current!.IsActive),
            ("prize wheel", PrizeWheelFeature.RemoteConfig.Value.Level, () => PrizeWheelHandler.Current!.GetNextSpin() != null),
            ("teaser of the piñata party", party.Config.MinimumLevelForTeaserShow, () =>
                party.EventState != RecurringEventState.NonEligible
            ),
            ("piñata party", party.Config.MinimumLevel, () => party.EventState == RecurringEventState.StartTime),
            ("daily challenge", DailyChallengeFeature.RemoteConfig.Value.UnlockLevel, () =>
                FeatureManager.GetHandler<DailyChallengeManager>()!.IsActive
            ),
            ("teaser of the card album", album.TeaserLevel, () => AlbumState is CardAlbumState.ActiveEligiblyOnlyTeaser),
            ("card album", album.UnlockLevel, () => AlbumState == CardAlbumState.StartTime),
            ("season", SeasonPassFeature.RemoteConfig.Value.SeasonPasses[0].MinimumLevel, () => CurrentGame.Season != null),
            ("endless treasure", EndlessTreasureFeature.RemoteConfig.Value.StartLevel, () => EndlessTreasureHandler.Current!.IsActive),
            ("safe", GemSafeHandler.GemSafeRules.NecessaryLevel, () => FeatureManager.GetHandler<GemSafeHandler>()!.IsActive),
            ("special offer", SpecialOffersFeature.RemoteConfig.Value.SpecialOffers.Min(offer => offer.UnlockLevel), () =>
                SpecialOfferHandler.Current!.ActiveScheduledOffer != null
            ),
        ];
        // Holds the first level at which each feature was seen open. TryAdd ignores later levels,
        // so the album's teaser keeps its level even after the album has moved on to its next
        // state.
        Dictionary<string, int> openedAtLevel = [];
        // Levels 2 to 19 are tried. A feature that needs level 7 must be closed in rounds 2 to 6
        // and is noted as 7. One that needs level 20 would never be noted and would fail with
        // "opened at level 0".
        for (var level = 2; level < 20; level++)
        {
            game.User.Level = level;
            // The handlers need some game time to react to the new level before they are asked.
            game.RunFor(0.5f);
            foreach (var feature in features.Where(feature => feature.IsOpen()))
                openedAtLevel.TryAdd(feature.Name, level);
        }
        foreach (var feature in features)
            Assert.True(
                feature.Level == openedAtLevel.GetValueOrDefault(feature.Name),
                $"{feature.Name} opened at level {openedAtLevel.GetValueOrDefault(feature.Name)}, not {feature.Level}"
            );
    }

    /// <summary>Lowering the player's level has the same effect as raising all unlock levels.</summary>
    [Fact]
    public void AnUnlockedFeatureStaysOpenWhenItsUnlockLevelIsRaised()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        const int LevelWithAllFeatures = 14,
            LevelWithoutFeatures = 2;
        game.StartAtLevel(LevelWithAllFeatures, SecondsUntilAllFeaturesRun);
        // Some features are unlocked only by their popup, and each visit to the home screen opens only a few popups.
        const int Visits = 8;
        for (var visit = 0; visit < Visits; visit++)
        {
            game.GoHomeAndCloseAllPopups();
            game.Tap("PlayButtonView/PlayButton");
            // The next round goes home from the board, so the board must have been reached and
            // must accept input first.
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        }
        game.User.Level = LevelWithoutFeatures;
        // The lowered level has to be saved before the restart, or the game could come back with
        // the old one and the checks would prove nothing.
        game.User.SavePlayerData();
        game.Restart(60);
        Assert.True(FeatureManager.GetHandler<DailyChallengeManager>()!.IsActive);
        Assert.NotNull(CurrentGame.Season);
        Assert.True(EndlessTreasureHandler.Current!.IsActive);
        Assert.True(FeatureManager.GetHandler<GemSafeHandler>()!.IsActive);
        // The pattern also fails when there is no current album, so a lost album is caught as well
        // as an inactive one.
        Assert.True(CardAlbumManager.Current!.CurrentAlbum is { IsActive: true });
    }
}

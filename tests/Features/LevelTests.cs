/*
 * Checks unlock levels from both sides: a feature must open at exactly its configured level, and
 * once met it must stay when the player's level falls below that. The first test walks the level
 * upwards in one running game and records when each condition first becomes true. The second lets
 * features open over several visits, saves a low level and restarts. Both move the clock to the
 * same point in the week, since some of the features depend on time as well as on level.
 */
namespace Tests.FeaturesTests;

public sealed class LevelTests
{
    /// <summary>
    /// In seconds: 2.95 days are 254880.
    /// </summary>
    private const double Saturday = 2.95 * 86400;

    private static MasterFeatureHandler Features => CurrentGame.Features!;

    /// <summary>
    /// The result is null without a current album, which equals none of the states below, so the
    /// album then counts as closed.
    /// </summary>
    private static CardAlbumState? AlbumState => CardAlbumManager.Current!.CurrentAlbum?.AlbumState;

    /// <summary>The player rises while she plays.</summary>
    [Fact]
    public void AFeatureOpensWithItsLevelAndNotSooner()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.ReturnAt(2, Saturday);
        // This variable is the piñata event. The entry named "party" in the list below is another
        // feature, the daily challenge.
        var party = Features.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(FeatureIDs.PinataParty)!;
        var album = CardAlbumFeature.Config.Value.Collections[0];
        (string Name, int Level, Func<bool> IsOpen)[] features =
        [
            ("sales", HotSalesHandler.Current!.UnlockLevel, () => HotSalesHandler.Current!.IsActive),
            ("wheel", PrizeWheelFeature.Config.Value.Level, () => PrizeWheelHandler.Current!.GetNextSpin() != null),
            ("piñatas announced", party.Config.MinimumLevelForTeaserShow, () => party.EventState != EventState.NonEligible),
            ("piñatas", party.Config.MinimumLevel, () => party.EventState == EventState.StartTime),
            ("party", DailyChallengeFeature.Config.Value.UnlockLevel, () => Features.GetHandler<DailyChallengeManager>()!.IsActive),
            ("album announced", album.TeaserLevel, () => AlbumState is CardAlbumState.ActiveEligiblyOnlyTeaser),
            ("album", album.UnlockLevel, () => AlbumState == CardAlbumState.StartTime),
            ("season", SeasonPassFeature.Config.Value.SeasonPasses[0].MinimumLevel, () => CurrentGame.Season != null),
            ("trail", EndlessTreasureFeature.Config.Value.StartLevel, () => EndlessTreasureHandler.Current!.IsActive),
            ("safe", SafeHandler.SafeData.NecessaryLevel, () => Features.GetHandler<SafeHandler>()!.IsActive),
            ("offer", SpecialOffersFeature.Config.Value.SpecialOffers.Min(offer => offer.UnlockLevel), () =>
                SpecialOfferHandler.Current!.ActiveCalendarOffer != null
            ),
        ];
        // Keeps the lowest level at which a feature was open. States that are passed through, such
        // as the announcement of the album, stay recorded after they are over.
        Dictionary<string, int> opened = [];
        for (var level = 2; level < 20; level++)
        {
            // The level is set directly, and the half second after it lets the features notice.
            // Without that time a feature could be recorded one level too late.
            game.User.Level = level;
            game.RunFor(0.5f);
            foreach (var feature in features.Where(feature => feature.IsOpen()))
                opened.TryAdd(feature.Name, level);
        }
        // Assert.All goes through the whole list before it fails, and the name in each pair tells
        // which feature is wrong. A feature that did not open by level 19 shows up with level 0.
        Assert.All(features, feature =>
            Assert.Equal((feature.Name, feature.Level), (feature.Name, opened.GetValueOrDefault(feature.Name)))
        );
    }

    /// <summary>Makers may ask a higher level for it later.</summary>
    [Fact]
    public void WhatSheHasMetStaysThoughHerLevelIsTooLowForNewcomers()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.ReturnAt(14, Saturday);
        // The visits must come before the drop in level: only what has opened by then can be
        // expected to stay.
        for (var visits = 0; visits < 8; visits++)
        {
            game.ComeHomeTo(() => false);
            game.Tap("PlayButtonView/PlayButton");
            // Waiting for the board ends one visit properly, so that the next trip home starts
            // from a screen that takes input.
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        }
        game.User.Level = 2;
        // Saving comes before the restart so that the new start works with level 2 and not with
        // 14.
        game.User.SaveBoard();
        game.Restart(60);
        // The five answers are compared as one tuple, so a failure shows the state of all five at
        // once. An album that is missing counts as false.
        Assert.Equal(
            (true, true, true, true, true),
            (
                Features.GetHandler<DailyChallengeManager>()!.IsActive,
                CurrentGame.Season != null,
                EndlessTreasureHandler.Current!.IsActive,
                Features.GetHandler<SafeHandler>()!.IsActive,
                CardAlbumManager.Current!.CurrentAlbum is { IsActive: true }
            )
        );
    }
}

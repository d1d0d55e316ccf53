namespace RibbonRoom;

/// <summary>All features, in the order in which they start.</summary>
public static class FeatureList
{
    public const string OnlyFeaturesSetting = "OnlyFeatures";

    public static readonly IReadOnlyList<GameFeature> AllFeatures =
    [
        // Whoever has packs of cards to give asks whether their album runs.
        new CardAlbumFeature(),
        // The events enter their items in the album, and the sales ask it what the player knows.
        new ItemCollectionFeature(),
        new PrizeWheelFeature(),
        new DailySuppliesFeature(),
        new HotSalesFeature(),
        new PinataPartyFeature(),
        new DateNightFeature(),
        new ArtStudioFeature(),
        new RushFeature(),
        new HatTrickFeature(),
        new GuessWhoFeature(),
        new PoolRaceFeature(),
        new AirRaceFeature(),
        new GalacticDreamFeature(),
        new MiniBoardProgressionFeature(),
        new TaskSupportChestFeature(),
        new DailyChallengeFeature(),
        new SeasonPassFeature(),
        new SafeFeature(),
        new DailyBundlesFeature(),
        new SpecialOffersFeature(),
        new EndlessTreasureFeature(),
        // The sign-in to the town fetches the post.
        new InboxFeature(),
        new LeaderboardFeature(),
        new RatingFeature(),
    ];

    /// <summary>Those that the setting names, or all.</summary>
    public static IEnumerable<GameFeature> EnabledFeatures
    {
        get
        {
            var named = Settings.Get(OnlyFeaturesSetting).Split(' ', StringSplitOptions.RemoveEmptyEntries);
            return named.Length == 0 ? AllFeatures : AllFeatures.Where(feature => named.Contains(feature.Name));
        }
    }
}

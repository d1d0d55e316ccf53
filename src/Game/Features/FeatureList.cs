namespace RibbonRoom;

/// <summary>All features, in the order in which they start.</summary>
public static class FeatureList
{
    public const string EnabledFeaturesSettingName = "OnlyFeatures";

    public static readonly IReadOnlyList<GameFeature> AllFeatures =
    [
        // Starts first, because features that give card packs check whether an album is active.
        new CardAlbumFeature(),
        // Starts early, because events add their items to the collection, and the hot sales use it.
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
        new GemSafeFeature(),
        new DailyBundlesFeature(),
        new SpecialOffersFeature(),
        new EndlessTreasureFeature(),
        // Starts before the leaderboard, whose sign-in to the server also fetches the mails.
        new InboxFeature(),
        new LeaderboardFeature(),
        new RatingFeature(),
    ];

    /// <summary>The features in the setting <c>OnlyFeatures</c>, or all if it is empty.</summary>
    public static IEnumerable<GameFeature> EnabledFeatures
    {
        get
        {
            var named = AppSettings.Get(EnabledFeaturesSettingName).Split(' ', StringSplitOptions.RemoveEmptyEntries);
            return named.Length == 0 ? AllFeatures : AllFeatures.Where(feature => named.Contains(feature.Name));
        }
    }
}

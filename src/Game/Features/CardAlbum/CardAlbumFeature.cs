namespace RibbonRoom;

/// <summary>An album that the player fills with cards from packs. Every few weeks, a new album starts.</summary>
public sealed class CardAlbumFeature : GameFeature
{
    public static readonly RemoteFeature<CardCollectionConfig> RemoteConfig = new(
        "card_collection",
        new()
        {
            Disable = true,
            BackupConfigs =
            [
                .. new[] { "1_1", "1_2", "1_3", "1_4", "1_5", "2_1", "2_2", "2_3", "2_4", "2_5", "3_1", "4_1" }.Select(
                    (pack, i) => new ItemRewardConversionConfig { FeatureItemSetIDLevel = pack, GameItemSetIDLevel = $"{601 + i}_1" }
                ),
            ],
        }
    );

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    // The manager is also started when there is no album, because it must then replace new card packs by placeholder items.
    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new CardAlbumManager(player, RemoteConfig.Value, RemoteFeatures.FeatureCalendar.Value.CardCollectionCycle));
}

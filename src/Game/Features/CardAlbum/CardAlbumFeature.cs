namespace RibbonRoom;

/// <summary>An album of cards that starts again every few weeks. The cards come out of packs.</summary>
public sealed class CardAlbumFeature : GameFeature
{
    public static readonly RemoteFeature<CardCollectionConfig> Config = new(
        "card_collection",
        new()
        {
            Disable = true,
            BackupConfigs =
            [
                .. new[] { "1_1", "1_2", "1_3", "1_4", "1_5", "2_1", "2_2", "2_3", "2_4", "2_5", "3_1", "4_1" }.Select(
                    (pack, i) => new ItemRewardConvertConfig { FeatureItemSetIDLevel = pack, GameItemSetIDLevel = $"{601 + i}_1" }
                ),
            ],
        }
    )
    {
        PrecedingFeature = DailyChallengeFeature.Config,
    };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config];

    // The manager also runs while there is no album, because it then replaces new card packs by placeholder items.
    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new CardAlbumManager(player, Config.Value, RemoteFeatures.FeatureCalendar.Value.CardCollectionCycle));
}

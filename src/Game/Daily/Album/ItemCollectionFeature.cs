/*
 * Starts the album's handler for the player and the main board, with the config from the feature
 * service or, if that has none, the local default.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The album of everything that the player has seen.</summary>
public sealed class ItemCollectionFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player)
    {
        var album = VeskClient.GetFeatureValue<VeskItemCollectionConfig>(Features.KeyItemCollectionConfig)
            ?? LocalFeatureValues.VeskItemCollectionConfig;
        features.StartHandler(new ItemCollectionHandler(album, Live.MainBoard, player, ItemCollectionConfig.Load()));
    }
}

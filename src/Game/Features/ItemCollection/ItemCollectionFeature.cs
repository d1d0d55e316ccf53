/*
 * Starts the handler of the collection with its remote settings, the main board, the save and the
 * tab data.
 */
namespace RibbonRoom;

/// <summary>The collection of all items that the player has seen.</summary>
public sealed class ItemCollectionFeature : GameFeature
{
    public static readonly RemoteFeature<ItemCollectionConfig> RemoteConfig = new(
        "item_collection_config",
        new()
        {
            GemActive = true,
            LockedActive = true,
            UnlockedLevel = 3,
        }
    );

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    /// <summary>
    /// The remote value is read at this moment and handed over, as is the tab data loaded from the
    /// content.
    /// </summary>
    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new ItemCollectionHandler(RemoteConfig.Value, CurrentGame.MainBoardData, player, ItemCollectionData.Load()));
}

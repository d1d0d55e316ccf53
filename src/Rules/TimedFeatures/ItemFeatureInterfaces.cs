namespace RibbonRoom;

/// <summary>The interface of every running feature.</summary>
public interface IFeatureHandler
{
    int ID { get; }

    /// <summary>True if the player can use the feature now.</summary>
    bool IsActive { get; }
}

/// <summary>A feature with its own item sets.</summary>
public interface IFeatureWithItemSets : IFeatureHandler
{
    /// <summary>Returns the feature's item sets, which <see cref="BoardDataLoader.ReadItemSets"/> reads from a file.</summary>
    InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById();

    List<BoardItemData> GetItemsOfSet(int itemSetId) => GetItemSetsById()[itemSetId].Items;

    /// <summary>Returns true if the feature adds items to the rewards of tasks.</summary>
    bool AddsItemsToTaskRewards() => true;

    /// <summary>
    /// Adds the configs of the feature's spawners. Called when the feature starts and whenever the balance config was read again.
    /// </summary>
    void AddSpawnerConfigs(ItemConfigRegistry spawners) { }
}

/// <summary>A feature with items that are removed when their day ends.</summary>
public interface IFeatureWithItemsForOneDay
{
    List<int> ItemSetIdsForOneDay { get; }
}

/// <summary>An event whose currency is a set of items on the board.</summary>
public interface IEventWithCurrencyItems
{
    void OnCurrencyItemClicked(ItemEntity item);

    int GetPointValueOfCurrencyItem(int itemLevel);

    int GetCurrencyItemSetId();

    BoardItemSetData GetCurrencyItemSet();

    BoardItemData GetLevel1CurrencyItem() => GetCurrencyItemSet().Items[0];

    Sprite GetLevel1CurrencyItemImage() => GetLevel1CurrencyItem().Image;
}

/// <summary>A feature that is notified when the player taps a spawner.</summary>
public interface ISpawnerTapHandler
{
    /// <summary>
    /// The set ids of the spawners whose taps are counted, or null to count all. If a newer item set has replaced a spawner's set, the id
    /// of the original set is used.
    /// </summary>
    List<int>? ItemSetIdsOfSpawnersWithCountedTaps => null;

    /// <summary>Called after each tap that has given an item. Items that a spawner gives automatically do not count.</summary>
    void OnSpawnerTapped(SpawnerTap tap);

    bool AreTapsOnSpawnerCounted(int spawnerSetID) => ItemSetIdsOfSpawnersWithCountedTaps?.Contains(spawnerSetID) ?? true;
}

/// <summary>A tap of the player on a spawner.</summary>
/// <param name="HasSpentEnergy">False if the tap was free.</param>
/// <param name="EnergyCost">The full energy cost of the tap, even if it was free.</param>
/// <param name="SpawnerInfo">The kind of the tapped spawner.</param>
/// <param name="SpawnerCoordinate">The position of the spawner on the board.</param>
public record struct SpawnerTap(bool HasSpentEnergy, int EnergyCost, ItemInfo SpawnerInfo, Coordinate SpawnerCoordinate);

/// <summary>An event whose currency items come from spawners.</summary>
public interface IEventWithSpawnedCurrency : ISpawnerTapHandler
{
    bool IsCurrencyReadyToSpawn();

    void SetCurrencyReadyToSpawn(bool isReady);

    int GetLevelOfNextCurrencyItem();

    /// <summary>True if the next tap on this spawner gives the event's currency instead of an item.</summary>
    bool IsCurrencyNextFrom(int spawnerSetId) =>
        IsCurrencyReadyToSpawn() && AreTapsOnSpawnerCounted(ItemChainManager.GetSetIdInFirstChainVersion(spawnerSetId));
}

/// <summary>A feature with its own item sets. Bought items of these sets are stored by the feature, not in the player's rewards.</summary>
public interface IFeatureSavingPurchasedItems
{
    bool IsItemSetOfFeature(int itemSetId);

    void SavePurchasedItem(int itemSetId, int itemLevel, string reason);
}

/// <summary>Chooses what comes out of the chests that help with the current tasks.</summary>
public interface ITaskSupportChestFiller
{
    ItemInfo PickItemFromChest(TaskSupportChestBoardItem chest);
}

/// <summary>The collection of all items that the player has discovered.</summary>
public interface IItemCollection
{
    /// <summary>Shows an item in the collection that the player has only seen. Returns false if it was already shown.</summary>
    bool TryMarkSeenButNotObtained(ItemInfo item);
}

/// <summary>An event whose currency and items are sold in special offers.</summary>
public interface IEventWithOffers : IFeatureHandler
{
    bool IsAvailable { get; }

    /// <summary>Returns null if the event has no currency of its own, or if its content is missing.</summary>
    Sprite? FindCurrencySprite() => null;
}

namespace RibbonRoom;

/// <summary>The interface of every running feature.</summary>
public interface IFeatureHandler
{
    int ID { get; }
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

/// <summary>An event whose currency is a set of items on the board.</summary>
public interface IEventWithCurrencyItems
{
    void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData);

    int GetPointValueOfCurrencyItem(int itemLevel);

    int GetCurrencyItemSetId();

    BoardItemSetData GetCurrencyItemSet();

    BoardItemData GetLevel1CurrencyItem() => GetCurrencyItemSet().Items[0];

    Sprite GetLevel1CurrencyItemImage() => GetLevel1CurrencyItem().Image;
}

/// <summary>A feature with content that should be downloaded before the game starts, if the network connection allows it.</summary>
public interface IFeatureWithDownloadableContent
{
    /// <summary>True if the player already uses the content. Then the game does not start without it.</summary>
    bool IsContentRequiredAtStartup => false;

    IEnumerable<string> GetContentPackLabels();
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
/// <param name="SpawnerController">
/// The tapped item. An emptied chest is no longer on the board, so its kind and position are given separately.
/// </param>
/// <param name="HasSpentEnergy">False if the tap was free.</param>
/// <param name="EnergyCost">The full energy cost of the tap, even if it was free.</param>
/// <param name="SpawnerInfo">The kind of the tapped spawner.</param>
/// <param name="SpawnerCoordinate">The position of the spawner on the board.</param>
public record struct SpawnerTap(
    ItemController SpawnerController,
    bool HasSpentEnergy,
    int EnergyCost,
    ItemInfo SpawnerInfo,
    Coordinate SpawnerCoordinate
);

/// <summary>An event whose currency items come from spawners.</summary>
public interface IEventWithSpawnedCurrency : ISpawnerTapHandler
{
    bool IsCurrencyReadyToSpawn();

    void SetCurrencyReadyToSpawn(bool isReady);

    int GetLevelOfNextCurrencyItem();
}

/// <summary>A feature with its own item sets. Bought items of these sets are stored by the feature, not in the player's rewards.</summary>
public interface IFeatureSavingPurchasedItems
{
    bool IsItemSetOfFeature(int itemSetId);

    void SavePurchasedItem(int itemSetId, int itemLevel, string reason);
}

/// <summary>A feature that is also updated while an event board is open.</summary>
public interface IFeatureUpdatedOnEventBoard
{
    void UpdateOnEventBoard();
}

/// <summary>
/// A feature that can show its offer in the shop and in the energy popup. The view names are requested when the shop or the popup opens.
/// </summary>
public interface IFeatureWithOfferTeasers : IFeatureHandler
{
    /// <summary>
    /// Returns the view name of a <see cref="ShopSection"/> at the top of the shop's first page, or null if there is no offer.
    /// </summary>
    string? GetShopSectionViewName();

    /// <summary>Returns the view name of a banner in the energy popup, as wide as its cards.</summary>
    string? GetEnergyPopupBannerViewName();
}

public interface IMissingGemsOfferHandler : IFeatureHandler
{
    /// <returns>True if the offer was opened.</returns>
    bool TryOpenMissingGemsOffer(int gemsRequired);
}

public interface ICardAlbumManager
{
    /// <summary>True if the player can collect cards now, so that card packs are useful.</summary>
    bool IsActive { get; }

    /// <summary>Returns the content of a card pack's tooltip, or null for a joker, which needs no explanation.</summary>
    IRewardTooltipContent? GetCardPackTooltipContent(ItemInfo pack);
}

/// <summary>A feature whose progress is part of reports.</summary>
public interface IFeatureWithReportedProgress
{
    /// <param name="gainedPoints">The points that the player has just gained.</param>
    string GetProgressForAnalytics(int gainedPoints);

    string GetFeatureNameForAnalytics();
}

namespace RibbonRoom;

/// <summary>A feature as others know it.</summary>
public interface IFeatureHandler
{
    int ID { get; }
}

/// <summary>A feature that brings item sets of its own.</summary>
public interface IItemSetHandler : IFeatureHandler
{
    /// <summary>Its sets, which <see cref="BoardDataLoader.ReadItemSets"/> reads from a file.</summary>
    SerializableDictionary<int, BoardItemSetData> GetItemSetsById();

    List<BoardItemData> GetBoardItemSetItems(int setID) => GetItemSetsById()[setID].Items;

    /// <summary>Whether the tasks that it adds to pay with items.</summary>
    bool AddsItemsToTaskRewards() => true;

    /// <summary>Adds the records of its spawners. Called when it starts, and again whenever the balance has been read anew.</summary>
    void AddSpawnerConfigs(ItemConfigRegistry spawners) { }
}

/// <summary>An event whose currency is a set of items on the board.</summary>
public interface IItemCurrencyHandler
{
    void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData);

    int GetPointsOfCurrencyItem(int itemLevel);

    int GetCurrencyItemSetId();

    BoardItemSetData GetCurrencyItemSet();

    BoardItemData GetLevel1CurrencyItem() => GetCurrencyItemSet().Items[0];

    Sprite GetLevel1CurrencyImage() => GetLevel1CurrencyItem().Image;
}

/// <summary>A feature whose content is fetched before the game opens, as long as the line allows it.</summary>
public interface IContentLabelsHandler
{
    /// <summary>She plays with it already, and the game does not open without it.</summary>
    bool IsContentRequiredAtStart => false;

    IEnumerable<string> GetContentLabels();
}

/// <summary>A feature that hears of the player's taps on spawners.</summary>
public interface ISpawnerTapHandler
{
    /// <summary>The default set ids of the spawners that count; all do where nothing is said.</summary>
    List<int>? EligibleSpawnerSetIds => null;

    /// <summary>After each tap that gave an item. What a spawner gives by itself does not count.</summary>
    void OnSpawnerTapped(SpawnerTap tap);

    bool CountsSpawner(int spawnerSetID) => EligibleSpawnerSetIds?.Contains(spawnerSetID) ?? true;
}

/// <summary>A tap on a spawner.</summary>
/// <param name="ItemController">An emptied chest has left the board by now, so its kind and place stand beside it.</param>
/// <param name="HasSpentEnergy">False for a tap that cost nothing.</param>
/// <param name="EnergyCost">The tap's full cost, also where nobody had to pay it.</param>
/// <param name="SpawnerInfo">The kind that was tapped.</param>
/// <param name="SpawnerCoordinate">Where it lies on the board.</param>
public record struct SpawnerTap(
    ItemController ItemController,
    bool HasSpentEnergy,
    int EnergyCost,
    ItemInfo SpawnerInfo,
    Coordinate SpawnerCoordinate
);

/// <summary>An event whose currency drops from spawners.</summary>
public interface ISpawnedCurrencyHandler : ISpawnerTapHandler
{
    bool IsCurrencyReadyForSpawn();

    void SetCurrencyReadyForSpawn(bool isReady);

    int GetCurrencySpawnLevel();
}

/// <summary>A feature that keeps bought items of its sets in a place of its own.</summary>
public interface IPurchasedItemHandler
{
    bool IsOwnItemSet(int setID);

    void StorePurchasedItem(int setID, int level, string reason);
}

/// <summary>A feature that goes on while an event's board is shown.</summary>
public interface IEventBoardUpdateHandler
{
    void UpdateOnEventBoard();
}

/// <summary>A feature that points to its offer in places that are not its own. Both views are asked for as the popup opens.</summary>
public interface IOfferTeaserHandler : IFeatureHandler
{
    /// <summary>A <see cref="ShopSection"/> on top of the shop's first page; null while nothing is for sale.</summary>
    string? GetShopSectionView();

    /// <summary>A strip as wide as the cards of the energy popup.</summary>
    string? GetEnergyPopupView();
}

/// <summary>A feature that can help out a player who leaves the shop without the gems that she lacked.</summary>
public interface IMissingGemsHandler : IFeatureHandler
{
    /// <returns>Whether it has opened its offer.</returns>
    bool TryOfferGems(int gemsRequired);
}

/// <summary>Whoever knows the albums of cards.</summary>
public interface ICardAlbumHandler
{
    /// <summary>The player collects: packs are worth something.</summary>
    bool IsActive { get; }

    /// <summary>None for a joker, which needs no explaining.</summary>
    IRewardTooltipContent? GetCardPackTooltipContent(ItemInfo pack);
}

/// <summary>A feature that says in reports how far the player is in it.</summary>
public interface IProgressReportHandler
{
    /// <param name="gainedPoints">What the player has just gained.</param>
    string GetReportedProgress(int gainedPoints);

    /// <summary>Its name in reports.</summary>
    string GetReportName();
}

namespace RibbonRoom;

/// <summary>A feature as others know it.</summary>
public interface IFeatureHandler
{
    int ID { get; }
}

/// <summary>A feature that brings item sets of its own.</summary>
public interface IBoardItemHandler : IFeatureHandler
{
    /// <summary>Its sets, which <see cref="BoardDataLoader.ReadItemSets"/> reads from a file.</summary>
    SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary();

    List<BoardItemData> GetBoardItemSetItems(int setID) => GetBoardItemDictionary()[setID].Items;

    /// <summary>Whether the tasks that it adds to pay with items.</summary>
    bool HasBoardItem() => true;

    /// <summary>Adds the records of its spawners. Called when it starts, and again whenever the balance has been read anew.</summary>
    void AddSpawnerRecords(SpawnerManager spawners) { }
}

/// <summary>An event whose currency is a set of items on the board.</summary>
public interface IBoardItemCurrencyHandler
{
    void CurrencyClicked(ItemRuntimeData itemRuntimeData);

    int GetCurrencyProgressPerLevel(int level);

    int GetCurrencySetID();

    BoardItemSetData GetCurrencySet();

    BoardItemData GetLevel1ItemData() => GetCurrencySet().Items[0];

    Sprite GetLevelCurrencyImage() => GetLevel1ItemData().Image;
}

/// <summary>A feature whose content is fetched before the game opens, as long as the line allows it.</summary>
public interface IContentLabelsHandler
{
    /// <summary>She plays with it already, and the game does not open without it.</summary>
    bool IsContentMissed => false;

    IEnumerable<string> GetContentLabels();
}

/// <summary>A feature that hears of the player's taps on spawners.</summary>
public interface ISpawnerEnergyConsumeBaseHandler
{
    /// <summary>The default set ids of the spawners that count; all do where nothing is said.</summary>
    List<int>? SpawnerList => null;

    /// <summary>After each tap that gave an item. What a spawner gives by itself does not count.</summary>
    void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult);

    bool Counts(int spawnerSetID) => SpawnerList?.Contains(spawnerSetID) ?? true;
}

/// <summary>A tap on a spawner.</summary>
/// <param name="ItemController">An emptied chest has left the board by now, so its kind and place stand beside it.</param>
/// <param name="SpawnerUsedEnergy">False for a tap that cost nothing.</param>
/// <param name="EnergyConsumeAmount">The tap's full cost, also where nobody had to pay it.</param>
/// <param name="Spawner">The kind that was tapped.</param>
/// <param name="Place">Where it lies on the board.</param>
public record struct EnergyConsumeResult(
    ItemController ItemController,
    bool SpawnerUsedEnergy,
    int EnergyConsumeAmount,
    ItemInfo Spawner,
    Coordinate Place
);

/// <summary>An event whose currency drops from spawners.</summary>
public interface ISpawnerEnergyConsumeHandler : ISpawnerEnergyConsumeBaseHandler
{
    bool IsCurrencyReadyForSpawn();

    void SetCurrencyReadyForSpawn(bool isReady);

    int GetCurrencySpawnLevel();
}

/// <summary>A feature that keeps bought items of its sets in a place of its own.</summary>
public interface IPurchaseRewardAreaHandler
{
    bool IsPurchaseRewardItemExists(int setID);

    void AddPurchaseRewardItemToEntity(int setID, int level, string trigger);
}

/// <summary>A feature that goes on while an event's board is shown.</summary>
public interface IBoardEventProcessHandler
{
    void ProcessBoardEvent();
}

/// <summary>A feature that points to its offer in places that are not its own. Both views are asked for as the popup opens.</summary>
public interface IShopTileHandler : IFeatureHandler
{
    /// <summary>A <see cref="ShopBaseUIPartController"/> on top of the shop's first page; null while nothing is for sale.</summary>
    string? GetShopSection();

    /// <summary>A strip as wide as the cards of the energy popup.</summary>
    string? GetEnergyStrip();
}

/// <summary>A feature that can help out a player who leaves the shop without the gems that she lacked.</summary>
public interface IMissingGemsHandler : IFeatureHandler
{
    /// <returns>Whether it has opened its offer.</returns>
    bool TryOfferGems(int gemsRequired);
}

/// <summary>Whoever knows the albums of cards.</summary>
public interface ICardCollectionHandler
{
    /// <summary>The player collects: packs are worth something.</summary>
    bool IsActive { get; }

    /// <summary>None for a joker, which needs no explaining.</summary>
    IRewardBubbleInfo? GetCardPackBubbleInfo(ItemInfo pack);
}

/// <summary>A feature that says in reports how far the player is in it.</summary>
public interface IReportHandler
{
    /// <param name="point">What the player has just gained.</param>
    string GetScrollableFeatureParams(int point);

    /// <summary>Its name in reports.</summary>
    string GetReportName();
}

namespace VevazAzovaz.TimedFeatures;

/// <summary>A feature as others know it.</summary>
public interface IFeatureHandler
{
    int ID { get; }
}

/// <summary>A feature that brings item sets of its own.</summary>
public interface IBoardItemHandler
{
    SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary();

    List<BoardItemData> GetBoardItemSetItems(int setID);

    void AddItemsToItemCollection();

    bool HasBoardItem() => true;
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

/// <summary>An event whose currency drops from spawners.</summary>
public interface ISpawnerEnergyConsumeHandler
{
    /// <summary>The default set ids of the spawners that drop it.</summary>
    List<int> SpawnerList { get; }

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

/// <summary>An album of cards.</summary>
public interface ICardCollectionHandler
{
    bool IsActive { get; }

    ICustomRewardInfo GetCardPackBubbleInfo(ItemInfo pack);
}

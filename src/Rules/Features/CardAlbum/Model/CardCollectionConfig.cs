namespace RibbonRoom;

/// <summary>The config of the card albums, and of the items that replace card packs while there is no album.</summary>
public class CardCollectionConfig
{
    public bool Disable;

    [JsonProperty("AddressableDownloadLevel")]
    public int ContentDownloadLevel;
    public int UnlockLevel;
    public List<CardAlbumConfig> Collections = [];
    public List<ItemRewardConversionConfig> BackupConfigs = [];
    public List<CardTaskRewardConfig> TaskRewards = [];
    public List<CardTaskRewardConfig> EventTaskRewards = [];
}

public class CardAlbumConfig
{
    public int ID;
    public int TeaserLevel;
    public int UnlockLevel;

    [JsonProperty("AddressableLabel")]
    public string ContentLabel = "";
    public long StartTime;
    public long AlmostEndTime;
    public long EndTime;
    public bool DisableCollection;
    public bool UseJokerTimer;
    public long JokerUseTime;
    public CardAlbumType Type = CardAlbumType.Simple;

    [RequiredContent("completing the album gives no reward")]
    public CombinedReward? Reward;
    public List<CardCategoryConfig> Categories = [];
    public CardPackConfig CardPackData = new();
    public StarStoreConfig StarStoreConfig = new();
    public List<NewCardProbabilityTable> CardProbabilities = [];
    public CardSalesConfig CardSalesConfig = new();

    public CardConfig? GetCardConfig(int pageId, int cardID) =>
        Categories.Find(category => category.ID == pageId)?.Cards.FirstOrDefault(card => card.ID == cardID);

    /// <summary>
    /// Reduces the album to a number of pages, chosen evenly from the whole album, so that cards with high star counts remain.
    /// </summary>
    public void LimitPageCount(int maxPageCount)
    {
        var hasRoomForFirstAndLastPage = maxPageCount >= 2;
        if (!hasRoomForFirstAndLastPage || maxPageCount >= Categories.Count)
            return;
        List<CardCategoryConfig> pages = [];
        for (int index = 0; index < maxPageCount; index++)
        {
            // Spreads the pages evenly from the first to the last.
            int sourceIndex = index * (Categories.Count - 1) / (maxPageCount - 1);
            pages.Add(Categories[sourceIndex].CopyWithId(index + 1));
        }
        Categories = pages;
    }

    public int GetTotalCardCount() => Categories.Sum(category => category.Cards.Length);

    public bool StartsAfter(long timeMs) => timeMs < StartTime;

    public bool EndedBefore(long timeMs) => EndTime < timeMs;
}

/// <summary>The config of one album page.</summary>
public class CardCategoryConfig
{
    public int ID;

    [RequiredContent("completing the page gives no reward")]
    public CombinedReward? Reward;
    public CardConfig[] Cards = [];

    public CardCategoryConfig CopyWithId(int pageId)
    {
        var page = (CardCategoryConfig)MemberwiseClone();
        page.ID = pageId;
        return page;
    }

    public CardCategoryConfig CopyWithReward(CombinedReward? reward)
    {
        var page = CopyWithId(ID);
        page.Reward = reward;
        return page;
    }
}

public class CardConfig
{
    public int ID;
    public CardType CardType;
    public int StarCount;
}

/// <summary>The card pack that a task gives if its coins or experience are within a certain range.</summary>
public class CardTaskRewardConfig
{
    public int MinAmount;

    [RequiredContent("no task gives this reward")]
    public int MaxAmount;

    [RequiredContent("the task gives no card pack")]
    public ConfiguredItemReward? Item;
}

/// <summary>The chests that the player can buy with the stars of duplicates.</summary>
public class StarStoreConfig
{
    [RequiredContent("players cannot spend the stars of duplicate cards")]
    public StarStoreChestConfig[] ChestConfigs = [];
}

public class StarStoreChestConfig
{
    [JsonProperty(Required = Required.Always)]
    [RequiredContent("the chest has no price")]
    public int StarPrice;

    [RequiredContent("the chest is empty")]
    public InstantChestReward? Reward;
}

/// <summary>The config of the card packs that are sold in the shop.</summary>
public class CardSalesConfig
{
    public bool DisableCardSales;
    public bool UseTimer;
    public long DurationMs;
    public CardPackOfferConfig[] CardSaleList = [];

    /// <summary>If false, the stock is never renewed.</summary>
    [JsonIgnore]
    public bool HasTimeLimit => UseTimer && DurationMs > 0;
}

public class CardPackOfferConfig : ShelfSlotConfig
{
    public ConfiguredItemReward? ItemReward;
}

public enum CardType
{
    Common = 1,
    Golden,
}

public enum CardAlbumType
{
    Simple = 1,
}

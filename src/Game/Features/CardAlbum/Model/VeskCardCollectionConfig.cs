namespace VevazAzovaz.RemoteConfig;

/// <summary>The card albums, and the items that stand in for card packs while none runs.</summary>
public class VeskCardCollectionConfig
{
    public bool Disable;
    public int AddressableDownloadLevel;
    public int UnlockLevel;
    public List<VeskCardCollectionAlbumConfig> Collections = [];
    public List<VeskItemRewardConvertConfig> BackupConfigs = [];
    public List<VeskCardCollectionTaskRewardConfig> TaskRewards = [];
    public List<VeskCardCollectionTaskRewardConfig> EventTaskRewards = [];
}

/// <summary>One album.</summary>
public class VeskCardCollectionAlbumConfig
{
    public int ID;
    public int TeaserLevel;
    public int UnlockLevel;
    public string AddressableLabel = "";
    public long StartTime;
    public long AlmostEndTime;
    public long EndTime;
    public bool DisableCollection;
    public bool UseJokerTimer;
    public long JokerUseTime;
    public CardCollectionType Type = CardCollectionType.Simple;
    public GameMainReward? Reward;
    public List<VeskCardCollectionCategoryConfig> Categories = [];
    public VeskCardCollectionCardPackConfig CardPackData = new();
    public VeskCardCollectionStarStoreConfig StarStoreConfig = new();
    public List<VeskCardCollectionCardRewardProbability> CardProbabilities = [];
    public VeskCardSalesConfig CardSalesConfig = new();

    public VeskCardCollectionCardConfig? GetCardConfig(int categoryID, int cardID) =>
        Categories.Find(category => category.ID == categoryID)?.Cards.FirstOrDefault(card => card.ID == cardID);

    /// <summary>A small book takes its pages from all of the album, or it would lack the stars that packs promise.</summary>
    public void FitInto(int pages)
    {
        if (pages < 2 || pages >= Categories.Count)
            return;
        Categories =
        [
            .. Enumerable.Range(0, pages).Select(place => Categories[place * (Categories.Count - 1) / (pages - 1)].At(place + 1)),
        ];
    }

    public int GetTotalCardCount() => Categories.Sum(category => category.Cards.Length);

    public bool IsUpcomingCollection(long time) => time < StartTime;

    public bool IsCollectionAlreadyPassed(long time) => EndTime < time;
}

/// <summary>One page of an album.</summary>
public class VeskCardCollectionCategoryConfig
{
    public int ID;
    public GameMainReward? Reward;
    public VeskCardCollectionCardConfig[] Cards = [];

    public VeskCardCollectionCategoryConfig At(int place)
    {
        var page = (VeskCardCollectionCategoryConfig)MemberwiseClone();
        page.ID = place;
        return page;
    }

    public VeskCardCollectionCategoryConfig With(GameMainReward? reward)
    {
        var page = At(ID);
        page.Reward = reward;
        return page;
    }
}

/// <summary>One card.</summary>
public class VeskCardCollectionCardConfig
{
    public int ID;
    public CardType CardType;
    public int StarCount;
}

/// <summary>The pack added to tasks that pay a span of coins or experience.</summary>
public class VeskCardCollectionTaskRewardConfig
{
    public int MinAmount;
    public int MaxAmount;
    public GameItemReward? Item;
}

/// <summary>What spare stars can buy.</summary>
public class VeskCardCollectionStarStoreConfig
{
    public VeskCardCollectionStarStoreChestConfig[] ChestConfigs = [];
}

/// <summary>One chest of the star store.</summary>
public class VeskCardCollectionStarStoreChestConfig
{
    [JsonProperty(Required = Required.Always)]
    public int StarPrice;
    public GameRangeBasedChestReward? Reward;
}

/// <summary>The card packs sold in the shop.</summary>
public class VeskCardSalesConfig
{
    public bool DisableCardSales;
    public bool UseTimer;
    public long DurationMs;
    public VeskCardSalesItemConfig[] CardSaleList = [];
}

/// <summary>One slot of the card sale.</summary>
public class VeskCardSalesItemConfig : VeskShelfSlotConfig
{
    public GameItemReward? ItemReward;
}

/// <summary>The rarities of cards.</summary>
public enum CardType
{
    Common = 1,
    Golden,
}

/// <summary>The kinds of album.</summary>
public enum CardCollectionType
{
    Simple = 1,
}

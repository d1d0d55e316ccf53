namespace RibbonRoom;

/// <summary>The shop's sale of items that coming tasks will ask for.</summary>
public class HotSalesConfig : RemoteConfig<HotSalesConfig>
{
    protected override string ConfigName => "default_hot_sales_config";

    public bool Disable;
    public int Version;
    public int UnlockedLevel;
    public long InitialStartTimeMs;
    public long RefreshDurationMs;
    public int RefreshGemPrice;
    public int GemRefreshCap;
    public int RewardedRefreshCap;
    public int RewardedUpperLevelBoundary;

    [RequiredContent("the shelf stays empty")]
    public int SameItemSetMax;
    public List<HotSalesSlotConfig> Slots = [];
    public List<int> InitialStocks = [];
    public HotSalesRankConfig RankConfig = new();
    public HotSalesCatalogueConfig CatalogueConfig = new();

    /// <summary>Without places or goods there would be an empty shelf.</summary>
    [JsonIgnore]
    public bool HasItemsToSell => Slots.Count > 0 && CatalogueConfig.CatalogueSetList.Any(set => set.Items.Count > 0);
}

/// <summary>One place of the sale.</summary>
public class HotSalesSlotConfig
{
    public SlotPropertiesConfig Properties = new();
    public ItemPickerConfig ItemPicker = new();

    /// <summary>The number of a place, and whether an ad pays for it.</summary>
    public class SlotPropertiesConfig
    {
        public int SlotID;
        public bool RewardedSlot;
    }

    /// <summary>The tasks a place looks at, and how many levels below their wishes it offers.</summary>
    public class ItemPickerConfig
    {
        public int TaskMin;
        public int TaskMax;
        public int RandomizerItemMinusMax;
        public int RandomizerItemMinusMin;
    }
}

/// <summary>Which items are offered first.</summary>
public class HotSalesRankConfig
{
    public List<BoardItemSetConfig> RankSetList = [];

    /// <summary>The ranks of one set.</summary>
    public class BoardItemSetConfig
    {
        [ContentReference(ContentReferenceKind.ItemSet)]
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    /// <summary>The rank of one item; higher comes first.</summary>
    public class BoardItemConfig
    {
        [RequiredContent("it ranks nothing")]
        public string SetIDLevel = "";
        public int Value;
    }
}

/// <summary>The items that may be on sale.</summary>
public class HotSalesCatalogueConfig
{
    public List<BoardItemSetConfig> CatalogueSetList = [];

    /// <summary>The prices of one set.</summary>
    public class BoardItemSetConfig
    {
        [RequiredContent("it sells nothing")]
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    /// <summary>The price of one item.</summary>
    public class BoardItemConfig
    {
        [RequiredContent("it sells nothing")]
        public string SetIDLevel = "";

        [JsonProperty(Required = Required.Always)]
        [RequiredContent("it has no price")]
        public int GemCost;
        public bool Rewarded;
    }
}

namespace VevazAzovaz.RemoteConfig;

/// <summary>The shop's sale of items that coming tasks will ask for.</summary>
public class VeskHotSalesConfig : RemoteRecord<VeskHotSalesConfig>
{
    protected override string Resource => "default_hot_sales_config";

    public bool Disable;
    public int Version;
    public int UnlockedLevel;
    public long InitialStartTimeMs;
    public long RefreshDurationMs;
    public int RefreshGemPrice;
    public int GemRefreshCap;
    public int RewardedRefreshCap;
    public int RewardedUpperLevelBoundary;
    public int SameItemSetMax;
    public List<VeskHotSalesSlotConfig> Slots = [];
    public List<int> InitialStocks = [];
    public VeskHotSalesRankConfig RankConfig = new();
    public VeskHotSalesCatalogueConfig CatalogueConfig = new();

    /// <summary>Without places or goods there would be an empty shelf.</summary>
    [JsonIgnore]
    public bool HasGoods => Slots.Count > 0 && CatalogueConfig.CatalogueSetList.Any(set => set.Items.Count > 0);
}

/// <summary>One place of the sale.</summary>
public class VeskHotSalesSlotConfig
{
    public VeskSlotPropertiesConfig Properties = new();
    public VeskItemPickerConfig ItemPicker = new();

    /// <summary>The number of a place, and whether an ad pays for it.</summary>
    public class VeskSlotPropertiesConfig
    {
        public int SlotID;
        public bool RewardedSlot;
    }

    /// <summary>The tasks a place looks at, and how many levels below their wishes it offers.</summary>
    public class VeskItemPickerConfig
    {
        public int TaskMin;
        public int TaskMax;
        public int RandomizerItemMinusMax;
        public int RandomizerItemMinusMin;
    }
}

/// <summary>Which items are offered first.</summary>
public class VeskHotSalesRankConfig
{
    public List<BoardItemSetConfig> RankSetList = [];

    /// <summary>The ranks of one set.</summary>
    public class BoardItemSetConfig
    {
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    /// <summary>The rank of one item; higher comes first.</summary>
    public class BoardItemConfig
    {
        public string SetIDLevel = "";
        public int Value;
    }
}

/// <summary>The items that may be on sale.</summary>
public class VeskHotSalesCatalogueConfig
{
    public List<BoardItemSetConfig> CatalogueSetList = [];

    /// <summary>The prices of one set.</summary>
    public class BoardItemSetConfig
    {
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    /// <summary>The price of one item.</summary>
    public class BoardItemConfig
    {
        public string SetIDLevel = "";

        [JsonProperty(Required = Required.Always)]
        public int GemCost;
        public bool Rewarded;
    }
}

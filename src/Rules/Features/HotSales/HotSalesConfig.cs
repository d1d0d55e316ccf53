namespace RibbonRoom;

/// <summary>The config of the hot sales, which offer items that the next tasks will require.</summary>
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

    [RequiredContent("the sale offers no items")]
    public int SameItemSetMax;
    public List<HotSalesSlotConfig> Slots = [];
    public List<int> InitialStocks = [];
    public HotSalesRankConfig RankConfig = new();
    public HotSalesCatalogueConfig CatalogueConfig = new();

    /// <summary>False if there are no slots or no items to sell, because the shop would then show an empty section.</summary>
    [JsonIgnore]
    public bool HasItemsToSell => Slots.Count > 0 && CatalogueConfig.CatalogueSetList.Any(set => set.Items.Count > 0);
}

public class HotSalesSlotConfig
{
    public SlotPropertiesConfig Properties = new();
    public ItemPickerConfig ItemPicker = new();

    public class SlotPropertiesConfig
    {
        public int SlotID;
        public bool RewardedSlot;
    }

    /// <summary>
    /// How a slot picks its item: which of the next tasks it considers, and how many levels its item is below the one that a task requires.
    /// </summary>
    public class ItemPickerConfig
    {
        public int TaskMin;
        public int TaskMax;
        public int RandomizerItemMinusMax;
        public int RandomizerItemMinusMin;
    }
}

/// <summary>The ranks that decide which items are offered first.</summary>
public class HotSalesRankConfig
{
    public List<BoardItemSetConfig> RankSetList = [];

    public class BoardItemSetConfig
    {
        [ContentReference(ContentReferenceKind.ItemSet)]
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    /// <summary>The rank of one item. Items with the highest rank are offered first.</summary>
    public class BoardItemConfig
    {
        [RequiredContent("no item has this rank")]
        public string SetIDLevel = "";
        public int Value;
    }
}

/// <summary>The items that can be on sale.</summary>
public class HotSalesCatalogueConfig
{
    public List<BoardItemSetConfig> CatalogueSetList = [];

    public class BoardItemSetConfig
    {
        [RequiredContent("the entry sells no items")]
        public int ItemSetID;
        public List<BoardItemConfig> Items = [];
    }

    public class BoardItemConfig
    {
        [RequiredContent("the entry sells no item")]
        public string SetIDLevel = "";

        [JsonProperty(Required = Required.Always)]
        [RequiredContent("the item has no price")]
        public int GemCost;
        public bool Rewarded;
    }
}

namespace RibbonRoom;

/// <summary>The config of all events that have their own boards.</summary>
public class BoardWeeksConfig
{
    public List<BoardWeekConfig> Events = [];

    public List<MachineConfig> GetMachineConfigs() =>
        [.. Events.Where(item => !item.Disabled).SelectMany(item => item.ProgressiveConfigs ?? [])];

    public List<SpawnersConfig> GetSpawnersConfigs() =>
        [.. Events.Where(item => !item.Disabled && item.SpawnerConfig != null).Select(item => item.SpawnerConfig)];
}

/// <summary>The config of one board week with all its balance values. Times are in milliseconds.</summary>
public class BoardWeekConfig
{
    public int Index;

    [ContentReference(ContentReferenceKind.Product)]
    public string ActiveOfferPackageID = "";
    public bool Disabled;

    [JsonProperty("RequiredAddressables")]
    public List<string> RequiredContent = [];
    public long EventDurationUnix;
    public int OfferMaxPurchase;
    public long EventStartUnix;
    public int TeaserShowLevel;
    public long TeaserStartUnix;
    public int EventLevel;
    public int SpecialEnergyInitialCount;
    public bool UseDefaultEnergies;
    public string EventTag = "";
    public int InitInventorySize;
    public int TotalEnergyFillTime;
    public int MaxUserEnergy;
    public LevelData Levels = new();
    public DesignedTaskData Tasks = new();

    /// <summary>The price of an energy refill on this board. Null if the main board's price applies.</summary>
    public EnergyRefillPriceConfig? EnergyRefillConfig;
    public List<int> InventoryPriceList = [];
    public List<InitialCellData> InitialPositionData = [];
    public RewardedAdsConfig AdConfig = new();
    public BubblesConfig BubbleConfig = new();
    public ItemSetsConfig ItemSetConfig = new();
    public List<MachineConfig> ProgressiveConfigs = [];
    public SpawnersConfig SpawnerConfig = new();
    public bool PreventCustomSound;

    /// <summary>Returns the name of an event's board in reports and in the payment store.</summary>
    public static string GetEventTag(int boardWeekId) => $"BoardEventData{boardWeekId}";

    /// <summary>Returns the labels of the content packs that contain the event's board and theme.</summary>
    public static List<string> GetRequiredContentPackLabels(int boardWeekId) =>
        [$"board_event_boarddata_{boardWeekId}", $"board_event_eventdata_{boardWeekId}"];

    public long GetEventEndUnixMs() => EventStartUnix + EventDurationUnix;

    /// <summary>Returns the milliseconds until one unit of the event's energy is refilled, rounded down to whole seconds.</summary>
    public long GetEnergyRefillIntervalMs() => MaxUserEnergy == 0 ? 0 : TotalEnergyFillTime / MaxUserEnergy * 1000L;
}

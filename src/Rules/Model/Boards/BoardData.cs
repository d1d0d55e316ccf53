namespace RibbonRoom;

/// <summary>The definition of a board: its size, initial values, item sets, sprites and timings.</summary>
public partial class BoardData
{
    public BoardConfigurableUIData? BoardConfigurableUIData;
    public BoardWeekThemeData? EventData;
    public float TaskCoinIncrementDelay;
    public float TaskGemIncrementDelay;

    /// <summary>Not used any more, but boards that contain the value could not be read without this member.</summary>
    public float LevelUpCollectableMoveExtraDelay;
    public int RowCount;
    public int ColumnCount;
    public int InitInventorySize;
    public int MaxUserEnergy;

    /// <summary>The seconds in which energy refills from 0 to <see cref="MaxUserEnergy"/>.</summary>
    public int TotalEnergyFillTime;
    public int MaxChargingChestCount;
    public int MaxActiveTaskCount;
    public int TaskRewardCount;
    public Sprite? LockItemBackground;
    public Sprite? TreasureBoxLockNotif;
    public Sprite? TreasureBoxExclamation;
    public Sprite? SpawnerEnergySprite;
    public CollectableBoardItem CoinCollectable = null!;
    public CollectableBoardItem GemCollectable = null!;
    public CollectableBoardItem XPCollectable = null!;
    public List<BoosterData> BoosterItemList = [];

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> DiscoveryBoxIdList = [];
    public InsertionOrderDictionary<int, BoardItemSetData> BoardItemDictionary = new();
    public InsertionOrderDictionary<int, BoardItemSetData> BoardItemDictionaryVariant = new();

    /// <summary>The duration of unlimited energy in milliseconds, for each level of the item that grants it.</summary>
    public InsertionOrderDictionary<int, long> UnlimitedEnergyDurationByLevel = new();
    public List<InitialCellData> InitialPositionData = [];
    public Vector2 ItemDefaultScale = Vector2.One;
    public Vector2 ItemJellyScale = Vector2.One;
    public int MinimumBubbleGameplayLevel;
    public int MinimumExtraItemGameplayLevel;
    public int InventoryCellCount;
    public bool ShowBoosters;
    public bool ShowInventory;
    public bool ShowRewardsController;

    /// <summary>The name of the effect that is played when a box opens.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string UnboxParticle = "";

    /// <summary>The name of the effect that is played when jelly breaks.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string JellyDestroyParticle = "";
    public Sprite? BoxSprite;
    public Sprite? LeveledBoxSprite;
    public int RandomStartLevel;
    public int EnergySetID;
    public int GemSetID;
    public int CoinSetID;
    public int XPSetID;
    public StoryData? StoryData;
    public Sprite? EnergyTopUI;
    public Sprite? EnergyCollectableSprite;
    public Sprite? GemCollectableSprite;
    public Sprite? CoinCollectableSprite;
    public TimeLimitedTaskData TimeLimitedTaskData = null!;

    private MakeoverData? _makeoverData;

    public virtual Sprite? EnergyShopSprite => EnergyCollectableSprite;

    public string Label => EventData?.EventTag ?? SaveKeys.Player;

    public MakeoverData MakeoverData
    {
        get => _makeoverData ?? CurrentGame.MainBoardData._makeoverData!;
        set => _makeoverData = value;
    }

    /// <summary>The id of the event to which this board belongs, or 0 for the main board.</summary>
    public int BoardWeekId => EventData?.BoardWeekId ?? 0;

    /// <summary>The balance values of the event to which this board belongs. Null for the main board.</summary>
    private BoardWeekConfig? WeekConfig => IsEventBoard() ? CurrentGame.RunningFeatures?.BoardWeeks.FindWeekConfig(BoardWeekId) : null;

    public BubblesConfig BubblesConfig => CurrentGame.Balance.GetBubblesConfig(BoardWeekId);

    public ItemSetsConfig ItemSetsConfig => CurrentGame.Balance.GetItemSetsConfig(BoardWeekId);

    public bool IsEventBoard() => EventData != null;

    /// <summary>True if the event has energy of its own. The value does not change once the event has started for a player.</summary>
    public bool UsesEventEnergy() =>
        IsEventBoard()
        && !(CurrentGame.Player?.FindBoardWeekEntity(BoardWeekId)?.UseDefaultEnergy ?? WeekConfig is { UseDefaultEnergies: true });

    public int GetMaxEnergy() => WeekConfig?.MaxUserEnergy ?? MaxUserEnergy;

    /// <summary>Returns the milliseconds until one unit of energy is refilled, rounded down to whole seconds.</summary>
    public long GetEnergyRefillIntervalMs() =>
        WeekConfig?.GetEnergyRefillIntervalMs() ?? (MaxUserEnergy == 0 ? 0 : TotalEnergyFillTime / MaxUserEnergy * 1000L);

    public Vector2 GetFirstCellLocalPosition() => new((1 - ColumnCount) / 2f, (RowCount - 1) / 2f);

    public int GetCellIndex(Coordinate coordinate) => coordinate.y + RowCount * coordinate.x;

    public Sprite? GetCurrencySprite(CollectableType collectableType) =>
        collectableType switch
        {
            CollectableType.Coin => CoinCollectableSprite,
            CollectableType.Gem => GemCollectableSprite,
            CollectableType.XP => new CurrencyKind(CollectableType.XP).Sprite,
            _ => EnergyCollectableSprite,
        };

    public RewardedAdsConfig GetRewardedAdsConfig() => WeekConfig?.AdConfig ?? CurrentGame.Balance.RewardedAdsConfig;

    public LevelData GetPlayerOrEventLevelData() => WeekConfig?.Levels ?? CurrentGame.Balance.LevelRewardsConfig.LevelData;

    /// <summary>Returns the initial contents of a cell. Cells that are missing in the list are free.</summary>
    public InitialCellData GetInitialCellData(int cellIndex)
    {
        var cells = IsEventBoard()
            ? WeekConfig?.InitialPositionData ?? InitialPositionData
            : CurrentGame.Balance.InitialBoardConfig.InitialPositionData;
        return cells.ElementAtOrDefault(cellIndex) ?? new();
    }

    public bool IsSpecialTaskItemSet(int itemSetId) => !IsEventBoard() && StoryData?.IsSpecialTaskItemSet(itemSetId) == true;

    public BoosterData? GetBoosterData(int boosterId) => BoosterItemList.Find(booster => booster.ID == boosterId);
}

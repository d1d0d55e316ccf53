/*
 * Holds ready-made fallback records and numbers, created when the class is initialised. The
 * readonly keyword protects the reference and not the contents, so setting a property on one of
 * these objects would alter the fallback for all its readers until the game ends. Some records
 * carry only the IsDefault flag, some are left empty, and others are spelled out or loaded.
 * Several repeat a built-in value that Features passes to a RemoteFeature; nothing links the two,
 * so a change in one place does not reach the other.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>The value of every remote feature when the service has delivered none. The objects are shared: never change them.</summary>
public static class LocalFeatureValues
{
    // These only point at their built-in record in the content.
    public static readonly VeskBoosterConfigModel BoosterConfigModel = new() { IsDefault = true };
    public static readonly VeskSpecialTaskConfig SpecialTaskConfig = new() { IsDefault = true };
    public static readonly VeskTimeLimitedTaskConfig TimeLimitedTaskConfig = new() { IsDefault = true };
    public static readonly VeskModelSeasonPassConfig SeasonPassConfig = new() { IsDefault = true };
    public static readonly BalanceEndlessConfigModel EndlessConfig = new() { IsDefault = true };
    public static readonly BalanceCollectableConfigModel BalanceCollectableConfig = new() { IsDefault = true };
    public static readonly BalanceItemSetConfigModel ItemSetConfig = new() { IsDefault = true };
    public static readonly BalanceOrlansSafeConfigModel OrlansSafeConfig = new() { IsDefault = true };
    public static readonly BalanceShopConfigModel ShopConfig = new() { IsDefault = true };
    public static readonly BalanceRewardedAdConfigModel RewardedAdConfig = new() { IsDefault = true };
    public static readonly BalanceBubbleConfigModel BubbleConfig = new() { IsDefault = true };
    public static readonly BalanceEnergyRefillCostModel EnergyRefillConfig = new() { IsDefault = true };
    public static readonly BalanceInitialBoardModel InitialBoardConfig = new() { IsDefault = true };
    /// <summary>
    /// Unlike its neighbours, this record does not set IsDefault here. It is an empty record, as is
    /// the one that Features.MetaTasks passes, and BoardTaskConfig below is made the same way.
    /// </summary>
    public static readonly VeskModelBalanceConfig.CompressedVeskConfig MetaTaskConfig = new();
    public static readonly BalanceLevelRewardConfigModel LevelRewardConfig = new() { IsDefault = true };
    public static readonly VeskModelBalanceConfig.CompressedVeskConfig BoardTaskConfig = new();
    public static readonly BalanceCalendarConfigModel BalanceCalendarConfig = new() { IsDefault = true };
    public static readonly BalanceChestConfigModel BalanceChestConfig = new() { IsDefault = true };
    public static readonly BalanceSpawnerConfigModel BalanceSpawnerConfig = new() { IsDefault = true };
    public static readonly BalanceProgressiveConfigModel BalanceSewingMachine = new() { IsDefault = true };
    public static readonly VeskHotSalesConfig VeskHotSalesConfig = new() { IsDefault = true };
    public static readonly VeskDailySuppliesConfig VeskDailySuppliesConfig = new() { IsDefault = true };
    public static readonly VeskNewSpawnerConfig VeskNewSpawnerConfig = new() { IsDefault = true };
    public static readonly DynamicBoardTaskConfig VeskDynamicBoardTaskConfig = new() { IsDefault = true };

    public static readonly VeskModelTesters TestersLocal = new();
    public static readonly VeskModelSplashDialog SplashDialog = new() { retry = -1 };
    /// <summary>
    /// Values is set to an empty collection, so code that loops over it finds no entries instead of
    /// meeting a null.
    /// </summary>
    public static readonly VeskIndividualSpawnerConfigModel IndividualSpawnerConfigModel = new() { Values = [] };
    public static readonly StringValue RemoteBoardData = new();
    /// <summary>
    /// As static readonly and not const, the number is read when the game runs and is not copied
    /// into other assemblies when they are compiled.
    /// </summary>
    public static readonly int RefillPriceLocal = 75;
    public static readonly int RewardedEnergy = 20;
    public static readonly int OrlensSafeVersion = 0;
    public static readonly int ShopVersion = 1;
    public static readonly VeskEventBoardConfig EventBoardConfig = new();
    public static readonly VeskCalendarConfig CalendarConfig = new();
    /// <summary>
    /// Sets the group as well as IsDefault, so a reader sees group B even before a record has been
    /// delivered. Features.BalanceGroup passes the same pair.
    /// </summary>
    public static readonly VeskModelBalanceConfig BalanceConfig = new() { Group = "B", IsDefault = true };
    public static readonly VeskRecurringEventsConfig RecurringEventConfig = new();
    public static readonly VeskCollectAnalyticEventConfigModel VeskCollectAnalyticEventConfigModel = new() { Disable = true };
    public static readonly OfferPopupVeskConfig OfferPopupVeskConfig = new() { DownloadLevel = 2 };
    public static readonly VeskAddressableConfigModel VeskAddressableConfigModel = new();
    public static readonly VeskGenericFeature VeskGenericFeature = new() { Group = "A" };
    public static readonly VeskItemCollectionConfig VeskItemCollectionConfig = new()
    {
        GemActive = true,
        LockedActive = true,
        UnlockedLevel = 3,
    };
    public static readonly VeskOnlineLogicConfigModel VeskOnlineLogicConfig = new() { PopupShowIntervalSeconds = 120 };
    public static readonly VeskWaterfallConfig VeskWaterfallConfig = new();
    public static readonly VeskAddressablesInactive VeskInactiveAddressableConfig = new();
    public static readonly VeskEnergyMultiplierConfig VeskEnergyMultiplierConfig = new() { CurrencyClosestLevelProbability = 1 };

    /// <summary>
    /// Repeats the record in Features.Main value by value. A new game version that raises
    /// force_version or max_version has to be entered in both places to keep them equal.
    /// </summary>
    public static readonly VeskModelMainConfig MainConfigLocal = new()
    {
        force_version = "2.9.1",
        max_version = "2.9.1",
        update_desc = "0",
        input_block_threshold = 10,
        use_new_leaderboard = true,
        Mediation = VeskModelMainConfig.MediationMax,
    };

    /// <summary>
    /// Has the same single entry as Features.Interstitials, but as an object of its own. The order
    /// of the numbers in Values is part of the data.
    /// </summary>
    public static readonly VeskInterstitialAdConfig EarlyInterstitialValues = new()
    {
        ConfigItemList =
        [
            new()
            {
                NthDayIntervalStart = 1,
                NthDayIntervalEnd = 1,
                Values = [120, 120, 120, -1, 20],
                InterstitialSessionCap = int.MaxValue,
            },
        ],
    };

    /// <summary>
    /// Matches Features.CollectableOverrides, except that Values is also set here, to an empty
    /// collection.
    /// </summary>
    public static readonly VeskCollectableConfigModel CollectableConfig = new()
    {
        ExtraItemMinimumLevel = 6,
        ExtraItemCollectableOnDezov = "63_1",
        ExtraItemCollectableOnBubbleFinished = "63_1",
        Values = [],
    };

    /// <summary>
    /// Pairs are made by position: the index is added to 601. The first pack, 1_1, gives 601_1, the
    /// sixth, 2_1, gives 606_1, and the twelfth, 4_1, gives 612_1. Inserting or moving a pack
    /// therefore shifts the item of those that follow; a new one goes at the end.
    /// </summary>
    public static readonly VeskCardCollectionConfig VeskCardCollectionConfig = new()
    {
        Disable = true,
        BackupConfigs =
        [
            .. new[] { "1_1", "1_2", "1_3", "1_4", "1_5", "2_1", "2_2", "2_3", "2_4", "2_5", "3_1", "4_1" }.Select(
                (pack, i) => new VeskItemRewardConvertConfig { FeatureItemSetIDLevel = pack, GameItemSetIDLevel = $"{601 + i}_1" }
            ),
        ],
    };

    /// <summary>
    /// The times are in seconds: 172800 is 48 hours, 7200 is two hours, and the only interval in
    /// the list is one hour. Features.StarterPack passes no such record.
    /// </summary>
    public static readonly VeskStarterPackConfigModel VeskStarterPackConfig = new()
    {
        StarterPackDurationSecond = 172800,
        GuaranteedTriggerOffsetSecond = 7200,
        StarterPackIntervalListSecond = [3600],
    };

    /// <summary>
    /// May be null if nothing could be loaded, so readers have to check it. An exception thrown
    /// while loading would make the whole class unusable, because it would escape from the static
    /// initialiser.
    /// </summary>
    public static readonly VeskFeatureCalendarConfig? FeatureCalendarConfig = DefaultRecords.Load<VeskFeatureCalendarConfig>(
        "default_feature_calendar_config"
    );
}

namespace VevazAzovaz.RemoteConfig;

/// <summary>The key of every remote feature, and the table that pairs each key with its local default.</summary>
public static partial class Features
{
    public static readonly string KeyOldEarlyInterstitialAB = VeskKeys.Prefix + "old_early_interstitial_ab";
    public static readonly string KeyTesters = VeskKeys.Prefix + "testers";
    public static readonly string KeyMainConfig = VeskKeys.Prefix + "main_config";
    public static readonly string KeyRefillPrice = VeskKeys.Prefix + "refill_price";
    public static readonly string KeyRewardedEnergy = VeskKeys.Prefix + "rewarded_energy";
    public static readonly string KeyOrlensSafe = VeskKeys.Prefix + "orlen_safe_version";
    public static readonly string KeyCustomSplashDialog = VeskKeys.Prefix + "custom_splash_dialog";
    public static readonly string KeySpawnerIndividual = VeskKeys.Prefix + "spawner_individual";
    public static readonly string KeyBoosterConfig = VeskKeys.Prefix + "booster_config";
    public static readonly string KeyCollectableConfig = VeskKeys.Prefix + "collectable_config";
    public static readonly string KeyRemoteBoardData = VeskKeys.Prefix + "remote_board";
    public static readonly string KeyShopVersion = VeskKeys.Prefix + "shop_version";
    public static readonly string KeyCalendarConfig = VeskKeys.Prefix + "calendar_config";
    public static readonly string KeySeasonPassConfig = VeskKeys.Prefix + "season_pass_config";
    public static readonly string KeySpecialTaskConfig = VeskKeys.Prefix + "special_task_config";
    public static readonly string KeyTimeLimitedTaskConfig = VeskKeys.Prefix + "timelimited_task_config";
    public static readonly string KeyBalanceTest = VeskKeys.Prefix + "balance_config";
    public static readonly string KeyEndlessConfig = VeskKeys.Prefix + "endless_config";
    public static readonly string KeyBalanceCollectableConfig = VeskKeys.Prefix + "balance_collectable_config";
    public static readonly string KeyItemSetConfig = VeskKeys.Prefix + "item_set_config";
    public static readonly string KeyOrlansSafeConfig = VeskKeys.Prefix + "orlans_safe_config";
    public static readonly string KeyShopConfig = VeskKeys.Prefix + "shop_config";
    public static readonly string KeyRewardedAdConfig = VeskKeys.Prefix + "rewarded_ad_config";
    public static readonly string KeyBubbleConfig = VeskKeys.Prefix + "bubble_config";
    public static readonly string KeyEnergyRefillConfig = VeskKeys.Prefix + "energy_refill_config";
    public static readonly string KeyInitialBoardConfig = VeskKeys.Prefix + "initial_board_config";
    public static readonly string KeyMetaTaskConfig = VeskKeys.Prefix + "meta_task_config";
    public static readonly string KeyLevelRewardConfig = VeskKeys.Prefix + "level_reward_config";
    public static readonly string KeyBalanceBoardTaskConfig = VeskKeys.Prefix + "boardtask_config";
    public static readonly string KeyBalanceCalendarConfig = VeskKeys.Prefix + "balance_calendar_config";
    public static readonly string KeyGenericConfig = VeskKeys.Prefix + "generic_config";
    public static readonly string KeyNewSpawnerConfig = VeskKeys.Prefix + "new_spawner_config";
    public static readonly string KeyDynamicBoardTaskConfig = VeskKeys.Prefix + "dynamic_board_task_config";
    public static readonly string KeyStarterPackConfig = VeskKeys.Prefix + "starter_pack_config";
    public static readonly string KeyFeatureCalendar = VeskKeys.Prefix + "feature_calendar";
    public static readonly string KeyRecurringEventsConfig = VeskKeys.Prefix + "recurring_events_config";
    public static readonly string KeyFashionShowConfig = VeskKeys.Prefix + "fashion_show_config";
    public static readonly string KeyBalanceChestConfig = VeskKeys.Prefix + "chest_config";
    public static readonly string KeyBalanceSpawnerConfig = VeskKeys.Prefix + "spawner_config";
    public static readonly string KeySewingMachineConfig = VeskKeys.Prefix + "sewing_machine_tasks_config";
    public static readonly string KeyCollectAnalyticEventConfig = VeskKeys.Prefix + "collect_analytic_event_config";
    public static readonly string KeyOffersConfig = VeskKeys.Prefix + "offers";
    public static readonly string KeyItemCollectionConfig = VeskKeys.Prefix + "item_collection_config";
    public static readonly string KeyHotSalesConfig = VeskKeys.Prefix + "hot_sales_config";
    public static readonly string KeyDailySuppliesConfig = VeskKeys.Prefix + "daily_supplies_config";
    public static readonly string KeyAddressableConfig = VeskKeys.Prefix + "addressable_config";
    public static readonly string KeyCardCollectionConfig = VeskKeys.Prefix + "card_collection";
    public static readonly string KeyOnlineLogicConfig = VeskKeys.Prefix + "online_logic";
    public static readonly string KeyWaterfallConfig = VeskKeys.Prefix + "waterfall_config";
    public static readonly string KeyAddressableInactiveConfig = VeskKeys.Prefix + "addressable_inactive_config";
    public static readonly string KeyEnergyMultiplierConfig = VeskKeys.Prefix + "energy_multiplier";

    /// <summary>In the order in which the features are activated, unless their rules ask for another.</summary>
    public static IEnumerable<(string Key, object? Value)> LocalDefaults =>
        [
            (KeyOldEarlyInterstitialAB, LocalFeatureValues.EarlyInterstitialValues),
            (KeyTesters, LocalFeatureValues.TestersLocal),
            (KeyMainConfig, LocalFeatureValues.MainConfigLocal),
            (KeyRefillPrice, LocalFeatureValues.RefillPriceLocal),
            (KeyRewardedEnergy, LocalFeatureValues.RewardedEnergy),
            (KeyOrlensSafe, LocalFeatureValues.OrlensSafeVersion),
            (KeyCustomSplashDialog, LocalFeatureValues.SplashDialog),
            (KeySpawnerIndividual, LocalFeatureValues.IndividualSpawnerConfigModel),
            (KeyBoosterConfig, LocalFeatureValues.BoosterConfigModel),
            (KeyCollectableConfig, LocalFeatureValues.CollectableConfig),
            (KeyRemoteBoardData, LocalFeatureValues.RemoteBoardData),
            (KeyShopVersion, LocalFeatureValues.ShopVersion),
            (KeyCalendarConfig, LocalFeatureValues.CalendarConfig),
            (KeySeasonPassConfig, LocalFeatureValues.SeasonPassConfig),
            (KeySpecialTaskConfig, LocalFeatureValues.SpecialTaskConfig),
            (KeyTimeLimitedTaskConfig, LocalFeatureValues.TimeLimitedTaskConfig),
            (KeyBalanceTest, LocalFeatureValues.BalanceConfig),
            (KeyEndlessConfig, LocalFeatureValues.EndlessConfig),
            (KeyBalanceCollectableConfig, LocalFeatureValues.BalanceCollectableConfig),
            (KeyItemSetConfig, LocalFeatureValues.ItemSetConfig),
            (KeyOrlansSafeConfig, LocalFeatureValues.OrlansSafeConfig),
            (KeyShopConfig, LocalFeatureValues.ShopConfig),
            (KeyRewardedAdConfig, LocalFeatureValues.RewardedAdConfig),
            (KeyBubbleConfig, LocalFeatureValues.BubbleConfig),
            (KeyEnergyRefillConfig, LocalFeatureValues.EnergyRefillConfig),
            (KeyInitialBoardConfig, LocalFeatureValues.InitialBoardConfig),
            (KeyMetaTaskConfig, LocalFeatureValues.MetaTaskConfig),
            (KeyLevelRewardConfig, LocalFeatureValues.LevelRewardConfig),
            (KeyBalanceBoardTaskConfig, LocalFeatureValues.BoardTaskConfig),
            (KeyBalanceCalendarConfig, LocalFeatureValues.BalanceCalendarConfig),
            (KeyGenericConfig, LocalFeatureValues.VeskGenericFeature),
            (KeyNewSpawnerConfig, LocalFeatureValues.VeskNewSpawnerConfig),
            (KeyDynamicBoardTaskConfig, LocalFeatureValues.VeskDynamicBoardTaskConfig),
            (KeyStarterPackConfig, LocalFeatureValues.VeskStarterPackConfig),
            (KeyFeatureCalendar, LocalFeatureValues.FeatureCalendarConfig),
            (KeyRecurringEventsConfig, LocalFeatureValues.RecurringEventConfig),
            (KeyFashionShowConfig, LocalFeatureValues.EventBoardConfig),
            (KeyBalanceChestConfig, LocalFeatureValues.BalanceChestConfig),
            (KeyBalanceSpawnerConfig, LocalFeatureValues.BalanceSpawnerConfig),
            (KeySewingMachineConfig, LocalFeatureValues.BalanceSewingMachine),
            (KeyCollectAnalyticEventConfig, LocalFeatureValues.VeskCollectAnalyticEventConfigModel),
            (KeyOffersConfig, LocalFeatureValues.OfferPopupVeskConfig),
            (KeyItemCollectionConfig, LocalFeatureValues.VeskItemCollectionConfig),
            (KeyHotSalesConfig, LocalFeatureValues.VeskHotSalesConfig),
            (KeyDailySuppliesConfig, LocalFeatureValues.VeskDailySuppliesConfig),
            (KeyAddressableConfig, LocalFeatureValues.VeskAddressableConfigModel),
            (KeyCardCollectionConfig, LocalFeatureValues.VeskCardCollectionConfig),
            (KeyOnlineLogicConfig, LocalFeatureValues.VeskOnlineLogicConfig),
            (KeyWaterfallConfig, LocalFeatureValues.VeskWaterfallConfig),
            (KeyAddressableInactiveConfig, LocalFeatureValues.VeskInactiveAddressableConfig),
            (KeyEnergyMultiplierConfig, LocalFeatureValues.VeskEnergyMultiplierConfig),
        ];
}

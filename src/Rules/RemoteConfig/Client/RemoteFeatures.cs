/*
 * Pairs the service keys of game-wide configs with their built-in values, so that other code can
 * read a config through the Value of its field. Value asks RemoteConfigEngine for the delivered
 * config and uses the built-in one if there is none or if it is incomplete. All fields are set up
 * together by the first access, but the feature constructors read no files; that waits until a
 * built-in value is needed. The resulting objects are shared between callers, so treat them as
 * read-only.
 */
namespace RibbonRoom;

/// <summary>
/// The remote configs that don't belong to a single feature. The others are listed in the <c>RemoteConfigs</c> of each feature.
/// </summary>
public static class RemoteFeatures
{
    /// <summary>
    /// GetBuiltInValue returns an object given here before it considers a file. With the prefix
    /// qr_, the key is qr_old_early_interstitial_ab.
    /// </summary>
    public static readonly RemoteFeature<InterstitialAdConfig> InterstitialAds = new(
        "old_early_interstitial_ab",
        new()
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
        }
    );
    /// <summary>
    /// No built-in value is given, so a type that implements IRemoteConfig names its own file, and
    /// any other type would use default_testers.json.
    /// </summary>
    public static readonly RemoteFeature<TestersConfig> Testers = new("testers");
    public static readonly RemoteFeature<MainConfig> MainSwitches = new(
        "main_config",
        new()
        {
            force_version = "2.9.1",
            max_version = "2.9.1",
            update_desc = "0",
            input_block_threshold = 10,
            Mediation = MainConfig.AppLovinMediationName,
        }
    );
    /// <summary>
    /// Number features need their built-in value here: an omitted int is 0 rather than null, so no
    /// file would be tried.
    /// </summary>
    public static readonly RemoteFeature<int> EnergyPerRewardedAd = new("rewarded_energy", 20);
    public static readonly RemoteFeature<SplashDialogConfig> SplashDialog = new("custom_splash_dialog", new() { retry = -1 });
    public static readonly RemoteFeature<BoostersConfig> Boosters = new("booster_config");
    public static readonly RemoteFeature<CurrencyItemSettings> CurrencyItemSettings = new(
        "collectable_config",
        new()
        {
            ExtraItemMinimumLevel = 6,
            ExtraItemCollectableOnMerge = "63_1",
            ExtraItemCollectableOnBubbleFinished = "63_1",
        }
    );
    public static readonly RemoteFeature<SingleTextConfig> ReplacementPlayerSave = new("remote_board");
    public static readonly RemoteFeature<int> ShopVersion = new("shop_version", 1);
    public static readonly RemoteFeature<CheckInCalendarSwitchConfig> CheckInCalendarSwitch = new("calendar_config");
    public static readonly RemoteFeature<AllSpecialTasksConfig> SpecialTasks = new("special_task_config");
    public static readonly RemoteFeature<TimeLimitedTaskConfig> TimeLimitedTasks = new("timelimited_task_config");
    public static readonly RemoteFeature<BalanceConfig> BalanceTestGroup = new("balance_config", new() { Group = "B", IsDefault = true });
    /// <summary>
    /// The key and the file name differ: CollectablesConfig names default_collectable_config
    /// itself, while the key collectable_config belongs to CurrencyItemSettings.
    /// </summary>
    public static readonly RemoteFeature<CollectablesConfig> Collectables = new("balance_collectable_config");
    public static readonly RemoteFeature<ItemSetsConfig> ItemSets = new("item_set_config");
    public static readonly RemoteFeature<ShopPackagesConfig> Shop = new("shop_config");
    public static readonly RemoteFeature<RewardedAdsConfig> RewardedAds = new("rewarded_ad_config");
    public static readonly RemoteFeature<BubblesConfig> Bubbles = new("bubble_config");
    public static readonly RemoteFeature<EnergyRefillPriceConfig> EnergyRefillPrices = new("energy_refill_config");
    public static readonly RemoteFeature<InitialBoardConfig> InitialBoard = new("initial_board_config");
    /// <summary>
    /// The empty object is not null, so it becomes the built-in value and
    /// default_meta_task_config.json is not looked up.
    /// </summary>
    public static readonly RemoteFeature<BalanceConfig.CompressedConfig> MakeoverTasks = new("meta_task_config", new());
    /// <summary>
    /// The built-in file depends on the player, because ConfigName goes through
    /// ItemChainConfigSelector. The shared built-in object keeps the variant it loaded first,
    /// whereas ReadBuiltInValue creates a new object and selects again.
    /// </summary>
    public static readonly RemoteFeature<LevelRewardsConfig> LevelRewards = new("level_reward_config");
    public static readonly RemoteFeature<BalanceConfig.CompressedConfig> BoardTasks = new("boardtask_config", new());
    public static readonly RemoteFeature<CheckInCalendarConfig> CheckInCalendar = new("balance_calendar_config");
    public static readonly RemoteFeature<ItemChainsConfig> ItemChains = new("new_spawner_config");
    public static readonly RemoteFeature<GeneratedTaskConfig> GeneratedTasks = new("dynamic_board_task_config");
    public static readonly RemoteFeature<StarterPackConfig> StarterPack = new("starter_pack_config");
    /// <summary>
    /// Unlike the other built-in files, this one is loaded during class initialization. It is
    /// loaded explicitly because its name ends in _config, which the feature name lacks.
    /// </summary>
    public static readonly RemoteFeature<FeatureCalendarConfig> FeatureCalendar = new(
        "feature_calendar",
        BuiltInConfigFiles.Load<FeatureCalendarConfig>("default_feature_calendar_config")
    );
    public static readonly RemoteFeature<RecurringEventListConfig> RecurringEvents = new("recurring_events_config");
    public static readonly RemoteFeature<BoardWeeksConfig> BoardWeeks = new("fashion_show_config");
    public static readonly RemoteFeature<ChestsConfig> Chests = new("chest_config");
    public static readonly RemoteFeature<SpawnersConfig> Spawners = new("spawner_config");
    public static readonly RemoteFeature<MachineConfig> SewingMachine = new("sewing_machine_tasks_config");
    public static readonly RemoteFeature<ItemCollectReportsConfig> CollectedItemReports = new(
        "collect_analytic_event_config",
        new() { Disable = true }
    );
    public static readonly RemoteFeature<TestContentConfig> ContentForDownloadTests = new("addressable_config");
    public static readonly RemoteFeature<OnlineReminderConfig> GoOnlineReminder = new(
        "online_logic",
        new() { PopupShowIntervalSeconds = 120 }
    );
    public static readonly RemoteFeature<WaterfallConfig> AdWaterfalls = new("waterfall_config");
    public static readonly RemoteFeature<DeletableContentConfig> DeletableContent = new("addressable_inactive_config");
    public static readonly RemoteFeature<EnergyMultiplierConfig> EnergyMultiplier = new(
        "energy_multiplier",
        new() { CurrencyClosestLevelProbability = 1 }
    );

    /// <summary>
    /// Must stay below the features: static fields are initialized from top to bottom, so a feature
    /// declared further down would still be null here, and OfType would silently drop it. GetFields
    /// returns only public fields, which leaves out this internal array and would also leave out a
    /// non-public feature.
    /// </summary>
    internal static readonly RemoteFeature[] GameWideFeatures =
    [
        .. typeof(RemoteFeatures).GetFields().Select(field => field.GetValue(null)).OfType<RemoteFeature>(),
    ];
}

/*
 * Declares the remote records as static fields and gathers them by reflection into Shared, so a
 * new public field joins that list merely by being declared. Where a field stands decides its
 * place in the list, which makes moving it a change of behaviour. A field that passes a value
 * brings its own built-in record. One that passes none leaves the choice to RemoteFeature, which
 * takes a default marker, else a file named after the record, else an empty record.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>
/// The records of the remote configuration that belong to no single feature, each in one place: its key, its type, and what holds until the
/// service has delivered another. Any other record stands in its feature's <see cref="GameFeature.Configuration"/>.
/// </summary>
public static partial class Features
{
    // In the order in which they are activated, unless their rules ask for another.
    public static readonly RemoteFeature<VeskInterstitialAdConfig> Interstitials = new(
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
    /// No built-in value is passed, so RemoteFeature works one out on first use. The name serves
    /// twice: it follows the prefix in the key and, for a type that is no IRemoteConfig, it names
    /// the file default_testers. Renaming it changes both.
    /// </summary>
    public static readonly RemoteFeature<VeskModelTesters> Testers = new("testers");
    public static readonly RemoteFeature<VeskModelMainConfig> Main = new(
        "main_config",
        new()
        {
            force_version = "2.9.1",
            max_version = "2.9.1",
            update_desc = "0",
            input_block_threshold = 10,
            use_new_leaderboard = true,
            Mediation = VeskModelMainConfig.MediationMax,
        }
    );
    /// <summary>
    /// An int needs its number here. Left out, it would be 0, which is not null, so RemoteFeature
    /// would take 0 as the built-in value and look for no file.
    /// </summary>
    public static readonly RemoteFeature<int> RewardedEnergy = new("rewarded_energy", 20);
    public static readonly RemoteFeature<VeskModelSplashDialog> SplashDialog = new("custom_splash_dialog", new() { retry = -1 });
    public static readonly RemoteFeature<VeskBoosterConfigModel> Boosters = new("booster_config");
    /// <summary>
    /// This reads collectable_config, while Collectables below reads balance_collectable_config:
    /// two separate records with similar names.
    /// </summary>
    public static readonly RemoteFeature<VeskCollectableConfigModel> CollectableOverrides = new(
        "collectable_config",
        new()
        {
            ExtraItemMinimumLevel = 6,
            ExtraItemCollectableOnDezov = "63_1",
            ExtraItemCollectableOnBubbleFinished = "63_1",
        }
    );
    public static readonly RemoteFeature<StringValue> RemoteBoard = new("remote_board");
    public static readonly RemoteFeature<int> ShopVersion = new("shop_version", 1);
    public static readonly RemoteFeature<VeskCalendarConfig> CalendarSwitch = new("calendar_config");
    public static readonly RemoteFeature<VeskSpecialTaskConfig> SpecialTasks = new("special_task_config");
    public static readonly RemoteFeature<VeskTimeLimitedTaskConfig> TimeLimitedTasks = new("timelimited_task_config");
    /// <summary>
    /// RemoteFeature returns a passed record as it is and does not call MarkAsDefault on it, so
    /// IsDefault is set by hand together with the group.
    /// </summary>
    public static readonly RemoteFeature<VeskModelBalanceConfig> BalanceGroup = new(
        "balance_config",
        new() { Group = "B", IsDefault = true }
    );
    public static readonly RemoteFeature<BalanceCollectableConfigModel> Collectables = new("balance_collectable_config");
    public static readonly RemoteFeature<BalanceItemSetConfigModel> ItemSets = new("item_set_config");
    public static readonly RemoteFeature<BalanceShopConfigModel> Shop = new("shop_config");
    public static readonly RemoteFeature<BalanceRewardedAdConfigModel> RewardedAds = new("rewarded_ad_config");
    public static readonly RemoteFeature<BalanceBubbleConfigModel> Bubbles = new("bubble_config");
    public static readonly RemoteFeature<BalanceEnergyRefillCostModel> EnergyRefill = new("energy_refill_config");
    public static readonly RemoteFeature<BalanceInitialBoardModel> InitialBoard = new("initial_board_config");
    /// <summary>
    /// The empty record is not null, so it is used as it stands, and neither a marker nor a default
    /// file is tried. BoardTasks below works the same way.
    /// </summary>
    public static readonly RemoteFeature<VeskModelBalanceConfig.CompressedVeskConfig> MetaTasks = new("meta_task_config", new());
    public static readonly RemoteFeature<BalanceLevelRewardConfigModel> Levels = new("level_reward_config");
    public static readonly RemoteFeature<VeskModelBalanceConfig.CompressedVeskConfig> BoardTasks = new("boardtask_config", new());
    public static readonly RemoteFeature<BalanceCalendarConfigModel> Calendar = new("balance_calendar_config");
    public static readonly RemoteFeature<VeskNewSpawnerConfig> ItemChains = new("new_spawner_config");
    public static readonly RemoteFeature<DynamicBoardTaskConfig> DynamicTasks = new("dynamic_board_task_config");
    public static readonly RemoteFeature<VeskStarterPackConfigModel> StarterPack = new("starter_pack_config");
    /// <summary>
    /// This record is loaded as soon as the class is initialised, not on first use. If Load returns
    /// null, the feature counts as having no built-in value, and RemoteFeature goes on to a marker
    /// or to the file default_feature_calendar, which is another name than the one loaded here.
    /// </summary>
    public static readonly RemoteFeature<VeskFeatureCalendarConfig> FeatureCalendar = new(
        "feature_calendar",
        DefaultRecords.Load<VeskFeatureCalendarConfig>("default_feature_calendar_config")
    );
    public static readonly RemoteFeature<VeskRecurringEventsConfig> RecurringEvents = new("recurring_events_config");
    public static readonly RemoteFeature<VeskEventBoardConfig> EventBoards = new("fashion_show_config");
    public static readonly RemoteFeature<BalanceChestConfigModel> Chests = new("chest_config");
    public static readonly RemoteFeature<BalanceSpawnerConfigModel> Spawners = new("spawner_config");
    public static readonly RemoteFeature<BalanceProgressiveConfigModel> SewingMachine = new("sewing_machine_tasks_config");
    public static readonly RemoteFeature<VeskCollectAnalyticEventConfigModel> CollectReports = new(
        "collect_analytic_event_config",
        new() { Disable = true }
    );
    public static readonly RemoteFeature<VeskAddressableConfigModel> TestDownload = new("addressable_config");
    public static readonly RemoteFeature<VeskOnlineLogicConfigModel> OnlineLogic = new(
        "online_logic",
        new() { PopupShowIntervalSeconds = 120 }
    );
    public static readonly RemoteFeature<VeskWaterfallConfig> Waterfall = new("waterfall_config");
    public static readonly RemoteFeature<VeskAddressablesInactive> OldContent = new("addressable_inactive_config");
    public static readonly RemoteFeature<VeskEnergyMultiplierConfig> EnergyMultiplier = new(
        "energy_multiplier",
        new() { CurrencyClosestLevelProbability = 1 }
    );

    /// <summary>
    /// Must stay below the fields above: static initialisers run from top to bottom, so a field
    /// declared after this one would still be null here, and OfType would drop it without an error.
    /// GetFields returns public fields only, which leaves out Shared itself, and it promises no
    /// order. Hence the sort by metadata token, which follows the order of declaration.
    /// </summary>
    private static readonly RemoteFeature[] Shared =
    [
        .. typeof(Features).GetFields().OrderBy(field => field.MetadataToken).Select(field => field.GetValue(null)).OfType<RemoteFeature>(),
    ];
}

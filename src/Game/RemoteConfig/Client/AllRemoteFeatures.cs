using System.Collections.Frozen;
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The remote configs of the whole game: those in <see cref="RemoteFeatures"/>, and those of single features.</summary>
public static class AllRemoteFeatures
{
    /// <summary>
    /// The names of the configs in the order in which they are activated. It must not change, because the rules of a config may depend on
    /// experiments that an earlier one has started. Configs that are not in this list come last.
    /// </summary>
    private static readonly string[] NamesInActivationOrder =
    [
        "old_early_interstitial_ab",
        "testers",
        "main_config",
        "rewarded_energy",
        "orlen_safe_version",
        "custom_splash_dialog",
        "booster_config",
        "collectable_config",
        "remote_board",
        "shop_version",
        "calendar_config",
        "season_pass_config",
        "special_task_config",
        "timelimited_task_config",
        "balance_config",
        "jackpot_config",
        "endless_config",
        "balance_collectable_config",
        "item_set_config",
        "orlans_safe_config",
        "shop_config",
        "rewarded_ad_config",
        "bubble_config",
        "energy_refill_config",
        "initial_board_config",
        "meta_task_config",
        "level_reward_config",
        "boardtask_config",
        "balance_calendar_config",
        "new_spawner_config",
        "dynamic_board_task_config",
        "starter_pack_config",
        "feature_calendar",
        "recurring_events_config",
        "fashion_show_config",
        "orlans_pinata_party_config",
        "orlans_date_night_config",
        "orlans_art_studio_renovation_config",
        "orlans_rush_config",
        "galactic_dream_config",
        "pool_race_config",
        "hat_trick_config",
        "guess_who_config",
        "air_race_config",
        "mini_board_progression_config",
        "chest_config",
        "spawner_config",
        "sewing_machine_tasks_config",
        "collect_analytic_event_config",
        "offers",
        "item_collection_config",
        "hot_sales_config",
        "daily_supplies_config",
        "addressable_config",
        "daily_challenge",
        "card_collection",
        "online_logic",
        "waterfall_config",
        "addressable_inactive_config",
        "energy_multiplier",
    ];

    private static readonly FrozenDictionary<string, int> PositionsByKey = NamesInActivationOrder
        .Index()
        .ToFrozenDictionary(name => ConfigKeys.FeatureKeyPrefix + name.Item, name => name.Index);

    private static readonly Lazy<Dictionary<string, RemoteConfigDefinition>> LazyDefaultConfigDefinitions = new(() =>
        List.ToDictionary(
            feature => feature.Key,
            feature => new RemoteConfigDefinition { DefaultValue = JToken.FromObject(feature.BuiltInValue) }
        )
    );

    private static readonly Lazy<Dictionary<string, RemoteFeature>> LazyFeaturesByKey = new(() =>
        List.ToDictionary(feature => feature.Key)
    );

    /// <summary>All remote configs in the order in which they are activated.</summary>
    public static IEnumerable<RemoteFeature> List =>
        RemoteFeatures
            .GameWideFeatures.Concat(FeatureList.AllFeatures.SelectMany(feature => feature.RemoteConfigs))
            .OrderBy(config => PositionsByKey.GetValueOrDefault(config.Key, int.MaxValue));

    /// <summary>The built-in configs in the format of the config engine.</summary>
    public static IReadOnlyDictionary<string, RemoteConfigDefinition> DefaultConfigDefinitions => LazyDefaultConfigDefinitions.Value;

    public static RemoteFeature? FindFeature(string key) => LazyFeaturesByKey.Value.GetValueOrDefault(key);
}

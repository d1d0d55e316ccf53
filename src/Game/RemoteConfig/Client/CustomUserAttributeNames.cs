/*
 * Defines the attribute keys as text constants, some of them fixed and some with the game's
 * feature prefix. Rules are matched by the text, not by the C# name, so a constant can be renamed
 * freely, while a changed text no longer matches the rules that use it.
 */
namespace RibbonRoom;

/// <summary>The names of the game's own user attributes, which rules and experiments can use.</summary>
public static class CustomUserAttributeNames
{
    /// <summary>
    /// UpdateTesterStatus writes this attribute whenever it can look up the player's advertising
    /// id.
    /// </summary>
    public const string IsTester = "is_tester";
    public const string CurrentCharacterLevel = "meta_level";
    public const string GemCount = "gem_balance";
    public const string CoinCount = "coin_balance";
    public const string EnergyCount = "energy_balance";
    public const string EnergyChangePercentSinceLastSession = "energy_percentage_change";
    public const string IsPayer = "is_payer";
    public const string LargestPayment = "largest_payment";
    public const string LatestPayment = "latest_payment";
    public const string LifetimeValue = "ltv";
    public const string AdRevenue = "ad_revenue";
    public const string IAPRevenue = "iap_revenue";
    public const string AvgSessionLength = "avg_session_length";
    public const string AvgDailyPlaytime = "avg_daily_playtime";
    public const string CompletedMakeoverTaskCount = "count_meta_tasks";
    public const string LocalAbTestGroup = "local_ab_test_group";
    public const string PlayerLevelAtVersion400 = "400_entry_level";
    public const string DeviceScore = "device_score";
    public const string DeviceTier = "device_tier";
    public const string GuessWhoBoardVariant = "guess_who_board_variant";
    public const string DateNightVariant = "date_night_variant";
    public const string MiniBoardVariant = "mini_board_variant";

    /// <summary>
    /// The prefix is read from the settings at run time, so these keys can't be const and don't fit
    /// where C# demands a constant, such as in a case label. Without a "VeskKeyPrefix" setting,
    /// this one is "qr_completed_task_max".
    /// </summary>
    public static readonly string HighestCompletedTaskNumber = ConfigKeys.FeatureKeyPrefix + "completed_task_max";
    public static readonly string AxeBoosterCount = ConfigKeys.FeatureKeyPrefix + "booster_balance_axe";
    public static readonly string WandBoosterCount = ConfigKeys.FeatureKeyPrefix + "booster_balance_wand";
    public static readonly string ChargerBoosterCount = ConfigKeys.FeatureKeyPrefix + "booster_balance_charger";
    public static readonly string DartBoosterCount = ConfigKeys.FeatureKeyPrefix + "booster_balance_dart";
    public static readonly string TotalBoosterCount = ConfigKeys.FeatureKeyPrefix + "booster_balance_total";
}

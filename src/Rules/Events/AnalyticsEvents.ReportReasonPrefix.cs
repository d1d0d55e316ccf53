/*
 * Supplies the first parts of report reasons as typed values, so that callers need not repeat the
 * strings. The fields are created once and shared, while Shop builds a new value on each read and
 * therefore needs the current game's config. Two prefixes are equal if their texts are equal,
 * because the type is a record. Renaming a field leaves the reports unchanged, but changing its
 * text changes what they contain.
 */
namespace RibbonRoom.AnalyticsEvents;

/// <summary>The first part of a reason in a report, such as "inventory".</summary>
public sealed record AnalyticsReasonPrefix(string Text)
{
    public static readonly AnalyticsReasonPrefix Inventory = new("inventory");
    public static readonly AnalyticsReasonPrefix Spawner = new("spawner");
    public static readonly AnalyticsReasonPrefix Energy = new("energy");
    public static readonly AnalyticsReasonPrefix Event = new("event");
    public static readonly AnalyticsReasonPrefix HomeScreen = new("meta");
    public static readonly AnalyticsReasonPrefix Board = new("board");
    public static readonly AnalyticsReasonPrefix ShortTask = new("dynamic_task");
    /// <summary>
    /// This text begins with the one of Bubble, so a search for reasons starting with "bubble"
    /// finds both.
    /// </summary>
    public static readonly AnalyticsReasonPrefix BubblePopped = new("bubble_pin");
    public static readonly AnalyticsReasonPrefix Interstitial = new("interstitial");
    public static readonly AnalyticsReasonPrefix Purchase = new("purchase");
    public static readonly AnalyticsReasonPrefix Jelly = new("jelly");
    public static readonly AnalyticsReasonPrefix Bubble = new("bubble");
    public static readonly AnalyticsReasonPrefix Booster = new("booster");
    public static readonly AnalyticsReasonPrefix LevelUp = new("level_up");
    public static readonly AnalyticsReasonPrefix GemsSpent = new("gem_spend");
    public static readonly AnalyticsReasonPrefix FixMissingXP = new("fix_missing_xp");
    public static readonly AnalyticsReasonPrefix RewardedAd = new("rewarded");
    public static readonly AnalyticsReasonPrefix Tutorial = new("tutorial");
    public static readonly AnalyticsReasonPrefix GemSafe = new("orlan_safe");
    public static readonly AnalyticsReasonPrefix TreasureBox = new("chest");
    /// <summary>
    /// Also matches a search for reasons that start with the text of Spawner.
    /// </summary>
    public static readonly AnalyticsReasonPrefix RestoredSpawner = new("spawner_backup");
    public static readonly AnalyticsReasonPrefix SessionStart = new("session_start");

    /// <summary>The config decides whether this is the new or the old shop.</summary>
    public static AnalyticsReasonPrefix Shop => new(CurrentGame.Balance.ShopPackagesConfig.NewShopActive ? "new_shop" : "shop");
}

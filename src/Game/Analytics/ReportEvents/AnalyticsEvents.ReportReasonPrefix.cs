/*
 * Gives the first part of a reported reason a type of its own, so that callers choose from a fixed
 * set of texts and do not type them by hand. The fields are created once, while the shop prefix is
 * built anew at each read because its text depends on the active config. As a record, two prefixes
 * with the same text are equal, even if they are different objects. The texts go into reports, so
 * changing one splits the reported data, whereas a C# name can change freely.
 */
namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    /// <summary>The first part of a reason in a report, such as "inventory".</summary>
    public sealed record ReportedReasonPrefix(string Text)
    {
        public static readonly ReportedReasonPrefix Inventory = new("inventory");
        public static readonly ReportedReasonPrefix Spawner = new("spawner");
        public static readonly ReportedReasonPrefix Energy = new("energy");
        public static readonly ReportedReasonPrefix Event = new("event");
        /// <summary>
        /// The reported text is "meta", which differs from the name of the field.
        /// </summary>
        public static readonly ReportedReasonPrefix HomeScreen = new("meta");
        public static readonly ReportedReasonPrefix Board = new("board");
        /// <summary>
        /// Reported as "dynamic_task", so search the reports for that text and not for the field's
        /// name.
        /// </summary>
        public static readonly ReportedReasonPrefix ShortTask = new("dynamic_task");
        /// <summary>
        /// Popped bubbles have the text "bubble_pin", which keeps them apart from the plain
        /// "bubble" of the Bubble prefix.
        /// </summary>
        public static readonly ReportedReasonPrefix BubblePopped = new("bubble_pin");
        public static readonly ReportedReasonPrefix Interstitial = new("interstitial");
        public static readonly ReportedReasonPrefix Purchase = new("purchase");
        public static readonly ReportedReasonPrefix Jelly = new("jelly");
        public static readonly ReportedReasonPrefix Bubble = new("bubble");
        public static readonly ReportedReasonPrefix Booster = new("booster");
        public static readonly ReportedReasonPrefix LevelUp = new("level_up");
        public static readonly ReportedReasonPrefix GemsSpent = new("gem_spend");
        public static readonly ReportedReasonPrefix FixMissingXP = new("fix_missing_xp");
        public static readonly ReportedReasonPrefix RewardedAd = new("rewarded");
        public static readonly ReportedReasonPrefix Tutorial = new("tutorial");
        /// <summary>
        /// The text does not resemble the field's name, so look for "orlan_safe" in the reports.
        /// </summary>
        public static readonly ReportedReasonPrefix GemSafe = new("orlan_safe");
        public static readonly ReportedReasonPrefix TreasureBox = new("chest");
        public static readonly ReportedReasonPrefix RestoredSpawner = new("spawner_backup");
        public static readonly ReportedReasonPrefix SessionStart = new("session_start");

        /// <summary>The config decides whether this is the new or the old shop.</summary>
        public static ReportedReasonPrefix Shop => new(CurrentGame.Balance.ShopPackagesConfig.NewShopActive ? "new_shop" : "shop");
    }
}

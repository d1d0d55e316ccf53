/*
 * Gives the reasons in reports a fixed set of opening words. Shop is computed at each access, so
 * it follows the balance: "new_shop" if NewShopActive is true, otherwise "shop". It therefore
 * needs CurrentGame.Balance, while the fields depend on no game state. The ToString of a record
 * also prints the type and property names, so a reason has to be built from Value.
 */
namespace RibbonRoom;

public static partial class ReportEvents
{
    /// <summary>The words that reasons in reports start with.</summary>
    public sealed record ReasonPrefix(string Value)
    {
        public static readonly ReasonPrefix Inventory = new("inventory");
        public static readonly ReasonPrefix Spawner = new("spawner");
        public static readonly ReasonPrefix Energy = new("energy");
        public static readonly ReasonPrefix Event = new("event");
        public static readonly ReasonPrefix Meta = new("meta");
        public static readonly ReasonPrefix Board = new("board");
        public static readonly ReasonPrefix ShortTask = new("dynamic_task");
        public static readonly ReasonPrefix BubblePin = new("bubble_pin");
        public static readonly ReasonPrefix Interstitial = new("interstitial");
        public static readonly ReasonPrefix Purchase = new("purchase");
        public static readonly ReasonPrefix Jelly = new("jelly");
        public static readonly ReasonPrefix Bubble = new("bubble");
        public static readonly ReasonPrefix Booster = new("booster");
        public static readonly ReasonPrefix LevelUp = new("level_up");
        public static readonly ReasonPrefix GemSpend = new("gem_spend");
        public static readonly ReasonPrefix FixMissingXP = new("fix_missing_xp");
        public static readonly ReasonPrefix RewardedAd = new("rewarded");
        public static readonly ReasonPrefix Tutorial = new("tutorial");
        public static readonly ReasonPrefix Safe = new("orlan_safe");
        public static readonly ReasonPrefix TreasureBox = new("chest");
        /// <summary>
        /// Begins with the same text as Spawner, so code that sorts reasons by prefix has to test
        /// "spawner_backup" before "spawner".
        /// </summary>
        public static readonly ReasonPrefix SpawnerBackupSystem = new("spawner_backup");
        public static readonly ReasonPrefix SessionStart = new("session_start");

        /// <summary>The config decides which of the two shops is open.</summary>
        public static ReasonPrefix Shop => new(CurrentGame.Balance.BalanceShopConfig.NewShopActive ? "new_shop" : "shop");
    }
}

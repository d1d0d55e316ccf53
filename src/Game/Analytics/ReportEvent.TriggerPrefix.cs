/*
 * Holds the fixed first words of triggers as small records, so that callers can pick a named entry
 * instead of typing the text. The fields are created once, when the type is initialized, while
 * Shop reads the balance at each access. Two entries with the same text are equal, because records
 * compare by value.
 */
namespace RibbonRoom;

public static partial class ReportEvent
{
    /// <summary>The fixed words from which the triggers of analytics events are built.</summary>
    public sealed record TriggerPrefix(string Value)
    {
        public static readonly TriggerPrefix Inventory = new("inventory");
        public static readonly TriggerPrefix Spawner = new("spawner");
        public static readonly TriggerPrefix Energy = new("energy");
        public static readonly TriggerPrefix Event = new("event");
        public static readonly TriggerPrefix Meta = new("meta");
        public static readonly TriggerPrefix Board = new("board");
        /// <summary>
        /// The reported word differs from the field name, so renaming the field leaves the triggers
        /// unchanged, but editing the text changes them.
        /// </summary>
        public static readonly TriggerPrefix ShortTask = new("dynamic_task");
        public static readonly TriggerPrefix BubblePin = new("bubble_pin");
        public static readonly TriggerPrefix Interstitial = new("interstitial");
        public static readonly TriggerPrefix Purchase = new("purchase");
        public static readonly TriggerPrefix Jelly = new("jelly");
        /// <summary>
        /// This text is also the start of "bubble_pin", so a plain prefix check for "bubble"
        /// matches the triggers of BubblePin too.
        /// </summary>
        public static readonly TriggerPrefix Bubble = new("bubble");
        public static readonly TriggerPrefix Booster = new("booster");
        public static readonly TriggerPrefix LevelUp = new("level_up");
        public static readonly TriggerPrefix GemSpend = new("gem_spend");
        public static readonly TriggerPrefix FixMissinXP = new("fix_missing_xp");
        public static readonly TriggerPrefix Rewarded = new("rewarded");
        public static readonly TriggerPrefix Tutorial = new("tutorial");
        public static readonly TriggerPrefix Safe = new("orlan_safe");
        public static readonly TriggerPrefix TreasureBox = new("chest");
        public static readonly TriggerPrefix SpawnerBackupSystem = new("spawner_backup");
        public static readonly TriggerPrefix SessionStart = new("session_start");

        /// <summary>The balance says which of the two shops is open.</summary>
        public static TriggerPrefix Shop => new(CurrentGame.Balance.BalanceShopConfig.NewShopActive ? "new_shop" : "shop");
    }
}

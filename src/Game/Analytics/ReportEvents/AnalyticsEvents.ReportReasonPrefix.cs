namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    /// <summary>The first part of a reason in a report, such as "inventory".</summary>
    public sealed record ReportReasonPrefix(string Text)
    {
        public static readonly ReportReasonPrefix Inventory = new("inventory");
        public static readonly ReportReasonPrefix Spawner = new("spawner");
        public static readonly ReportReasonPrefix Energy = new("energy");
        public static readonly ReportReasonPrefix Event = new("event");
        public static readonly ReportReasonPrefix HomeScreen = new("meta");
        public static readonly ReportReasonPrefix Board = new("board");
        public static readonly ReportReasonPrefix ShortTask = new("dynamic_task");
        public static readonly ReportReasonPrefix BubblePin = new("bubble_pin");
        public static readonly ReportReasonPrefix Interstitial = new("interstitial");
        public static readonly ReportReasonPrefix Purchase = new("purchase");
        public static readonly ReportReasonPrefix Jelly = new("jelly");
        public static readonly ReportReasonPrefix Bubble = new("bubble");
        public static readonly ReportReasonPrefix Booster = new("booster");
        public static readonly ReportReasonPrefix LevelUp = new("level_up");
        public static readonly ReportReasonPrefix GemsSpent = new("gem_spend");
        public static readonly ReportReasonPrefix FixMissingXP = new("fix_missing_xp");
        public static readonly ReportReasonPrefix RewardedAd = new("rewarded");
        public static readonly ReportReasonPrefix Tutorial = new("tutorial");
        public static readonly ReportReasonPrefix GemSafe = new("orlan_safe");
        public static readonly ReportReasonPrefix TreasureBox = new("chest");
        public static readonly ReportReasonPrefix RestoredSpawner = new("spawner_backup");
        public static readonly ReportReasonPrefix SessionStart = new("session_start");

        /// <summary>The config decides whether this is the new or the old shop.</summary>
        public static ReportReasonPrefix Shop => new(CurrentGame.Balance.ShopPackagesConfig.NewShopActive ? "new_shop" : "shop");
    }
}

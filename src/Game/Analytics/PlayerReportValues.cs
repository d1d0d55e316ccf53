namespace RibbonRoom;

/// <summary>Values about the player that many reports contain.</summary>
public static class PlayerReportValues
{
    public const string LevelAndCurrencyValueNames =
        "level meta_level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    /// <summary>
    /// The same names as in <see cref="LevelAndCurrencyValueNames"/>, but the makeover level comes before the player level.
    /// </summary>
    public const string LevelAndCurrencyValueNamesWithMakeoverLevelFirst =
        "meta_level level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    /// <summary>
    /// The same names as in <see cref="LevelAndCurrencyValueNames"/>, but the energy is also contained a second time near the start.
    /// </summary>
    public const string LevelAndCurrencyValueNamesWithEnergyTwice =
        "level meta_level energy_balance level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    public const string SeasonPassValueNames = "badge_balance season_id";

    /// <summary>Nine values that the reports of many features contain, in this order.</summary>
    public const string FeatureReportValueNames =
        "coin_balance energy_balance gem_balance item_task_max level level_balance meta_level meta_task_max total_level_balance";

    private static readonly Value[] AllPlayerValues =
    [
        CreateNumberValue("level", player => player.User.Level),
        CreateNumberValue("meta_level", player => player.Meta.MetaLevel),
        CreateNumberValue("level_balance", player => player.User.LevelXP),
        CreateNumberValue("total_level_balance", player => player.User.TotalXP),
        CreateNumberValue("coin_balance", player => player.User.Coin),
        CreateNumberValue("gem_balance", player => player.User.Gem),
        CreateTextValue("booster_balance", player => player.User.GetBoosterCountsAsString()),
        CreateNumberValue("energy_balance", player => player.User.Energy),
        CreateTextValue("meta_task_max", player => $"{player.Meta.MetaLevel}_{player.Meta.GetHighestCompletedMakeoverTaskNumber()}"),
        CreateNumberValue("item_task_max", player => player.BoardTask.GetHighestCompletedTaskNumber()),
        CreateNumberValue("is_tester", _ => IsTesterAsNumber),
        CreateNumberValue("badge_balance", _ => Season.LatestJoinedSeason.Points),
        CreateNumberValue("season_id", _ => Season.LatestJoinedSeason.ID),
        CreateTextValue("shop_tier", player => player.GetDailyBundleTierForAnalytics()),
        CreateTextValue("user_id", _ => Installation.DeviceId),
    ];

    /// <summary>1 for a tester, 0 for other players, and -1 if the device's analytics data is missing.</summary>
    public static int IsTesterAsNumber
    {
        get
        {
            var analytics = Installation.SavedData;
            if (analytics == null)
                return -1;
            return analytics.IsTester ? 1 : 0;
        }
    }

    internal static Value GetPlayerValue(string name) =>
        Array.Find(AllPlayerValues, value => value.Name == name) ?? throw new ArgumentException(name);

    private static Value CreateNumberValue(string name, Func<PlayerSave, long> read) => new(name, "int", player => new(name, read(player)));

    private static Value CreateTextValue(string name, Func<PlayerSave, string> read) =>
        new(name, "text", player => new(name, read(player)));

    internal sealed record Value(string Name, string TypeName, Func<PlayerSave, AnalyticsController.ReportValue> ReadFromPlayerSave);
}

namespace RibbonRoom;

/// <summary>How a player stands, in the words of the reports.</summary>
public static class PlayerReportValues
{
    public const string Common =
        "level meta_level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    /// <summary>The same, with the makeovers before the level.</summary>
    public const string CommonMetaFirst =
        "meta_level level level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    /// <summary>The same, with the energy a second time among the first.</summary>
    public const string CommonEnergyFirst =
        "level meta_level energy_balance level_balance total_level_balance coin_balance gem_balance booster_balance energy_balance "
        + "meta_task_max item_task_max is_tester";

    public const string Season = "badge_balance season_id";

    /// <summary>The nine that many features report, in the order that they share.</summary>
    public const string Balances =
        "coin_balance energy_balance gem_balance item_task_max level level_balance meta_level meta_task_max total_level_balance";

    private static readonly Value[] All =
    [
        Whole("level", player => player.User.Level),
        Whole("meta_level", player => player.Meta.MetaLevel),
        Whole("level_balance", player => player.User.LevelXP),
        Whole("total_level_balance", player => player.User.TotalXP),
        Whole("coin_balance", player => player.User.Coin),
        Whole("gem_balance", player => player.User.Gem),
        Text("booster_balance", player => player.User.GetBoosterCountsAsString()),
        Whole("energy_balance", player => player.User.Energy),
        Text("meta_task_max", player => $"{player.Meta.MetaLevel}_{player.Meta.GetMaxCompletedMetaTaskNoOfLevel()}"),
        Whole("item_task_max", player => player.BoardTask.GetMaxCompletedBoardTask()),
        Whole("is_tester", _ => IsTester),
        Whole("badge_balance", _ => SeasonNow.Points),
        Whole("season_id", _ => SeasonNow.ID),
        Text("shop_tier", player => player.GetNewShopSuffix()),
        Text("user_id", _ => ConfigClient.AnalyticsEntity?.IdentifierEntity?.DeviceID ?? ""),
    ];

    /// <summary>-1 while the device's record is missing.</summary>
    public static int IsTester =>
        ConfigClient.AnalyticsEntity is not { } analytics ? -1
        : analytics.IsTester ? 1
        : 0;

    /// <summary>For records that are sent later, when the season may be another.</summary>
    public static (int Points, int ID) SeasonNow =>
        CurrentGame.Player?.User.SeasonPassEntity?.GetLastNonRemovedSeasonEntity() is { } season ? (season.Point, season.ID) : (0, 0);

    internal static Value Find(string name) => Array.Find(All, value => value.Name == name) ?? throw new ArgumentException(name);

    private static Value Whole(string name, Func<BoardEntity, long> read) => new(name, "int", player => new(name, read(player)));

    private static Value Text(string name, Func<BoardEntity, string> read) => new(name, "text", player => new(name, read(player)));

    internal sealed record Value(string Name, string Kind, Func<BoardEntity, ReportController.EventParam> Read);
}

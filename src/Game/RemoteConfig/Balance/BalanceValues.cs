namespace RibbonRoom;

/// <summary>
/// All balance values. Created without a parameter, these are the built-in values. Created with the built-in values, these are the active
/// ones. The configs are shared, so copy a config before you change it.
/// </summary>
public partial class BalanceValues(BalanceValues? builtIn = null)
{
    public BalanceEnergyRefillCostModel BalanceEnergyRefillCost = ReadConfig(RemoteFeatures.EnergyRefill, builtIn?.BalanceEnergyRefillCost);
    public BalanceRewardedAdConfigModel BalanceRewardedAdConfig = ReadConfig(RemoteFeatures.RewardedAds, builtIn?.BalanceRewardedAdConfig);
    public BalanceShopConfigModel BalanceShopConfig = ReadConfig(RemoteFeatures.Shop, builtIn?.BalanceShopConfig);
    public BalanceCollectableConfigModel BalanceCollectableConfig = ReadConfig(
        RemoteFeatures.Collectables,
        builtIn?.BalanceCollectableConfig
    );
    public BalanceInitialBoardModel BalanceInitialBoardConfig = ReadConfig(
        RemoteFeatures.InitialBoard,
        builtIn?.BalanceInitialBoardConfig,
        board => board.InitialPositionData.Count >= builtIn!.BalanceInitialBoardConfig.InitialPositionData.Count
    );
    public BalanceMetaTaskConfigModel BalanceMetaTaskConfig = builtIn is null
        ? MetaTaskPlan.Load().CreateTaskConfig()
        : ReadCompressedConfig(RemoteFeatures.MetaTasks, builtIn.BalanceMetaTaskConfig, tasks =>
            tasks.GetCharacterLevels().IsSupersetOf(builtIn.BalanceMetaTaskConfig.GetCharacterLevels())
        );

    // The built-in level table is read again, because it depends on the player's save, which was not loaded yet the first time.
    public BalanceLevelRewardConfigModel BalanceLevelRewardConfig = ReadConfig(
        RemoteFeatures.Levels,
        builtIn is null ? null : RemoteFeatures.Levels.ReadBuiltIn()
    );
    public BoosterConfigModel BalanceBoosterConfig = ReadConfig(RemoteFeatures.Boosters, builtIn?.BalanceBoosterConfig);
    public BalanceBoardTaskConfigModel BalanceBoardTaskConfig = builtIn is null
        ? ReadBuiltInTasks()
        : ReadCompressedConfig(RemoteFeatures.BoardTasks, builtIn.BalanceBoardTaskConfig, tasks =>
            tasks.BoardTaskData.TaskList.Count > 0 && tasks.BoardTaskData.TaskList.TrueForAll(task => task.TaskNo > 0)
        );
    public BalanceCalendarConfigModel BalanceCalendarConfig = ReadConfig(RemoteFeatures.Calendar, builtIn?.BalanceCalendarConfig);
    public BalanceChestConfigModel BalanceChestConfig = ReadConfig(RemoteFeatures.Chests, builtIn?.BalanceChestConfig);
    public BalanceSpawnerConfigModel BalanceSpawnerConfig = ReadConfig(RemoteFeatures.Spawners, builtIn?.BalanceSpawnerConfig);
    public List<BalanceProgressiveConfigModel> BalanceProgressiveConfigModels =
    [
        ReadConfig(RemoteFeatures.SewingMachine, builtIn?.BalanceProgressiveConfigModels[0]),
    ];
    public SpecialTaskConfig BalanceSpecialTask = ReadConfig(RemoteFeatures.SpecialTasks, builtIn?.BalanceSpecialTask);
    public TimeLimitedTaskConfig BalanceTimeLimitedTask = ReadConfig(RemoteFeatures.TimeLimitedTasks, builtIn?.BalanceTimeLimitedTask);

    // An event board has its own bubbles and item sets. Use the properties below, which return the configs of the visible board.
    public BalanceBubbleConfigModel MainBoardBubbleConfig = ReadConfig(RemoteFeatures.Bubbles, builtIn?.MainBoardBubbleConfig);
    public BalanceItemSetConfigModel MainBoardItemSetConfig = ReadConfig(RemoteFeatures.ItemSets, builtIn?.MainBoardItemSetConfig);

    public BalanceBubbleConfigModel BalanceBubbleConfig => ShownBoardWeek?.BubbleConfig ?? MainBoardBubbleConfig;
    public BalanceItemSetConfigModel BalanceItemSetConfig => ShownBoardWeek?.ItemSetConfig ?? MainBoardItemSetConfig;

    private static EventBoardConfigItem? ShownBoardWeek =>
        CurrentGame.ShownBoard?.BoardData?.EventData is { } board ? CurrentGame.Features?.BoardWeekHandler.FindWeek(board.Index) : null;
}

namespace RibbonRoom;

/// <summary>
/// The whole balance: what comes with the game, or, beside that, what is in force. Its records are shared by everybody: copy one before
/// changing it.
/// </summary>
public partial class BalanceValues(BalanceValues? builtIn = null)
{
    public BalanceEnergyRefillCostModel BalanceEnergyRefillCost = Part(RemoteFeatures.EnergyRefill, builtIn?.BalanceEnergyRefillCost);
    public BalanceRewardedAdConfigModel BalanceRewardedAdConfig = Part(RemoteFeatures.RewardedAds, builtIn?.BalanceRewardedAdConfig);
    public BalanceShopConfigModel BalanceShopConfig = Part(RemoteFeatures.Shop, builtIn?.BalanceShopConfig);
    public BalanceCollectableConfigModel BalanceCollectableConfig = Part(RemoteFeatures.Collectables, builtIn?.BalanceCollectableConfig);
    public BalanceInitialBoardModel BalanceInitialBoardConfig = Part(
        RemoteFeatures.InitialBoard,
        builtIn?.BalanceInitialBoardConfig,
        board => board.InitialPositionData.Count >= builtIn!.BalanceInitialBoardConfig.InitialPositionData.Count
    );
    public BalanceMetaTaskConfigModel BalanceMetaTaskConfig = builtIn is null
        ? MetaTaskPlan.Load().Expand()
        : Table(RemoteFeatures.MetaTasks, builtIn.BalanceMetaTaskConfig, tasks =>
            tasks.GetCharacterLevels().IsSupersetOf(builtIn.BalanceMetaTaskConfig.GetCharacterLevels())
        );

    // Which built-in table of levels applies depends on the player, whose record was not loaded the first time.
    public BalanceLevelRewardConfigModel BalanceLevelRewardConfig = Part(
        RemoteFeatures.Levels,
        builtIn is null ? null : RemoteFeatures.Levels.ReadBuiltIn()
    );
    public BoosterConfigModel BalanceBoosterConfig = Part(RemoteFeatures.Boosters, builtIn?.BalanceBoosterConfig);
    public BalanceBoardTaskConfigModel BalanceBoardTaskConfig = builtIn is null
        ? ReadBuiltInTasks()
        : Table(RemoteFeatures.BoardTasks, builtIn.BalanceBoardTaskConfig, tasks =>
            tasks.BoardTaskData.TaskList.Count > 0 && tasks.BoardTaskData.TaskList.TrueForAll(task => task.TaskNo > 0)
        );
    public BalanceCalendarConfigModel BalanceCalendarConfig = Part(RemoteFeatures.Calendar, builtIn?.BalanceCalendarConfig);
    public BalanceChestConfigModel BalanceChestConfig = Part(RemoteFeatures.Chests, builtIn?.BalanceChestConfig);
    public BalanceSpawnerConfigModel BalanceSpawnerConfig = Part(RemoteFeatures.Spawners, builtIn?.BalanceSpawnerConfig);
    public List<BalanceProgressiveConfigModel> BalanceProgressiveConfigModels =
    [
        Part(RemoteFeatures.SewingMachine, builtIn?.BalanceProgressiveConfigModels[0]),
    ];
    public SpecialTaskConfig BalanceSpecialTask = Part(RemoteFeatures.SpecialTasks, builtIn?.BalanceSpecialTask);
    public TimeLimitedTaskConfig BalanceTimeLimitedTask = Part(RemoteFeatures.TimeLimitedTasks, builtIn?.BalanceTimeLimitedTask);

    // An event board brings its own bubbles and item sets, so these two are read through the properties below.
    public BalanceBubbleConfigModel MainBoardBubbleConfig = Part(RemoteFeatures.Bubbles, builtIn?.MainBoardBubbleConfig);
    public BalanceItemSetConfigModel MainBoardItemSetConfig = Part(RemoteFeatures.ItemSets, builtIn?.MainBoardItemSetConfig);

    public BalanceBubbleConfigModel BalanceBubbleConfig => ShownEventBoard?.BubbleConfig ?? MainBoardBubbleConfig;
    public BalanceItemSetConfigModel BalanceItemSetConfig => ShownEventBoard?.ItemSetConfig ?? MainBoardItemSetConfig;

    private static EventBoardConfigItem? ShownEventBoard =>
        CurrentGame.ShownBoard?.BoardData?.EventData is { } board ? CurrentGame.Features?.BoardWeekHandler.Find(board.Index) : null;
}

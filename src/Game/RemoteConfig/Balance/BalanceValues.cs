namespace RibbonRoom;

/// <summary>
/// The whole balance: what comes with the game, or, beside that, what is in force. Its records are shared by everybody: copy one before
/// changing it.
/// </summary>
public partial class BalanceValues(BalanceValues? builtIn = null)
{
    public BalanceEnergyRefillCostModel BalanceEnergyRefillCost = Part(Features.EnergyRefill, builtIn?.BalanceEnergyRefillCost);
    public BalanceRewardedAdConfigModel BalanceRewardedAdConfig = Part(Features.RewardedAds, builtIn?.BalanceRewardedAdConfig);
    public BalanceShopConfigModel BalanceShopConfig = Part(Features.Shop, builtIn?.BalanceShopConfig);
    public BalanceCollectableConfigModel BalanceCollectableConfig = Part(Features.Collectables, builtIn?.BalanceCollectableConfig);
    public BalanceInitialBoardModel BalanceInitialBoardConfig = Part(Features.InitialBoard, builtIn?.BalanceInitialBoardConfig, board =>
        board.InitialPositionData.Count >= builtIn!.BalanceInitialBoardConfig.InitialPositionData.Count
    );
    public BalanceMetaTaskConfigModel BalanceMetaTaskConfig = builtIn is null
        ? MetaTaskPlan.Load().Expand()
        : Table(Features.MetaTasks, builtIn.BalanceMetaTaskConfig, tasks =>
            tasks.GetCharacterLevels().IsSupersetOf(builtIn.BalanceMetaTaskConfig.GetCharacterLevels())
        );

    // Which built-in table of levels applies depends on the player, whose record was not loaded the first time.
    public BalanceLevelRewardConfigModel BalanceLevelRewardConfig = Part(
        Features.Levels,
        builtIn is null ? null : Features.Levels.ReadBuiltIn(),
        levels => levels.LevelData.LevelItems.Count > 0
    );
    public BoosterConfigModel BalanceBoosterConfig = Part(Features.Boosters, builtIn?.BalanceBoosterConfig);
    public BalanceBoardTaskConfigModel BalanceBoardTaskConfig = builtIn is null
        ? ReadBuiltInTasks()
        : Table(Features.BoardTasks, builtIn.BalanceBoardTaskConfig, tasks => tasks.BoardTaskData.TaskList.Count > 0);
    public BalanceCalendarConfigModel BalanceCalendarConfig = Part(Features.Calendar, builtIn?.BalanceCalendarConfig);
    public BalanceChestConfigModel BalanceChestConfig = Part(Features.Chests, builtIn?.BalanceChestConfig);
    public BalanceSpawnerConfigModel BalanceSpawnerConfig = Part(Features.Spawners, builtIn?.BalanceSpawnerConfig);
    public List<BalanceProgressiveConfigModel> BalanceProgressiveConfigModels =
    [
        Part(Features.SewingMachine, builtIn?.BalanceProgressiveConfigModels[0]),
    ];
    public SpecialTaskConfig BalanceSpecialTask = Part(Features.SpecialTasks, builtIn?.BalanceSpecialTask);
    public TimeLimitedTaskConfig BalanceTimeLimitedTask = Part(Features.TimeLimitedTasks, builtIn?.BalanceTimeLimitedTask);

    // An event board brings its own bubbles and item sets, so these two are read through the properties below.
    public BalanceBubbleConfigModel MainBoardBubbleConfig = Part(Features.Bubbles, builtIn?.MainBoardBubbleConfig);
    public BalanceItemSetConfigModel MainBoardItemSetConfig = Part(Features.ItemSets, builtIn?.MainBoardItemSetConfig);

    public BalanceBubbleConfigModel BalanceBubbleConfig => ShownEventBoard?.BubbleConfig ?? MainBoardBubbleConfig;
    public BalanceItemSetConfigModel BalanceItemSetConfig => ShownEventBoard?.ItemSetConfig ?? MainBoardItemSetConfig;

    private static EventBoardConfigItem? ShownEventBoard =>
        Live.ShownBoard?.BoardData?.EventData is { } board ? Live.Features?.BoardWeekHandler.Find(board.Index) : null;
}

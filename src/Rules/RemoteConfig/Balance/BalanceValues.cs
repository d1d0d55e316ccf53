namespace RibbonRoom;

/// <summary>
/// All balance values. Without an argument, the object contains the built-in values. Otherwise it contains the active ones, and uses
/// <paramref name="builtIn"/> where the service has delivered none. The config objects are shared, so copy a config before you change it.
/// </summary>
public partial class BalanceValues(BalanceValues? builtIn = null)
{
    public EnergyRefillPriceConfig EnergyRefillPriceConfig = ReadConfig(
        RemoteFeatures.EnergyRefillPrices,
        builtIn?.EnergyRefillPriceConfig
    );
    public RewardedAdsConfig RewardedAdsConfig = ReadConfig(RemoteFeatures.RewardedAds, builtIn?.RewardedAdsConfig);
    public ShopPackagesConfig ShopPackagesConfig = ReadConfig(RemoteFeatures.Shop, builtIn?.ShopPackagesConfig);
    public CollectablesConfig CollectablesConfig = ReadConfig(RemoteFeatures.Collectables, builtIn?.CollectablesConfig);
    public InitialBoardConfig InitialBoardConfig = ReadConfig(RemoteFeatures.InitialBoard, builtIn?.InitialBoardConfig, board =>
        board.InitialPositionData.Count >= builtIn!.InitialBoardConfig.InitialPositionData.Count
    );
    public MakeoverTasksConfig MakeoverTasksConfig = builtIn is null
        ? MakeoverTaskPlan.Load().CreateTasksConfig()
        : ReadCompressedConfig(RemoteFeatures.MakeoverTasks, builtIn.MakeoverTasksConfig, tasks =>
            tasks.GetCharacterLevelsWithTasks().IsSupersetOf(builtIn.MakeoverTasksConfig.GetCharacterLevelsWithTasks())
        );

    // The built-in level table depends on the player's save. The save was not loaded when the built-in values were read, so the table is
    // read again here.
    public LevelRewardsConfig LevelRewardsConfig = ReadConfig(
        RemoteFeatures.LevelRewards,
        builtIn is null ? null : RemoteFeatures.LevelRewards.ReadBuiltInValue()
    );
    public BoostersConfig BoostersConfig = ReadConfig(RemoteFeatures.Boosters, builtIn?.BoostersConfig);
    public BoardTasksConfig BoardTasksConfig = builtIn is null
        ? ReadBuiltInTasks()
        : ReadCompressedConfig(RemoteFeatures.BoardTasks, builtIn.BoardTasksConfig, tasks =>
            tasks.BoardTaskData.TaskList.Count > 0 && tasks.BoardTaskData.TaskList.TrueForAll(task => task.TaskNo > 0)
        );
    public CheckInCalendarConfig CheckInCalendarConfig = ReadConfig(RemoteFeatures.CheckInCalendar, builtIn?.CheckInCalendarConfig);
    public ChestsConfig ChestsConfig = ReadConfig(RemoteFeatures.Chests, builtIn?.ChestsConfig);
    public SpawnersConfig SpawnersConfig = ReadConfig(RemoteFeatures.Spawners, builtIn?.SpawnersConfig);
    public List<MachineConfig> MachineConfigs = [ReadConfig(RemoteFeatures.SewingMachine, builtIn?.MachineConfigs[0])];
    public AllSpecialTasksConfig SpecialTasksConfig = ReadConfig(RemoteFeatures.SpecialTasks, builtIn?.SpecialTasksConfig);
    public TimeLimitedTaskConfig TimeLimitedTaskConfig = ReadConfig(RemoteFeatures.TimeLimitedTasks, builtIn?.TimeLimitedTaskConfig);

    // These two configs apply only to the main board. The methods below find those of any board.
    public BubblesConfig BubblesConfigOfMainBoard = ReadConfig(RemoteFeatures.Bubbles, builtIn?.BubblesConfigOfMainBoard);
    public ItemSetsConfig ItemSetsConfigOfMainBoard = ReadConfig(RemoteFeatures.ItemSets, builtIn?.ItemSetsConfigOfMainBoard);

    /// <param name="featureId">The id of a board week. All other features belong to the main board.</param>
    public BubblesConfig GetBubblesConfig(int featureId) => FindWeekConfig(featureId)?.BubbleConfig ?? BubblesConfigOfMainBoard;

    /// <inheritdoc cref="GetBubblesConfig"/>
    public ItemSetsConfig GetItemSetsConfig(int featureId) => FindWeekConfig(featureId)?.ItemSetConfig ?? ItemSetsConfigOfMainBoard;

    private static BoardWeekConfig? FindWeekConfig(int featureId) =>
        FeatureIDs.IsBoardWeek(featureId) ? CurrentGame.RunningFeatures?.BoardWeeks.FindWeekConfig(featureId) : null;
}

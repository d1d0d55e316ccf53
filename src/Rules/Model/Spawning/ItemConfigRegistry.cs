namespace RibbonRoom;

/// <summary>
/// Contains the config of each kind of item. Item definitions read their config from here on each use, so they always use the current
/// values.
/// </summary>
public class ItemConfigRegistry
{
    private static readonly PerGame<ItemConfigRegistry> CurrentInstance = new(static () => new());

    // The configs by item. The goals of a machine apply to all levels of its set, so they are stored under level 0.
    private readonly Dictionary<ItemInfo, object> _configsByItem = [];
    private BalanceValues? _balance;

    public static ItemConfigRegistry Instance => CurrentInstance.Value;

    public void Initialize(BalanceConfig balanceConfig)
    {
        _balance = balanceConfig.BalanceValues;
        ReloadConfigs();
    }

    /// <summary>Reloads the balance config and the additions of features. Missing entries are taken from the built-in config.</summary>
    public void ReloadConfigs()
    {
        var board = CurrentGame.MainBoardData;
        _configsByItem.Clear();
        AddMissingItemConfigsFromBalance(_balance ?? CurrentGame.Balance, board);
        CurrentGame.RunningFeatures?.NotifyFeatures<IFeatureWithItemSets>(nameof(IFeatureWithItemSets.AddSpawnerConfigs), feature =>
            feature.AddSpawnerConfigs(this)
        );
        CurrentGame.RunningFeatures?.BoardWeeks.AddSpawnerConfigs(this);
        if (BalanceLoader.BuiltInBalanceConfig?.BalanceValues is { } builtIn)
            AddMissingItemConfigsFromBalance(builtIn, board);
        LogItemsWithoutConfig(board);
    }

    public void AddBoardWeekConfigs(BoardWeeksConfig boardWeeksConfig, BoardWeekBoardData boardData)
    {
        foreach (var model in boardWeeksConfig.GetSpawnersConfigs())
            AddItemConfigs(model);
        AddItemConfigs(boardWeeksConfig.GetMachineConfigs(), boardData);
        LogItemsWithoutConfig(boardData);
    }

    /// <summary>Adds the configs of the spawners and boxes in the daily challenge of one day.</summary>
    public void AddItemConfigs(DailyChallengeDayConfig day)
    {
        foreach (var box in day.GetAllRewards().SelectMany(reward => reward.RewardBoxItems ?? []))
            _configsByItem.TryAdd(new(box.SetId, box.Level), box);
        AddItemConfigs(day.PerishableSpawnerList);
    }

    public void AddItemConfigs(SpawnersConfig? spawners)
    {
        AddItemConfigs(spawners?.SpawnerConfigs);
        AddItemConfigs(spawners?.PerishableConfigs);
        AddItemConfigs(spawners?.ChargeConfigs);
    }

    /// <summary>Adds configs. If two have the same key, the first one stays.</summary>
    public void AddItemConfigs(IEnumerable<ItemConfig>? configs)
    {
        foreach (var config in configs ?? [])
            if (config != null)
                AddItemConfigs(config.SetIDLevel, config, ItemKeyConverter.ParseItemInfo(config.SetIDLevel));
    }

    /// <summary>
    /// Returns the config of the item. If there is none, returns the config of the same item in the first version of its item chain.
    /// </summary>
    public T? FindConfig<T>(int itemSetId, int level)
        where T : class =>
        _configsByItem.GetValueOrDefault(new(itemSetId, level)) as T
        ?? _configsByItem.GetValueOrDefault(new(ItemChainManager.GetSetIdInFirstChainVersion(itemSetId), level)) as T;

    private void AddMissingItemConfigsFromBalance(BalanceValues balance, BoardData board)
    {
        var chests = balance.ChestsConfig;
        AddItemConfigs(chests?.ChestConfigs);
        AddItemConfigs(chests?.PickBoxConfigs);
        AddItemConfigs(chests?.PerishableConfigs);
        AddItemConfigs(chests?.LevelBasedChestConfigs);
        AddItemConfigs(chests?.TaskSupportChests);
        AddItemConfigs(balance.SpawnersConfig);
        AddItemConfigs(balance.MachineConfigs, board);
        AddItemConfigs(balance.SpecialTasksConfig?.SpecialTaskConfigs?.SelectMany(specialTask => specialTask.Spawners ?? []));
    }

    private void AddItemConfigs(List<MachineConfig> machines, BoardData board)
    {
        // A machine's key is either the ID of its set ("85") or the key of one of its items ("85_1").
        foreach (var machine in machines.FindAll(machine => !string.IsNullOrEmpty(machine?.SetIdLevel)))
        {
            var isNumber = int.TryParse(machine.SetIdLevel.Split('_')[0], out int setID);
            var isUsable = isNumber && machine.HasValidGoals(board);
            AddItemConfigs(machine.SetIdLevel, machine, isUsable ? new(setID, 0) : default);
        }
    }

    /// <param name="itemInfo">Empty for a config that can't be used. That config is skipped.</param>
    private void AddItemConfigs(string itemKey, object config, ItemInfo itemInfo)
    {
        if (itemInfo.SetID > 0)
            _configsByItem.TryAdd(itemInfo, config);
        else
            LogManager.LogWarningAlways($"{config.GetType().Name} '{itemKey}' is skipped, because it is invalid");
    }

    /// <summary>Logs a warning for testers about each spawning item without a config.</summary>
    private void LogItemsWithoutConfig(BoardData board)
    {
        if (!Installation.IsTester())
            return;
        foreach (var item in board.GetAllItems().Where(item => item.CanSpawnItems() && FindConfig<object>(item.SetID, item.Level) == null))
            LogManager.LogWarning($"{item.GetItemConfigKey()} SetIDLevel is not added to Json for {board.Label}!");
    }
}

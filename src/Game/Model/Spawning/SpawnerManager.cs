namespace RibbonRoom;

/// <summary>What the balance says of each kind of item. The kinds ask here, and nobody keeps a copy.</summary>
public class SpawnerManager
{
    private static SpawnerManager? _instance;

    // A machine's wishes serve its whole set, and lie under level 0.
    private readonly Dictionary<ItemInfo, object> _records = [];
    private BalanceValues? _balance;

    public static SpawnerManager Instance => _instance ??= new();

    public void Init(BalanceConfig balanceConfig)
    {
        _balance = balanceConfig.BalanceValues;
        Rebuild();
    }

    /// <summary>Reads the balance anew, with all that others add to it. What that leaves out is as it comes with the game.</summary>
    public void Rebuild()
    {
        var board = CurrentGame.MainBoard;
        _records.Clear();
        Add(_balance ?? CurrentGame.Balance, board);
        CurrentGame.Features?.Tell<IBoardItemHandler>(nameof(IBoardItemHandler.AddSpawnerRecords), feature => feature.AddSpawnerRecords(this));
        CurrentGame.Features?.BoardWeekHandler.AddSpawnerRecords(this);
        if (BalanceHandler.BalanceConfigLocalDefault?.BalanceValues is { } builtIn)
            Add(builtIn, board);
        CheckBoard(board);
    }

    /// <summary>Adds the records of an event's board.</summary>
    public void InitBoardEvent(EventBoardConfig eventBoardConfig, BoardWeekBoardData boardData)
    {
        foreach (var model in eventBoardConfig.GetBalanceSpawnerConfigModels())
            Add(model);
        Add(eventBoardConfig.GetProgressiveConfigModels(), boardData);
        CheckBoard(boardData);
    }

    /// <summary>The spawners and boxes of one day's party.</summary>
    public void Add(DailyChallengeDayConfig day)
    {
        foreach (var box in day.GetAllRewards().SelectMany(reward => reward.RewardBoxItems ?? []))
            _records.TryAdd(new(box.SetId, box.Level), box);
        Add(day.PerishableSpawnerList);
    }

    public void Add(BalanceSpawnerConfigModel? spawners)
    {
        Add(spawners?.SpawnerConfigs);
        Add(spawners?.PerishableConfigs);
        Add(spawners?.ChargeConfigs);
    }

    /// <summary>The first record under a name stays.</summary>
    public void Add(IEnumerable<ItemConfig>? configs)
    {
        foreach (var config in configs ?? [])
            if (config != null)
                Add(config.SetIDLevel, config, StringUtils.ParseSetIDAndLevelItemInfo(config.SetIDLevel));
    }

    /// <summary>The item's own record, or that of its chain's first link.</summary>
    public T? Find<T>(int setID, int level)
        where T : class =>
        _records.GetValueOrDefault(new(setID, level)) as T
        ?? _records.GetValueOrDefault(new(ItemChainManager.GetDefaultSetIDFromArchivedID(setID), level)) as T;

    private void Add(BalanceValues balance, BoardData board)
    {
        var chests = balance.BalanceChestConfig;
        Add(chests?.ChestConfigs);
        Add(chests?.PickBoxConfigs);
        Add(chests?.PerishableConfigs);
        Add(chests?.LevelBasedChestConfigs);
        Add(chests?.TaskSupportChests);
        Add(balance.BalanceSpawnerConfig);
        Add(balance.BalanceProgressiveConfigModels, board);
        Add(balance.BalanceSpecialTask?.SpecialTaskConfigs?.SelectMany(chapter => chapter.Spawners ?? []));
    }

    private void Add(List<BalanceProgressiveConfigModel> machines, BoardData board)
    {
        // Written "85", or as its items are, "85_1".
        foreach (var machine in machines.FindAll(machine => !string.IsNullOrEmpty(machine?.SetIdLevel)))
            Add(
                machine.SetIdLevel,
                machine,
                machine.CanBePlayedOn(board) && int.TryParse(machine.SetIdLevel.Split('_')[0], out int setID) ? new(setID, 0) : default
            );
    }

    /// <param name="kind">Empty for a record that can't be used, which costs only itself.</param>
    private void Add(string name, object record, ItemInfo kind)
    {
        if (kind.SetID > 0)
            _records.TryAdd(kind, record);
        else
            LogManager.LogWarningToAll($"{record.GetType().Name} '{name}' is skipped");
    }

    /// <summary>Warns testers of every spawning item that the balance does not know.</summary>
    private void CheckBoard(BoardData board)
    {
        if (!ConfigClient.IsTester())
            return;
        foreach (var item in board.GetAllBoardDataItems().Where(item => item.CanSpawn() && Find<object>(item.SetID, item.Level) == null))
            LogManager.LogWarning($"{item.GetStringValue()} SetIDLevel is not added to Json for {board.Label}!");
    }
}

using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>Holds the adaptor of every kind of item: made from the balance, or from the definition where the balance is silent.</summary>
public partial class SpawnerManager
{
    private static SpawnerManager? _instance;

    // Progressive items have one adaptor for the whole set, under level 0.
    private readonly Dictionary<ItemInfo, AdaptorBase> _configAdaptors = [];
    private BalanceValues? _balance;

    public static SpawnerManager Instance => _instance ??= new();

    public void Init(BalanceConfig balanceConfig)
    {
        _balance = balanceConfig.BalanceValues;
        Rebuild();
    }

    /// <summary>
    /// Reads the balance anew, with all that others have added to it. Its records are spread over the chains' links, so new chains need
    /// this as much as a new balance.
    /// </summary>
    public void Rebuild()
    {
        var balance = _balance ?? Live.Balance;
        var board = Live.MainBoard;
        _configAdaptors.Clear();
        ReadBalanceChestConfig(balance.BalanceChestConfig, board);
        ReadBalanceSpawnerConfig(balance.BalanceSpawnerConfig, board);
        ReadBalanceProgressiveConfig(balance.BalanceProgressiveConfigModels, board);
        ReadSpecialTaskConfig(balance.BalanceSpecialTask, board);
        Live.Features?.Tell<IBoardItemHandler>(nameof(IBoardItemHandler.AddSpawnerRecords), feature => feature.AddSpawnerRecords(this));
        Live.Features?.BoardWeekHandler.AddSpawnerRecords(this);
        if (ConfigClient.IsTester())
            CheckConfigWithBoardData(board);
    }

    /// <summary>Adds the spawners of an event's board.</summary>
    public void InitBoardEvent(EventBoardConfig eventBoardConfig, BoardWeekBoardData boardData)
    {
        foreach (var model in eventBoardConfig.GetBalanceSpawnerConfigModels())
            ReadBalanceSpawnerConfig(model, boardData);
        ReadBalanceProgressiveConfig(eventBoardConfig.GetProgressiveConfigModels(), boardData);
        if (ConfigClient.IsTester())
            CheckConfigWithBoardData(boardData);
    }

    public bool TryGetAdaptorConfig<T>(int setID, int level, [NotNullWhen(true)] out T? adaptor)
        where T : AdaptorBase
    {
        int defaultSetID = ItemChainManager.GetDefaultSetIDFromArchivedID(setID);
        adaptor =
            _configAdaptors.GetValueOrDefault(new(setID, level)) as T ?? _configAdaptors.GetValueOrDefault(new(defaultSetID, level)) as T;
        return adaptor != null
            || TryAddAdaptorOnFailedAttempt(setID, level, out adaptor)
            || (defaultSetID != setID && TryAddAdaptorOnFailedAttempt(defaultSetID, level, out adaptor));
    }

    /// <summary>Warns of every spawning item that the balance does not know.</summary>
    public void CheckConfigWithBoardData(BoardData boardData)
    {
        foreach (var item in boardData.GetAllBoardDataItems().Where(item => item.CanSpawn() && !HasAdaptor(item)))
            LogManager.LogWarning($"{item.GetStringValue()} SetIDLevel is not added to Json for {boardData.Label}!");
    }

    private bool HasAdaptor(BoardItemData item) =>
        _configAdaptors.ContainsKey(item.ToItemInfo())
        || _configAdaptors.ContainsKey(new(ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID), item.Level));

    private bool TryAddAdaptorOnFailedAttempt<T>(int setID, int level, [NotNullWhen(true)] out T? adaptor)
        where T : AdaptorBase
    {
        adaptor = null;
        if (Live.ShownBoard == null)
            return false;

        var shown = Live.ShownBoardData;
        var board = shown.IsEvent() && shown.BoardItemDictionaryHandler.ContainsKey(setID) ? shown : Live.MainBoard;
        var data = level == 0 ? board.GetBoardItemSetItems(setID)?.FirstOrDefault() : board.GetExactItemData(setID, level);
        adaptor = (data as IConfigAdaptorBase)?.ConvertFromLocal() as T;
        if (adaptor != null)
            _configAdaptors.TryAdd(new(setID, level), adaptor);

        string outcome =
            data == null ? "There is not a board item data"
            : data is not IConfigAdaptorBase ? "BoardItemData is not convertable"
            : adaptor == null ? "BoardItemData Adaptor is wrong type"
            : "BoardItemData Adaptor is added after failed attempt";
        LogManager.LogWarning($"{outcome} to SetIDLevel {(level == 0 ? $"{setID}" : $"{setID}_{level}")}");
        return adaptor != null;
    }
}

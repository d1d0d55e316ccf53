namespace VevazAzovaz.TimedFeatures;

/// <summary>Owns every feature's handler, ticks them with the main board and finds them for the rest of the game.</summary>
public partial class MasterFeatureHandler
{
    private const string LOG_PREFIX = "MasterFeatureHandler: ";

    private readonly OrderedDictionary<int, FeatureHandlerBase> _processingHandlers = [];
    private bool _isHandlersInitialized;

    public ItemChainManager ItemChainManager { get; private set; } = new();

    public BoardTaskHandler? BoardTaskHandler { get; private set; }

    public TaskSupportChestHandler? TaskSupportChestHandler { get; private set; }

    public EnergyMultiplierHandler EnergyMultiplierHandler { get; } = new();

    public BoardEventHandler BoardEventHandler { get; } = new();

    public static void Log(object msg) => LogManager.LogDebug(LOG_PREFIX + msg);

    public static void LogWarning(object msg) => LogManager.LogWarning(LOG_PREFIX + msg);

    public MetaCharacterHandler MetaCharacterHandler { get; } = new();

    public void InitializeNewSpawnerManager(BoardEntity? boardEntity)
    {
        var config = VeskClient.GetFeatureValue<VeskNewSpawnerConfig>(Features.KeyNewSpawnerConfig)
            ?? LocalFeatureValues.VeskNewSpawnerConfig;
        ItemChainManager = new(config.GetValue(), boardEntity);
        VeskSpawnerManager.Instance.Rebuild();
        ItemChainManager.TryEnqueueArchivePopup();
    }

    public void InitializeBoardTaskHandler() =>
        BoardTaskHandler = new(VeskClient.GetFeatureValue<DynamicBoardTaskConfig>(Features.KeyDynamicBoardTaskConfig)?.GetValue());

    /// <summary>Does its work once. A new player has no record at start-up, so the board asks again.</summary>
    public void InitializeHandlers(BoardEntity? boardEntity)
    {
        if (boardEntity == null || _isHandlersInitialized)
            return;
        boardEntity.FeatureEntity ??= FeatureEntity.GetFeatureEntity();
        // No card collection runs, so a pack of cards in any reward is paid as its stand-in.
        ItemRewardConvertHandler.AddItemRewardConvertLogic(
            FeatureType.CardCollection,
            VeskClient.GetFeatureValue<VeskCardCollectionConfig>(Features.KeyCardCollectionConfig)?.BackupConfigs
        );
        InitializeDailyFeatures(boardEntity);
        InitializeCalendar(boardEntity);
        EnergyMultiplierHandler.Initialize(boardEntity);
        MetaCharacterHandler.InitializeItemRewardConversion();
        if (VeskClient.GetFeatureValue<VeskHotSalesConfig>(Features.KeyHotSalesConfig)?.GetValue() is { } sales)
            StartHandler(new HotSalesHandler(sales, boardEntity), sales.Disable);
        if (VeskClient.GetFeatureValue<VeskDailySuppliesConfig>(Features.KeyDailySuppliesConfig)?.GetValue() is { } supplies)
            StartHandler(new DailySuppliesHandler(supplies, boardEntity), supplies.Disable);
        StartHandler(TaskSupportChestHandler = new(boardEntity, Live.MainBoard));
        _isHandlersInitialized = true;
    }

    /// <summary>Starts a feature. One that fails is left out, and the others go on.</summary>
    public void StartHandler(FeatureHandlerBase handler, bool isDisabled = false)
    {
        try
        {
            handler.BindToParent(this);
            if (isDisabled)
            {
                handler.Disable();
                return;
            }
            handler.Initialize();
            ActivateProcessingHandler(handler);
        }
        catch (Exception failure)
        {
            LogWarning($"MasterFeatureHandler Initialize Error: ID: {handler.ID} StackTrace: {failure}");
        }
    }

    /// <summary>For a restart inside the game.</summary>
    public void PrepareForReInitialize()
    {
        _isHandlersInitialized = false;
        RemoveHandlers();
    }

    public void Update()
    {
        NewestFirst(handler => handler.Process());
        WatchCalendar();
        ItemChainManager.UpdateArchiveTasks();
        BoardTaskHandler?.UpdateTick(Time.Delta);
    }

    public void UpdateEventBoard() => NewestFirst(handler => (handler as IBoardEventProcessHandler)?.ProcessBoardEvent());

    public void ProcessLevelUp() => NewestFirst(handler => handler.ProcessLevelUp());

    public void OnInitializeBoard()
    {
        foreach (var handler in _processingHandlers.Values.Where(handler => handler.SetReadyForInitialize).ToList())
        {
            handler.SetReadyForInitialize = false;
            handler.OnInitializeBoard();
        }
    }

    public void ActivateProcessingHandler(FeatureHandlerBase handler)
    {
        _processingHandlers.TryAdd(handler.ID, handler);
        (handler as IBoardItemHandler)?.AddSpawnerRecords(VeskSpawnerManager.Instance);
    }

    public void RemoveHandler(int featureID) => _processingHandlers.Remove(featureID);

    public void RemoveHandlers() => NewestFirst(handler => handler.RemoveCompletely());

    public T? GetHandler<T>()
        where T : class
    {
        foreach (var (_, handler) in _processingHandlers)
            if (handler is T found && handler.IsInitialized)
                return found;
        return null;
    }

    public T? GetHandler<T>(int featureID)
        where T : class => _processingHandlers.GetValueOrDefault(featureID) is { IsInitialized: true } handler ? handler as T : null;

    public T? GetHandlerWithoutCheck<T>(int featureID)
        where T : class => _processingHandlers.GetValueOrDefault(featureID) as T;

    public List<T> GetHandlers<T>() => [.. _processingHandlers.Values.Where(handler => handler.IsInitialized).OfType<T>()];

    /// <summary>Handlers may come and go meanwhile: a new one waits for the next walk, and none is visited twice.</summary>
    private void NewestFirst(Action<FeatureHandlerBase> visit)
    {
        for (int i = _processingHandlers.Count - 1; i >= 0; i--)
        {
            var (id, handler) = _processingHandlers.GetAt(i);
            visit(handler);
            i = _processingHandlers.IndexOf(id) is >= 0 and var place ? place : Math.Min(i, _processingHandlers.Count);
        }
    }

    public HotSalesHandler? GetHotSalesHandler() => GetHandler<HotSalesHandler>();

    public DailySuppliesHandler? GetDailySuppliesHandler() => GetHandler<DailySuppliesHandler>();

    /// <summary>What the player has seen; none before the record is loaded.</summary>
    public ItemCollectionHandler? GetItemCollectionHandler() => GetHandler<ItemCollectionHandler>();

    /// <summary>The item sets that daily challenges bring; none while there is no challenge.</summary>
    public List<int> GetDailyChallengeItemSets() => [];
}

namespace RibbonRoom;

/// <summary>Owns every feature's handler, ticks them with the main board and finds them for the rest of the game.</summary>
public partial class MasterFeatureHandler
{
    private const string LOG_PREFIX = "MasterFeatureHandler: ";

    private bool _isHandlersInitialized;

    public ItemChainManager ItemChainManager { get; private set; } = new();

    public BoardTaskHandler? BoardTaskHandler { get; private set; }

    public EnergyMultiplierHandler EnergyMultiplierHandler { get; } = new();

    public BoardWeekHandler BoardWeekHandler { get; } = new();

    public DailyCalendarHandler DailyCalendarHandler { get; } = new();

    public static void Log(object msg) => LogManager.LogDebug(LOG_PREFIX + msg);

    public void InitializeNewSpawnerManager(BoardEntity? boardEntity)
    {
        ItemChainManager = new(RemoteFeatures.ItemChains.Value, boardEntity);
        SpawnerManager.Instance.Rebuild();
    }

    public void InitializeBoardTaskHandler() => BoardTaskHandler = new(RemoteFeatures.DynamicTasks.Value);

    /// <summary>Does its work once. A new player has no record at start-up, so the board asks again.</summary>
    public void InitializeHandlers(BoardEntity? boardEntity)
    {
        if (boardEntity == null || _isHandlersInitialized)
            return;
        Log("InitializeFeatures started");
        var startedAt = Environment.TickCount64;
        boardEntity.FeatureEntity ??= FeatureEntity.GetFeatureEntity();
        // While no album of cards runs, a pack in any reward is paid as its stand-in.
        ItemRewardConvertHandler.AddItemRewardConvertLogic(FeatureType.CardCollection, CardAlbumFeature.Config.Value.BackupConfigs);
        ReadCalendar();
        foreach (var feature in FeatureList.Running)
            Guarded(feature.Name, nameof(GameFeature.Start), () => feature.Start(this, boardEntity));
        BoardWeekHandler.Plan(_calendarConfig);
        StartHandler(BoardWeekHandler);
        EnergyMultiplierHandler.Initialize(boardEntity);
        _isHandlersInitialized = true;
        Log($" Initialize Finished time: {Environment.TickCount64 - startedAt}");
    }

    public void Update()
    {
        NewestFirst(nameof(FeatureHandlerBase.Process), handler => handler.Process());
        WatchCalendar();
        PopupManager.Watch();
        ItemChainManager.UpdateArchiveTasks();
        BoardTaskHandler?.UpdateTick(Time.Delta);
    }

    public void UpdateEventBoard()
    {
        NewestFirst(nameof(IBoardEventProcessHandler.ProcessBoardEvent), handler =>
            (handler as IBoardEventProcessHandler)?.ProcessBoardEvent()
        );
        PopupManager.Watch();
    }

    /// <summary>Called once for each midnight that has passed, or for several at once.</summary>
    public void OnNewDay(int daysMissed)
    {
        DailyCalendarHandler.OnNewDay(daysMissed);
        BoardTaskHandler?.OnNewDay();
        NewestFirst(nameof(FeatureHandlerBase.OnNewDay), handler => handler.OnNewDay(daysMissed));
    }

    public void ProcessLevelUp() => NewestFirst(nameof(FeatureHandlerBase.ProcessLevelUp), handler => handler.ProcessLevelUp());

    public void OnInitializeBoard()
    {
        foreach (var handler in _processingHandlers.Values.Where(handler => handler.SetReadyForInitialize).ToList())
        {
            handler.SetReadyForInitialize = false;
            Guarded(handler.GetType().Name, nameof(FeatureHandlerBase.OnInitializeBoard), handler.OnInitializeBoard);
        }
    }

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

    /// <summary>Adds them to a list that the caller keeps, for whoever asks all the while.</summary>
    public void FindHandlers<T>(List<T> found)
    {
        foreach (var (_, handler) in _processingHandlers)
            if (handler is T match && handler.IsInitialized)
                found.Add(match);
    }

    public List<T> GetHandlers<T>() => [.. _processingHandlers.Values.Where(handler => handler.IsInitialized).OfType<T>()];

    /// <summary>The item sets that leave with their day of the challenge.</summary>
    public List<int> GetDailyChallengeItemSets() => GetHandler<DailyChallengeHandlerManager>()?.Config.BoardItemSetIDList ?? [];
}

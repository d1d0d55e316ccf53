using System.Diagnostics;

namespace RibbonRoom;

// An event's look and board lie in content/events. An event without them is not shown, and its record stays as it is until they are here
// or another event has followed.
public partial class BoardWeekHandler : IItemRewardConvertHandler
{
    private const float DownloadDelay = 3;

    private readonly Dictionary<int, LateContent<EventData>> _eventDataMap = [];
    private readonly Dictionary<int, BoardWeekBoardData> _boardDataMap = [];
    private bool _contentDownloadLock;

    public EventData? GetEventData(int index)
    {
        if (!_eventDataMap.TryGetValue(index, out var data))
            _eventDataMap[index] = data = new(() => Load("BoardEvent LoadEventData", () => BoardDataLoader.ReadEventData(index)));
        return data.Value;
    }

    /// <summary>The labels of the event that the player is shown, and whether she has been on its board.</summary>
    public (List<string> Labels, bool IsProgressPopupShown) GetSplashContentLabels() =>
        GetCurrentBoardWeekConfigItem() is { } current
            ? (current.GetRequiredContent(), _boardEntity.GetEventEntity(current.Index)?.IsProgressPopupShown == true)
            : ([], false);

    /// <summary>Has the current event's content fetched a little after a change of screen; answers whether all of it is here.</summary>
    public async Task<bool> DownloadRunningEventContent()
    {
        if (_contentDownloadLock || GetSplashContentLabels().Labels is not { Count: > 0 } labels)
            return false;
        _contentDownloadLock = true;
        try
        {
            await Async.Delay(DownloadDelay);
            return await MasterController.Instance.ContentDownloader.DownloadContent(labels);
        }
        finally
        {
            _contentDownloadLock = false;
        }
    }

    public EventData? GetCurrentEventData() => GetCurrentBoardWeekConfigItem() is { } item ? GetEventData(item.Index) : null;

    /// <summary>Of the event whose board is on screen, or else of the current one.</summary>
    public EventData? GetShownEventData() =>
        MasterController.Instance is { SceneData.EventIndex: > 0 and var index } ? GetEventData(index) : GetCurrentEventData();

    public BoardWeekBoardData? GetBoardData(int index) => _boardDataMap.GetValueOrDefault(index);

    public BoardWeekBoardData? LoadBoardData(int index)
    {
        if (GetBoardData(index) is { } loaded)
            return loaded;
        if (GetEventData(index) is not { } eventData)
            return null;
        var board = _boardDataMap[index] = Load("BoardEvent LoadBoardData", () => BoardDataLoader.ReadEventBoard(index))!;
        (board.EventData, board.BoardConfigurableUIData) = (eventData, eventData.BoardSkin);
        SpawnerManager.Instance.InitBoardEvent(_remappedEventBoardConfig, board);
        return board;
    }

    /// <summary>The balance is also read anew while an event's board is played.</summary>
    public void AddSpawnerRecords(SpawnerManager spawners)
    {
        foreach (var board in _boardDataMap.Values)
            spawners.InitBoardEvent(_remappedEventBoardConfig, board);
    }

    public bool ReleaseBoardData(int index) => _boardDataMap.Remove(index);

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    /// <summary>The levels lay a stand-in on their board for the items of a feature that does not run.</summary>
    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        var rewards = _runningEventBoardConfigItems
            .Values.SelectMany(item => item.Levels.LevelItems)
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        foreach (var reward in rewards)
            (reward.ItemSet, reward.ItemLevel) = e.Converted(reward.ItemSet, reward.ItemLevel);
    }

    private static T? Load<T>(string what, Func<T?> read)
        where T : class
    {
        LogManager.Log($"{what} started");
        var start = Stopwatch.GetTimestamp();
        var content = read();
        string took = $"success. Completed in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0}";
        LogManager.Log($"{what} {(content == null ? "failed" : took)}");
        return content;
    }
}

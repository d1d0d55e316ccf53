using System.Diagnostics;

namespace RibbonRoom;

// An event's look and board lie in content/events. An event without them is not shown, and its record stays as it is until they are here
// or another event has followed.
public sealed partial class BoardWeekHandler
    : IContentLabelsHandler,
        IItemRewardConvertHandler,
        IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private const float DownloadDelay = 3;

    private readonly Dictionary<int, PackContent<EventData>> _eventDataMap = [];
    private readonly Dictionary<int, BoardWeekBoardData> _boardDataMap = [];
    private bool _contentDownloadLock;

    /// <summary>An event that she has never seen may wait.</summary>
    public bool IsContentMissed => AwaitedTurn is { IsProgressPopupShown: true };

    private EventEntity? AwaitedTurn => Turns.FirstOrDefault(turn => turn.IsOver() && Find(turn.Index) != null) ?? CurrentTurn;

    public EventData? GetEventData(int index)
    {
        if (!_eventDataMap.TryGetValue(index, out var data))
            _eventDataMap[index] = data = new(() => Load("BoardEvent LoadEventData", () => BoardDataLoader.ReadEventData(index)));
        return data.Value;
    }

    /// <summary>Of the event whose board is on screen; else of the one that has to say farewell, or of the one that runs.</summary>
    public EventData? GetShownEventData() =>
        MasterController.Instance is { SceneData.EventIndex: > 0 and var index } ? GetEventData(index)
        : Over is { } turn && GetEventData(turn.Index) is { } look ? look
        : Running is { } week ? GetEventData(week.Index)
        : null;

    public IEnumerable<string> GetContentLabels() => AwaitedTurn is { } turn ? EventBoardConfigItem.GetRequiredContent(turn.Index) : [];

    /// <summary>Has the event's content fetched a little after a change of screen.</summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e) => FetchContent().Forget();

    public BoardWeekBoardData? GetBoardData(int index) => _boardDataMap.GetValueOrDefault(index);

    public BoardWeekBoardData? LoadBoardData(int index)
    {
        if (GetBoardData(index) is { } loaded)
            return loaded;
        if (GetEventData(index) is not { } eventData)
            return null;
        var board = _boardDataMap[index] = Load("BoardEvent LoadBoardData", () => BoardDataLoader.ReadEventBoard(index))!;
        (board.EventData, board.BoardConfigurableUIData) = (eventData, eventData.BoardSkin);
        SpawnerManager.Instance.InitBoardEvent(_config, board);
        return board;
    }

    /// <summary>The balance is also read anew while an event's board is played.</summary>
    public void AddSpawnerRecords(SpawnerManager spawners)
    {
        foreach (var board in _boardDataMap.Values)
            spawners.InitBoardEvent(_config, board);
    }

    public bool ReleaseBoardData(int index) => _boardDataMap.Remove(index);

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    /// <summary>The levels lay a stand-in on their board for the items of a feature that does not run.</summary>
    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        var rewards = _weeks
            .SelectMany(week => week.Levels.LevelItems)
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        foreach (var reward in rewards)
            (reward.ItemSet, reward.ItemLevel) = e.Converted(reward.ItemSet, reward.ItemLevel);
    }

    private async Task FetchContent()
    {
        if (!Packs.HasHost || _contentDownloadLock || GetContentLabels().ToList() is not { Count: > 0 } labels)
            return;
        _contentDownloadLock = true;
        try
        {
            await Async.Delay(DownloadDelay);
            await MasterController.Instance.ContentDownloader.DownloadContent(labels);
        }
        finally
        {
            _contentDownloadLock = false;
        }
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

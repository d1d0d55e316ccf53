using System.Diagnostics;

namespace RibbonRoom;

// An event's look and board lie in content/events. An event without them is not shown, and its record stays as it is until they are here
// or another event has followed.
public sealed partial class BoardWeekHandler
    : IContentLabelsHandler,
        IFeatureItemRewardHolder,
        IEventReceiver<CameraEvents.CameraChangedRequest>
{
    private const float DownloadDelaySeconds = 3;

    private readonly Dictionary<int, PackContent<EventData>> _eventDataByIndex = [];
    private readonly Dictionary<int, BoardWeekBoardData> _boardDataByIndex = [];
    private bool _isDownloadingContent;

    /// <summary>An event that she has never seen may wait.</summary>
    public bool IsContentRequiredAtStart => EventRunWithRequiredContent is { IsProgressPopupShown: true };

    private EventEntity? EventRunWithRequiredContent =>
        AllEventRuns.FirstOrDefault(turn => turn.ShouldShowEndPopup() && FindWeek(turn.Index) != null) ?? CurrentEventRun;

    public EventData? GetEventData(int index)
    {
        if (!_eventDataByIndex.TryGetValue(index, out var data))
        {
            data = new(() => LoadAndLogDuration("BoardEvent LoadEventData", () => BoardDataLoader.ReadEventData(index)));
            _eventDataByIndex[index] = data;
        }
        return data.Value;
    }

    /// <summary>Of the event whose board is on screen; else of the one that has to say farewell, or of the one that runs.</summary>
    public EventData? GetShownEventData()
    {
        if (MasterController.Instance is { SceneData.EventIndex: > 0 and var shownIndex })
            return GetEventData(shownIndex);
        var finishedRun = FinishedEventRun;
        var finishedEventData = finishedRun == null ? null : GetEventData(finishedRun.Index);
        if (finishedEventData != null)
            return finishedEventData;
        var week = RunningWeek;
        return week == null ? null : GetEventData(week.Index);
    }

    public IEnumerable<string> GetContentLabels() =>
        EventRunWithRequiredContent is { } turn ? EventBoardConfigItem.GetRequiredContentLabels(turn.Index) : [];

    /// <summary>Has the event's content fetched a little after a change of screen.</summary>
    public void OnEvent(CameraEvents.CameraChangedRequest e) => DownloadContent().FireAndForget();

    public BoardWeekBoardData? GetBoardData(int index) => _boardDataByIndex.GetValueOrDefault(index);

    public BoardWeekBoardData? LoadBoardData(int index)
    {
        var loadedBoard = GetBoardData(index);
        if (loadedBoard != null)
            return loadedBoard;
        var eventData = GetEventData(index);
        if (eventData == null)
            return null;
        var board = LoadAndLogDuration("BoardEvent LoadBoardData", () => BoardDataLoader.ReadEventBoard(index))!;
        _boardDataByIndex[index] = board;
        board.EventData = eventData;
        board.BoardConfigurableUIData = eventData.BoardSkin;
        ItemConfigRegistry.Instance.AddEventBoardConfigs(_config, board);
        return board;
    }

    /// <summary>The balance is also read anew while an event's board is played.</summary>
    public void AddSpawnerConfigs(ItemConfigRegistry registry)
    {
        foreach (var board in _boardDataByIndex.Values)
            registry.AddEventBoardConfigs(_config, board);
    }

    public bool ReleaseBoardData(int index) => _boardDataByIndex.Remove(index);

    public void InitializeItemRewardConversion() => FeatureItemReplacer.RegisterRewardHolder(this);

    /// <summary>The levels lay a stand-in on their board for the items of a feature that does not run.</summary>
    public void ConvertRewards(ItemRewardConvertEvents.FeatureAvailabilityChanged e)
    {
        var rewards = _weeks
            .SelectMany(week => week.Levels.LevelItems)
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        foreach (var reward in rewards)
            (reward.ItemSet, reward.ItemLevel) = e.ConvertItem(reward.ItemSet, reward.ItemLevel);
    }

    private async Task DownloadContent()
    {
        if (!Packs.HasHost || _isDownloadingContent)
            return;
        var labels = GetContentLabels().ToList();
        if (labels.Count == 0)
            return;
        _isDownloadingContent = true;
        try
        {
            await Async.Delay(DownloadDelaySeconds);
            await MasterController.Instance.ContentDownloader.DownloadContent(labels);
        }
        finally
        {
            _isDownloadingContent = false;
        }
    }

    private static T? LoadAndLogDuration<T>(string logName, Func<T?> read)
        where T : class
    {
        LogManager.Log($"{logName} started");
        var start = Stopwatch.GetTimestamp();
        var content = read();
        string took = $"success. Completed in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0}";
        LogManager.Log($"{logName} {(content == null ? "failed" : took)}");
        return content;
    }
}

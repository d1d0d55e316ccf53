using System.Diagnostics;

namespace RibbonRoom;

// Loads the themes and boards of events from content/events. An event is not shown while its content is missing, but its progress stays
// saved.
public sealed partial class BoardWeekHandler
    : IFeatureWithDownloadableContent,
        IFeatureItemRewardHolder,
        IEventReceiver<CameraEvents.CameraChangedRequest>
{
    private const float DownloadDelaySeconds = 3;

    private readonly Dictionary<int, DownloadablePackContent<BoardWeekThemeData>> _themesByBoardWeekIndex = [];
    private readonly Dictionary<int, BoardWeekBoardData> _boardDataByBoardWeekIndex = [];
    private bool _isDownloadingContent;

    /// <summary>True if the game must not start without the event's content, because the player has already played the event.</summary>
    public bool IsContentRequiredAtStart => EventRunNeedingContent is { IsProgressPopupShown: true };

    private BoardWeekEntity? EventRunNeedingContent =>
        AllEventRuns.FirstOrDefault(eventRun => eventRun.ShouldShowEndPopup() && FindWeekConfig(eventRun.Index) != null)
        ?? ShownOrRunningEventRun;

    public BoardWeekThemeData? GetEventTheme(int boardWeekIndex)
    {
        if (!_themesByBoardWeekIndex.TryGetValue(boardWeekIndex, out var data))
        {
            data = new(() =>
                LoadContentAndLogDuration("BoardEvent LoadEventData", () => BoardDataLoader.ReadBoardWeekThemeData(boardWeekIndex))
            );
            _themesByBoardWeekIndex[boardWeekIndex] = data;
        }
        return data.Content;
    }

    /// <summary>
    /// Returns the theme of the event whose board is on the screen, or else of a finished event whose end popup is due, or else of the
    /// running event.
    /// </summary>
    public BoardWeekThemeData? GetShownEventTheme()
    {
        if (MasterController.Instance is { SceneData.BoardWeekIndex: > 0 and var shownIndex })
            return GetEventTheme(shownIndex);
        var finishedRun = FinishedRunAwaitingEndPopup;
        var finishedEventData = finishedRun == null ? null : GetEventTheme(finishedRun.Index);
        if (finishedEventData != null)
            return finishedEventData;
        var week = RunningWeekConfig;
        return week == null ? null : GetEventTheme(week.Index);
    }

    public IEnumerable<string> GetContentLabels() =>
        EventRunNeedingContent is { } eventRun ? BoardWeekConfig.GetRequiredContentLabels(eventRun.Index) : [];

    /// <summary>Starts the download of the event's content a few seconds after a change of the screen.</summary>
    public void OnEvent(CameraEvents.CameraChangedRequest e) => DownloadContent().FireAndForget();

    public BoardWeekBoardData? GetBoardData(int boardWeekIndex) => _boardDataByBoardWeekIndex.GetValueOrDefault(boardWeekIndex);

    public BoardWeekBoardData? LoadBoardData(int boardWeekIndex)
    {
        var loadedBoard = GetBoardData(boardWeekIndex);
        if (loadedBoard != null)
            return loadedBoard;
        var eventData = GetEventTheme(boardWeekIndex);
        if (eventData == null)
            return null;
        var board = LoadContentAndLogDuration("BoardEvent LoadBoardData", () => BoardDataLoader.ReadBoardWeekBoard(boardWeekIndex))!;
        _boardDataByBoardWeekIndex[boardWeekIndex] = board;
        board.EventData = eventData;
        board.BoardConfigurableUIData = eventData.BoardSkin;
        ItemConfigRegistry.Instance.AddBoardWeekConfigs(_config, board);
        return board;
    }

    /// <summary>Adds the spawner configs of all loaded event boards. Also called when the balance config is read again.</summary>
    public void AddSpawnerConfigs(ItemConfigRegistry registry)
    {
        foreach (var board in _boardDataByBoardWeekIndex.Values)
            registry.AddBoardWeekConfigs(_config, board);
    }

    public bool ReleaseBoardData(int boardWeekIndex) => _boardDataByBoardWeekIndex.Remove(boardWeekIndex);

    public void RegisterForItemRewardReplacement() => FeatureItemReplacer.RegisterRewardHolder(this);

    /// <summary>Replaces level rewards of features that are not running, and restores them when the feature runs again.</summary>
    public void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementPairs e)
    {
        var rewards = _weekConfigs
            .SelectMany(week => week.Levels.LevelItems)
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        foreach (var reward in rewards)
            (reward.ItemSet, reward.ItemLevel) = e.GetReplacementItem(reward.ItemSet, reward.ItemLevel);
    }

    private async Task DownloadContent()
    {
        if (!ContentPacks.HasDownloadHost || _isDownloadingContent)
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

    private static T? LoadContentAndLogDuration<T>(string contentNameInLog, Func<T?> read)
        where T : class
    {
        LogManager.Log($"{contentNameInLog} started");
        var start = Stopwatch.GetTimestamp();
        var content = read();
        string took = $"success. Completed in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0}";
        LogManager.Log($"{contentNameInLog} {(content == null ? "failed" : took)}");
        return content;
    }
}

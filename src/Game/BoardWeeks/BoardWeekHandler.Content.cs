using System.Diagnostics;

namespace RibbonRoom;

// Loads the themes and boards of events from content/events. An event is not shown while its content is missing, but its progress stays
// saved.
public sealed partial class BoardWeekHandler
    : IFeatureWithDownloadableContent,
        IHasRewardsWithFeatureItems,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    private const float DownloadDelaySeconds = 3;

    private readonly Dictionary<int, DownloadablePackContent<BoardWeekThemeData>> _themesByBoardWeekId = [];
    private readonly Dictionary<int, BoardWeekBoardData> _boardDataByBoardWeekId = [];
    private bool _isDownloadingContent;

    /// <summary>True if the game must not start without the event's content, because the player has already played the event.</summary>
    public bool IsContentRequiredAtStartup => EventRunNeedingContent is { IsProgressPopupShown: true };

    private BoardWeekEntity? EventRunNeedingContent =>
        AllEventRuns.FirstOrDefault(eventRun => eventRun.ShouldShowEndPopup() && FindWeekConfig(eventRun.Index) != null)
        ?? ShownOrRunningWeekEntity;

    public BoardWeekThemeData? GetEventTheme(int boardWeekId)
    {
        if (!_themesByBoardWeekId.TryGetValue(boardWeekId, out var data))
        {
            data = new(() =>
                LoadContentAndLogDuration("BoardEvent LoadEventData", () => BoardDataLoader.ReadBoardWeekThemeData(boardWeekId))
            );
            _themesByBoardWeekId[boardWeekId] = data;
        }
        return data.Content;
    }

    /// <summary>
    /// Returns the theme of the event whose board is on the screen, or else of a finished event whose end popup is due, or else of the
    /// running event.
    /// </summary>
    public BoardWeekThemeData? GetShownEventTheme()
    {
        if (GameRoot.Instance is { SceneData.BoardWeekId: > 0 and var shownIndex })
            return GetEventTheme(shownIndex);
        var finishedRun = FinishedRunAwaitingEndPopup;
        var finishedEventData = finishedRun == null ? null : GetEventTheme(finishedRun.Index);
        if (finishedEventData != null)
            return finishedEventData;
        var week = RunningWeekConfig;
        return week == null ? null : GetEventTheme(week.Index);
    }

    public IEnumerable<string> GetContentPackLabels() =>
        EventRunNeedingContent is { } eventRun ? BoardWeekConfig.GetRequiredContentPackLabels(eventRun.Index) : [];

    /// <summary>Starts the download of the event's content a few seconds after a change of the screen.</summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => DownloadContent().FireAndForget();

    public BoardWeekBoardData? GetBoardData(int boardWeekId) => _boardDataByBoardWeekId.GetValueOrDefault(boardWeekId);

    public BoardWeekBoardData? LoadBoardData(int boardWeekId)
    {
        var loadedBoard = GetBoardData(boardWeekId);
        if (loadedBoard != null)
            return loadedBoard;
        var eventData = GetEventTheme(boardWeekId);
        if (eventData == null)
            return null;
        var board = LoadContentAndLogDuration("BoardEvent LoadBoardData", () => BoardDataLoader.ReadBoardOfBoardWeek(boardWeekId))!;
        _boardDataByBoardWeekId[boardWeekId] = board;
        board.EventData = eventData;
        board.BoardConfigurableUIData = eventData.BoardTheme;
        ItemConfigRegistry.Instance.AddBoardWeekConfigs(_config, board);
        return board;
    }

    public void AddSpawnerConfigs(ItemConfigRegistry registry)
    {
        foreach (var board in _boardDataByBoardWeekId.Values)
            registry.AddBoardWeekConfigs(_config, board);
    }

    public bool UnloadBoardData(int boardWeekId) => _boardDataByBoardWeekId.Remove(boardWeekId);

    public void RegisterWithFeatureItemReplacer() => InactiveFeatureItemReplacer.RegisterObjectWithRewards(this);

    /// <summary>Replaces level rewards of features that are not running, and restores them when the feature runs again.</summary>
    public void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
    {
        var rewards = _weekConfigs
            .SelectMany(week =>
                Player.FindBoardWeekEntity(week.Index) is { } eventRun
                    ? week.Levels.CreateLevelsOfEventRun(eventRun)
                    : week.Levels.LevelItems
            )
            .SelectMany(level => (level.RegularRewards ?? []).Concat(level.LevelUpReward?.Rewards ?? []));
        foreach (var reward in rewards)
            (reward.ItemSet, reward.ItemLevel) = replacementRule.GetReplacementItem(reward.ItemSet, reward.ItemLevel);
    }

    private async Task DownloadContent()
    {
        if (!ContentPacks.HasDownloadHost || _isDownloadingContent)
            return;
        var labels = GetContentPackLabels().ToList();
        if (labels.Count == 0)
            return;
        _isDownloadingContent = true;
        try
        {
            await Async.Delay(DownloadDelaySeconds);
            await CurrentGame.ContentDownloader.DownloadContent(labels);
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

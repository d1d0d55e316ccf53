using static RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class BoardWeekReports : AnalyticsReportGroup
{
    public BoardWeekReports()
    {
        AddEventVisitColumns(AddReport<BoardWeekPopupOpened>("event_click").TakePlayerFromEvent(e => e.BoardEntity), e =>
            (e.EventName, e.VisitCount, e.MaxCompletedTaskNo)
        );
        AddEventVisitColumns(AddReport<BoardWeekEntered>("event_enter").TakePlayerFromEvent(e => e.BoardEntity), e =>
            (e.EventName, e.VisitCount, e.MaxCompletedTaskNo)
        );

        AddReport<EnergyReceived>("boardevent_energy_get")
            .TakePlayerFromEvent(e => e.BoardEntity)
            .SendOnlyIf(e => e.EventEntity is not null)
            // These values come from the saved event run and not from the shown board, because the player can also get event energy while
            // another board is shown.
            .AddText("boardevent_name", e => BoardWeekHandler.GetEventTag(e.EventEntity!.Index))
            .AddWholeNumber("boardevent_level", e => e.EventEntity!.Step)
            .AddText("boardevent_level_balance", e => GetEventLevelProgress(e.EventEntity!))
            .AddWholeNumber("boardevent_energy_balance", e => e.EventEntity!.GetEventEnergy())
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerValues(PlayerReportValues.CommonValueNamesWithEnergyFirst)
            .AddSeasonValues();

        AddTaskColumns(AddReport<BoardWeekTaskShown>("boardevent_task_shown").TakePlayerFromEvent(e => e.BoardEntity), e =>
                (e.CustomerTask, e.EventEntity)
            )
            .AddText("item_id", e => TaskReports.GetTaskGoalsText(e.CustomerTask))
            .AddText("additional_rewards", e => TaskReports.GetExtraRewardKey(e.CustomerTask));
        AddTaskColumns(AddReport<BoardWeekTaskCompleted>("boardevent_task_done").TakePlayerFromEvent(e => e.BoardEntity), e =>
                (e.CustomerTask, e.EventEntity)
            )
            .AddText("additional_rewards", e => TaskReports.GetExtraRewardKey(e.CustomerTask))
            .AddText("item_id", e => TaskReports.GetTaskGoalsText(e.CustomerTask));
        AddReport<BoardWeekPointsReceived>("boardevent_currency_get")
            .AddCommonPlayerValues()
            .AddText("boardevent_params", e => ShownBoardEventTag == "" ? "" : GetTaskProgressText(e.CustomerTask, e.EventEntity))
            .AddSeasonValues();

        AddReport<BoardWeekLevelCompleted>("board_event_level_complete")
            .SendOnlyIf(_ => ShownBoardEventTag != "")
            .AddCommonPlayerValues()
            .AddSeasonValues()
            .AddWholeNumber("boardevent_level", e => e.EventEntity.Step)
            .AddWholeNumber("boardevent_level_balance", e => e.EventEntity.Progress)
            .AddText("boardevent_name", _ => ShownBoardEventTag)
            .AddWholeNumber("boardevent_energy_balance", e => e.EventEntity.SpecialEnergy)
            .AddWholeNumber("level_gem_spend", e => e.EventEntity.LevelGemSpend)
            .AddWholeNumber("level_gem_get", e => e.EventEntity.LevelGemGet)
            .AddWholeNumber("total_energy_spent", e => e.EventEntity.LevelEnergySpend)
            .CallAfterSending(e => e.EventEntity.ResetLevelCurrencyCounts());
    }

    /// <summary>
    /// Returns the points in the current level and the points that the level requires, or -1 if the required points are unknown.
    /// </summary>
    public static string GetEventLevelProgress(BoardWeekEntity eventEntity) =>
        $"{eventEntity.Progress}_{GetPointsForNextLevel(eventEntity)}";

    private static int GetPointsForNextLevel(BoardWeekEntity eventEntity) =>
        CurrentGame.Features?.BoardWeekHandler.FindWeekConfig(eventEntity.Index)?.Levels is { LevelItems.Count: > 0 } levels
            ? levels.GetCurrentLevelRow(eventEntity).TotalXP
            : -1;

    private static string GetTaskProgressText(CustomerTask task, BoardWeekEntity board) =>
        $"{ShownBoardEventTag}_{task.XP}_{board.Progress + task.XP}_{GetPointsForNextLevel(board)}_{board.Step}";

    private static void AddEventVisitColumns<T>(AnalyticsReport<T> row, Func<T, (string Name, int Count, int TaskIndex)> getVisit)
        where T : struct, IEvent =>
        row.AddText("event_name", e => getVisit(e).Name)
            .AddWholeNumber("event_count", e => getVisit(e).Count)
            .AddWholeNumber("event_item_task_index", e => getVisit(e).TaskIndex)
            .AddCommonPlayerValues()
            .AddSeasonValues();

    private static AnalyticsReport<T> AddTaskColumns<T>(
        AnalyticsReport<T> row,
        Func<T, (CustomerTask Task, BoardWeekEntity EventRun)> getTaskAndRun
    )
        where T : struct, IEvent =>
        row.AddPlayerValues("level level_balance meta_task_max coin_balance gem_balance energy_balance item_task_max meta_level")
            .AddWholeNumber("boardevent_task_index", e => getTaskAndRun(e).Task.TaskNo)
            .AddWholeNumber("boardevent_currency_reward", e => getTaskAndRun(e).Task.XP)
            .AddWholeNumber("boardevent_level", e => getTaskAndRun(e).EventRun.Step)
            .AddText("boardevent_level_balance", e => GetEventLevelProgress(getTaskAndRun(e).EventRun))
            .AddWholeNumber("boardevent_energy_balance", e => getTaskAndRun(e).EventRun.GetEventEnergy())
            .AddText("boardevent_name", _ => ShownBoardEventTag);
}

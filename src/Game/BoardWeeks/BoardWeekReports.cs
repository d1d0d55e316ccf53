/*
 * Defines the analytics reports about board weeks: popup and board visits, event energy, tasks,
 * points and completed levels. The constructor registers one report per bus event and describes
 * its columns with functions that read the event's data. Two helpers add the columns that similar
 * reports share, and others build the texts about level progress. Some values come from the event
 * run in the bus event and others from the board on the screen, so one row can mix both sources.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class BoardWeekReports : AnalyticsReportGroup
{
    public BoardWeekReports()
    {
        AddEventBoardVisitColumns(AddReport<BoardWeekPopupOpened>("event_click"), e =>
            (e.BoardWeekTag, e.BoardVisitCount, e.HighestCompletedTaskNumber)
        );
        AddEventBoardVisitColumns(AddReport<BoardWeekEntered>("event_enter"), e =>
            (e.BoardWeekTag, e.BoardVisitCount, e.HighestCompletedTaskNumber)
        );

        // The condition keeps out energy that belongs to no event run. The columns below rely on
        // it when they read BoardWeekEntity with "!".
        AddReport<EnergyReceived>("boardevent_energy_get")
            .SendOnlyIf(e => e.BoardWeekEntity is not null)
            // These values come from the saved event run, not from the board on the screen, because the player can also get event energy
            // while another board is shown.
            .AddText("boardevent_name", e => BoardWeekConfig.GetEventTag(e.BoardWeekEntity!.Index))
            .AddWholeNumber("boardevent_level", e => e.BoardWeekEntity!.Step)
            .AddText("boardevent_level_balance", e => GetEventLevelProgress(e.BoardWeekEntity!))
            .AddWholeNumber("boardevent_energy_balance", e => e.BoardWeekEntity!.GetEventEnergy())
            .AddText("trigger", e => e.Reason)
            .AddRealNumber("amount", e => e.Amount)
            .AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNamesWithEnergyTwice)
            .AddSeasonPassValues();

        // AddTaskColumns returns the report, so the columns that describe the task's goals and
        // extra reward can be chained after the shared ones.
        AddTaskColumns(AddReport<BoardWeekTaskShown>("boardevent_task_shown"), e => (e.CustomerTask, e.BoardWeekEntity))
            .AddText("item_id", e => TaskReports.GetTaskGoalsText(e.CustomerTask))
            .AddText("additional_rewards", e => TaskReports.GetItemKeyOfFirstExtraReward(e.CustomerTask));
        AddTaskColumns(AddReport<BoardWeekTaskCompleted>("boardevent_task_done"), e => (e.CustomerTask, e.BoardWeekEntity))
            .AddText("additional_rewards", e => TaskReports.GetItemKeyOfFirstExtraReward(e.CustomerTask))
            .AddText("item_id", e => TaskReports.GetTaskGoalsText(e.CustomerTask));
        // This report is sent even if the shown board has no event tag. The text then stays empty,
        // because it would otherwise begin with a bare underscore.
        AddReport<BoardWeekPointsReceived>("boardevent_currency_get")
            .AddPlayerLevelsAndCurrencies()
            .AddText("boardevent_params", e =>
                TimedEventTagOfShownBoard == "" ? "" : GetTaskProgressText(e.CustomerTask, e.BoardWeekEntity)
            )
            .AddSeasonPassValues();

        // Here boardevent_level_balance is only the number of points in the level, while the
        // energy and task reports send a text with the required points under the same name. The
        // totals of spent and received currency are reset last, after the columns have read them;
        // an earlier reset would lose the values of the completed level.
        AddReport<BoardWeekLevelCompleted>("board_event_level_complete")
            .SendOnlyIf(_ => TimedEventTagOfShownBoard != "")
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues()
            .AddWholeNumber("boardevent_level", e => e.BoardWeekEntity.Step)
            .AddWholeNumber("boardevent_level_balance", e => e.BoardWeekEntity.Progress)
            .AddText("boardevent_name", _ => TimedEventTagOfShownBoard)
            .AddWholeNumber("boardevent_energy_balance", e => e.BoardWeekEntity.SpecialEnergy)
            .AddWholeNumber("level_gem_spend", e => e.BoardWeekEntity.LevelGemSpend)
            .AddWholeNumber("level_gem_get", e => e.BoardWeekEntity.LevelGemGet)
            .AddWholeNumber("total_energy_spent", e => e.BoardWeekEntity.LevelEnergySpend)
            .CallAfterSending(e => e.BoardWeekEntity.ResetCurrencyTotalsOfCurrentLevel());
    }

    /// <summary>
    /// Returns the points in the current level and the points that the level requires, separated by "_". The required points are -1 if they
    /// are unknown.
    /// </summary>
    public static string GetEventLevelProgress(BoardWeekEntity eventEntity) =>
        $"{eventEntity.Progress}_{GetTotalPointsForNextLevel(eventEntity)}";

    /// <summary>
    /// The result is -1 if the features are not there, if the week is not among the available
    /// weeks, or if its config has no levels. The check for an empty level list comes first because
    /// GetCurrentLevelRow needs a row to return.
    /// </summary>
    private static int GetTotalPointsForNextLevel(BoardWeekEntity eventEntity) =>
        CurrentGame.Features?.BoardWeekHandler.FindWeekConfig(eventEntity.Index)?.Levels is { LevelItems.Count: > 0 } levels
            ? levels.GetCurrentLevelRow(eventEntity).TotalXP
            : -1;

    /// <summary>
    /// Joins the tag, the task's points, the points including this task, the required points and
    /// the level. With 30 points for the task, 80 in the level, 100 required and level 2, the text
    /// after the tag is "_30_110_100_2". The sum is not capped at the required points, and it
    /// assumes that Progress does not contain the task's points yet.
    /// </summary>
    private static string GetTaskProgressText(CustomerTask task, BoardWeekEntity eventRun) =>
        $"{TimedEventTagOfShownBoard}_{task.XP}_{eventRun.Progress + task.XP}_{GetTotalPointsForNextLevel(eventRun)}_{eventRun.Step}";

    /// <summary>
    /// getVisit runs once for each of the three columns, so it should only read values and change
    /// nothing.
    /// </summary>
    private static void AddEventBoardVisitColumns<T>(AnalyticsReport<T> row, Func<T, (string Name, int Count, int TaskIndex)> getVisit)
        where T : struct, IBusEvent =>
        row.AddText("event_name", e => getVisit(e).Name)
            .AddWholeNumber("event_count", e => getVisit(e).Count)
            .AddWholeNumber("event_item_task_index", e => getVisit(e).TaskIndex)
            .AddPlayerLevelsAndCurrencies()
            .AddSeasonPassValues();

    /// <summary>
    /// Level, progress and energy come from the event run that the selector returns, but the event
    /// name comes from the shown board.
    /// </summary>
    private static AnalyticsReport<T> AddTaskColumns<T>(
        AnalyticsReport<T> row,
        Func<T, (CustomerTask Task, BoardWeekEntity EventRun)> getTaskAndRun
    )
        where T : struct, IBusEvent =>
        row.AddPlayerValues("level level_balance meta_task_max coin_balance gem_balance energy_balance item_task_max meta_level")
            .AddWholeNumber("boardevent_task_index", e => getTaskAndRun(e).Task.TaskNo)
            .AddWholeNumber("boardevent_currency_reward", e => getTaskAndRun(e).Task.XP)
            .AddWholeNumber("boardevent_level", e => getTaskAndRun(e).EventRun.Step)
            .AddText("boardevent_level_balance", e => GetEventLevelProgress(getTaskAndRun(e).EventRun))
            .AddWholeNumber("boardevent_energy_balance", e => getTaskAndRun(e).EventRun.GetEventEnergy())
            .AddText("boardevent_name", _ => TimedEventTagOfShownBoard);
}

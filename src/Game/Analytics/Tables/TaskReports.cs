/*
 * Registers the reports on customer, time-limited, special and archive tasks, on task slot
 * countdowns and on the loaded task configuration. The constructor opens each report and hands
 * related ones to a generic helper, which adds the values they have in common. As the event types
 * share no task property that the helpers could use, the constructor passes lambdas that fetch the
 * task from the event. Some reports also write a log line after sending.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class TaskReports : AnalyticsReportGroup
{
    public TaskReports()
    {
        // The event supplies two sources: Report holds figures already prepared for analytics, and
        // CustomerTask is the task itself. The helper needs both, because type, coin reward, extra
        // reward and goals are read from the task.
        AddTaskValues(AddReport<TaskShown>("item_task_shown"), e => e.Report, e => e.CustomerTask)
            .CallAfterSending(e => Log($"ItemTaskShown: {GetLogText(e.Report)}"));
        AddTaskValues(AddReport<TaskCompleted>("item_task_done"), e => e.Report, e => e.CustomerTask)
            .CallAfterSending(e => Log($"ItemTaskDone: {GetLogText(e.Report)}"));
        // Start and completion differ only in event type, name and isStart, which reaches nothing
        // but the timers value.
        AddTimeLimitedTaskValues(AddReport<TimeLimitedTaskShown>("time_limited_task_shown"), e => e.CustomerTask, isStart: true);
        AddTimeLimitedTaskValues(AddReport<TimeLimitedTaskCompleted>("time_limited_task_done"), e => e.CustomerTask, isStart: false);

        AddSpecialTaskValues(AddReport<SpecialTaskAccepted>("special_task_accepted"), e => e.SpecialTaskData).AddSeasonPassValues();
        AddSpecialTaskValues(AddReport<SpecialTaskCompleted>("special_task_done"), e => e.SpecialTaskData)
            .AddWholeNumber("energy_reward", e => GetRewardAmount(e.Reward, CollectableType.Energy))
            .AddWholeNumber("coin_reward", e => GetRewardAmount(e.Reward, CollectableType.Coin))
            .AddWholeNumber("gem_reward", e => GetRewardAmount(e.Reward, CollectableType.Gem))
            .AddSeasonPassValues();
        // The only special task report that passes its own item level. The other two fall back to
        // the level of the task's first goal.
        AddSpecialTaskValues(AddReport<SpecialTaskItemLevelReached>("max_special_task_item"), e => e.SpecialTaskData, e => e.ItemLevel)
            .AddSeasonPassValues();

        // The item is the last one of the set found on the shown board's data. If no list is
        // found, the interpolation turns the null into an empty text.
        AddReport<ArchiveTaskCompleted>("archive_task_done")
            .AddPlayerValues("level meta_level level_balance coin_balance gem_balance energy_balance")
            .AddPlayerValues("meta_task_max item_task_max is_tester total_level_balance")
            .AddText("item", e =>
                $"{CurrentGame.ShownBoardData.FindItems(e.ArchivedItemChainVersion.SpawnerSetId)?.LastOrDefault().ToItemInfo()}"
            )
            .AddSeasonPassValues();

        // Values and log line both come from the event alone, so the report works without a
        // player.
        AddReport<TaskSlotCountdownStartedOrEnded>("task_slot_countdown")
            .SendEvenWithoutPlayer()
            .AddText("status", e => e.StartOrEndText)
            .AddWholeNumber("duration", e => e.CountdownSeconds)
            .AddText("start_trigger", e => e.StartReason)
            .AddText("end_trigger", e => e.EndReason)
            .AddWholeNumber("slot_id", e => e.SlotId)
            .AddWholeNumber("level", e => e.PlayerLevel)
            .AddText("difficulty", e => e.TaskDifficulty)
            .CallAfterSending(e =>
                Log(
                    $"TaskSlotCountdown: Status={e.StartOrEndText}, Duration={e.CountdownSeconds}, Difficulty={e.TaskDifficulty}, SlotId={e.SlotId}, "
                        + $"StartTrigger={e.StartReason}, EndTrigger={e.EndReason}"
                )
            );
        AddReport<GeneratedTaskConfigLoaded>("board_task_config")
            .SendEvenWithoutPlayer()
            .AddBoolAsZeroOrOne("is_default", e => e.IsDefault)
            .AddWholeNumber("control_version", e => e.ConfigVersion)
            .AddWholeNumber("dynamic_task_initial_level", e => e.FirstLevelWithGeneratedTasks)
            .AddWholeNumber("board_sweep_trigger_surplus", e => e.MinSurplusItemsToCreateTask)
            .AddWholeNumber("sweeper_task_request_count", e => e.RequiredItemCountOfSurplusItemTask)
            .AddRealNumber("energy_gem_index", e => e.GemValueOf100Energy)
            .AddWholeNumber("global_reset_tasks_version", e => e.GlobalTaskResetVersion)
            .AddWholeNumber("global_reset_countdown_version", e => e.GlobalCountdownResetVersion)
            .CallAfterSending(e =>
                Log(
                    $"BoardTaskConfig: IsDefault={e.IsDefault}, ControlVersion={e.ConfigVersion}, InitialLevel={e.FirstLevelWithGeneratedTasks}"
                )
            );
    }

    /// <summary>
    /// Returns the items that a task requires as a text such as "105_3x2and7_1x1": two items of set 105 at level 3, and one of set 7 at
    /// level 1.
    /// </summary>
    public static string GetTaskGoalsText(CustomerTask task) =>
        string.Join("and", task.GetSavedGoals().Select(goal => $"{goal.ToItemInfo()}x{goal.Quantity}"));

    /// <summary>
    /// Only the first extra reward is reported. A missing or empty list gives an empty text, not
    /// null.
    /// </summary>
    public static string GetItemKeyOfFirstExtraReward(CustomerTask task) => task.ExtraItems?.FirstOrDefault()?.SetIDLevel ?? "";

    /// <summary>
    /// The prefix matches the one in the log line of level_complete_dynamic, so one search finds
    /// both kinds of message.
    /// </summary>
    private static void Log(string message) => LogManager.Log("[TASK_ANALYTICS] " + message);

    private static string GetLogText(TaskAnalyticsReport task) =>
        $"Source={task.TaskSource}, Trigger={task.TaskTrigger}, TaskId={task.TaskId}, Difficulty={task.Difficulty}, GemValue={task.GemValue}";

    /// <summary>
    /// Each value calls getTaskReport or getTask again, so these lambdas should be plain property
    /// reads without side effects. The task type is lowered independently of the system language,
    /// because a Turkish system would otherwise turn "I" into a dotless letter and split one type
    /// into two.
    /// </summary>
    private static AnalyticsReport<T> AddTaskValues<T>(
        AnalyticsReport<T> report,
        Func<T, TaskAnalyticsReport> getTaskReport,
        Func<T, CustomerTask> getTask
    )
        where T : struct, IBusEvent =>
        report
            .AddText("task_source", e => getTaskReport(e).TaskSource)
            .AddText("task_trigger", e => getTaskReport(e).TaskTrigger)
            .AddText("gem_indexes", e => getTaskReport(e).GemPricesWithAndWithoutOwnedItemsJson)
            .AddText("difficulty", e => getTaskReport(e).Difficulty)
            // Tasks have no versions yet, so this is always 0.
            .AddWholeNumber("task_version", _ => 0)
            .AddText("task_type", e => getTask(e).TaskTypeNameForAnalytics.ToLowerInvariant())
            .AddWholeNumber("level", e => getTaskReport(e).PlayerLevel)
            .AddRealNumber("gem_value", e => getTaskReport(e).GemValue)
            .AddWholeNumber("xp", e => getTaskReport(e).XpReward)
            .AddWholeNumber("season_point_value", e => getTaskReport(e).SeasonPointReward)
            .AddText("item_reward_value", e => getTaskReport(e).ItemRewards)
            .AddWholeNumber("active_tasks", e => getTaskReport(e).ActiveTaskCount)
            .AddWholeNumber("backup_task_balance", e => getTaskReport(e).BackupTaskCount)
            .AddRealNumber("board_fill_rate", e => getTaskReport(e).FilledShareOfBoard)
            .AddText("task_id", e => getTaskReport(e).TaskId)
            .AddWholeNumber("coin_reward", e => getTask(e).CoinReward)
            .AddPlayerValues("booster_balance meta_level meta_task_max is_tester")
            .AddText("additional_rewards", e => GetItemKeyOfFirstExtraReward(getTask(e)))
            .AddText("item_id", e => GetTaskGoalsText(getTask(e)));

    /// <summary>
    /// Goals, rewards and extra reward come from the event's task, but the id, selection mode and
    /// timers come from the current player's time-limited task. They belong together only while
    /// that entity still holds the task of the event, so it must not be cleared or replaced before
    /// the values are read. Without the entity those three texts are null.
    /// </summary>
    private static void AddTimeLimitedTaskValues<T>(AnalyticsReport<T> report, Func<T, CustomerTask> getTask, bool isStart)
        where T : struct, IBusEvent =>
        report
            .AddText("item", e => GetTaskGoalsText(getTask(e)))
            .AddPlayerValues(
                "item_task_max total_level_balance coin_balance energy_balance gem_balance level level_balance meta_level meta_task_max"
            )
            .AddSeasonPassValues()
            .AddText("tlt_id", _ => CurrentTimeLimitedTask?.GetTaskIdJsonForAnalytics())
            .AddText("tlt_pick_type", _ => CurrentTimeLimitedTask?.GetSelectionModeForAnalytics())
            .AddText("rewards", e => JsonConvert.SerializeObject(new TaskRewardsForAnalytics(getTask(e))))
            .AddText("timers", _ => CurrentTimeLimitedTask?.GetTotalAndRemainingSecondsJsonForAnalytics(isStart))
            .AddText("additional_rewards", e => GetItemKeyOfFirstExtraReward(getTask(e)));

    /// <summary>
    /// Looked up afresh at each use, so it follows a change of player. It is null when there is no
    /// player.
    /// </summary>
    private static TimeLimitedTaskEntity? CurrentTimeLimitedTask => CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity;

    /// <summary>
    /// The item level is taken from the first source that has one: getItemLevel if it was passed,
    /// then the task's first goal, then 0. A 0 returned by getItemLevel counts as a result and does
    /// not lead to the goal, so a passed lambda always decides.
    /// </summary>
    private static AnalyticsReport<T> AddSpecialTaskValues<T>(
        AnalyticsReport<T> report,
        Func<T, SpecialTaskData> getSpecialTask,
        Func<T, int>? getItemLevel = null
    )
        where T : struct, IBusEvent =>
        report
            .AddPlayerValues("meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance")
            .AddWholeNumber("special_task_id", e => getSpecialTask(e).ID)
            .AddWholeNumber("item_level", e =>
                getItemLevel?.Invoke(e) ?? getSpecialTask(e).BoardTaskGoals.FirstOrDefault()?.ItemLevel ?? 0
            );

    /// <summary>
    /// Finds the reward entry by the numeric value of the currency. With two coin entries of 10 and
    /// 25 the result is 25, since the last one counts and nothing is summed. A currency that is not
    /// in the list gives 0.
    /// </summary>
    private static int GetRewardAmount(DailyRewardData rewards, CollectableType currency) =>
        rewards.Currencies.FindLast(reward => reward.Id == (int)currency)?.Quantity ?? 0;
}

/// <summary>
/// Holds the reward figures that AddTimeLimitedTaskValues serializes to JSON. The public field
/// names become the JSON names, as in {"coin":30,"gem":0,"sp":5,"rec":0}, so renaming a field
/// changes the reported data. The figures are copied at construction and do not follow later
/// changes of the task.
/// </summary>
public class TaskRewardsForAnalytics(CustomerTask task)
{
    public int coin = task.CoinReward;
    public int gem = task.GemReward;
    public int sp = task.GetSeasonPointsWithMultiplier();
    /// <summary>
    /// Gives 0 when the task has no feature info or no feature with points, so the JSON always
    /// contains a number.
    /// </summary>
    public int rec = task.FeatureExtraTaskInfo?.GetPointsOfFirstFeatureWithPoints() ?? 0;
}

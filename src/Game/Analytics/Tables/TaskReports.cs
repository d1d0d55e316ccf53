using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What customers ask for and get.</summary>
internal sealed class TaskReports : ReportTable
{
    public TaskReports()
    {
        Task(Row<ItemTaskShown>("item_task_shown").Of(e => e.BoardEntity), e => e.Report, e => e.BoardTaskItem)
            .Then(e => Log($"ItemTaskShown: {Describe(e.Report)}"));
        Task(Row<ItemTaskDone>("item_task_done").Of(e => e.BoardEntity), e => e.Report, e => e.BoardTaskItem)
            .Then(e => Log($"ItemTaskDone: {Describe(e.Report)}"));
        Timed(Row<TimeLimitedTaskShown>("time_limited_task_shown"), e => e.BoardTaskItem, isStart: true);
        Timed(Row<TimeLimitedTaskDone>("time_limited_task_done"), e => e.BoardTaskItem, isStart: false);

        Story(Row<SpecialTaskAccepted>("special_task_accepted"), e => e.SpecialTaskData).Season();
        Story(Row<SpecialTaskDone>("special_task_done"), e => e.SpecialTaskData)
            .Whole("energy_reward", e => Reward(e.Reward, CollectableType.Energy))
            .Whole("coin_reward", e => Reward(e.Reward, CollectableType.Coin))
            .Whole("gem_reward", e => Reward(e.Reward, CollectableType.Gem))
            .Season();
        Story(Row<SpecialTaskMaxItemLevel>("max_special_task_item"), e => e.SpecialTaskData, e => e.MaxItemLevel).Season();

        Row<ArchiveTaskDone>("archive_task_done")
            .Of(e => e.BoardEntity)
            .Player("level meta_level level_balance coin_balance gem_balance energy_balance")
            .Player("meta_task_max item_task_max is_tester total_level_balance")
            .Text("item", e => $"{CurrentGame.ShownBoardData.GetBoardItemSetItems(e.Link.SpawnerSetId)?.LastOrDefault().ToItemInfo()}")
            .Season();

        Row<TaskSlotCountdown>("task_slot_countdown")
            .OfNobody()
            .Text("status", e => e.Status)
            .Whole("duration", e => e.Duration)
            .Text("start_trigger", e => e.StartTrigger)
            .Text("end_trigger", e => e.EndTrigger)
            .Whole("slot_id", e => e.SlotId)
            .Whole("level", e => e.Level)
            .Text("difficulty", e => e.Difficulty)
            .Then(e =>
                Log(
                    $"TaskSlotCountdown: Status={e.Status}, Duration={e.Duration}, Difficulty={e.Difficulty}, SlotId={e.SlotId}, "
                        + $"StartTrigger={e.StartTrigger}, EndTrigger={e.EndTrigger}"
                )
            );
        Row<BoardTaskConfig>("board_task_config")
            .OfNobody()
            .Flag("is_default", e => e.IsDefault)
            .Whole("control_version", e => e.ControlVersion)
            .Whole("dynamic_task_initial_level", e => e.DynamicTaskInitialLevel)
            .Whole("board_sweep_trigger_surplus", e => e.BoardSweepTriggerSurplus)
            .Whole("sweeper_task_request_count", e => e.SweeperTaskRequestCount)
            .Real("energy_gem_index", e => e.EnergyGemIndex)
            .Whole("global_reset_tasks_version", e => e.GlobalResetTasksVersion)
            .Whole("global_reset_countdown_version", e => e.GlobalResetCountdownVersion)
            .Then(e =>
                Log(
                    $"BoardTaskConfig: IsDefault={e.IsDefault}, ControlVersion={e.ControlVersion}, InitialLevel={e.DynamicTaskInitialLevel}"
                )
            );
    }

    /// <summary>Such as "105_3x2and7_1x1".</summary>
    public static string GoalsOf(BoardTaskItem task) =>
        string.Join("and", task.GetGoalsRaw().Select(goal => $"{goal.ToItemInfo()}x{goal.Quantity}"));

    public static string ExtraRewardOf(BoardTaskItem task) => task.ExtraItems?.FirstOrDefault()?.SetIDLevel ?? "";

    private static void Log(string message) => LogManager.Log("[TASK_ANALYTICS] " + message);

    private static string Describe(TaskReport task) =>
        $"Source={task.TaskSource}, Trigger={task.TaskTrigger}, TaskId={task.TaskId}, Difficulty={task.Difficulty}, GemValue={task.GemValue}";

    private static Report<T> Task<T>(Report<T> row, Func<T, TaskReport> report, Func<T, BoardTaskItem> task)
        where T : struct, IEvent =>
        row.Text("task_source", e => report(e).TaskSource)
            .Text("task_trigger", e => report(e).TaskTrigger)
            .Text("gem_indexes", e => report(e).GemIndices)
            .Text("difficulty", e => report(e).Difficulty)
            // Tasks have no versions yet.
            .Whole("task_version", _ => 0)
            .Text("task_type", e => task(e).TypeName.ToLowerInvariant())
            .Whole("level", e => report(e).Level)
            .Real("gem_value", e => report(e).GemValue)
            .Whole("xp", e => report(e).XpValue)
            .Whole("season_point_value", e => report(e).SeasonPointValue)
            .Text("item_reward_value", e => report(e).ItemRewardValue)
            .Whole("active_tasks", e => report(e).ActiveTasks)
            .Whole("backup_task_balance", e => report(e).BackupTaskBalance)
            .Real("board_fill_rate", e => report(e).BoardFillRate)
            .Text("task_id", e => report(e).TaskId)
            .Whole("coin_reward", e => task(e).CoinReward)
            .Player("booster_balance meta_level meta_task_max is_tester")
            .Text("additional_rewards", e => ExtraRewardOf(task(e)))
            .Text("item_id", e => GoalsOf(task(e)));

    private static void Timed<T>(Report<T> row, Func<T, BoardTaskItem> task, bool isStart)
        where T : struct, IEvent =>
        row.Text("item", e => GoalsOf(task(e)))
            .Player(
                "item_task_max total_level_balance coin_balance energy_balance gem_balance level level_balance meta_level meta_task_max"
            )
            .Season()
            .Text("tlt_id", _ => Clock?.GetEventIdString())
            .Text("tlt_pick_type", _ => Clock?.GetPickTypeString())
            .Text("rewards", e => JsonConvert.SerializeObject(new BoardTaskRewarding(task(e))))
            .Text("timers", _ => Clock?.GetTimeParamsString(isStart))
            .Text("additional_rewards", e => ExtraRewardOf(task(e)));

    private static TimeLimitedTaskEntity? Clock => CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity;

    private static Report<T> Story<T>(Report<T> row, Func<T, SpecialTaskData> story, Func<T, int>? level = null)
        where T : struct, IEvent =>
        row.Player("meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance")
            .Whole("special_task_id", e => story(e).ID)
            .Whole("item_level", level is null ? e => story(e).BoardTaskGoals.FirstOrDefault()?.ItemLevel ?? 0 : e => level(e));

    private static int Reward(DailyRewardData paid, CollectableType currency) =>
        paid.Currencies.FindLast(reward => reward.Id == (int)currency)?.Quantity ?? 0;
}

namespace RibbonRoom;

/// <summary>Reports tasks that are shown and tasks that are done.</summary>
internal static class TaskAnalytics
{
    public static void SendShown(BoardTaskItem task, BoardEntity board, EventEntity? eventEntity)
    {
        if (eventEntity != null)
        {
            EventBus<ReportEvent.BoardEventItemTaskShown>.Raise(new(task, eventEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<ReportEvent.TimeLimitedTaskShown>.Raise(new(task));
        else if (EventBus<ReportEvent.ItemTaskShown>.IsHeard)
            EventBus<ReportEvent.ItemTaskShown>.Raise(
                new(Describe(task, board, IsGenerated(task) ? "restored" : "initial_load"), board, task)
            );
        if (HotSalesHandler.Current is not { } hotSales)
            return;
        foreach (var kind in task.GetTakenItems())
        {
            if (hotSales.TryGetHotSaleSlot(kind, out var slot))
                slot.At(HotSalesSlot.Place.TaskArea).ReportShown();
        }
    }

    public static void SendDone(BoardTaskItem task, BoardEntity board, EventEntity? eventEntity)
    {
        if (eventEntity != null)
        {
            EventBus<ReportEvent.BoardEventItemTaskDone>.Raise(new(task, eventEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<ReportEvent.TimeLimitedTaskDone>.Raise(new(task));
        else if (EventBus<ReportEvent.ItemTaskDone>.IsHeard)
            EventBus<ReportEvent.ItemTaskDone>.Raise(new(Describe(task, board, "completed"), board, task));
        if (CurrentGame.Season is not { } season)
            return;
        EventBus<ReportEvent.SeasonPointGet>.Raise(new(task.SeasonPoint, "item_task", board, task));
        if (season.Record.IsPaidSuper)
            EventBus<ReportEvent.SeasonPointGet>.Raise(new(task.GetSeasonPoint() - task.SeasonPoint, "superpass_bonus", board, task));
    }

    private static bool IsGenerated(BoardTaskItem task) =>
        task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper;

    private static TaskReport Describe(BoardTaskItem task, BoardEntity board, string defaultTrigger)
    {
        var unlocked = board.Positions.FindAll(position => !position.Cell.IsLocked);
        string source = IsGenerated(task) ? "gemindex" : "static";
        return new TaskReport(
            TaskSource: string.IsNullOrEmpty(task.TaskSource) ? source : task.TaskSource,
            TaskTrigger: string.IsNullOrEmpty(task.TaskTrigger) ? defaultTrigger : task.TaskTrigger,
            task.GemIndices ?? "",
            task.Difficulty.ToString(),
            task.TaskNo,
            board.User.Level,
            IsGenerated(task),
            task.GemValue,
            task.XP,
            task.CoinReward,
            task.SeasonPoint,
            ItemRewardValue: string.Join(",", (task.ItemRewards ?? []).Select(item => $"{item.ItemSet}_{item.ItemLevel}:{item.Amount}")),
            board.BoardTask.ActiveTasks.Count,
            board.BoardTask.BackupTaskCount,
            BoardFillRate: unlocked.Count == 0 ? 0 : unlocked.Count(position => !board.IsItemNull(position.Item)) / (float)unlocked.Count,
            TaskId: string.IsNullOrEmpty(task.TaskId) ? $"{source}_{task.TaskNo}" : task.TaskId
        );
    }
}

/// <summary>What analytics learns about a task, alike when it is shown and when it is done.</summary>
public sealed record TaskReport(
    string TaskSource,
    string TaskTrigger,
    string GemIndices,
    string Difficulty,
    int TaskNo,
    int Level,
    bool IsDynamic,
    float GemValue,
    int XpValue,
    int CoinValue,
    int SeasonPointValue,
    string ItemRewardValue,
    int ActiveTasks,
    int BackupTaskBalance,
    float BoardFillRate,
    string TaskId
);

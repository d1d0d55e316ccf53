namespace RibbonRoom;

/// <summary>Reports tasks when they are shown and when they are completed.</summary>
internal static class TaskAnalytics
{
    public static void ReportTaskShown(BoardTaskItem task, BoardEntity board, EventEntity? eventEntity)
    {
        if (eventEntity != null)
        {
            EventBus<ReportEvents.BoardWeekTaskShown>.Raise(new(task, eventEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<ReportEvents.TimeLimitedTaskShown>.Raise(new(task));
        else if (EventBus<ReportEvents.TaskShown>.HasReceivers)
            EventBus<ReportEvents.TaskShown>.Raise(
                new(CreateReport(task, board, IsGenerated(task) ? "restored" : "initial_load"), board, task)
            );
        if (HotSalesHandler.Current is not { } hotSales)
            return;
        foreach (var kind in task.GetRequiredItems())
        {
            if (hotSales.TryFindSlot(kind, out var slot))
                slot.CopyForSalePlace(HotSalesSlot.SalePlace.TaskArea).ReportRewardShown();
        }
    }

    public static void ReportTaskDone(BoardTaskItem task, BoardEntity board, EventEntity? eventEntity)
    {
        if (eventEntity != null)
        {
            EventBus<ReportEvents.BoardWeekTaskCompleted>.Raise(new(task, eventEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<ReportEvents.TimeLimitedTaskCompleted>.Raise(new(task));
        else if (EventBus<ReportEvents.TaskCompleted>.HasReceivers)
            EventBus<ReportEvents.TaskCompleted>.Raise(new(CreateReport(task, board, "completed"), board, task));
        if (CurrentGame.Season is not { } season)
            return;
        EventBus<ReportEvents.SeasonPointsGained>.Raise(new(task.SeasonPoint, "item_task", board, task));
        if (season.SavedProgress.IsPaidSuper)
            EventBus<ReportEvents.SeasonPointsGained>.Raise(
                new(task.GetMultipliedSeasonPoints() - task.SeasonPoint, "superpass_bonus", board, task)
            );
    }

    private static bool IsGenerated(BoardTaskItem task) =>
        task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper;

    private static TaskReport CreateReport(BoardTaskItem task, BoardEntity board, string defaultTrigger)
    {
        var unlockedPositions = board.Positions.FindAll(position => !position.Cell.IsLocked);
        int itemCount = unlockedPositions.Count(position => !board.IsItemMissingOrEmpty(position.Item));
        float boardFillRate = unlockedPositions.Count == 0 ? 0 : itemCount / (float)unlockedPositions.Count;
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
            boardFillRate,
            TaskId: string.IsNullOrEmpty(task.TaskId) ? $"{source}_{task.TaskNo}" : task.TaskId
        );
    }
}

/// <summary>The values that are reported for a shown or completed task.</summary>
public sealed record TaskReport(
    string TaskSource,
    string TaskTrigger,
    string GemIndices,
    string Difficulty,
    int TaskNo,
    int PlayerLevel,
    bool IsGenerated,
    float GemValue,
    int XpValue,
    int CoinValue,
    int SeasonPointValue,
    string ItemRewardValue,
    int ActiveTaskCount,
    int BackupTaskCount,
    float BoardFillRate,
    string TaskId
);

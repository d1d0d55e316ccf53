namespace RibbonRoom;

/// <summary>Reports tasks when they are shown and when they are completed.</summary>
internal static class TaskAnalytics
{
    public static void ReportTaskShown(CustomerTask task, PlayerSave board, BoardWeekEntity? boardWeekEntity)
    {
        if (boardWeekEntity != null)
        {
            EventBus<AnalyticsEvents.BoardWeekTaskShown>.Raise(new(task, boardWeekEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<AnalyticsEvents.TimeLimitedTaskShown>.Raise(new(task));
        else if (EventBus<AnalyticsEvents.TaskShown>.HasReceivers)
            EventBus<AnalyticsEvents.TaskShown>.Raise(
                new(CreateTaskReport(task, board, IsTaskGenerated(task) ? "restored" : "initial_load"), board, task)
            );
        if (HotSalesHandler.Current is { } hotSales)
            ReportShownHotSales(task, hotSales);
    }

    private static void ReportShownHotSales(CustomerTask task, HotSalesHandler hotSales)
    {
        foreach (var item in task.GetRequiredItems())
        {
            if (hotSales.TryFindSlotWithItem(item, out var slot))
                slot.CopyForSaleLocation(HotSalesSlot.SaleLocation.TaskArea).ReportRewardShown();
        }
    }

    public static void ReportTaskCompleted(CustomerTask task, PlayerSave board, BoardWeekEntity? boardWeekEntity)
    {
        if (boardWeekEntity != null)
        {
            EventBus<AnalyticsEvents.BoardWeekTaskCompleted>.Raise(new(task, boardWeekEntity, board));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<AnalyticsEvents.TimeLimitedTaskCompleted>.Raise(new(task));
        else if (EventBus<AnalyticsEvents.TaskCompleted>.HasReceivers)
            EventBus<AnalyticsEvents.TaskCompleted>.Raise(new(CreateTaskReport(task, board, "completed"), board, task));
        if (CurrentGame.Season is { } season)
            ReportGainedSeasonPoints(task, board, season.SavedSeasonProgress.IsPaidSuper);
    }

    private static void ReportGainedSeasonPoints(CustomerTask task, PlayerSave board, bool hasSuperPass)
    {
        EventBus<AnalyticsEvents.SeasonPointsGained>.Raise(new(task.SeasonPoint, "item_task", board, task));
        if (!hasSuperPass)
            return;
        int bonusPoints = task.GetSeasonPointsWithMultiplier() - task.SeasonPoint;
        EventBus<AnalyticsEvents.SeasonPointsGained>.Raise(new(bonusPoints, "superpass_bonus", board, task));
    }

    private static bool IsTaskGenerated(CustomerTask task) =>
        task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper;

    private static TaskAnalyticsReport CreateTaskReport(CustomerTask task, PlayerSave board, string defaultTrigger)
    {
        var unlockedPositions = board.Positions.FindAll(position => !position.Cell.IsLocked);
        int itemCount = unlockedPositions.Count(position => !board.IsItemMissingOrEmpty(position.Item));
        float boardFillRate = unlockedPositions.Count == 0 ? 0 : itemCount / (float)unlockedPositions.Count;
        string source = IsTaskGenerated(task) ? "gemindex" : "static";
        return new TaskAnalyticsReport(
            TaskSource: string.IsNullOrEmpty(task.TaskSource) ? source : task.TaskSource,
            TaskTrigger: string.IsNullOrEmpty(task.TaskTrigger) ? defaultTrigger : task.TaskTrigger,
            task.GemIndices ?? "",
            task.Difficulty.ToString(),
            task.TaskNo,
            board.User.Level,
            IsTaskGenerated(task),
            task.GemValue,
            task.XP,
            task.CoinReward,
            task.SeasonPoint,
            ItemRewards: string.Join(",", (task.ItemRewards ?? []).Select(item => $"{item.ItemSet}_{item.ItemLevel}:{item.Amount}")),
            board.BoardTask.ActiveTasks.Count,
            board.BoardTask.BackupTaskCount,
            boardFillRate,
            TaskId: string.IsNullOrEmpty(task.TaskId) ? $"{source}_{task.TaskNo}" : task.TaskId
        );
    }
}

/// <summary>The values that are reported for a shown or completed task.</summary>
public sealed record TaskAnalyticsReport(
    string TaskSource,
    string TaskTrigger,
    string GemIndices,
    string Difficulty,
    int TaskNo,
    int PlayerLevel,
    bool IsGenerated,
    float GemValue,
    int XpReward,
    int CoinReward,
    int SeasonPointReward,
    string ItemRewards,
    int ActiveTaskCount,
    int BackupTaskCount,
    float BoardFillRate,
    string TaskId
);

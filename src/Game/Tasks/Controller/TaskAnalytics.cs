/*
 * Turns a shown or completed task into analytics events raised on EventBus. Both entry points
 * choose one branch: a task on an event board raises a single event and ends there, a time-limited
 * task raises a small event of its own, and other tasks get a full report. Off the event board, a
 * shown task then also reports matching hot sales, and a completed one its season points. The
 * class keeps no state and measures the board at the moment of the call, so a completion must be
 * reported before its delivered items leave the save.
 */
namespace RibbonRoom;

/// <summary>Reports tasks when they are shown and when they are completed.</summary>
internal static class TaskAnalytics
{
    public static void ReportTaskShown(CustomerTask task, BoardSession board)
    {
        var playerSave = board.PlayerSave;
        if (board.EventEntity is { } boardWeekEntity)
        {
            EventBus<AnalyticsEvents.BoardWeekTaskShown>.Raise(new(task, boardWeekEntity, playerSave));
            return;
        }
        // The HasReceivers check skips building the report, which scans the board positions, when
        // nobody listens. The hot sales below are reported for time-limited tasks too.
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<AnalyticsEvents.TimeLimitedTaskShown>.Raise(new(task));
        else if (EventBus<AnalyticsEvents.TaskShown>.HasReceivers)
            EventBus<AnalyticsEvents.TaskShown>.Raise(
                new(CreateTaskReport(task, playerSave, IsTaskGenerated(task) ? "restored" : "initial_load"), playerSave, task)
            );
        if (HotSalesHandler.Current is { } hotSales)
            ReportShownHotSales(task, hotSales);
    }

    private static void ReportShownHotSales(CustomerTask task, HotSalesHandler hotSales)
    {
        foreach (var item in task.GetRequiredItems())
        {
            // Required items without a matching slot are skipped.
            if (hotSales.TryFindSlotWithItem(item, out var slot))
                slot.CopyForSaleLocation(HotSalesSlot.SaleLocation.TaskArea).ReportRewardShown();
        }
    }

    public static void ReportTaskCompleted(CustomerTask task, BoardSession board)
    {
        var playerSave = board.PlayerSave;
        if (board.EventEntity is { } boardWeekEntity)
        {
            EventBus<AnalyticsEvents.BoardWeekTaskCompleted>.Raise(new(task, boardWeekEntity, playerSave));
            return;
        }
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            EventBus<AnalyticsEvents.TimeLimitedTaskCompleted>.Raise(new(task));
        else if (EventBus<AnalyticsEvents.TaskCompleted>.HasReceivers)
            EventBus<AnalyticsEvents.TaskCompleted>.Raise(new(CreateTaskReport(task, playerSave, "completed"), playerSave, task));
        // Without a running season no points are reported. Time-limited tasks reach this line as
        // well.
        if (CurrentGame.Season is { } season)
            ReportGainedSeasonPoints(task, playerSave, season.SavedSeasonProgress.IsPaidSuper);
    }

    private static void ReportGainedSeasonPoints(CustomerTask task, PlayerSave playerSave, bool hasSuperPass)
    {
        EventBus<AnalyticsEvents.SeasonPointsGained>.Raise(new(task.SeasonPoint, "item_task", playerSave, task));
        if (!hasSuperPass)
            return;
        // The bonus is only the part above the base points, so that the two events add up to the
        // multiplied total. With 10 base points and 15 after the multiplier, this reports 10 as
        // item_task and 5 as superpass_bonus.
        int bonusPoints = task.GetSeasonPointsWithMultiplier() - task.SeasonPoint;
        EventBus<AnalyticsEvents.SeasonPointsGained>.Raise(new(bonusPoints, "superpass_bonus", playerSave, task));
    }

    /// <summary>
    /// Decides the default source, the default trigger of a shown task and the IsGenerated flag, so
    /// a new generated type must be added here.
    /// </summary>
    private static bool IsTaskGenerated(CustomerTask task) =>
        task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper;

    private static TaskAnalyticsReport CreateTaskReport(CustomerTask task, PlayerSave playerSave, string defaultReason)
    {
        // Locked cells count neither as filled nor as free.
        var unlockedPositions = playerSave.Positions.FindAll(position => !position.Cell.IsLocked);
        int itemCount = unlockedPositions.Count(position => !playerSave.IsItemNullOrEmpty(position.Item));
        // The cast prevents integer division, which would give 0 for any board that is not full.
        // 30 items on 40 unlocked cells give 0.75, and a board without unlocked cells gives 0.
        float boardFillRate = unlockedPositions.Count == 0 ? 0 : itemCount / (float)unlockedPositions.Count;
        string source = IsTaskGenerated(task) ? "gemindex" : "static";
        // Source, trigger and id stored in the task win over the defaults, and an empty text
        // counts as missing. A static task number 7 without an id becomes "static_7". The unnamed
        // arguments are matched by position, so their order must follow the record.
        return new TaskAnalyticsReport(
            TaskSource: string.IsNullOrEmpty(task.TaskSource) ? source : task.TaskSource,
            TaskTrigger: string.IsNullOrEmpty(task.TaskTrigger) ? defaultReason : task.TaskTrigger,
            task.GemIndices ?? "",
            task.Difficulty.ToString(),
            task.TaskNo,
            playerSave.User.Level,
            IsTaskGenerated(task),
            task.GemValue,
            task.XP,
            task.CoinReward,
            task.SeasonPoint,
            ItemRewards: string.Join(",", (task.ItemRewards ?? []).Select(item => $"{item.ItemSet}_{item.ItemLevel}:{item.Amount}")),
            playerSave.BoardTask.ActiveTasks.Count,
            playerSave.BoardTask.BackupTaskCount,
            boardFillRate,
            TaskId: string.IsNullOrEmpty(task.TaskId) ? $"{source}_{task.TaskNo}" : task.TaskId
        );
    }
}

/// <summary>
/// ItemRewards joins entries of the form set_level:amount with commas and is empty without rewards.
/// FilledShareOfBoard runs from 0 to 1.
/// </summary>
public sealed record TaskAnalyticsReport(
    string TaskSource,
    string TaskTrigger,
    string GemPricesWithAndWithoutOwnedItemsJson,
    string Difficulty,
    int TaskNumber,
    int PlayerLevel,
    bool IsGenerated,
    float GemValue,
    int XpReward,
    int CoinReward,
    int SeasonPointReward,
    string ItemRewards,
    int ActiveTaskCount,
    int BackupTaskCount,
    float FilledShareOfBoard,
    string TaskId
);

namespace RibbonRoom;

/// <summary>How reports name the event points that a customer's task grants.</summary>
internal static class CustomerTaskEventPoints
{
    public static string GetPointRewardReasonForAnalytics(this CustomerTask task) =>
        task.BoardTaskType switch
        {
            BoardTaskType.Short or BoardTaskType.Sweeper => $"dynamic_item_task_{task.TaskNo}",
            BoardTaskType.TimeLimited => "time_limited_task_"
                + CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity?.GetTaskIdForAnalytics(),
            _ => $"item_task_{task.TaskNo}",
        };
}

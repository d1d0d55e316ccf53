namespace RibbonRoom;

public static class CompletedTaskRewards
{
    extension(UserEntity user)
    {
        /// <summary>Grants the rewards of a completed task.</summary>
        /// <returns>True if this completed the level.</returns>
        public bool GrantTaskRewards(CustomerTask task)
        {
            var (itemReason, gemReason, coinAndXPReason) = GetRewardReasonsForAnalytics(task);
            (task.ExtraItems ?? []).GrantReward(itemReason);
            Wallet.Add(CollectableType.Coin, task.CoinReward, coinAndXPReason);
            Wallet.Add(CollectableType.Gem, task.GemReward, gemReason);
            LogManager.Log($"Task completed, total XP is {user.TotalXP + task.XP}");
            bool isLevelCompleted = Wallet.Add(CollectableType.XP, task.XP, coinAndXPReason);
            return isLevelCompleted;
        }
    }

    private static (string Items, string Gems, string CoinsAndXP) GetRewardReasonsForAnalytics(CustomerTask task)
    {
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
        {
            string timedTaskReason = $"time_limited_task_{CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity?.GetTaskIdForAnalytics()}";
            return ("time_limited_task", timedTaskReason, timedTaskReason);
        }
        string taskType = task.RequiresOnlyOwnedItems ? "dynamic_item_task" : "item_task";
        return (taskType, taskType, $"{taskType}_{task.TaskNo}");
    }
}

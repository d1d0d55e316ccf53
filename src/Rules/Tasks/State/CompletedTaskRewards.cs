namespace RibbonRoom;

/// <summary>Grants the rewards of customers' tasks, and names them in reports.</summary>
public static class CompletedTaskRewards
{
    extension(CustomerTask task)
    {
        /// <summary>Grants the rewards of a completed task on the main board.</summary>
        public void GrantRewards(PlayerSave player)
        {
            var (itemReason, gemReason, coinAndXPReason) = GetRewardReasonsForAnalytics(task);
            (task.ExtraItems ?? []).GrantReward(itemReason, player: player);
            player.Wallet.Add(CollectableType.Coin, task.CoinReward, coinAndXPReason);
            player.Wallet.Add(CollectableType.Gem, task.GemReward, gemReason);
            LogManager.Log($"Task completed, total XP is {player.User.TotalXP + task.XP}");
            player.Wallet.Add(CollectableType.XP, task.XP, coinAndXPReason);
        }

        /// <summary>Returns the reason that reports give for the coins, XP and event points of this task.</summary>
        public string GetRewardReasonForAnalytics() => GetRewardReasonsForAnalytics(task).CoinsAndXP;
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

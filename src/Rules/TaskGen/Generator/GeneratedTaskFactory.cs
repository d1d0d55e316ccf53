namespace RibbonRoom;

/// <summary>Creates a task that requires the chosen items, with its rewards.</summary>
internal sealed class GeneratedTaskFactory(
    PlayerSave playerSave,
    GeneratedTaskConfig config,
    ItemGemPrices prices,
    SkillRatingTiers ratingTiers
)
{
    private const int MinGeneratedTaskNumber = 10000;
    private const int MaxGeneratedTaskNumber = 99999;

    public CustomerTask CreateTask(TaskItemCombination combination, TaskGenerationRequest request)
    {
        var goals = combination.Items.ConvertAll(item => new TaskGoal(item.SetId, item.Level, 1));
        int coins = config.CalculateTaskCoins(goals, prices);
        int xp = config.CalculateTaskXp(goals, config.XpRewardSettings?.GetXpPerCoin(BoardTaskType.GemIndex) ?? 0, prices);
        LogManager.Log($"[CreateTaskItem] Items: [{combination}] | Rewards: Coin={coins}, XP={xp}");
        if (coins == 0)
            LogManager.LogWarning($"[CreateTaskItem] Coin is 0! ItemCoin config may be missing. Goals: {combination}");

        int taskNo = PickUnusedTaskNumber(request);
        int level = playerSave.User.Level;
        float remainingPrice = combination.GemPriceReducedByOwnedItems;
        float fullPrice = combination.Items.Sum(item => item.GemPriceIgnoringOwnedItems);
        var (taskTier, xpTier) = ratingTiers.GetTiersForTasksAndXp(level);
        return new()
        {
            TaskNo = taskNo,
            TaskId = $"gemindex_{taskNo}",
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = goals,
            XP = xp,
            CoinReward = coins,
            SeasonPoint = TaskSeasonPoints.CalculateForCoins(coins),
            GemValue = remainingPrice,
            GemIndices = FormattableString.Invariant($$"""{"real":"{{remainingPrice:0.##}}","nominal":"{{fullPrice:0.##}}"}"""),
            CreatedAtLevel = level,
            GeneratedAtTaskTier = taskTier,
            GeneratedAtXpTier = xpTier,
        };
    }

    // Picks a random number that no open task has, because tasks are removed by their number.
    private int PickUnusedTaskNumber(TaskGenerationRequest request)
    {
        var usedNumbers = playerSave.BoardTask.ActiveTasks.Concat(request.ActiveTasks).Select(task => task.TaskNo).ToHashSet();
        int taskNo;
        do
        {
            taskNo = playerSave.BoardTask.GetCompletedDesignedTaskCount() + Rng.PickInRange(MinGeneratedTaskNumber, MaxGeneratedTaskNumber);
        } while (usedNumbers.Contains(taskNo));
        return taskNo;
    }
}

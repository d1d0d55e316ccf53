namespace RibbonRoom;

/// <summary>Creates a task that requires the chosen items, with its rewards.</summary>
internal sealed class GeneratedTaskFactory(
    PlayerSave playerSave,
    GeneratedTaskConfig config,
    ItemGemPrices prices,
    SkillRatingTiers ratingTiers
)
{
    /// <summary>The source that generated tasks have in reports.</summary>
    public const string TaskSource = "gemindex";

    private const int MinGeneratedTaskNumber = 10000;
    private const int MaxGeneratedTaskNumber = 99999;
    private const int CandidateNumberCount = 100;

    private readonly CustomerFigureData _customers = CustomerFigureData.Load();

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
            TaskId = $"{TaskSource}_{taskNo}",
            TaskSource = TaskSource,
            TaskTrigger = request.Reason,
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

    // Picks a random number that no open task has, because tasks are removed by their number. The number also decides which customer asks
    // for the items. If that customer already has an open task, takes the next number, so that no customer needs a substitute.
    private int PickUnusedTaskNumber(TaskGenerationRequest request)
    {
        var openTasks = playerSave.BoardTask.ActiveTasks.Concat(request.ActiveTasks).ToList();
        int completedTaskCount = playerSave.BoardTask.GetCompletedDesignedTaskCount();
        int randomNumber = Rng.PickInRange(MinGeneratedTaskNumber, MaxGeneratedTaskNumber);
        var unusedNumbers = Enumerable
            .Range(randomNumber, CandidateNumberCount)
            // After the highest number comes the lowest.
            .Select(number => number < MaxGeneratedTaskNumber ? number : number - MaxGeneratedTaskNumber + MinGeneratedTaskNumber)
            .Select(number => completedTaskCount + number)
            .Where(number => !openTasks.Exists(task => task.TaskNo == number))
            .ToList();
        return _customers.PreferNumbersOfFreeCustomers(unusedNumbers, openTasks)[0];
    }
}

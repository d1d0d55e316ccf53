namespace RibbonRoom;

/// <summary>Creates tasks whose required items have a total price in gems within a given range.</summary>
public partial class TaskGenerator : IItemPriceProvider
{
    private const string LogTag = "[TaskContentGenerator]";
    private const int MinGeneratedTaskNumber = 10000;
    private const int MaxGeneratedTaskNumber = 99999;

    private readonly PlayerSave _playerSave;
    private readonly BoardData _boardData;
    private readonly GeneratedTaskConfig _config;
    private readonly TaskItemSetFinder _taskItemSetFinder;
    private readonly UnneededItemFinder _unneededItemFinder;
    private readonly ItemChainManager _itemChainManager = CurrentGame.ItemChains;

    public TaskGenerator(PlayerSave playerSave, BoardData boardData, GeneratedTaskConfig config)
    {
        _playerSave = playerSave;
        _boardData = boardData;
        _config = config;
        _taskItemSetFinder = new(playerSave, boardData);
        _unneededItemFinder = new(playerSave);
    }

    public IReadOnlySet<int> ExcludedItemSetIds => _taskItemSetFinder.ExcludedItemSetIds;

    private static int EnergyMultiplier => CurrentGame.RunningFeatures?.EnergyMultiplierHandler.Entity?.Multiplier ?? 1;

    private SavedTasksEntity SavedTasks => _playerSave.BoardTask;

    /// <summary>
    /// Returns the new task, or null if none is possible. Exceptions are logged and not thrown, because the caller must still grant the
    /// rewards of the completed task.
    /// </summary>
    /// <param name="completedTask">
    /// The task that was completed just now. Its items are still on the board, and the new task must not require the same ones.
    /// </param>
    public CustomerTask? GenerateTask(
        float minGemPrice,
        float maxGemPrice,
        List<CustomerTask>? activeTasks,
        List<int>? introTaskSetIds,
        string? taskSource,
        string? generationReason,
        float priceRangeWideningPerStep,
        CustomerTask? completedTask
    )
    {
        Log(
            $"GenerateTask ENTRY: targetGemRange=[{minGemPrice}-{maxGemPrice}], activeTasks={activeTasks?.Count ?? 0}, "
                + $"introSetIds={introTaskSetIds?.Count ?? 0}"
        );
        var request = new TaskGenerationRequest(minGemPrice, maxGemPrice, priceRangeWideningPerStep, activeTasks ?? [], completedTask);
        try
        {
            return GenerateTaskFromRequest(request, introTaskSetIds, taskSource, generationReason);
        }
        catch (Exception exception)
        {
            LogManager.LogError($"{LogTag} GenerateTask exception: {exception.Message}\n{exception.StackTrace}");
            return null;
        }
    }

    public static int CalculateSeasonPointsForCoins(int coins)
    {
        var season = CurrentGame.Season?.Config;
        int configuredPoints = season?.GetSeasonPointsForCoins(coins) ?? 0;
        if (configuredPoints > 0)
        {
            LogManager.Log($"[CreateTaskItem] SeasonPoint from config: {configuredPoints} for Coin={coins} (Season {season!.ID})");
            return configuredPoints;
        }
        LogManager.LogWarning(
            "[CreateTaskItem] "
                + season switch
                {
                    null => "ActiveSeasonData is null",
                    { CoinToSeasonPointMap.Count: 0 } => $"CoinToSeasonPointMap is null or empty for season {season.ID}",
                    _ => $"GetSeasonPointsForCoin returned 0 for Coin={coins}",
                }
        );
        int points = (int)Math.Ceiling(Math.Sqrt(coins));
        LogManager.Log($"[CreateTaskItem] SeasonPoint fallback (sqrt): {points} for Coin={coins}");
        return points;
    }

    private static void Log(string message) => LogManager.Log($"{LogTag} {message}");

    private static void LogWarning(string message) => LogManager.LogWarning($"{LogTag} {message}");

    private CustomerTask CreateTaskFromCombination(TaskItemCombination combination, TaskGenerationRequest request)
    {
        var goals = combination.Items.ConvertAll(item => new TaskGoal(item.SetId, item.Level, 1));
        int coins = _config.CalculateTaskCoins(goals, this);
        int xp = _config.CalculateTaskXp(goals, _config.XpRewardSettings?.GetXpPerCoin(BoardTaskType.GemIndex) ?? 0, this);
        LogManager.Log($"[CreateTaskItem] Items: [{combination}] | Rewards: Coin={coins}, XP={xp}");
        if (coins == 0)
            LogManager.LogWarning($"[CreateTaskItem] Coin is 0! ItemCoin config may be missing. Goals: {combination}");

        int taskNo = PickUnusedTaskNumber(request);
        int level = _playerSave.User.Level;
        float remainingPrice = combination.GemPriceReducedByOwnedItems;
        float fullPrice = combination.Items.Sum(item => item.GemPriceIgnoringOwnedItems);
        var (taskTier, xpTier) = FeaturesUsedByTasks.GeneratedTaskHandler?.GetSkillRatingHandler()?.GetSkillRatingTiersForTasksAndXp(level)
            ?? default;
        return new()
        {
            TaskNo = taskNo,
            TaskId = $"gemindex_{taskNo}",
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = goals,
            XP = xp,
            CoinReward = coins,
            SeasonPoint = CalculateSeasonPointsForCoins(coins),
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
        var usedNumbers = SavedTasks.ActiveTasks.Concat(request.ActiveTasks).Select(task => task.TaskNo).ToHashSet();
        int taskNo;
        do
        {
            taskNo = SavedTasks.GetCompletedDesignedTaskCount() + Rng.PickInRange(MinGeneratedTaskNumber, MaxGeneratedTaskNumber);
        } while (usedNumbers.Contains(taskNo));
        return taskNo;
    }
}

/// <summary>Provides the gem price of an item, calculated for a player who has no items yet.</summary>
public interface IItemPriceProvider
{
    float GetGemPriceIgnoringOwnedItems(int itemSetId, int level);
}

/*
 * Holds the entry point of task generation and its last step. GenerateTask bundles the caller's
 * values into an Order and passes it to Search, and an exception in there ends as a log entry and
 * a null result. CreateTaskItem turns the chosen TaskCombination into the finished task. It builds
 * the goals first, since coins and XP are calculated from them, and then derives the season points
 * from the coins. The generator passes itself to the config for those rewards.
 */
namespace RibbonRoom;

/// <summary>Composes one task whose price in gems, less what the player already holds, lies in a given range.</summary>
public partial class TaskContentGenerator : INominalGemIndexProvider
{
    private const string Tag = "[TaskContentGenerator]";
    /// <summary>
    /// The random part of a task number lies between these two values. The number of completed
    /// tasks is added to it, so a finished number can exceed TaskNoLimit.
    /// </summary>
    private const int LowestTaskNo = 10000;
    private const int TaskNoLimit = 99999;

    private readonly BoardEntity _boardEntity;
    private readonly BoardData _boardData;
    private readonly DynamicBoardTaskConfig _config;
    private readonly AvailableItemSetCalculator _availableSetCalculator;
    private readonly PlayerItemAnalyzer _playerItemAnalyzer;
    /// <summary>
    /// Read once, when the generator is constructed, so CurrentGame.Chains has to be set by then,
    /// and a later change to it is not seen here.
    /// </summary>
    private readonly ItemChainManager _itemChainManager = CurrentGame.Chains;

    public TaskContentGenerator(BoardEntity boardEntity, BoardData boardData, DynamicBoardTaskConfig config)
    {
        (_boardEntity, _boardData, _config) = (boardEntity, boardData, config);
        (_availableSetCalculator, _playerItemAnalyzer) = (new(boardEntity, boardData), new(boardEntity));
    }

    public IReadOnlySet<int> ExcludedItemSets => _availableSetCalculator.ExcludedItemSets;

    /// <summary>
    /// Counts as 1 when the features, the handler's entity or its multiplier are missing.
    /// </summary>
    private static int EnergyMultiplier => CurrentGame.Features?.EnergyMultiplierHandler.Entity?.Multiplier ?? 1;

    /// <summary>
    /// Read through the board entity on every use, so it follows the entity if its BoardTask is
    /// replaced.
    /// </summary>
    private BoardTaskEntity State => _boardEntity.BoardTask;

    /// <summary>Null where nothing can be asked for. A failure is logged and gives no task either: whoever was served has yet to pay.</summary>
    /// <param name="completedTask">Who was just served: her things still lie on the board, and nobody asks for the same again at once.</param>
    public BoardTaskItem? GenerateTask(
        float targetGemMin,
        float targetGemMax,
        List<BoardTaskItem>? activeTasks,
        List<int>? introTaskSetIds,
        string? taskSource,
        string? taskTrigger,
        float taskContentControlValue,
        BoardTaskItem? completedTask
    )
    {
        Note(
            $"GenerateTask ENTRY: targetGemRange=[{targetGemMin}-{targetGemMax}], activeTasks={activeTasks?.Count ?? 0}, "
                + $"introSetIds={introTaskSetIds?.Count ?? 0}"
        );
        // A missing list of active tasks counts as an empty one, so later steps can read it
        // without a null check.
        var order = new Order(targetGemMin, targetGemMax, taskContentControlValue, activeTasks ?? [], completedTask);
        try
        {
            return Search(order, introTaskSetIds, taskSource, taskTrigger);
        }
        catch (Exception failure)
        {
            LogManager.LogError($"{Tag} GenerateTask exception: {failure.Message}\n{failure.StackTrace}");
            return null;
        }
    }

    /// <summary>
    /// Takes the points that the season sets for this coin amount, and otherwise the square root of
    /// the coins, rounded up: 50 coins give 7.07 and so 8 points, 100 give 10 and 0 give 0.
    /// </summary>
    public static int CalculateSeasonPointFromConfig(int coin)
    {
        var season = CurrentGame.Season?.Config;
        // With no active season the value is null, which fails the pattern just as 0 does, so both
        // lead to the square root.
        if (season?.GetSeasonPointsForCoin(coin) is > 0 and var configured)
        {
            LogManager.Log($"[CreateTaskItem] SeasonPoint from config: {configured} for Coin={coin} (Season {season.ID})");
            return configured;
        }
        // The switch only words the reason for the log; the fallback is the same in all three
        // cases.
        LogManager.LogWarning(
            "[CreateTaskItem] "
                + season switch
                {
                    null => "ActiveSeasonData is null",
                    { CoinToSeasonPointMap.Count: 0 } => $"CoinToSeasonPointMap is null or empty for season {season.ID}",
                    _ => $"GetSeasonPointsForCoin returned 0 for Coin={coin}",
                }
        );
        int points = (int)Math.Ceiling(Math.Sqrt(coin));
        LogManager.Log($"[CreateTaskItem] SeasonPoint fallback (sqrt): {points} for Coin={coin}");
        return points;
    }

    private static void Note(string message) => LogManager.Log($"{Tag} {message}");

    private static void Warn(string message) => LogManager.LogWarning($"{Tag} {message}");

    private BoardTaskItem CreateTaskItem(TaskCombination combination, Order order)
    {
        var goals = combination.Items.ConvertAll(item => new BoardTaskGoal(item.SetId, item.Level, 1));
        int coins = _config.GetCoins(goals, this);
        // Missing XP settings pass a multiplier of 0.
        int xp = _config.GetXp(goals, _config.XpRewardSettings?.GetXpMultiplier(BoardTaskType.GemIndex) ?? 0, this);
        LogManager.Log($"[CreateTaskItem] Items: [{combination}] | Rewards: Coin={coins}, XP={xp}");
        // Only a warning: the task is still created, with a coin reward of 0.
        if (coins == 0)
            LogManager.LogWarning($"[CreateTaskItem] Coin is 0! ItemCoin config may be missing. Goals: {combination}");

        int taskNo = GenerateTaskNo(order),
            level = _boardEntity.User.Level;
        // The real value is the combination's total after held items are counted, the nominal one
        // the sum of the items' full prices. The task carries the real value as GemValue, which
        // OnTaskClaimed later hands to the rating handler.
        float real = combination.TotalRealGemIndex,
            nominal = combination.Items.Sum(item => item.NominalGemIndex);
        // If any link to the rating handler is missing, both tiers take their default values.
        var (taskTier, xpTier) = TaskServices.TaskHandler?.GetGlickoRatingHandler()?.GetCurrentTiers(level) ?? default;
        // The gem indices are formatted with the invariant culture, so 12.5 is written with a
        // point on every device; a decimal comma would depend on the player's language. At most
        // two decimals are kept.
        return new()
        {
            TaskNo = taskNo,
            TaskId = $"gemindex_{taskNo}",
            BoardTaskType = BoardTaskType.GemIndex,
            Goals = goals,
            XP = xp,
            CoinReward = coins,
            SeasonPoint = CalculateSeasonPointFromConfig(coins),
            GemValue = real,
            GemIndices = FormattableString.Invariant($$"""{"real":"{{real:0.##}}","nominal":"{{nominal:0.##}}"}"""),
            CreatedAtLevel = level,
            GeneratedAtTaskTier = taskTier,
            GeneratedAtXpTier = xpTier,
        };
    }

    // Tasks are removed by their number, so no two open ones may share it.
    private int GenerateTaskNo(Order order)
    {
        // Numbers from both the saved state and the order are blocked, as the caller's list may
        // hold tasks that the state does not.
        var taken = State.ActiveTasks.Concat(order.ActiveTasks).Select(task => task.TaskNo).ToHashSet();
        int taskNo;
        // Draws again until the number is free. After 500 completed tasks the draws start at
        // 10500.
        do taskNo = State.GetCompletedTaskCount() + Rng.Range(LowestTaskNo, TaskNoLimit);
        while (taken.Contains(taskNo));
        return taskNo;
    }
}

namespace RibbonRoom;

/// <summary>Decides what the helping chest gives: a step towards the dearest goal that the board cannot meet yet.</summary>
public class TaskSupportChestHandler : FeatureHandlerBase
{
    private const int MaxLoggedTargets = 5;

    private static readonly ItemInfo FallbackTarget = new(ItemSetIDs.MakeUp, 1);

    private readonly BoardData _boardData;
    private readonly BoardEntity _boardEntity;
    private readonly List<string> _currentPickLog = [];
    private readonly List<string> _pickedItemLog = [];

    public TaskSupportChestHandler(BoardEntity boardEntity, BoardData boardData) =>
        (ID, _boardEntity, _boardData) = (FeatureIDs.TaskSupportChest, boardEntity, boardData);

    public static TaskSupportChestHandler? Current => CurrentGame.Features?.GetHandler<TaskSupportChestHandler>();

    /// <summary>How each item of this run came about, for testers.</summary>
    public IReadOnlyList<string> PickedItemLog => _pickedItemLog;

    public override bool IsActive => true;

    public override void Initialize() => IsInitialized = true;

    public ItemInfo PickChestItem(BoardItemTaskSupportChest chest)
    {
        _currentPickLog.Clear();
        var target = FindPrimaryTarget();
        var result = PickItem(target, PickCategory(chest.Config.Categories));
        _currentPickLog.Add($"Generated item: {result}");
        if (result.Level > target.Level)
            _currentPickLog.Add($"Capped result to primary target level: {result = target}");
        var report = $"{string.Join('\n', _currentPickLog)}\nFinal Result: {result}\n{new string('=', 45)}\n";
        if (ConfigClient.IsTester())
            _pickedItemLog.Add(report);
        LogManager.Log($"Task Support \n=== Task Support Chest Calculation Complete ===\n{report}");
        return result;
    }

    private Dictionary<int, ItemSetLevelAvailability> GetLevelAvailabilityBySetId() =>
        _boardEntity
            .Positions.Select(position => position.Item)
            .OfType<ItemEntity>()
            .Where(item => !item.IsInactiveItem())
            .GroupBy(item => item.SetID, item => item.Level)
            .ToDictionary(set => set.Key, set => new ItemSetLevelAvailability(_boardData.FindItems(set.Key)?.Count ?? 0, set));

    private ItemInfo FindPrimaryTarget()
    {
        var onBoard = GetLevelAvailabilityBySetId();
        var byReach = _boardEntity
            .BoardTask.GetActiveTasksInStripPlaces()
            .SelectMany(task => task.GetRequiredItems())
            .ToLookup(goal => onBoard.GetValueOrDefault(goal.SetID)?.IsLevelAvailable(goal.Level) == true);
        bool allTickable = !byReach[false].Any();
        var targets = byReach[allTickable].OrderByDescending(goal => (GetBubbleGemCost(goal), goal.Level, goal.SetID)).ToList();
        _currentPickLog.AddRange(
            $"Initialized level availabilities for {onBoard.Count} sets",
            $"Categorized items - Tickable: {byReach[true].Count()}, Non-tickable: {byReach[false].Count()}",
            $"Selected {targets.Count} target items (using {(allTickable ? "tickable" : "non-tickable")} items)",
            "Sorted items by bubble cost:\n"
                + string.Concat(targets.Take(MaxLoggedTargets).Select(goal => $"  {goal} - Cost: {GetBubbleGemCost(goal)}\n"))
                + (targets.Count > MaxLoggedTargets ? $"  ... and {targets.Count - MaxLoggedTargets} more items" : ""),
            targets.Count > 0 ? $"Selected primary target: {targets[0]}" : "ERROR: No target items available, using fallback"
        );
        return targets.FirstOrDefault(FallbackTarget.ToGrantedItemInfo());
    }

    private int GetBubbleGemCost(ItemInfo item)
    {
        _boardData.GetBubbleConditions(item, out var bubble);
        return bubble?.ReqGemToSkip ?? 0;
    }

    private BalanceTaskSupportCategory? PickCategory(List<BalanceTaskSupportCategory> categories)
    {
        float roll = Rng.NextFloat,
            sum = 0;
        var category = categories.Find(each => roll <= (sum += each.Probability));
        _currentPickLog.Add($"Selected category with probability: {category?.Probability ?? 0} (random: {roll:F3})");
        return category;
    }

    /// <summary>A level that the player has not discovered, the higher the likelier; without one, the target itself.</summary>
    private ItemInfo PickItem(ItemInfo target, BalanceTaskSupportCategory? category)
    {
        int setID = ItemChainManager.GetSetIDFromArchivedID(target.SetID);
        if (category?.Sets.Find(set => set.SetID == $"{setID}") is not { } range || ItemCollectionHandler.Current is not { } album)
            return target;
        var levels = Enumerable
            .Range(range.MinLevel, Math.Max(0, range.MaxLevel - range.MinLevel + 1))
            .Where(level => album.IsUndiscovered(new(setID, level)))
            .ToList();
        if (levels.Count == 0)
            return target;
        float roll = Rng.PickInRange(0f, levels.Sum()),
            sum = 0;
        return new(target.SetID, levels.FirstOrDefault(level => roll < (sum += level), levels[0]));
    }
}

namespace RibbonRoom;

/// <summary>
/// Picks the items of the task support chest. They help with the most expensive item that active tasks require and the board doesn't have.
/// </summary>
public class TaskSupportChestHandler : FeatureHandlerBase
{
    private const int MaxLoggedTargetItems = 5;

    private static readonly ItemInfo FallbackTargetItem = new(ItemSetIDs.MakeUp, 1);

    private readonly BoardData _boardData;
    private readonly BoardEntity _boardEntity;
    private readonly List<string> _currentPickLog = [];
    private readonly List<string> _pickedItemLog = [];

    public TaskSupportChestHandler(BoardEntity boardEntity, BoardData boardData) =>
        (ID, _boardEntity, _boardData) = (FeatureIDs.TaskSupportChest, boardEntity, boardData);

    public static TaskSupportChestHandler? Current => CurrentGame.Features?.GetHandler<TaskSupportChestHandler>();

    /// <summary>Explains how each item since the start of the game was picked, for testers.</summary>
    public IReadOnlyList<string> PickedItemLog => _pickedItemLog;

    public override bool IsActive => true;

    public override void Initialize() => IsInitialized = true;

    public ItemInfo PickChestItem(BoardItemTaskSupportChest chest)
    {
        _currentPickLog.Clear();
        var target = FindPrimaryTargetItem();
        var result = PickItem(target, PickCategory(chest.Config.Categories));
        _currentPickLog.Add($"Generated item: {result}");
        if (result.Level > target.Level)
        {
            result = target;
            _currentPickLog.Add($"Capped result to primary target level: {result}");
        }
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
            .Where(item => !item.IsInJellyBubbleOrBox())
            .GroupBy(item => item.SetID, item => item.Level)
            .ToDictionary(set => set.Key, set => new ItemSetLevelAvailability(_boardData.FindItems(set.Key)?.Count ?? 0, set));

    private ItemInfo FindPrimaryTargetItem()
    {
        var levelsBySetId = GetLevelAvailabilityBySetId();
        var requiredItems = _boardEntity.BoardTask.GetActiveTasksInStripPlaces().SelectMany(task => task.GetRequiredItems()).ToList();
        var availableItems = requiredItems.FindAll(item => IsAvailable(item));
        var missingItems = requiredItems.FindAll(item => !IsAvailable(item));
        bool isNothingMissing = missingItems.Count == 0;
        var targets = (isNothingMissing ? availableItems : missingItems)
            .OrderByDescending(item => (GetBubbleGemCost(item), item.Level, item.SetID))
            .ToList();
        _currentPickLog.AddRange(
            $"Initialized level availabilities for {levelsBySetId.Count} sets",
            $"Categorized items - Tickable: {availableItems.Count}, Non-tickable: {missingItems.Count}",
            $"Selected {targets.Count} target items (using {(isNothingMissing ? "tickable" : "non-tickable")} items)",
            "Sorted items by bubble cost:\n"
                + string.Concat(targets.Take(MaxLoggedTargetItems).Select(item => $"  {item} - Cost: {GetBubbleGemCost(item)}\n"))
                + (targets.Count > MaxLoggedTargetItems ? $"  ... and {targets.Count - MaxLoggedTargetItems} more items" : ""),
            targets.Count > 0 ? $"Selected primary target: {targets[0]}" : "ERROR: No target items available, using fallback"
        );
        return targets.FirstOrDefault(FallbackTargetItem.ToGrantedItemInfo());

        bool IsAvailable(ItemInfo item) => levelsBySetId.GetValueOrDefault(item.SetID)?.IsLevelAvailable(item.Level) == true;
    }

    private int GetBubbleGemCost(ItemInfo item)
    {
        _boardData.GetBubbleConditions(item, out var bubble);
        return bubble?.ReqGemToSkip ?? 0;
    }

    private BalanceTaskSupportCategory? PickCategory(List<BalanceTaskSupportCategory> categories)
    {
        float roll = Rng.NextFloat;
        float probabilitySum = 0;
        BalanceTaskSupportCategory? picked = null;
        foreach (var category in categories)
        {
            probabilitySum += category.Probability;
            if (roll <= probabilitySum)
            {
                picked = category;
                break;
            }
        }
        _currentPickLog.Add($"Selected category with probability: {picked?.Probability ?? 0} (random: {roll:F3})");
        return picked;
    }

    /// <summary>
    /// Picks a level that the player has not discovered yet, higher levels more often. Returns the target itself if there is none.
    /// </summary>
    private ItemInfo PickItem(ItemInfo target, BalanceTaskSupportCategory? category)
    {
        int setID = ItemChainManager.GetSetIDFromArchivedID(target.SetID);
        var levelRange = category?.Sets.Find(set => set.SetID == $"{setID}");
        var discoveredItems = ItemCollectionHandler.Current;
        if (levelRange == null || discoveredItems == null)
            return target;
        List<int> undiscoveredLevels = [];
        for (int level = levelRange.MinLevel; level <= levelRange.MaxLevel; level++)
            if (discoveredItems.IsUndiscovered(new(setID, level)))
                undiscoveredLevels.Add(level);
        if (undiscoveredLevels.Count == 0)
            return target;

        float totalWeight = undiscoveredLevels.Sum(GetWeight);
        float roll = Rng.PickInRange(0f, totalWeight);
        float weightSum = 0;
        foreach (int level in undiscoveredLevels)
        {
            weightSum += GetWeight(level);
            if (roll < weightSum)
                return new(target.SetID, level);
        }
        return new(target.SetID, undiscoveredLevels[0]);

        // Higher levels are picked more often.
        static int GetWeight(int level) => level;
    }
}

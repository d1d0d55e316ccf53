/*
 * Chooses the item a chest gives in two stages: first a target among the items that active tasks
 * require, then a random level from the target's item set. PickItemFromChest drives both:
 * FindMostNeededItem compares the requirements with the board, PickSupportCategory rolls one of
 * the chest's categories, and PickUndiscoveredItemOfSet looks in that category for a level range
 * of the target's set. Where the second stage finds nothing to offer, the target itself is the
 * result. The steps share one list of log lines, which is cleared at the start of a pick and
 * reported at its end.
 */
namespace RibbonRoom;

/// <summary>Picks the items of the task support chest. They help with the most expensive missing item that active tasks require.</summary>
public class TaskSupportChestHandler : FeatureHandlerBase, ITaskSupportChestFiller
{
    private const int MaxLoggedTaskItems = 5;

    /// <summary>
    /// Becomes the target when the active tasks require no items at all.
    /// </summary>
    private static readonly ItemInfo DefaultNeededItem = new(ItemSetIDs.MakeUp, 1);

    private readonly BoardData _boardData;
    private readonly PlayerSave _playerSave;
    /// <summary>
    /// The helper methods append here as they run, so the order of their calls is the order of the
    /// report.
    /// </summary>
    private readonly List<string> _logLinesOfCurrentItemPick = [];
    private readonly List<string> _logLinesOfPickedItems = [];

    public TaskSupportChestHandler(PlayerSave playerSave, BoardData boardData) =>
        (ID, _playerSave, _boardData) = (FeatureIDs.TaskSupportChest, playerSave, boardData);

    public static TaskSupportChestHandler? Current => CurrentGame.Features?.GetHandler<TaskSupportChestHandler>();

    /// <summary>Log lines for testers, which explain how each item was picked.</summary>
    public IReadOnlyList<string> LogLinesOfPickedItems => _logLinesOfPickedItems;

    public override bool IsActive => true;

    public override void Initialize() => IsAvailable = true;

    public ItemInfo PickItemFromChest(TaskSupportChestBoardItem chest)
    {
        _logLinesOfCurrentItemPick.Clear();
        var target = FindMostNeededItem();
        var result = PickUndiscoveredItemOfSet(target, PickSupportCategory(chest.Config.Categories));
        _logLinesOfCurrentItemPick.Add($"Generated item: {result}");
        // The category's level range does not depend on the target, so the pick can lie above it.
        // With a target of level 4 and a range of 3 to 7, a picked level 6 is replaced by the
        // level 4 target.
        if (result.Level > target.Level)
        {
            result = target;
            _logLinesOfCurrentItemPick.Add($"Capped result to primary target level: {result}");
        }
        LogCurrentItemPick(result);
        return result;
    }

    private void LogCurrentItemPick(ItemInfo result)
    {
        var report = $"{string.Join('\n', _logLinesOfCurrentItemPick)}\nFinal Result: {result}\n{new string('=', 45)}\n";
        if (Installation.IsTester())
            _logLinesOfPickedItems.Add(report);
        LogManager.Log($"Task Support \n=== Task Support Chest Calculation Complete ===\n{report}");
    }

    /// <summary>
    /// Built anew from the board for each pick. Items in jelly, a bubble or a box do not count, and
    /// a set without any other item gets no entry. A set that the board data does not list has a
    /// level count of 0, so no merges are estimated for it.
    /// </summary>
    private Dictionary<int, ItemSetAvailability> GetAvailabilityByItemSetId() =>
        _playerSave
            .Positions.Select(position => position.Item)
            .OfType<ItemEntity>()
            .Where(item => !item.IsInJellyOrBubbleOrBox())
            .GroupBy(item => item.SetID, item => item.Level)
            .ToDictionary(set => set.Key, set => new ItemSetAvailability(_boardData.FindItems(set.Key)?.Count ?? 0, set));

    /// <summary>
    /// A requirement is missing if its level is neither on the board nor within the merge estimate.
    /// Four items of level 1 give an estimate of two of level 2 and one of level 3, so a required
    /// level 3 counts as available. Each requirement is checked by itself and uses nothing up, so
    /// one board item can satisfy several equal requirements.
    /// </summary>
    private ItemInfo FindMostNeededItem()
    {
        var levelsBySetId = GetAvailabilityByItemSetId();
        var requiredItems = _playerSave.BoardTask.GetTasksCountedTowardsLimit().SelectMany(task => task.GetRequiredItems()).ToList();
        var availableItems = requiredItems.FindAll(item => IsAvailable(item));
        var missingItems = requiredItems.FindAll(item => !IsAvailable(item));
        bool isNothingMissing = missingItems.Count == 0;
        // The tuple compares the gem cost first, then the level, then the set ID. Of items that
        // cost 20, 20 and 15 at levels 3, 5 and 9, the one of level 5 comes first.
        var targets = (isNothingMissing ? availableItems : missingItems)
            .OrderByDescending(item => (GetGemCostOfItemInBubble(item), item.Level, item.SetID))
            .ToList();
        _logLinesOfCurrentItemPick.AddRange(
            $"Initialized level availabilities for {levelsBySetId.Count} sets",
            $"Categorized items - Tickable: {availableItems.Count}, Non-tickable: {missingItems.Count}",
            $"Selected {targets.Count} target items (using {(isNothingMissing ? "tickable" : "non-tickable")} items)",
            GetLogTextOfNeededItems(targets),
            targets.Count > 0 ? $"Selected primary target: {targets[0]}" : "ERROR: No target items available, using fallback"
        );
        // The list is empty only if the tasks require nothing, because available items stand in
        // when none is missing.
        return targets.FirstOrDefault(DefaultNeededItem.ToCurrentVersionOfItem());

        // A set without an entry yields null, which is not equal to true, so its items count as
        // missing.
        bool IsAvailable(ItemInfo item) => levelsBySetId.GetValueOrDefault(item.SetID)?.IsItemLevelAvailable(item.Level) == true;
    }

    private string GetLogTextOfNeededItems(List<ItemInfo> neededItems)
    {
        var loggedTargets = neededItems.Take(MaxLoggedTaskItems).Select(item => $"  {item} - Cost: {GetGemCostOfItemInBubble(item)}\n");
        var omittedTargets = neededItems.Count > MaxLoggedTaskItems ? $"  ... and {neededItems.Count - MaxLoggedTaskItems} more items" : "";
        return $"Sorted items by bubble cost:\n{string.Concat(loggedTargets)}{omittedTargets}";
    }

    private int GetGemCostOfItemInBubble(ItemInfo item) => _boardData.GetBubbleConfig(item).ReqGemToSkip;

    private TaskSupportChestCategory? PickSupportCategory(List<TaskSupportChestCategory> categories)
    {
        float roll = Rng.NextFloat;
        var picked = FindCategoryForRandomNumber(categories, roll);
        _logLinesOfCurrentItemPick.Add($"Selected category with probability: {picked?.Probability ?? 0} (random: {roll:F3})");
        return picked;
    }

    /// <summary>
    /// Adds up the probabilities until the sum reaches the random number. With 0.2, 0.5 and 0.3, a
    /// roll of 0.6 passes 0.2 and stops at 0.7, the second category. If the sum stays below the
    /// roll, the answer is null, and the chest gives the needed item.
    /// </summary>
    private static TaskSupportChestCategory? FindCategoryForRandomNumber(List<TaskSupportChestCategory> categories, float randomNumber)
    {
        float probabilitySum = 0;
        foreach (var category in categories)
        {
            probabilitySum += category.Probability;
            if (randomNumber <= probabilitySum)
                return category;
        }
        return null;
    }

    /// <summary>
    /// Picks an undiscovered item from the set of the needed item, or the needed item itself if there is none. Higher levels are picked
    /// more often.
    /// </summary>
    private ItemInfo PickUndiscoveredItemOfSet(ItemInfo neededItem, TaskSupportChestCategory? category)
    {
        // The category's sets are matched by this ID written as text, while the discovery check
        // and the result keep the set ID of the needed item.
        int configuredSetId = ItemChainManager.GetSetIdBeforeArchiving(neededItem.SetID);
        var levelRange = category?.Sets.Find(set => set.SetID == $"{configuredSetId}");
        var discoveredItems = ItemCollectionHandler.Current;
        if (levelRange == null || discoveredItems == null)
            return neededItem;
        List<int> undiscoveredLevels = [];
        // Both ends of the range are included; a range whose minimum exceeds its maximum leaves
        // the list empty, which leads to the needed item.
        for (int level = levelRange.MinLevel; level <= levelRange.MaxLevel; level++)
            if (discoveredItems.IsUndiscovered(new(neededItem.SetID, level)))
                undiscoveredLevels.Add(level);
        return undiscoveredLevels.Count == 0 ? neededItem : new(neededItem.SetID, PickLevelByWeight(undiscoveredLevels));
    }

    /// <summary>
    /// A level is its own weight. Levels 2, 3 and 5 total 10, so rolls below 2 give level 2, those
    /// from 2 to below 5 give level 3, and those from 5 to below 10 give level 5. The list must not
    /// be empty, which the caller checks.
    /// </summary>
    private static int PickLevelByWeight(List<int> levels)
    {
        float totalWeight = levels.Sum(GetWeight);
        float roll = Rng.PickInRange(0f, totalWeight);
        float weightSum = 0;
        foreach (int level in levels)
        {
            weightSum += GetWeight(level);
            if (roll < weightSum)
                return level;
        }
        // Reached only by a roll that is not below the total weight.
        return levels[0];

        static int GetWeight(int level) => level;
    }
}

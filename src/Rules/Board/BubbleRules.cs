namespace RibbonRoom;

/// <summary>
/// Decides whether a bubble appears after a merge. It contains a second copy of the merged item. It appears at random, or if a task needs
/// this copy.
/// </summary>
/// <param name="positions">The positions of the board without the two merged items and without the new one.</param>
public sealed class BubbleRules(BoardData board, List<CustomerTask> tasks, List<BoardPositionEntity> positions)
{
    /// <summary>Removes a bubble with its item from a saved board. A small extra item may take its place.</summary>
    public static void DestroyBubbleAndItem(BoardPositionEntity position, BoardData board)
    {
        var extraItemData = CurrencyItemRules.Instance.FindItemLeftByDestroyedBubble(board);
        var extraItem = extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo().ToSavedItem(), "bubble");
        BoardPositionEntity.SetItems((position, extraItem == null ? null : ItemStartState.Initialize(extraItem, board)));
    }

    /// <summary>Returns null if no bubble appears.</summary>
    public ItemEntity? CreateBubbleAfterMerge(ItemEntity mergedItem, int playerLevel)
    {
        var (minMergedLevel, minGoalLevel) = board.GetMinItemLevelsForBubbleAfterMerge(mergedItem.ToItemInfo(), out var bubbleConfig);
        var canAppearInBubble = minMergedLevel != -1;
        if (!canAppearInBubble || playerLevel < board.MinimumBubbleGameplayLevel)
            return null;
        var reason = FindReasonToCreateBubble(mergedItem, minMergedLevel, minGoalLevel, bubbleConfig);
        return reason == null ? null : ItemEntityFactory.CreateBubbledItem(mergedItem.ToItemInfo(), reason, board.BubblesConfig);
    }

    private string? FindReasonToCreateBubble(
        ItemEntity mergedItem,
        int minMergedLevel,
        int minGoalLevel,
        BubblesConfig.BubbleItemConfig? bubbleConfig
    )
    {
        var canBeMadeForTask = mergedItem.Level >= minMergedLevel;
        if (canBeMadeForTask)
        {
            var ownedItems = GetMergeableItemsOfSet(mergedItem.SetID);
            if (HasBubbleUsefulForTask(mergedItem, ownedItems, minGoalLevel))
                return null;
            if (WouldBubbleMakeAnyTaskCompletable(mergedItem, ownedItems, minGoalLevel))
                return "task";
        }
        return ShouldCreateRandomBubble(bubbleConfig) ? "random" : null;
    }

    /// <summary>Only called if no task needs the item in the bubble.</summary>
    private bool ShouldCreateRandomBubble(BubblesConfig.BubbleItemConfig? bubbleConfig)
    {
        var config = board.BubblesConfig;
        if (!config.ProbabilityLogicActive || GetItemsOnBoard().Count(item => item.IsBubbled) >= config.MaxActiveBubbleCount)
            return false;
        return bubbleConfig is { BubbleChance: > 0 } && bubbleConfig.BubbleChance >= Rng.NextFloat;
    }

    /// <summary>
    /// Returns true if the player already has a bubble with an item of the same set, and a task requires a higher level of that set.
    /// </summary>
    private bool HasBubbleUsefulForTask(ItemEntity mergedItem, List<ItemEntity> ownedItems, int minGoalLevel) =>
        ownedItems.Exists(item => item.IsBubbled)
        && tasks.Exists(task => task.GetRequiredItems().Any(goal => DoesTaskNeedHigherItemLevel(goal, mergedItem, minGoalLevel)));

    /// <summary>Returns true if a second copy of the merged item is all that the player still lacks to merge an item for a task.</summary>
    private bool WouldBubbleMakeAnyTaskCompletable(ItemEntity mergedItem, List<ItemEntity> ownedItems, int minGoalLevel) =>
        tasks.Exists(task =>
            WouldCopyOfMergedItemReachAnyGoalOfTask(task, mergedItem, ownedItems, minGoalLevel) && !task.CanBeCompleted(positions)
        );

    private static bool WouldCopyOfMergedItemReachAnyGoalOfTask(
        CustomerTask task,
        ItemEntity mergedItem,
        List<ItemEntity> ownedItems,
        int minGoalLevel
    ) =>
        task.GetRequiredItems()
            .Any(goal =>
                DoesTaskNeedHigherItemLevel(goal, mergedItem, minGoalLevel)
                && WouldCopyOfMergedItemReachGoalLevel(goal.Level, mergedItem.Level, ownedItems)
            );

    private IEnumerable<ItemEntity> GetItemsOnBoard() =>
        positions.Where(position => !position.Cell.IsLocked).Select(position => position.Item).OfType<ItemEntity>();

    private List<ItemEntity> GetMergeableItemsOfSet(int itemSetId) =>
        [.. GetItemsOnBoard().Where(item => item.SetID == itemSetId && item.IsMovable() && !IsSpawnerOrCurrencyItem(item))];

    private bool IsSpawnerOrCurrencyItem(ItemEntity item) =>
        board.GetItemData(item.SetID, item.Level)
            is RechargingSpawnerBoardItem
                or ChestBoardItem
                or PerishableSpawnerBoardItem
                or CollectableBoardItem;

    private static bool DoesTaskNeedHigherItemLevel(ItemInfo goal, ItemEntity mergedItem, int minGoalLevel) =>
        goal.SetID == mergedItem.SetID && goal.Level > mergedItem.Level && goal.Level >= minGoalLevel;

    private static bool WouldCopyOfMergedItemReachGoalLevel(int goalLevel, int mergedLevel, List<ItemEntity> ownedItems)
    {
        var mergedPoints = MergeRules.CountLevelOneItems(mergedLevel);
        var ownedPoints = ownedItems.Where(item => item.Level <= goalLevel).Sum(item => MergeRules.CountLevelOneItems(item.Level));
        var missingPoints = MergeRules.CountLevelOneItems(goalLevel) - mergedPoints - ownedPoints;
        return missingPoints > 0 && missingPoints <= mergedPoints;
    }
}

namespace RibbonRoom;

// Creates and destroys bubbles. A bubble may appear after a merge and contains a second copy of the merged item. It appears at random, or
// if a task needs this copy.
public partial class BoardController
{
    private const float AdDelayAfterBubblePopSeconds = 0.6f;

    public ItemEntity? TryCreateBubbleBesideMerge(ItemEntity mergedItem, Coordinate mergeCell)
    {
        var (minMergedLevel, minGoalLevel) = BoardData.GetMinItemLevelsForBubbleAfterMerge(mergedItem, out var bubbleConfig);
        var canAppearInBubble = minMergedLevel != -1;
        if (!canAppearInBubble || User.Level < BoardData.MinimumBubbleGameplayLevel)
            return null;
        if (FindNearestOtherFreeCell(mergeCell) is not { } cell)
            return null;

        var reason = FindReasonToCreateBubble(mergedItem, minMergedLevel, minGoalLevel, bubbleConfig);
        if (reason == null)
            return null;
        var bubble = ItemEntityFactory.CreateBubbledItem(mergedItem.ToItemInfo(), reason, cell);
        ReportCreatedBubble(bubble, reason, bubbleConfig?.ReqGemToSkip ?? -1);
        return bubble;
    }

    private void ReportCreatedBubble(ItemEntity bubble, string reason, int gemPrice) =>
        EventBus<AnalyticsEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Reason: reason,
                InitialLifetimeSeconds: Balance.BubblesConfigOfShownBoard.BubbleTimeSeconds,
                RemainingLifetimeSeconds: 0,
                InitialGemPrice: gemPrice,
                CurrentGemPrice: 0
            )
        );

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
        var config = Balance.BubblesConfigOfShownBoard;
        if (!config.ProbabilityLogicActive || Items.Count(item => item.Entity.IsBubbled) >= config.MaxActiveBubbleCount)
            return false;
        if (bubbleConfig is not { BubbleChance: > 0 })
            return false;
        return bubbleConfig.BubbleChance >= Rng.NextFloat;
    }

    /// <summary>A small extra item may appear in the same cell.</summary>
    public void DestroyBubbleAndItem(ItemController bubble, bool isPoppedByPlayer = false)
    {
        if (!bubble.IsOnBoard)
            return;
        var position = bubble.GetBoardPosition();
        var interactionStatus = bubble.PointerInput.CurrentInteractionStatus;
        RemoveItemAt(position.Coordinate);
        PlayBubbleBurstEffect(position.Cell);
        if (isPoppedByPlayer)
            CountPoppedBubbleAndShowAdIfDue();
        TryAddItemLeftByBubble(position.Coordinate, interactionStatus);
        EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }

    private void TryAddItemLeftByBubble(Coordinate coordinate, ItemPointerInput.InteractionStatus interactionStatus)
    {
        var data = CurrencyItemRules.Instance.FindItemLeftByDestroyedBubble(BoardData);
        if (data == null)
            return;
        var entity = ItemEntityFactory.Create(data.ToItemInfo().ToSavedItem(), "bubble", coordinate);
        var extraItem = AddItem(entity, ItemOrigin.FromBubble);
        if (extraItem == null)
            return;
        SavePlayerData();
        extraItem.PointerInput.SetInteractionStatus(interactionStatus);
    }

    public static void PlayBubbleBurstEffect(CellController cell) => VisualEffects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>After a certain number of popped bubbles, an ad is shown after each further one, up to a limit for the session.</summary>
    private void CountPoppedBubbleAndShowAdIfDue()
    {
        CurrentGame.ProgramSession.PoppedBubbleCount++;
        if (!IsAdDueAfterPoppedBubble())
            return;
        Tween.CallAfter(
            AdDelayAfterBubblePopSeconds,
            () => AdController.Instance?.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.BubblePopped),
            Node
        );
    }

    private bool IsAdDueAfterPoppedBubble()
    {
        var counts = CurrentGame.ProgramSession;
        var config = Balance.BubblesConfigOfShownBoard;
        if (counts.PoppedBubbleCount < config.MinBubblePinCountForAd || User.Level < config.BubblePinMinLevel)
            return false;
        return counts.ShownInterstitialCount < config.SessionBubblePinAdLimit;
    }

    /// <summary>
    /// Returns true if the player already has a bubble with an item of the same set, and a task requires a higher level of that set.
    /// </summary>
    private bool HasBubbleUsefulForTask(ItemEntity mergedItem, List<ItemEntity> ownedItems, int minGoalLevel) =>
        ownedItems.Exists(item => item.IsBubbled)
        && SavedTasks.ActiveTasks.Exists(task =>
            task.GetRequiredItems().Any(goal => DoesTaskNeedHigherItemLevel(goal, mergedItem, minGoalLevel))
        );

    /// <summary>Returns true if a second copy of the merged item is all that the player still lacks to merge an item for a task.</summary>
    private bool WouldBubbleMakeAnyTaskCompletable(ItemEntity mergedItem, List<ItemEntity> ownedItems, int minGoalLevel) =>
        SavedTasks.ActiveTasks.Exists(task =>
            WouldCopyOfMergedItemReachAnyGoalOfTask(task, mergedItem, ownedItems, minGoalLevel) && !IsTaskCompletable(task)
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

    public bool IsTaskCompletable(CustomerTask task) =>
        EventEntity != null ? task.CanBeCompleted(EventEntity) : task.CanBeCompleted(PlayerSave);

    private List<ItemEntity> GetMergeableItemsOfSet(int itemSetId) =>
        [
            .. Items
                .Where(item => item.Entity.SetID == itemSetId && item.Entity.IsMovable() && !item.IsSpawnerOrCurrencyItem())
                .Select(item => item.Entity),
        ];

    private static bool DoesTaskNeedHigherItemLevel(ItemInfo goal, ItemEntity mergedItem, int minGoalLevel) =>
        goal.SetID == mergedItem.SetID && goal.Level > mergedItem.Level && goal.Level >= minGoalLevel;

    private static bool WouldCopyOfMergedItemReachGoalLevel(int goalLevel, int mergedLevel, List<ItemEntity> ownedItems)
    {
        var mergedPoints = GetRequiredLevelOneItemCount(mergedLevel);
        var ownedPoints = ownedItems.Where(item => item.Level <= goalLevel).Sum(item => GetRequiredLevelOneItemCount(item.Level));
        var missingPoints = GetRequiredLevelOneItemCount(goalLevel) - mergedPoints - ownedPoints;
        return missingPoints > 0 && missingPoints <= mergedPoints;
    }
}

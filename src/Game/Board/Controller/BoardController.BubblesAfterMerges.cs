namespace RibbonRoom;

// Creates and destroys bubbles. A bubble may appear after a merge and contains a second copy of the merged item. It appears at random, or
// if a task needs this copy.
public partial class BoardController
{
    private const float AdDelayAfterBubblePopSeconds = 0.6f;

    /// <param name="usedItems">The two items from which the merged item was made. They no longer count.</param>
    public ItemEntity? TryCreateBubbleBesideMerge(ItemEntity mergedItem, ItemController[] usedItems)
    {
        var (minMergedLevel, minGoalLevel) = BoardData.GetMinItemLevelsForBubbleAfterMerge(mergedItem, out var bubbleConfig);
        var canAppearInBubble = minMergedLevel != -1;
        if (!canAppearInBubble || User.Level < BoardData.MinimumBubbleGameplayLevel)
            return null;
        var otherItems = Items.Except(usedItems).ToList();
        var reason = FindReasonToCreateBubble(mergedItem, otherItems, minMergedLevel, minGoalLevel, bubbleConfig);
        return reason == null ? null : ItemEntityFactory.CreateBubbledItem(mergedItem.ToItemInfo(), reason);
    }

    private void ReportCreatedBubble(ItemEntity bubble) =>
        EventBus<AnalyticsEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Reason: bubble.BubbleSpawnTrigger!,
                InitialLifetimeSeconds: Balance.BubblesConfigOfShownBoard.BubbleTimeSeconds,
                RemainingLifetimeSeconds: 0,
                InitialGemPrice: BoardData.GetBubbleConfig(bubble.ToItemInfo())?.ReqGemToSkip ?? -1,
                CurrentGemPrice: 0
            )
        );

    private string? FindReasonToCreateBubble(
        ItemEntity mergedItem,
        List<ItemController> otherItems,
        int minMergedLevel,
        int minGoalLevel,
        BubblesConfig.BubbleItemConfig? bubbleConfig
    )
    {
        var canBeMadeForTask = mergedItem.Level >= minMergedLevel;
        if (canBeMadeForTask)
        {
            var ownedItems = GetMergeableItemsOfSet(otherItems, mergedItem.SetID);
            if (HasBubbleUsefulForTask(mergedItem, ownedItems, minGoalLevel))
                return null;
            if (WouldBubbleMakeAnyTaskCompletable(mergedItem, ownedItems, minGoalLevel))
                return "task";
        }
        return ShouldCreateRandomBubble(bubbleConfig, otherItems.Count(item => item.Entity.IsBubbled)) ? "random" : null;
    }

    /// <summary>Only called if no task needs the item in the bubble.</summary>
    private static bool ShouldCreateRandomBubble(BubblesConfig.BubbleItemConfig? bubbleConfig, int bubbleCount)
    {
        var config = Balance.BubblesConfigOfShownBoard;
        if (!config.ProbabilityLogicActive || bubbleCount >= config.MaxActiveBubbleCount)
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
        var extraItemData = CurrencyItemRules.Instance.FindItemLeftByDestroyedBubble(BoardData);
        var extraEntity = extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo().ToSavedItem(), "bubble");
        BoardPositionEntity.SetItems((position.SavedPosition, extraEntity));

        RemoveItemView(position);
        FollowUp.Run(() => PlayBubbleBurstEffect(position.Cell));
        if (isPoppedByPlayer)
            FollowUp.Run(CountPoppedBubbleAndShowAdIfDue);
        if (extraEntity != null)
            ShowSavedItem(position, ItemOrigin.FromBubble)?.PointerInput.SetInteractionStatus(interactionStatus);
        EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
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

    private static List<ItemEntity> GetMergeableItemsOfSet(List<ItemController> items, int itemSetId) =>
        [
            .. items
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

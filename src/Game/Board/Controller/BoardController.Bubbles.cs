namespace RibbonRoom;

// Bubbles with a copy of a merged item. They are created at random, or if one more copy of the item would complete a task.
public partial class BoardController
{
    /// <summary>The delay before an ad opens, so that the player can see the bubble burst.</summary>
    private const float AdDelayAfterBubbleSeconds = 0.6f;

    public ItemEntity? TryCreateBubble(ItemEntity itemEntity, Coordinate sourceCoordinate)
    {
        var (minLevel, minTaskLevel) = BoardData.GetBubbleConditions(itemEntity, out var bubbleConfig);
        var canSetHaveBubbles = minLevel != -1;
        if (!canSetHaveBubbles || User.Level < BoardData.MinimumBubbleGameplayLevel)
            return null;
        if (FindFreeCellNear(sourceCoordinate) is not { } cell)
            return null;

        var reason = FindBubbleReason(itemEntity, minLevel, minTaskLevel, bubbleConfig);
        if (reason == null)
            return null;
        var bubble = ItemEntityFactory.CreateBubbledItem(itemEntity.ToItemInfo(), reason, cell);
        EventBus<ReportEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Reason: reason,
                InitialSeconds: Balance.BalanceBubbleConfig.BubbleTimeSeconds,
                RemainingSeconds: 0,
                InitialGemPrice: bubbleConfig?.ReqGemToSkip ?? -1,
                CurrentGemPrice: 0
            )
        );
        return bubble;
    }

    private string? FindBubbleReason(
        ItemEntity merged,
        int minLevel,
        int minTaskLevel,
        BalanceBubbleConfigModel.BalanceBubbleItemModel? bubbleConfig
    )
    {
        var canBeMadeForTask = merged.Level >= minLevel;
        if (canBeMadeForTask)
        {
            var ownedItems = GetMergeableItemsOfSet(merged.SetID);
            if (HasBubbleForTask(merged, ownedItems, minTaskLevel))
                return null;
            if (WouldBubbleCompleteTask(merged, ownedItems, minTaskLevel))
                return "task";
        }
        return ShouldCreateRandomBubble(bubbleConfig) ? "random" : null;
    }

    /// <summary>Decides at random whether a merge leaves a bubble that no task needs.</summary>
    private bool ShouldCreateRandomBubble(BalanceBubbleConfigModel.BalanceBubbleItemModel? bubbleConfig)
    {
        var config = Balance.BalanceBubbleConfig;
        if (!config.ProbabilityLogicActive || Items.Count(item => item.Entity.IsBubbled) >= config.MaxActiveBubbleCount)
            return false;
        if (bubbleConfig is not { BubbleChance: > 0 })
            return false;
        return bubbleConfig.BubbleChance >= Rng.NextFloat;
    }

    /// <summary>Destroys the bubble together with its item. A small extra item may take its place.</summary>
    /// <param name="isPoppedByPlayer">True if the player popped the bubble.</param>
    public void DestroyBubbleAndItem(ItemController bubble, bool isPoppedByPlayer = false)
    {
        if (!bubble.IsOnBoard)
            return;
        var position = bubble.GetBoardPosition();
        var interactionStatus = bubble.DraggableItem.CurrentInteractionStatus;
        DestroyItemAt(position.Coordinate);
        PlayBubbleBurst(position.Cell);
        if (isPoppedByPlayer)
            CountPoppedBubbleForAd();
        var extraItemData = CollectableManager.Instance.FindExtraItemForBubble(BoardData);
        if (extraItemData != null)
        {
            var extraEntity = ItemEntityFactory.Create(extraItemData.ToItemInfo().ToSavedItemInfo(), "bubble", position.Coordinate);
            var extraItem = AddItem(extraEntity, ItemOrigin.FromBubble);
            if (extraItem != null)
            {
                Save();
                extraItem.DraggableItem.SetInteractionStatus(interactionStatus);
            }
        }
        EventBusRaiser.RaiseBoardItemsChanged(updatesTasks: true);
    }

    public static void PlayBubbleBurst(CellController cell) => VisualEffects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>Shows an ad after the player has popped a certain number of bubbles.</summary>
    private void CountPoppedBubbleForAd()
    {
        var counts = CurrentGame.Session;
        var config = Balance.BalanceBubbleConfig;
        counts.BubblePinUseCount++;
        if (counts.BubblePinUseCount < config.MinBubblePinCountForAd || User.Level < config.BubblePinMinLevel)
            return;
        if (counts.BubblePinInterstitialCount >= config.SessionBubblePinAdLimit)
            return;
        Tween.CallAfter(
            AdDelayAfterBubbleSeconds,
            () => AdController.Instance?.TryShowInterstitial(ReportEvents.ReasonPrefix.BubblePin),
            Node
        );
    }

    /// <summary>
    /// Returns true if the board already has a bubble with an item of the same set, and a task requires a higher level of that set.
    /// </summary>
    private bool HasBubbleForTask(ItemEntity merged, List<ItemEntity> ownedItems, int minTaskLevel) =>
        ownedItems.Exists(item => item.IsBubbled)
        && BoardTask.ActiveTasks.Exists(task => task.GetRequiredItems().Any(goal => IsHigherLevelGoal(goal, merged, minTaskLevel)));

    /// <summary>Returns true if a second copy of the merged item is the last item that a task needs.</summary>
    private bool WouldBubbleCompleteTask(ItemEntity merged, List<ItemEntity> ownedItems, int minTaskLevel)
    {
        foreach (var task in BoardTask.ActiveTasks)
        {
            var isOneCopyMissing = task.GetRequiredItems()
                .Any(goal => IsHigherLevelGoal(goal, merged, minTaskLevel) && IsOneCopyMissing(goal.Level, merged.Level, ownedItems));
            if (!isOneCopyMissing)
                continue;
            var canBeCompleted = EventEntity != null ? task.CanBeCompleted(EventEntity) : task.CanBeCompleted(BoardEntity);
            if (!canBeCompleted)
                return true;
        }
        return false;
    }

    private List<ItemEntity> GetMergeableItemsOfSet(int setID) =>
        [
            .. Items
                .Where(item => item.Entity.SetID == setID && item.Entity.IsMovable() && !item.IsSpawnerOrCollectable())
                .Select(item => item.Entity),
        ];

    private static bool IsHigherLevelGoal(ItemInfo goal, ItemEntity merged, int minTaskLevel) =>
        goal.SetID == merged.SetID && goal.Level > merged.Level && goal.Level >= minTaskLevel;

    private static bool IsOneCopyMissing(int goalLevel, int mergedLevel, List<ItemEntity> ownedItems)
    {
        var mergedPoints = GetMergePoints(mergedLevel);
        var ownedPoints = ownedItems.Where(item => item.Level <= goalLevel).Sum(item => GetMergePoints(item.Level));
        var missingPoints = GetMergePoints(goalLevel) - mergedPoints - ownedPoints;
        return missingPoints > 0 && missingPoints <= mergedPoints;
    }
}

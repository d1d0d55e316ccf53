namespace RibbonRoom;

// A merge may leave a copy of its result in a bubble: by chance, or because one more would finish a task.
public partial class BoardController
{
    /// <summary>How long the burst is left to the eye before an ad may cover it.</summary>
    private const float AdDelayAfterBubbleSeconds = 0.6f;

    public ItemEntity? TryCreateBubble(ItemEntity itemEntity, Coordinate sourceCoordinate)
    {
        var (minLevel, minTaskLevel) = BoardData.GetBubbleConditions(itemEntity, out var entry);
        if (minLevel == -1 || User.Level < BoardData.MinimumBubbleGameplayLevel || FindFreeCellNear(sourceCoordinate) is not { } cell)
            return null;

        var forTask = false;
        if (itemEntity.Level >= minLevel && HasBubbleForActiveTask(itemEntity, minTaskLevel, ref forTask))
            return null;
        var config = Balance.BalanceBubbleConfig;
        if (!forTask)
        {
            if (!config.ProbabilityLogicActive || Items.Count(item => item.Entity.IsBubbled) >= config.MaxActiveBubbleCount)
                return null;
            if (entry is not { BubbleChance: > 0 } || entry.BubbleChance < Rng.NextFloat)
                return null;
        }

        var trigger = forTask ? "task" : "random";
        var bubble = ItemEntityFactory.CreateInBubble(itemEntity.ToItemInfo(), trigger, cell);
        EventBus<ReportEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Reason: trigger,
                InitialSeconds: config.BubbleTimeSeconds,
                RemainingSeconds: 0,
                InitialGemPrice: entry?.ReqGemToSkip ?? -1,
                CurrentGemPrice: 0
            )
        );
        return bubble;
    }

    /// <summary>The item is gone with its bubble, and may leave a little something.</summary>
    /// <param name="isPoppedByPlayer">The player popped it herself.</param>
    public void DestroyBubbleWithItem(ItemController bubble, bool isPoppedByPlayer = false)
    {
        if (!bubble.IsOnBoard)
            return;
        var position = bubble.GetPosition();
        var interaction = bubble.DraggableItem.CurrentInteractionStatus;
        DestroyItemAt(position.Coordinate);
        PlayBubbleBurst(position.Cell);
        if (isPoppedByPlayer)
            CountPoppedBubbleForAd();
        if (
            CollectableManager.Instance.GetExtraItemOnBubble(BoardData) is { } leftover
            && AddItem(
                ItemEntityFactory.Create(leftover.ToItemInfo().ToSavedItemInfo(), "bubble", position.Coordinate),
                ItemOrigin.FromBubble
            )
                is { } item
        )
        {
            Save();
            item.DraggableItem.SetInteractionStatus(interaction);
        }
        EventBusRaiser.RaiseBoardItemsChanged(updatesTasks: true);
    }

    public static void PlayBubbleBurst(CellController cell) => Effects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>Popping them by hand now and then brings an ad.</summary>
    private void CountPoppedBubbleForAd()
    {
        var (counts, config) = (CurrentGame.Session, Balance.BalanceBubbleConfig);
        if (++counts.BubblePinUseCount < config.MinBubblePinCountForAd || User.Level < config.BubblePinMinLevel)
            return;
        if (counts.BubblePinInterstitialCount < config.SessionBubblePinAdLimit)
            Tween.CallAfter(
                AdDelayAfterBubbleSeconds,
                () => AdController.Instance?.TryShowInterstitial(ReportEvents.ReasonPrefix.BubblePin),
                Node
            );
    }

    /// <summary>True when a bubble of this set already serves a task; sets <paramref name="isBubbleNeeded"/> when a new one would.</summary>
    private bool HasBubbleForActiveTask(ItemEntity merged, int minTaskLevel, ref bool isBubbleNeeded)
    {
        var kin = Items
            .Where(item => item.Entity.SetID == merged.SetID && item.Entity.IsMovable() && !item.IsSpawnerOrCollectable())
            .Select(item => item.Entity)
            .ToList();
        var value = GetMergePoints(merged.Level);
        foreach (var task in BoardTask.ActiveTasks)
        foreach (var goal in task.GetRequiredItems())
        {
            if (goal.SetID != merged.SetID || goal.Level <= merged.Level || goal.Level < minTaskLevel)
                continue;
            if (kin.Exists(item => item.IsBubbled))
                return true;
            var missing =
                GetMergePoints(goal.Level) - value - kin.Where(item => item.Level <= goal.Level).Sum(item => GetMergePoints(item.Level));
            if (missing <= 0 || missing > value)
                continue;
            isBubbleNeeded |= !(EventEntity != null ? task.CanBeCompleted(EventEntity) : task.CanBeCompleted(BoardEntity));
            break;
        }
        return false;
    }
}

namespace RibbonRoom;

// A merge may leave a copy of its result in a bubble: by chance, or because one more would finish a task.
public partial class BoardController
{
    /// <summary>How long the burst is left to the eye before an ad may cover it.</summary>
    private const float BurstSeconds = 0.6f;

    public ItemEntity? TryMakeBubble(ItemEntity itemEntity, Coordinate sourceBoardIndex)
    {
        var (minLevel, minTaskLevel) = BoardData.GetItemBubbleData(itemEntity, out var entry);
        if (minLevel == -1 || User.Level < BoardData.MinimumBubbleGameplayLevel || FreeCellBeside(sourceBoardIndex) is not { } cell)
            return null;

        var forTask = false;
        if (itemEntity.Level >= minLevel && CheckActiveTasksForExistingBubble(itemEntity, minTaskLevel, ref forTask))
            return null;
        var config = Balance.BalanceBubbleConfig;
        if (!forTask)
        {
            if (!config.ProbabilityLogicActive || Items.Count(item => item.Entity.IsBubbled) >= config.MaxActiveBubbleCount)
                return null;
            if (entry is not { BubbleChance: > 0 } || entry.BubbleChance < Rng.Value)
                return null;
        }

        var trigger = forTask ? "task" : "random";
        var bubble = ItemEntityFactory.MakeBubble(itemEntity.ToItemInfo(), trigger, cell);
        EventBus<ReportEvent.BubbleItemSpawn>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Trigger: trigger,
                InitialTime: config.BubbleTimeSeconds,
                RemainingTime: 0,
                SpawnGemCost: entry?.ReqGemToSkip ?? -1,
                PopGemCost: 0
            )
        );
        return bubble;
    }

    /// <summary>The item is gone with its bubble, and may leave a little something.</summary>
    /// <param name="byHand">The player popped it herself.</param>
    public void EndBubble(ItemController bubble, bool byHand = false)
    {
        if (!bubble.IsOnBoard)
            return;
        var position = bubble.GetPosition();
        var interaction = bubble.Movable.GetInteractionStatus;
        DestroyItemAt(position.Index);
        CreateBubbleBurst(position.Cell);
        if (byHand)
            CountPoppedBubble();
        if (
            CollectableManager.Instance.GetExtraItemOnBubble(BoardData) is { } leftover
            && Bring(ItemEntityFactory.Make(leftover.ToItemInfo().AsHeld(), "bubble", position.Index), ItemOrigin.FromBubble) is { } item
        )
        {
            Save();
            item.Movable.SetInteractionStatus(interaction);
        }
        EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);
    }

    public static void CreateBubbleBurst(CellController cell) => Effects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>Popping them by hand now and then brings an ad.</summary>
    private void CountPoppedBubble()
    {
        var (counts, config) = (CurrentGame.Session, Balance.BalanceBubbleConfig);
        if (++counts.BubblePinUseCount < config.MinBubblePinCountForAd || User.Level < config.BubblePinMinLevel)
            return;
        if (counts.BubblePinInterstitialCount < config.SessionBubblePinAdLimit)
            Tween.After(BurstSeconds, () => AdController.Instance?.ShowInterstitial(ReportEvent.TriggerPrefix.BubblePin), Node);
    }

    /// <summary>True when a bubble of this set already serves a task; sets <paramref name="setBubble"/> when a new one would.</summary>
    private bool CheckActiveTasksForExistingBubble(ItemEntity merged, int minTaskLevel, ref bool setBubble)
    {
        var kin = Items
            .Where(item => item.Entity.SetID == merged.SetID && item.Entity.IsMovable() && !item.IsItemSpawnerOrCollectable())
            .Select(item => item.Entity)
            .ToList();
        var value = MergeValue(merged.Level);
        foreach (var task in BoardTask.ActiveTasks)
        foreach (var goal in task.GetTakenItems())
        {
            if (goal.SetID != merged.SetID || goal.Level <= merged.Level || goal.Level < minTaskLevel)
                continue;
            if (kin.Exists(item => item.IsBubbled))
                return true;
            var missing = MergeValue(goal.Level) - value - kin.Where(item => item.Level <= goal.Level).Sum(item => MergeValue(item.Level));
            if (missing <= 0 || missing > value)
                continue;
            setBubble |= !(EventEntity != null ? task.ReadyToDone(EventEntity) : task.ReadyToDone(BoardEntity));
            break;
        }
        return false;
    }
}

namespace RibbonRoom;

/// <summary>
/// The saved state that an item needs on a board: its capacity, its timers and the goal of a machine. It must be initialized whenever an
/// item comes onto the board, and when the board is loaded.
/// </summary>
public static class ItemStartState
{
    /// <summary>
    /// Fills a new item. Any other item keeps its state, and continues to charge. If the item's config is broken, the error is logged, and
    /// the game shows only the picture of the item.
    /// </summary>
    /// <param name="defaultRechargeStartMs">
    /// The time from which a spawner recharges if it is not new and lacks the time of its next recharge. By default the current time.
    /// </param>
    /// <returns>The same item.</returns>
    public static ItemEntity Initialize(ItemEntity item, BoardData board, long? defaultRechargeStartMs = null)
    {
        Log.RunAndLogErrors(() => InitializeForItemType(item, board, defaultRechargeStartMs ?? DateUtils.GetCurrentUnixMilliseconds()));

        // Until the player has learned to pop bubbles, a bubble gets its full time again whenever the board is loaded.
        if (item.IsBubbled && IsTutorialStepPending(TutorialStepId.PopBubble))
            new BubbleCountdown(item).Restart(board.BubblesConfig.BubbleTimeSeconds);
        return item;
    }

    private static void InitializeForItemType(ItemEntity item, BoardData board, long defaultRechargeStartMs)
    {
        switch (board.GetItemData(item.ToItemInfo()))
        {
            case RechargingSpawnerBoardItem spawner:
                new SpawnerCharge(spawner, item).Initialize(defaultRechargeStartMs);
                break;
            case ChestBoardItem chest:
                new ChestLock(chest, item).Initialize();
                break;
            case PerishableSpawnerBoardItem box:
                FillIfEmpty(item, box.Config.Capacity);
                item.Contents ??= box.Config.GetItemsInFixedOrder();
                break;
            case TaskSupportChestBoardItem chest:
                FillIfEmpty(item, chest.Config.Capacity);
                break;
            case MachineBoardItem machine:
                var startsWithFirstGoal = IsTutorialStepPending(TutorialStepId.UseSewingMachine);
                item.CurrentTaskIndex = machine.Config.GetValidGoalNumber(item.CurrentTaskIndex, startsWithFirstGoal);
                break;
        }
    }

    private static void FillIfEmpty(ItemEntity item, int capacity)
    {
        if (item.CurrentCapacity == 0)
            item.CurrentCapacity = capacity;
    }

    private static bool IsTutorialStepPending(TutorialStepId step) => CurrentGame.View?.IsTutorialStepPending(step) == true;
}

namespace RibbonRoom;

/// <summary>What accepting and finishing a story chapter do to the player's record.</summary>
internal static class SpecialTaskProgress
{
    private const string ReportReason = "special_task";

    /// <summary>The task and its spawner are saved together: a player who quits in between must still be able to finish.</summary>
    public static BoardTaskItem AcceptTask(SpecialTaskData specialTask, BoardEntity board, BoardData boardData)
    {
        var task = new BoardTaskItem(specialTask);
        board.BoardTask.ActiveTasks.Add(task);
        board.BoardTask.SpecialTaskEntity = new() { ActiveTaskID = specialTask.ID, PromisedReward = specialTask.Reward };
        EventBus<ReportEvents.SpecialTaskAccepted>.Raise(new(specialTask));
        TaskServices.MarkGoalsAsSeen(task);
        // The first chapter's spawner is merged from level-up rewards.
        if (specialTask.ID > 1)
            GrantSpawner(specialTask, board, boardData);
        EventBusRaiser.SaveBoard();
        return task;
    }

    private static void GrantSpawner(SpecialTaskData specialTask, BoardEntity board, BoardData boardData)
    {
        var spawner = boardData.GetBoardItemSet(specialTask.SpawnerSet)?.Items.Find(item => item is BoardItemTapSpawner);
        if (spawner == null)
            return;
        board.User.AddWonItem(spawner.SetID, spawner.Level, ReportReason, isExactSet: true);
        EventBusRaiser.RaiseUpdateRewardsArea();
    }

    /// <returns>What it has paid, for the chest that the player opens later.</returns>
    public static GrantedRewards CompleteTask(SpecialTaskData specialTask, BoardEntity board)
    {
        var story = board.BoardTask.SpecialTaskEntity ??= new();
        var reward = specialTask.Reward;
        story.ActiveTaskID++;
        story.PromisedReward = null;
        MasterController.Instance?.LetterBoxSupply.SetActiveSpecialTask(story.ActiveTaskID);
        board.BoardTask.RemoveTask(BoardTaskType.Special);
        var paid = reward.GrantReward(ReportReason);
        EventBus<ReportEvents.SpecialTaskCompleted>.Raise(new(specialTask, reward));
        EventBusRaiser.SaveBoard();
        return paid;
    }

    /// <summary>Nothing of a chapter outlives it, wherever it lies.</summary>
    public static void RemoveItemsOfTask(SpecialTaskData specialTask, BoardEntity board)
    {
        int[] sets = [specialTask.ItemSet, specialTask.SpawnerSet];
        board.Inventory.InventoryItems.RemoveAll(item => sets.Contains(item.SetID));
        board.User.ActiveRewards.RemoveAll(reward => sets.Contains(reward.SetID));
        foreach (var position in board.Positions)
        {
            bool isLockedForSet = sets.Contains(position.Cell.LockedItemSetID);
            if (position.Item != null && sets.Contains(position.Item.SetID))
                position.Clear();
            if (isLockedForSet)
                position.Cell = new CellEntity(position.Cell.BoardIndex);
        }
        EventBusRaiser.SaveAndRaiseInventoryUpdated();
        EventBusRaiser.RaiseUpdateRewardsArea();
    }
}

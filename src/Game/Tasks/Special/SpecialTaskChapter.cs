namespace RibbonRoom;

/// <summary>What accepting and finishing a story chapter do to the player's record.</summary>
internal static class SpecialTaskChapter
{
    private const string Trigger = "special_task";

    /// <summary>The task and its spawner are saved together: a player who quits in between must still be able to finish.</summary>
    public static BoardTaskItem Accept(SpecialTaskData chapter, BoardEntity board, BoardData boardData)
    {
        var task = new BoardTaskItem(chapter);
        board.BoardTask.ActiveTasks.Add(task);
        board.BoardTask.SpecialTaskEntity = new() { ActiveTaskID = chapter.ID, PromisedReward = chapter.Reward };
        EventBus<ReportEvent.SpecialTaskAccepted>.Raise(new(chapter));
        TaskServices.MarkGoalsSeen(task);
        // The first chapter's spawner is merged from level-up rewards.
        if (
            chapter.ID > 1
            && boardData.GetBoardItemSet(chapter.SpawnerSet)?.Items.Find(item => item is BoardItemDefaultSpawner) is { } spawner
        )
        {
            board.User.Win(spawner.SetID, spawner.Level, Trigger, exact: true);
            EventBusRaiser.RewardAreaUIUpdate();
        }
        EventBusRaiser.SaveBoard();
        return task;
    }

    /// <returns>What it has paid, for the chest that the player opens later.</returns>
    public static GrantedRewards Finish(SpecialTaskData chapter, BoardEntity board)
    {
        var story = board.BoardTask.SpecialTaskEntity ??= new();
        var reward = chapter.Reward;
        story.ActiveTaskID++;
        story.PromisedReward = null;
        MasterController.Instance?.SpecialTaskOverrider.SetBehavior(story.ActiveTaskID);
        board.BoardTask.RemoveTask(BoardTaskType.Special);
        var paid = reward.Pay(Trigger);
        EventBus<ReportEvent.SpecialTaskDone>.Raise(new(chapter, reward));
        EventBusRaiser.SaveBoard();
        return paid;
    }

    /// <summary>Nothing of a chapter outlives it, wherever it lies.</summary>
    public static void ClearItems(SpecialTaskData chapter, BoardEntity board)
    {
        int[] sets = [chapter.ItemSet, chapter.SpawnerSet];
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
        EventBusRaiser.InventoryUpdated();
        EventBusRaiser.RewardAreaUIUpdate();
    }
}

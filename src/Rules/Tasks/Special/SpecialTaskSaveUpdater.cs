namespace RibbonRoom;

/// <summary>Changes the save when the player accepts or completes a special task.</summary>
internal static class SpecialTaskSaveUpdater
{
    private const string RewardReasonForAnalytics = "special_task";

    /// <summary>
    /// Saves the accepted task and its spawner together, because the player could not complete the task without its spawner.
    /// </summary>
    public static CustomerTask AcceptTask(SpecialTaskData specialTask, PlayerSave playerSave, BoardData boardData)
    {
        var task = new CustomerTask(specialTask);
        playerSave.BoardTask.ActiveTasks.Add(task);
        playerSave.BoardTask.SpecialTaskEntity = new()
        {
            ActiveTaskID = specialTask.ID,
            PromisedReward = specialTask.PromisedOrConfiguredReward,
        };
        EventBus<AnalyticsEvents.SpecialTaskAccepted>.Raise(new(specialTask));
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        if (!LetterBoxes.DoLetterBoxesMergeIntoSpawnerOfTask(specialTask.ID))
            GrantSpawner(specialTask, playerSave, boardData);
        EventRaiser.RequestPlayerDataSave();
        return task;
    }

    private static void GrantSpawner(SpecialTaskData specialTask, PlayerSave playerSave, BoardData boardData)
    {
        var spawner = boardData.GetItemSetInCurrentChainVersion(specialTask.SpawnerSet)?.Items.Find(item => item is TapSpawnerBoardItem);
        if (spawner == null)
            return;
        playerSave.User.AddWonItem(spawner.SetID, spawner.Level, RewardReasonForAnalytics, keepsExactSet: true);
        EventRaiser.RequestRewardsAreaUpdate();
    }

    /// <returns>The granted rewards, which the player sees when opening the chest.</returns>
    public static GrantedRewards CompleteTask(SpecialTaskData specialTask, PlayerSave playerSave)
    {
        var progress = playerSave.BoardTask.SpecialTaskEntity ??= new();
        // The reward is read first, because the next lines delete the reward that was saved when the player accepted the task.
        var reward = specialTask.PromisedOrConfiguredReward;
        progress.ActiveTaskID++;
        progress.PromisedReward = null;
        playerSave.BoardTask.RemoveTask(BoardTaskType.Special);
        var grantedRewards = reward.GrantReward(RewardReasonForAnalytics);
        EventBus<AnalyticsEvents.SpecialTaskCompleted>.Raise(new(specialTask, reward));
        EventRaiser.RequestPlayerDataSave();
        return grantedRewards;
    }

    /// <summary>Removes all items of the task from the board, the inventory and the rewards area.</summary>
    public static void RemoveItemsOfTask(SpecialTaskData specialTask, PlayerSave playerSave)
    {
        int[] sets = [specialTask.ItemSet, specialTask.SpawnerSet];
        playerSave.Inventory.InventoryItems.RemoveAll(item => sets.Contains(item.SetID));
        playerSave.User.ActiveRewards.RemoveAll(reward => sets.Contains(reward.SetID));
        foreach (var position in playerSave.Positions)
        {
            if (sets.Contains(position.Cell.LockedItemSetID))
                position.Cell = new BoardCellEntity(position.Cell.BoardIndex);
            if (position.Item != null && sets.Contains(position.Item.SetID))
                position.RemoveItemAndItemUnderCloud();
        }
        EventRaiser.SaveAndRaiseInventoryUpdated();
    }
}

namespace RibbonRoom;

/// <summary>Adds what the save of an older version lacks, and adapts the player's progress to this version.</summary>
public sealed class OldSaveMigration(PlayerSave save, BoardData board, LevelData levels)
{
    private const string WarningPrefix = "WARNING IMPORTANT: Workaround worked. Check data!!! ";

    private UserEntity User => save.User;

    /// <summary>Prepares the save for the main board. Does nothing to the save of a new player.</summary>
    public void MigrateSave(ItemChainManager itemChains)
    {
        CreateShopAndTaskTimeLimit();
        new SavedBoardRepair(save, save, board).AddMissingItemOriginHistories();
        save.FixNegativeBoosterCounts();
        AddMissingDataToPendingLevelUp();
        new ItemChainArchiver(itemChains).ArchiveChainVersionsOfPassedPlayerLevels();
        MigrateDailyRewardProgress();
    }

    private void CreateShopAndTaskTimeLimit()
    {
        var meta = save.Meta;
        if (meta.ShopEntity == null)
            meta.ShopEntity = new ShopEntity(User.Level);
        else
            meta.ShopEntity.CreateMissingSaveParts();
        save.BoardTask.TimeLimitedTaskEntity ??= new TimeLimitedTaskEntity
        {
            TimeLimitedTaskId = new TimeLimitedTaskId
            {
                maxLevel = -1,
                bucket = -1,
                index = -1,
            },
        };
    }

    private void AddMissingDataToPendingLevelUp()
    {
        if (!User.TryRepairPendingLevelUp(getNextLevel: () => levels.GetNextLevelRow(User)))
            return;
        LogManager.LogWarning(WarningPrefix + "the level-up that waits was incomplete");
        EventRaiser.RequestPlayerDataSave();
    }

    private void MigrateDailyRewardProgress()
    {
        if (User.DailyReward is not { UpdatedForBalanceChanges: false } daily)
            return;
        daily.UpdatedForBalanceChanges = true;
        daily.VolatileProgress = daily.TotalProgress % 7;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Completes all makeover tasks of a character whose last task is done, because a new task table can contain additional tasks.
    /// </summary>
    /// <param name="grantRewardsOfOpenTasks">Called if the makeover was not marked as finished.</param>
    /// <returns>The rewards that the player got for it, or null.</returns>
    public GrantedRewards? CompleteMakeoverTasksOfFinishedCharacter(Func<MakeoverTask, GrantedRewards> grantRewardsOfOpenTasks)
    {
        var meta = save.Meta;
        var level = meta.MetaLevel;
        var tasks = board.MakeoverData.GetTasksOfCharacter(level);
        var lastTask = tasks.MaxBy(task => task.TaskNo);
        if (lastTask == null)
            return null;
        var missingTasks = tasks.Where(task => meta.FindCompletedTaskByNumber(level, task.TaskNo) == null).ToList();
        GrantedRewards? grantedRewards = null;
        var isMarkedAsFinished = meta.WaitingNewCharacter;
        if (!isMarkedAsFinished)
        {
            var isLastTaskCompleted = meta.GetHighestCompletedMakeoverTaskNumber() >= lastTask.TaskNo;
            if (!isLastTaskCompleted)
                return null;
            LogManager.LogWarning(WarningPrefix + "BoardEntity.Meta.WaitingNewCharacter set to true");
            grantedRewards = grantRewardsOfOpenTasks(lastTask);
            meta.WaitingNewCharacter = true;
        }
        else if (missingTasks.Count == 0)
            return null;
        foreach (var task in missingTasks)
        {
            LogManager.LogWarning($"{WarningPrefix}CompletedTask added: Level : {level}, Task No: {task.TaskNo}");
            meta.AddCompletedTaskWithFirstOption(task);
        }
        EventRaiser.RequestPlayerDataSave();
        return grantedRewards;
    }
}

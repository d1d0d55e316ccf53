/*
 * Brings saved XP and active designed tasks in line with the level table in use, taking the
 * player's level as given. AdaptProgressToNewBalanceTestGroup clamps the XP, completes active
 * tasks that have conditions, then requests one save. The clamp is guarded by RolloutUserXpFixed
 * and requests no save itself, so a direct caller must see to that.
 * CalculateXpToAddToMatchPlayerLevel stands apart: it only returns an amount and changes nothing.
 */
namespace RibbonRoom;

public partial class DesignedTaskData
{
    /// <summary>
    /// Adapts the player's XP and tasks when the player gets another group of balance values, which has its own level table and task list.
    /// </summary>
    public void AdaptProgressToNewBalanceTestGroup(PlayerSave playerSave, LevelData levelData)
    {
        if (playerSave.BoardTask == null)
            return;
        ClampXpToRangeOfPlayerLevel(playerSave, levelData);
        CompleteActiveTasksWithLevelOrOrderCondition(playerSave);
        EventRaiser.RequestPlayerDataSave();
    }

    public void ClampXpToRangeOfPlayerLevel(PlayerSave playerSave, LevelData levelData)
    {
        var user = playerSave.User;
        // Stops if there is no balance test entry or its XP was already corrected.
        if (user.BalanceTestEntity is not { RolloutUserXpFixed: false } balanceTest)
            return;
        int[] totalXpRange = levelData.GetTotalXPAtLevelStartAndEnd(user.Level);
        var (totalXpAtLevelStart, totalXpAtNextLevel) = (totalXpRange[0], totalXpRange[1]);
        // Without a usable range the flag stays false, so a later call tries again.
        if (totalXpAtLevelStart >= totalXpAtNextLevel || totalXpAtLevelStart <= 0)
            return;
        ClampTotalXp(user, totalXpAtLevelStart, totalXpAtNextLevel);
        // With totals of 100 at the level start and 250 at the next level, level XP may be at most
        // 149, one short of a level-up.
        ClampLevelXp(user, maxLevelXp: totalXpAtNextLevel - totalXpAtLevelStart - 1);
        balanceTest.RolloutUserXpFixed = true;
    }

    private static void ClampTotalXp(UserEntity user, int totalXpAtLevelStart, int totalXpAtNextLevel)
    {
        int oldTotalXp = user.TotalXP;
        if (oldTotalXp >= totalXpAtNextLevel)
        {
            user.TotalXP = totalXpAtNextLevel - 1;
            LogManager.LogWarning(
                $"Missing XP Case:  Total XP changed. Difference : {oldTotalXp - totalXpAtNextLevel} New Total XP: {user.TotalXP}"
            );
        }
        else if (oldTotalXp < totalXpAtLevelStart)
        {
            user.TotalXP = totalXpAtLevelStart;
            LogManager.LogWarning(
                $"Missing XP Case: Total XP changed. Difference : {oldTotalXp - totalXpAtLevelStart} New Total XP: {user.TotalXP}"
            );
        }
    }

    private static void ClampLevelXp(UserEntity user, int maxLevelXp)
    {
        if (user.LevelXP <= maxLevelXp)
            return;
        LogManager.LogWarning($"Missing XP Case:  Level XP changed. Difference : {user.LevelXP - maxLevelXp} New Total XP: {maxLevelXp}");
        user.LevelXP = maxLevelXp;
    }

    public int CalculateXpToAddToMatchPlayerLevel(LevelData levelData, PlayerSave playerSave)
    {
        var user = playerSave.User;
        if (playerSave.BoardTask == null || levelData.GetCurrentLevelRow(user) is not { } level)
            return 0;
        int missingXp = levelData.GetTotalXPAtLevelStart(user.Level) - user.TotalXP;
        int maxXpWithinLevel = level.TotalXP - 1;
        // The cap keeps the addition below a full level: if 120 XP are missing and the level takes
        // 100, the result is 99.
        int xpToAdd = Math.Min(missingXp, maxXpWithinLevel);
        if (xpToAdd <= 0)
            return 0;
        LogManager.LogWarning("Discrepancy in XP will be fixed. Difference: " + xpToAdd);
        return xpToAdd;
    }

    private static void CompleteActiveTasksWithLevelOrOrderCondition(PlayerSave playerSave)
    {
        var state = playerSave.BoardTask;
        // FindAll copies the matches into a new list, so completing a task can change ActiveTasks
        // without breaking the loop below.
        var tasksWithConditions = state.ActiveTasks.FindAll(task =>
            task.BoardTaskType == BoardTaskType.Default && (task.PreCondition || task.LevelCondition > 0)
        );
        foreach (var task in tasksWithConditions.Where(task => !state.IsTaskCompleted(task.TaskNo)))
        {
            LogManager.LogWarning($"Rollout ActiveTask with Task No {task.TaskNo} completed.");
            state.CompleteActiveTask(task.TaskNo, BoardTaskType.Default);
        }
    }
}

namespace RibbonRoom;

/// <summary>
/// Switches from generated to designed tasks when the config no longer generates any, and continues with the task that matches the player's
/// progress in the level.
/// </summary>
internal sealed class ReturnToDesignedTasks(SavedTasksEntity savedTasks, UserEntity user, DesignedTaskData taskList)
{
    public void StopTaskGeneration(LevelData levelTable)
    {
        float progress = GetPlayerLevelProgress();
        LogManager.Log(
            $"[TransitionToLegacy] Starting transition. Level={user.Level}, LevelXP={user.LevelXP}, "
                + $"DynamicXPReq={savedTasks.LastLevelXPRequirement}, Progress={progress:P}"
        );
        int[] range = levelTable.GetTotalXPAtLevelStartAndEnd(user.Level);
        var (minTotalXp, maxTotalXp) = (range[0], range[1]);
        if (maxTotalXp - minTotalXp < 1)
        {
            LogManager.LogWarning("[TransitionToLegacy] Invalid legacy XP range, aborting");
            return;
        }
        int levelXp = Maths.RoundToInt(progress * (maxTotalXp - minTotalXp));
        int neededTotalXp = minTotalXp + levelXp;
        LogManager.Log(
            $"[TransitionToLegacy] Target: LegacyLevelXP={levelXp}, LegacyTotalXP={neededTotalXp} (range [{minTotalXp}-{maxTotalXp}])"
        );
        var (lastCompletedTaskNo, totalXpOfTask) = taskList.FindTaskClosestToTotalXp(neededTotalXp);

        RemoveGeneratedTasks();
        CompleteDesignedTasksUpTo(lastCompletedTaskNo);
        // Limits the XP to the player's current level, because the task with the closest XP may belong to the level before or after it.
        user.TotalXP = Math.Clamp(totalXpOfTask, minTotalXp, maxTotalXp - 1);
        user.LevelXP = user.TotalXP - minTotalXp;
        LogManager.Log(
            $"[TransitionToLegacy] Complete. CompletedMaxTaskNo={lastCompletedTaskNo}, NewTotalXP={user.TotalXP}, NewLevelXP={user.LevelXP}"
        );
    }

    private float GetPlayerLevelProgress() =>
        savedTasks.LastLevelXPRequirement < 1 ? 0 : Maths.Clamp01(user.LevelXP / (float)savedTasks.LastLevelXPRequirement);

    private void CompleteDesignedTasksUpTo(int taskNo)
    {
        savedTasks.CompletedTasks.Clear();
        savedTasks.CompletedMaxTaskNoInRow = taskNo;
    }

    private void RemoveGeneratedTasks()
    {
        savedTasks.StopGeneratedTasks();
        savedTasks.ActiveTasks.RemoveAll(task =>
            task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper || task.IsStaticTask
        );
        foreach (var task in savedTasks.ActiveTasks.Where(task => task.BoardTaskType is BoardTaskType.Short or BoardTaskType.TimeLimited))
            task.XP = 0;
        savedTasks.PendingIntroBatches.Clear();
        savedTasks.SlotCooldowns.Clear();
    }
}

namespace RibbonRoom;

/// <summary>Adapts the saved tasks, cooldowns and XP to the configs of a new level or skill rating, or to a changed config.</summary>
internal sealed class TaskTierChange(
    SavedTasksEntity savedTasks,
    UserEntity user,
    int configVersion,
    TaskTier tier,
    BackupTasks backupTasks,
    TaskResets resets,
    LevelXpRollout levelXpRollout
)
{
    /// <param name="levelXpRequirement">The XP that the player's level needs according to the config.</param>
    /// <returns>The reason to fill the task slots, or null if no slots were freed or added.</returns>
    public string? Apply(int levelXpRequirement)
    {
        int configLevel = tier.LevelConfig.Level.Number;
        bool isLevelChange = savedTasks.LastProcessedLevel != user.Level;
        bool isConfigChange = savedTasks.LastProcessedControlVersion != configVersion;
        if (isLevelChange)
            savedTasks.CustomGemListIndices.Clear();
        if (isConfigChange || savedTasks.LastProcessedBucketLevel != configLevel)
        {
            ClearShuffleBags();
            backupTasks.LimitCountAndResetCountdown();
        }
        var (resetsTasks, resetsCountdown) = resets.ApplyDueResets(isLevelChange || isConfigChange);
        bool isReset = resetsTasks || resetsCountdown;
        bool needsNewSlots = isLevelChange || isConfigChange || isReset;
        if (needsNewSlots)
            TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(savedTasks, tier.Config);
        bool isPurged = resets.RemoveTasksOfTiersIfConfigRequiresIt();
        LogManager.Log(
            $"[SetLevelConfig] UserLevel={user.Level}, Config={tier.Key}, ControlVersion={configVersion}, "
                + $"LevelChange={isLevelChange}, Change={needsNewSlots}, ResetTasks={resetsTasks}, ResetCountdown={resetsCountdown}, Purged={isPurged}"
        );

        savedTasks.LastProcessedLevel = user.Level;
        savedTasks.LastProcessedBucketLevel = configLevel;
        savedTasks.LastProcessedControlVersion = configVersion;
        levelXpRollout.ApplyIfConfigChanged(tier.LevelConfig.Level, levelXpRequirement);
        // Applies a new XP requirement to the current level after a reset without a new config. If the config has changed, the requirement
        // applies only from the next level on.
        bool isResetOnly = isReset && !isConfigChange;
        if (isLevelChange || isResetOnly || savedTasks.LastLevelXPRequirement < 1)
            savedTasks.LastLevelXPRequirement = Math.Max(0, levelXpRequirement);
        if (resetsTasks || isPurged)
            return TaskSlots.AfterReset;
        return needsNewSlots || !savedTasks.BackupsInitialized ? TaskSlots.AfterLevelUp : null;
    }

    private void ClearShuffleBags()
    {
        savedTasks.ItemCountBagRemaining?.Clear();
        savedTasks.ItemSetBagRemaining?.Clear();
        savedTasks.ItemCountBagLevelBucket = 0;
        savedTasks.ItemSetBagLevelBucket = 0;
    }
}

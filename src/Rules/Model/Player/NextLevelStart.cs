namespace RibbonRoom;

/// <summary>
/// Starts the player's next level in the save, when the player has closed the chest of the completed one. The chest's currencies were
/// already granted when the level was completed.
/// </summary>
public sealed class NextLevelStart(PlayerSave player, ItemChainManager itemChains, GeneratedTaskHandler? generatedTasks)
{
    private UserEntity User => player.User;

    /// <summary>
    /// Raises the level, applies everything that depends on it, and grants the items, boosters and unlimited energy in the chest.
    /// </summary>
    public void GrantChestAndStartLevel(LevelUpReward chest) =>
        SaveChanges.ChangeDespiteErrors(player, runStep => GrantChestAndStartLevel(chest, runStep));

    private void GrantChestAndStartLevel(LevelUpReward chest, Action<Action> runStep)
    {
        var levelUpReason = AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text;
        var itemReason = $"{levelUpReason}_{User.Level}";
        var wasLevelUpPending = User.IsLevelUpPending();
        runStep(User.AdvanceToNextLevelAndClearPendingLevelUp);
        runStep(() => CurrentGame.Balance.LevelRewardsConfig.LevelData.SaveChestOfCurrentLevel(User));

        runStep(() => itemChains.ActivateNewChains(User.Level));
        runStep(() => new ItemChainArchiver(itemChains).ArchiveChainVersionsAtPlayerLevel(User.Level));
        LevelUpRewardGranter.GrantItemsBoostersAndUnlimitedEnergy(
            chest,
            item => User.AddItemOfLevelChest(item, itemReason),
            levelUpReason,
            runStep
        );
        if (wasLevelUpPending)
            EventRaiser.RequestRewardsAreaUpdate();
        runStep(GenerateTasks);
        runStep(EventRaiser.RequestPlayerDataSave);
    }

    private void GenerateTasks()
    {
        if (player.BoardTask is { DynamicTaskEnabled: true } tasks)
            tasks.PendingLevelUpTaskGeneration = true;
        generatedTasks?.GeneratePendingTasks();
    }
}

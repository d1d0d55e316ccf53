namespace RibbonRoom;

/// <summary>Adapts the save when the player is assigned to another group of balance values.</summary>
public sealed class BalanceGroupChange(SaveStore saveStore, CloudSaves cloudSaves, StartupProgress startup, CancellationToken destroyToken)
{
    /// <summary>True until the player has read that the balance values have changed.</summary>
    public bool IsNoticeDue { get; set; }

    private PlayerSave PlayerSave => saveStore.PlayerSave!;

    public async Task UpdateSaveForLoadedBalanceValues()
    {
        var save = await WaitForSaveAndMarkBalanceValuesAsReceived();
        RemoveObsoleteItemsFromItemCollection().FireAndForget();
        cloudSaves.StartSaveUpload(save);
        LogManager.LogAlways("Regular state check done.");
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Resets the save if the player had no balance group before. A move from one group to another resets nothing.</summary>
    public async Task UpdateSaveForNewBalanceTestGroup(int oldGroupId)
    {
        var save = await WaitForSaveAndMarkBalanceValuesAsReceived();
        if (oldGroupId < 1)
            ResetSaveOfPlayerNewToBalanceTest(save);
        cloudSaves.StartSaveUpload(save);
        LogManager.LogAlways("Balance group change processed: ");
        // Saves the adapted save immediately, so that it is not reset again at the next start. SavePlayerData can't be used, because it
        // does nothing until the board is built.
        saveStore.QueueSaveToDisk(save);
    }

    public void AdjustXpToBalanceTestGroup(DesignedTaskData designedTasks, LevelData levelData, bool isScreenSwitch)
    {
        if (isScreenSwitch)
            CorrectXpAfterScreenSwitch(designedTasks, levelData);
        else
            designedTasks.AdaptProgressToNewBalanceTestGroup(PlayerSave, levelData);
    }

    private void CorrectXpAfterScreenSwitch(DesignedTaskData designedTasks, LevelData levelData)
    {
        designedTasks.ClampXpToRangeOfPlayerLevel(PlayerSave, levelData);
        var missingXp = designedTasks.CalculateXpToAddToMatchPlayerLevel(levelData, PlayerSave);
        if (missingXp > 0)
            AddMissingXp(levelData, missingXp);
        if (!CurrentGame.IsXpCorrectionPending)
            return;
        CurrentGame.IsXpCorrectionPending = false;
        Log.RunAndLogErrors(() => CurrentGame.TaskStrip?.CustomerTaskController.RefillTasks());
    }

    private void AddMissingXp(LevelData levelData, int missingXp)
    {
        var hasGeneratedLevels = PlayerSave.BoardTask is { DynamicTaskEnabled: true } or { DynamicXpFromLevel: >= 1 };
        // A generated level can need less XP than the level table says. So only the total XP is raised to the table's value.
        if (hasGeneratedLevels)
        {
            PlayerSave.User.TotalXP += missingXp;
            EventRaiser.RequestPlayerDataSave();
            return;
        }

        EventBus<AnalyticsEvents.XpRaisedToLevelMinimum>.Raise(new(PlayerSave, missingXp));
        PlayerSave.User.AddToTotalXPAndTryCompleteLevel(levelData, missingXp);
        EventBus<AnalyticsEvents.XpReceived>.Raise(new(PlayerSave, missingXp, AnalyticsEvents.AnalyticsReasonPrefix.FixMissingXP.Text));
    }

    private async Task<PlayerSave> WaitForSaveAndMarkBalanceValuesAsReceived()
    {
        if (!startup.AreFeaturesUsingSave || saveStore.PlayerSave == null)
            LogManager.LogAlways("Board entity or data is not set yet, waiting.");
        await Async.WaitUntil(() => startup.AreFeaturesUsingSave && saveStore.PlayerSave != null, destroyToken);
        PlayerSave.User.BalanceTestEntity?.RolloutUser = true;
        return PlayerSave;
    }

    // Waits until the game is initialized, because the balance values are loaded before the handler of the item collection is created.
    private async Task RemoveObsoleteItemsFromItemCollection()
    {
        await Async.WaitUntil(() => startup.IsInitializationFinished, destroyToken);
        ItemCollectionHandler.Current?.RemoveObsoleteItemsFromSave();
    }

    private void ResetSaveOfPlayerNewToBalanceTest(PlayerSave playerSave)
    {
        var balance = BalanceConfig.GetActiveBalanceValues();
        IsNoticeDue = true;
        CurrentGame.IsXpCorrectionPending = true;
        AdjustXpToBalanceTestGroup(balance.BoardTasksConfig.BoardTaskData, balance.LevelRewardsConfig.LevelData, isScreenSwitch: false);

        playerSave.RemoveTasksExceptSpecialAndTimeLimited();
        playerSave.User.EndlessTreasureIndex = playerSave.User.EndlessTreasureFashionIndex = 0;
        RemoveObsoleteItemsFromItemCollection().FireAndForget();
        playerSave.Meta.PurchasedItemEntities?.RemoveAll(purchase =>
            IAPPackagesConfig.PackageIdsHiddenFromFirstBalanceTestGroup.Contains(purchase.ID)
        );
        SavedTutorialRepair.CompleteEarlyTutorialSteps(playerSave);
        EmptyGemSafeAndResetAdsAndEnergyPrice(playerSave.User);
        ResetSeasonPointsToPhaseStart().FireAndForget();
    }

    private static void EmptyGemSafeAndResetAdsAndEnergyPrice(UserEntity user)
    {
        user.PiggyBankEntity?.ResetToEmpty();
        user.RewardedAdEntity?.ResetAdCounts();
        user.CurrentEnergyPriceIndex = 0;
    }

    // Waits until a season exists, because the balance values may be loaded earlier.
    private async Task ResetSeasonPointsToPhaseStart()
    {
        await Async.WaitUntil(() => CurrentGame.Season != null, destroyToken);
        CurrentGame.Season!.ResetPointsToPhaseStart();
        cloudSaves.StartSaveUpload(PlayerSave);
        LogManager.LogAlways("Balance Rollout for season pass");
    }
}

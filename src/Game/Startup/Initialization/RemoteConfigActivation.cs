/*
 * Waits for the cached remote configuration, activates it for the player's attributes, and then
 * rebuilds what is derived from it: item chains, item configs, generated tasks, balance values and
 * the player's level and task progress. ActivateRemoteFeatures runs this sequence at the start,
 * and the order matters because the later steps read the activated values. It logs failures and
 * passes on only cancellation. CurrentGame.IsRemoteConfigActivated ends up true after success and
 * after a logged failure alike.
 */
namespace RibbonRoom;

/// <summary>Activates the remote configuration at the start, and adapts the save to it.</summary>
public sealed class RemoteConfigActivation(
    SaveStore saveStore,
    PlayerAttributesForExperiments playerAttributes,
    StartupStepReporter stepReporter
)
{
    /// <summary>If this fails, the game continues with the built-in configuration.</summary>
    /// <param name="country">The player's country, or null if the server has not sent it.</param>
    public async Task ActivateRemoteFeatures(string? country, CancellationToken destroyToken)
    {
        try
        {
            var stages = new StartupStageTimer("MasterInit");
            stepReporter.SetStepState(StartupStep.VeskCalculateFeatures, StartupStepState.Start);
            await SetPlayerAttributesAndActivateFeatures(country, destroyToken);
            stages.LogStageDuration("SetVeskAttributesAndCalculateFeatures");
            // Also reached when the activation or the balance update failed, because those methods
            // catch and log their own exceptions.
            stepReporter.SetStepState(StartupStep.VeskCalculateFeatures, StartupStepState.Finish);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailedAction("GetFeatures Processing Exception", e);
            // An exception before UpdateBalanceConfigAndPlayerProgress skips the place that
            // normally sets this flag, so it is set here as well.
            CurrentGame.IsRemoteConfigActivated = true;
        }
    }

    private async Task SetPlayerAttributesAndActivateFeatures(string? country, CancellationToken destroyToken)
    {
        // The country and the other attributes are set before the activation, because the rules of
        // the configuration may depend on them.
        UserAttributes.Current.SetCountry(country);
        playerAttributes.Update(saveStore.PlayerSave, Installation.SavedData!);
        await WaitForCachedRemoteFeatures(destroyToken);

        ConfigClient.UpdateTesterStatusAndLogging();
        if (Installation.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).FireAndForget();
        PlayerAttributesForExperiments.UpdateFromEventSchedule();
        // Does not throw if the activation fails, so the steps below then work with whatever
        // values RemoteFeatures has.
        ActivateFeatures(logFeaturesForTesters: true);
        CurrentGame.ItemChains = new(RemoteFeatures.ItemChains.Value, saveStore.PlayerSave);
        ItemConfigRegistry.Instance.ReloadConfigs();
        CurrentGame.GeneratedTasks = new(RemoteFeatures.GeneratedTasks.Value, new SkillRatingClient());
        await UpdateBalanceConfigAndPlayerProgress();
        ReportActivatedRemoteFeatures();
    }

    private static async Task WaitForCachedRemoteFeatures(CancellationToken destroyToken)
    {
        var waitStart = DateUtils.GetCurrentUnixMilliseconds();
        // A missing engine counts as not loaded. No timeout is given, so the wait ends only when
        // the cache is loaded or the token is cancelled.
        await Async.WaitUntil(() => RemoteConfigEngine.GetInstance()?.IsConfigCacheLoaded() == true, destroyToken);
        LogManager.Log("Vesk Cached Features Wait MS: " + (DateUtils.GetCurrentUnixMilliseconds() - waitStart));
    }

    private static void ReportActivatedRemoteFeatures()
    {
        ConfigClient.ReportEnteredExperiments();
        LogManager.LogAlways("Vesk ActivateFeatures completed in game start");
        // Updates the tester status a second time, because the activated features may contain another list of testers.
        ConfigClient.UpdateTesterStatusAndLogging();
        ConfigClient.ExperimentAssignmentHashReporter?.ReportChangedAssignmentHashes();
        EventBus<SplashScreenEvents.RemoteConfigActivated>.Raise(new());
    }

    public static void ActivateFeatures(bool logFeaturesForTesters)
    {
        try
        {
            // Thrown inside the try block, so a missing engine is logged like other failures and
            // never reaches the caller.
            var engine = RemoteConfigEngine.GetInstance() ?? throw new InvalidOperationException("Vesk not initialized");
            engine.ActivateConfigDefinitions(logsConfigValues: false);
            EventRaiser.RequestPlayerDataSave();
            if (logFeaturesForTesters && Installation.IsTester())
                RemoteConfigLog.LogAttributesAndFeatures();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("ActivateFeatures exception", failure);
        }
    }

    /// <summary>
    /// Updates the balance values and adapts the player's progress to them. Even if this fails, the configs count as activated.
    /// </summary>
    public static async Task UpdateBalanceConfigAndPlayerProgress()
    {
        try
        {
            var balance = await UpdateActiveBalanceConfig();
            AdaptPlayerProgressToBalanceConfig(balance);
            EventRaiser.RequestPlayerDataSave();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("Exception in rollout", failure);
        }
        // Stands after the catch block so that it runs on both paths.
        CurrentGame.IsRemoteConfigActivated = true;
    }

    /// <summary>Updates the balance values, and adapts the player's save to a new balance group.</summary>
    public static async Task<BalanceConfig> UpdateActiveBalanceConfig()
    {
        // The built-in balance must be loaded before the active one is determined. If that load
        // failed, its exception surfaces here.
        await BalanceLoader.BuiltInBalanceLoadTask;
        var (balance, groupChange) = BalanceLoader.UpdateActiveBalanceConfig();
        // Both branches start the update of the save without awaiting it, so the balance is
        // returned while that work may still be running.
        if (groupChange.IsChanged)
            GameRoot.Instance.BalanceGroupChange.UpdateSaveForNewBalanceTestGroup(groupChange.OldGroup).FireAndForget();
        else
            GameRoot.Instance?.BalanceGroupChange.UpdateSaveForLoadedBalanceValues().FireAndForget();
        return balance;
    }

    public static void AdaptPlayerProgressToBalanceConfig(BalanceConfig balanceConfig)
    {
        // Without a player there is no progress to adapt.
        if (CurrentGame.Player is not { } player)
            return;
        // Comes from the remote configuration, so the features should be activated before this
        // runs.
        var advanceToEndOfTask = RemoteFeatures.BoardTasks.Value.ApplyRollout;
        new LevelAndTaskTableMigration(player, balanceConfig.BalanceValues).AdaptToChangedLevelAndTaskTables(advanceToEndOfTask);
    }
}

/*
 * Runs the start sequence of the remote configuration: it sets the player's attributes, waits for
 * the cached configuration, activates it, and rebuilds the game data derived from it. The
 * activation and the balance update are the static methods of RemoteConfigActivation, so a change
 * there affects this sequence, too. Failures are logged here and only cancellation reaches the
 * caller.
 */
namespace RibbonRoom;

/// <summary>Activates the remote configuration at the start, and adapts the save to it.</summary>
public sealed class RemoteFeatureInitialization(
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
            stepReporter.SetStepState(StartupStep.VeskCalculateFeatures, StartupStepState.Finish);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailedAction("GetFeatures Processing Exception", e);
            // Normally UpdateBalanceConfigAndPlayerProgress sets this flag. An exception in an
            // earlier step would skip that, so the flag is set here, too.
            CurrentGame.IsRemoteConfigActivated = true;
        }
    }

    private async Task SetPlayerAttributesAndActivateFeatures(string? country, CancellationToken destroyToken)
    {
        UserAttributes.SetCountry(country);
        playerAttributes.Update(saveStore.PlayerSave, Installation.SavedData!);
        // The attributes above are already set when this wait ends, so the activation below can
        // take them into account.
        await WaitForCachedRemoteFeatures(destroyToken);

        ConfigClient.UpdateTesterStatusAndLogging();
        if (Installation.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).FireAndForget();
        PlayerAttributesForExperiments.UpdateFromEventSchedule();
        RemoteConfigActivation.ActivateFeatures(logFeaturesForTesters: true);
        // Item chains, item configs and generated tasks are rebuilt only after the activation,
        // because they would otherwise keep the values from before it.
        CurrentGame.ItemChains = new(RemoteFeatures.ItemChains.Value, saveStore.PlayerSave);
        ItemConfigRegistry.Instance.ReloadConfigs();
        CurrentGame.GeneratedTasks = new(RemoteFeatures.GeneratedTasks.Value, new SkillRatingClient());
        await RemoteConfigActivation.UpdateBalanceConfigAndPlayerProgress();
        ReportActivatedRemoteFeatures();
    }

    private static async Task WaitForCachedRemoteFeatures(CancellationToken destroyToken)
    {
        var waitStart = DateUtils.GetCurrentUnixMilliseconds();
        // Polls until the engine exists and has loaded its cache. Only cancellation ends the wait
        // earlier, by an exception that ActivateRemoteFeatures lets through.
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
}

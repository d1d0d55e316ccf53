/*
 * Activates the remote features during the game start, once their cached configuration has loaded.
 * SetPlayerAttributesAndActivateFeatures runs in a fixed order: player attributes, the wait for
 * the cache, activation, then the objects built from the activated values. RemoteConfigActivated
 * is raised at the end, when the balance and the player's progress are updated too.
 */
namespace RibbonRoom;

public sealed partial class GameRoot
{
    private async Task SetPlayerAttributesAndActivateFeatures(string? country)
    {
        UserAttributes.SetCountry(country);
        _playerAttributes.Update(SaveStore.PlayerSave, Installation.SavedData!);
        await WaitForCachedRemoteFeatures();

        ConfigClient.UpdateTesterStatusAndLogging();
        if (Installation.IsTester())
            BackgroundJobs.Run(Localizer.LogMissingTexts).FireAndForget();
        PlayerAttributesForExperiments.UpdateFromEventSchedule();
        RemoteConfigActivation.ActivateFeatures(logFeaturesForTesters: true);
        // Reads a remote feature's value, so it has to follow the activation, as do the generated
        // tasks below.
        CurrentGame.ItemChains = new(RemoteFeatures.ItemChains.Value, SaveStore.PlayerSave);
        ItemConfigRegistry.Instance.ReloadConfigs();
        CurrentGame.GeneratedTasks = new(RemoteFeatures.GeneratedTasks.Value, new SkillRatingClient());
        await RemoteConfigActivation.UpdateBalanceConfigAndPlayerProgress();
        ReportActivatedRemoteFeatures();
    }

    private async Task WaitForCachedRemoteFeatures()
    {
        var waitStart = DateUtils.GetCurrentUnixMilliseconds();
        // Has no time limit: a missing engine counts as not loaded, and only DestroyToken ends the
        // wait early.
        await Async.WaitUntil(() => RemoteConfigEngine.GetInstance()?.IsConfigCacheLoaded() == true, DestroyToken);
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

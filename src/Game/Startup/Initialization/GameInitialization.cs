namespace RibbonRoom;

/// <summary>Loads the save, gets the remote configuration and the server's save, and starts the features.</summary>
public sealed class GameInitialization(
    SaveStore saveStore,
    SaveLoader saveLoader,
    AccountLinkController accountLink,
    StartupRequests requests,
    RemoteConfigActivation configActivation,
    FeatureStart featureStart,
    StartupStepReporter stepReporter,
    StartupProgress progress,
    GameRestart restart,
    long gameCreatedAtMs
)
{
    /// <summary>
    /// Sets <see cref="StartupProgress.IsInitializationFinished"/> in the end, even if a step fails. Only a save that cannot be loaded or
    /// created prevents this.
    /// </summary>
    public async Task Initialize(CancellationToken destroyToken)
    {
        var began = DateUtils.GetCurrentUnixMilliseconds();
        string? country = null;
        try
        {
            await LoadSaveAndInitializeServices(began, destroyToken);
            country = await requests.RequestServerSaveAndRemoteFeatures(destroyToken);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailedAction("MasterInit exception", e);
            if (!saveLoader.IsSaveLoaded && !TryLoadSaveAfterError())
                return;
        }

        progress.AreFeaturesUsingSave = true;
        await configActivation.ActivateRemoteFeatures(country, destroyToken);
        // Copied again, because the server may not have responded in time.
        ConfigClient.CopyInstallDataToSave(saveStore.PlayerSave);
        featureStart.StartFeatures();
        if (saveStore.PlayerSave == null && !TryCreateSaveOfNewPlayer())
            return;
        progress.IsInitializationFinished = true;
        LogManager.LogAlways($"MasterInitMain OVERALL TOTAL:  {DateUtils.GetCurrentUnixMilliseconds() - began} milliseconds.");
    }

    private async Task LoadSaveAndInitializeServices(long startedAtMs, CancellationToken destroyToken)
    {
        var stages = new StartupStageTimer("MasterInit");
        LoadSave();
        stages.LogStageDuration("AppInitProcessLocalBoardEntity");

        await Async.WaitUntil(() => AdsAndAnalyticsController.Instance is { AreServicesStarted: true }, destroyToken);
        stages.LogStageDuration("WaitForAnalyticsEntity and SDKController");
        accountLink.Initialize(Installation.DeviceId);
        AdsAndAnalyticsController.Instance!.InitializeAnalyticsAndNotifications();
        stages.LogStageDuration("InitializeThirdPartySdks");

        stepReporter.ReportStep(StartupStep.SplashSceneStart, StartupStepState.Start, gameCreatedAtMs - DateUtils.SplashScreenStartTimeMs);
        stepReporter.StartStep(StartupStep.MasterInitialize, startedAtMs);
        await Async.WaitForNextFrame(destroyToken);
        stepReporter.SetStepState(StartupStep.MasterInitialize, StartupStepState.Finish);
    }

    private void LoadSave()
    {
        saveLoader.LoadSave();
        progress.IsFirstSession = saveStore.PlayerSave == null;
    }

    /// <summary>
    /// Tries again to load the save after an error, because a game without a save would replace the player's save with a new one. If this
    /// fails, too, restarts with an older copy or shows the support dialog, and returns false.
    /// </summary>
    private bool TryLoadSaveAfterError()
    {
        try
        {
            LoadSave();
            return true;
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The save cannot be loaded", failure);
            restart.RestartWithOlderSaveOrOfferSupport();
            return false;
        }
    }

    private bool TryCreateSaveOfNewPlayer()
    {
        try
        {
            featureStart.CreateSaveOfNewPlayer();
            return true;
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The save of a new player cannot be created", failure);
            restart.RestartWithOlderSaveOrOfferSupport();
            return false;
        }
    }
}

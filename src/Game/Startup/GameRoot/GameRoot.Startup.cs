namespace RibbonRoom;

public sealed partial class GameRoot
{
    // How long the start of the game waits for the responses of the servers. This can be short, because returning players have cached
    // values.
    private const float ServerResponseTimeoutSeconds = 0.4f;

    private bool _isSaveLoaded;

    public bool AreFeaturesUsingSave { get; private set; }

    public bool AreStartupServerResponsesProcessed => IsInitializationFinished;

    /// <summary>The timeout is shorter if cached features exist, because the game can use them instead.</summary>
    public static int GetStartupTimeoutMs() => HasCachedRemoteFeatures() ? 15_000 : 45_000;

    public static bool HasCachedRemoteFeatures() =>
        !string.IsNullOrWhiteSpace(KeyValueStore.GetString(UserAttributes.ConfigUpdateTimesStoreKey, ""));

    /// <summary>
    /// Sets <see cref="IsInitializationFinished"/> in the end, even if a step fails. Only a save that cannot be loaded or created prevents
    /// this.
    /// </summary>
    public async Task Initialize()
    {
        var began = DateUtils.GetCurrentUnixMilliseconds();
        string? country = null;
        try
        {
            await LoadSaveAndInitializeServices(began);
            country = await RequestServerSaveAndRemoteFeatures();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailedAction("MasterInit exception", e);
            if (!_isSaveLoaded && !TryLoadSaveAfterError())
                return;
        }

        await ApplyRemoteFeatures(country);
        // Copied again, because the server may not have responded in time.
        ConfigClient.CopyInstallDataToSave(SaveStore.PlayerSave);
        InitializeFeatures();
        if (SaveStore.PlayerSave == null && !TryCreateSaveOfNewPlayer())
            return;
        IsInitializationFinished = true;
        LogManager.LogAlways($"MasterInitMain OVERALL TOTAL:  {DateUtils.GetCurrentUnixMilliseconds() - began} milliseconds.");
    }

    public void LoadSave()
    {
        SaveStore.Load(MainBoardData);
        _isSaveLoaded = true;
        Log.RunAndLogErrors(_clockCorrection.AdjustLoadedSaveToClock);
        ContentDownloader.Initialize(SaveStore.PlayerSave);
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
            IsFirstSession = SaveStore.PlayerSave == null;
            return true;
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The save cannot be loaded", failure);
            RestartWithOlderSaveOrOfferSupport();
            return false;
        }
    }

    /// <summary>
    /// Creates the save of a new player, and starts the features with it. This happens after the other steps of the start, because a new
    /// player has nothing that they must schedule, download or grant.
    /// </summary>
    private bool TryCreateSaveOfNewPlayer()
    {
        try
        {
            SaveStore.CreateSaveOfNewPlayer(MainBoardData);
            FeatureManager.InitializeHandlers(SaveStore.PlayerSave);
            return true;
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The save of a new player cannot be created", failure);
            SplashScreen.HelpButton.OpenSupportDialog();
            return false;
        }
    }

    private async Task LoadSaveAndInitializeServices(long startedAtMs)
    {
        var stages = new StartupStageTimer("MasterInit");
        LoadSave();
        IsFirstSession = SaveStore.PlayerSave == null;
        stages.LogStageDuration("AppInitProcessLocalBoardEntity");

        await Async.WaitUntil(() => IsStarted && AdsAndAnalyticsController.Instance is { AreServicesStarted: true }, DestroyToken);
        stages.LogStageDuration("WaitForAnalyticsEntity and SDKController");
        AccountLinkController.Initialize(Installation.DeviceId);
        AdsAndAnalyticsController.Instance!.InitializeAnalyticsAndNotifications();
        stages.LogStageDuration("InitializeThirdPartySdks");

        StartupStepReporter.ReportStep(
            StartupStep.SplashSceneStart,
            StartupStepState.Start,
            _createdAtMs - DateUtils.SplashScreenStartTimeMs
        );
        StartupStepReporter.StartStep(StartupStep.MasterInitialize, startedAtMs);
        await Async.WaitForNextFrame(DestroyToken);
        StartupStepReporter.SetStepState(StartupStep.MasterInitialize, StartupStepState.Finish);
    }

    /// <summary>Returns the player's country, or null if the server does not respond in time.</summary>
    private async Task<string?> RequestServerSaveAndRemoteFeatures()
    {
        LogManager.LogAlways("MasterInit GetFeaturesPartial start");
        var startedAt = DateUtils.GetCurrentUnixMilliseconds();
        var timeoutMs = GetStartupTimeoutMs();
        RemoteConfigEngine.AddConfigFetchPhaseListener(StartupStepReporter);
        RemoteConfigEngine.AddConfigFetchPhaseListener(SplashScreen);
        var featureRequest = StartupStepReporter.RunAndReportStep(StartupStep.VeskGetFeatures, FetchRemoteFeatures);
        var saveRequest = StartupStepReporter.RunAndReportStep(StartupStep.SendDataSave, RequestServerSave);
        featureRequest.FireAndForget();
        saveRequest.FireAndForget();
        var attribution = AdsAndAnalyticsController.Instance!.AttributionController;

        await WaitForResponsesAndContent(HaveAllResponded, timeoutMs);
        LogServerResponseTime(HaveAllResponded(), startedAt, timeoutMs);
        if (!saveRequest.IsCompletedSuccessfully)
            return null;
        var response = await saveRequest;
        return response?.country;

        bool HaveAllResponded() => featureRequest.IsCompleted && saveRequest.IsCompleted && attribution.IsAttributionKnown();
    }

    private async Task WaitForResponsesAndContent(Func<bool> haveAllResponded, int timeoutMs)
    {
        await Async.WaitUntil(() => haveAllResponded() && ContentDownloader.IsInitialized, ServerResponseTimeoutSeconds, DestroyToken);
        // In the player's first session, the game waits for the responses until the opening scene ends, because they determine permanently
        // how the game works for this player.
        if (!haveAllResponded() && IsFirstSession)
            await SplashScreen.PlayCinematicWhileLoading();
        await Async.WaitUntil(() => ContentDownloader.IsInitialized, timeoutMs / 1000f, DestroyToken);
    }

    private static void LogServerResponseTime(bool haveAllResponded, long startedAtMs, int timeoutMs)
    {
        var durationMs = DateUtils.GetCurrentUnixMilliseconds() - startedAtMs;
        var result = haveAllResponded ? "success" : "timeout";
        var summary = $"MasterInit Vesk, DataSave, Appsflyer {result} in {durationMs}ms . Timeout was {timeoutMs}";
        if (haveAllResponded)
            LogManager.LogDebug(summary);
        else
            LogManager.LogWarning(summary);
    }

    private static async Task<bool> FetchRemoteFeatures()
    {
        LogManager.LogAlways("MasterInitMain MainInitProcessVeskFetch started");
        var stages = new StartupStageTimer("MasterInitMain");
        var answered = new TaskCompletionSource<bool>();
        ConfigClient.FetchChangedConfigDefinitions(_ => answered.TrySetResult(true));
        await answered.Task;
        stages.LogStageDuration("MainInitProcessVeskFetch finished in", "ms");
        return true;
    }

    private async Task<BackendApiModels.SaveUploadResponse?> RequestServerSave()
    {
        LogManager.LogAlways("MasterInitMain SendDataSaveRequest start");
        var stages = new StartupStageTimer("MasterInitMain");
        var response = await CloudSaves.ExchangeSavesAtGameStart();
        // Stores the country for the next start. Rules of the remote configuration may need it, even if the next response arrives too late.
        UserAttributes.SetCountry(response?.country);
        ConfigClient.CopyInstallDataToSave(SaveStore.PlayerSave);
        ConfigClient.CopyInstallDataToUserAttributes();
        stages.LogStageDuration("MainInitProcessGetDataSaveResponse finished", "ms");
        return response;
    }

    private async Task ApplyRemoteFeatures(string? country)
    {
        try
        {
            var stages = new StartupStageTimer("MasterInit");
            AreFeaturesUsingSave = true;
            StartupStepReporter.SetStepState(StartupStep.VeskCalculateFeatures, StartupStepState.Start);
            await SetPlayerAttributesAndActivateFeatures(country);
            stages.LogStageDuration("SetVeskAttributesAndCalculateFeatures");
            StartupStepReporter.SetStepState(StartupStep.VeskCalculateFeatures, StartupStepState.Finish);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailedAction("GetFeatures Processing Exception", e);
            ContinueWithBuiltInFeatureValues();
        }
    }

    // Marks the features as activated although activating them has failed, because the board waits for this flag without a timeout.
    private static void ContinueWithBuiltInFeatureValues() => CurrentGame.IsRemoteConfigActivated = true;

    private void InitializeFeatures()
    {
        Guarded("1/InitializeHandlers", () => FeatureManager.InitializeHandlers(SaveStore.PlayerSave));
        Guarded("2/SpecialOffer", SpecialOfferSchedule.ScheduleOffers);
        Guarded("3/IAP", IAPController.ShopOfferManager.Initialize);
        IAPController.PurchaseProcess.GrantPurchasesOfPreviousSave().FireAndForget();
        Guarded("4/AddressableSplash", ContentDownloader.StartDownloadingStartupContent);
        Guarded("5/InstallAppTracker", InstalledAppsReporter.ReportInstalledApps);
        if (Installation.IsTester())
            Guarded("6/DpSession", () => SaveStore.PlayerSave?.GetTesterCountersEntity().StartSessionCounters());
        if (!RestartTransition.IsProgramSessionContinued)
            Guarded("7/RewardConvert", InactiveFeatureItemReplacer.ReplaceItemsInAllRewards);

        static void Guarded(string name, Action step)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                LogManager.LogFailedAction($"FinalizeMasterInit[{name}]", e);
            }
        }
    }

    /// <summary>Logs the duration of consecutive stages.</summary>
    private sealed class StartupStageTimer(string prefix)
    {
        private long _stageStartedAtMs = DateUtils.GetCurrentUnixMilliseconds();

        public void LogStageDuration(string stage, string unit = "")
        {
            var now = DateUtils.GetCurrentUnixMilliseconds();
            LogManager.LogAlways($"{prefix} {stage} {now - _stageStartedAtMs}{unit}");
            _stageStartedAtMs = now;
        }
    }
}

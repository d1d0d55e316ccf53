namespace RibbonRoom;

/// <summary>Requests the server's save and the remote configuration at the start, and waits a short time for the responses.</summary>
public sealed class StartupRequests(
    SaveStore saveStore,
    CloudSaves cloudSaves,
    ContentDownloader contentDownloader,
    SplashScreenController splashScreen,
    StartupStepReporter stepReporter,
    StartupProgress progress
)
{
    // How long the start of the game waits for the responses of the servers. This can be short, because returning players have cached
    // values.
    private const float ServerResponseTimeoutSeconds = 0.4f;

    /// <summary>The timeout is shorter if cached features exist, because the game can use them instead.</summary>
    public static int GetTimeoutMs() => HasCachedRemoteFeatures() ? 15_000 : 45_000;

    private static bool HasCachedRemoteFeatures() =>
        !string.IsNullOrWhiteSpace(KeyValueStore.GetString(UserAttributes.ConfigUpdateTimesStoreKey, ""));

    /// <summary>Returns the player's country, or null if the server does not respond in time.</summary>
    public async Task<string?> RequestServerSaveAndRemoteFeatures(CancellationToken destroyToken)
    {
        LogManager.LogAlways("MasterInit GetFeaturesPartial start");
        var startedAt = DateUtils.GetCurrentUnixMilliseconds();
        var timeoutMs = GetTimeoutMs();
        RemoteConfigEngine.AddConfigFetchPhaseListener(stepReporter);
        RemoteConfigEngine.AddConfigFetchPhaseListener(splashScreen.LoadingBar);
        var featureRequest = stepReporter.RunAndReportStep(StartupStep.VeskGetFeatures, FetchRemoteFeatures);
        var saveRequest = stepReporter.RunAndReportStep(StartupStep.SendDataSave, RequestServerSave);
        featureRequest.FireAndForget();
        saveRequest.FireAndForget();
        var attribution = AdsAndAnalyticsController.Instance!.AttributionController;

        await WaitForResponsesAndContent(HaveAllResponded, timeoutMs, destroyToken);
        LogServerResponseTime(HaveAllResponded(), startedAt, timeoutMs);
        if (!saveRequest.IsCompletedSuccessfully)
            return null;
        var response = await saveRequest;
        return response?.country;

        bool HaveAllResponded() => featureRequest.IsCompleted && saveRequest.IsCompleted && attribution.IsAttributionKnown();
    }

    private async Task WaitForResponsesAndContent(Func<bool> haveAllResponded, int timeoutMs, CancellationToken destroyToken)
    {
        await Async.WaitUntil(() => haveAllResponded() && contentDownloader.IsInitialized, ServerResponseTimeoutSeconds, destroyToken);
        // In the player's first session, the game waits for the responses until the opening scene ends, because they determine permanently
        // how the game works for this player.
        if (!haveAllResponded() && progress.IsFirstSession)
            await splashScreen.PlayCinematicWhileLoading();
        await Async.WaitUntil(() => contentDownloader.IsInitialized, timeoutMs / 1000f, destroyToken);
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
        var response = await cloudSaves.ExchangeSavesAtGameStart();
        // Stores the country for the next start. Rules of the remote configuration may need it, even if the next response arrives too late.
        UserAttributes.Current.SetCountry(response?.country);
        ConfigClient.CopyInstallDataToSave(saveStore.PlayerSave);
        ConfigClient.CopyInstallDataToUserAttributes();
        stages.LogStageDuration("MainInitProcessGetDataSaveResponse finished", "ms");
        return response;
    }
}

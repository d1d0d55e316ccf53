/*
 * Takes the game from the stored record to running feature handlers, in one pass through
 * Initialize. The record is loaded first, because its absence marks a first session and it goes
 * along with the request to the server. Then the third-party SDKs start, the remote features and
 * the server's record are requested side by side, the features are calculated with what has
 * arrived, and the handlers are set up. A failed stage is logged and the next one goes on with
 * what there is, while a cancelled wait ends the pass.
 */
namespace RibbonRoom;

// From the start to a final record, active remote features and initialised handlers.
public sealed partial class MasterController
{
    // Who comes back has the values of last time, and a late answer counts at the next start.
    private const float PatienceSeconds = 0.4f;

    /// <summary>
    /// Stays false while the servers are asked, and turns true before the features are calculated,
    /// even if that calculation then fails.
    /// </summary>
    private bool _isRecordFinal;

    /// <summary>
    /// Also true after a timeout or a failed request: it tells that the start has run through, not
    /// that a server has replied.
    /// </summary>
    public bool InitRequestResponded => IsMasterControllerInitCompletelyFinished;

    /// <summary>A player with cached remote features has less to gain from a slow network.</summary>
    public static int MasterInitTimeoutMs() => IsFeatureTimestampEndpointSavedBefore() ? 15_000 : 45_000;

    public static bool IsFeatureTimestampEndpointSavedBefore() =>
        !string.IsNullOrWhiteSpace(Store.GetString(UserAttributes.KEY_PREFS_FEATURE_UPDATE_TIMES, ""));

    /// <summary>Ends with <see cref="IsMasterControllerInitCompletelyFinished"/> set, whatever fails on the way.</summary>
    public async Task Initialize()
    {
        var began = DateUtils.CurrentMillisecond();
        string? country = null;
        try
        {
            await PrepareRecordAndServices(began);
            country = await AskTheServers();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // The country stays null here, and the start goes on below. A cancellation is not
            // caught, so then neither the handlers nor the finished flag are set.
            LogManager.LogFailure("MasterInit exception", e);
        }

        await ApplyRemoteFeatures(country);
        FinalizeMasterInit();
        IsMasterControllerInitCompletelyFinished = true;
        LogManager.LogToAll($"MasterInitMain OVERALL TOTAL:  {DateUtils.CurrentMillisecond() - began} milliseconds.");
    }

    private async Task PrepareRecordAndServices(long began)
    {
        var stages = new StageLog("MasterInit");
        LoadRecord();
        // Must follow LoadRecord, which fills the field. AskTheServers reads the answer to decide
        // whether the opening scene may be used as waiting time.
        IsFirstSession = _boardEntity == null;
        stages.Done("AppInitProcessLocalBoardEntity");

        // This wait has no time limit, and the uses of SDKController.Instance further down rely on
        // it having ended.
        await Async.Until(() => IsStarted && SDKController.Instance is { IsStarted: true }, Life);
        stages.Done("WaitForAnalyticsEntity and SDKController");
        AccountController.Initialize(GetDeviceUniqueIdentifier());
        SDKController.Instance!.InitializeThirdPartySdks();
        stages.Done("InitializeThirdPartySdks");

        SessionFunnelController.ForceSendGameStatusEvent(
            GameSessionStatus.SplashSceneStart,
            GameStatusState.Start,
            _createMillisecond - DateUtils.FirstStartMillisecond
        );
        SessionFunnelController.SetGameStatusStart(GameSessionStatus.MasterInitialize, began);
        await Async.NextFrame(Life);
        SessionFunnelController.SetGameStatus(GameSessionStatus.MasterInitialize, GameStatusState.Finish);
    }

    /// <summary>Asks for the remote features and the server's record side by side; answers the country, if known in time.</summary>
    private async Task<string?> AskTheServers()
    {
        LogManager.LogToAll("MasterInit GetFeaturesPartial start");
        var began = DateUtils.CurrentMillisecond();
        var timeOutMax = MasterInitTimeoutMs();
        ConfigEngine.TryAddStatusListener(SessionFunnelController);
        ConfigEngine.TryAddStatusListener(SplashScreen);
        // Both requests are under way before anything is awaited, and they run on if this method
        // returns without them.
        var features = SessionFunnelController.Measure(GameSessionStatus.VeskGetFeatures, FetchRemoteFeatures);
        var dataSave = SessionFunnelController.Measure(GameSessionStatus.SendDataSave, MainInitProcessGetDataSaveResponse);
        features.Forget();
        dataSave.Forget();
        var attribution = SDKController.Instance!.AttributionController;
        // A request that has failed counts as answered too, so an error does not use up the
        // waiting time.
        bool HaveAnswered() => features.IsCompleted && dataSave.IsCompleted && attribution.FirstInitFinished();

        await Async.Until(() => HaveAnswered() && ContentDownloader.IsInitialized, PatienceSeconds, Life);
        // A new player's first answers decide for good how she plays. They have as long as the opening scene lasts, of which she misses nothing.
        if (!HaveAnswered() && IsFirstSession)
            await SplashScreen.PlayOpening();
        // Only the downloader is waited for here, for up to 15 s with cached features or 45 s
        // without. Late server answers no longer hold up the start.
        await Async.Until(() => ContentDownloader.IsInitialized, timeOutMax / 1000f, Life);
        // Looked at again after all the waits, so an answer that came during the opening scene or
        // the downloader's wait is still in time.
        var inTime = HaveAnswered();
        var summary =
            $"MasterInit Vesk, DataSave, Appsflyer {(inTime ? "success" : "timeout")} in {DateUtils.CurrentMillisecond() - began}ms . "
            + $"Timeout was {timeOutMax}";
        if (inTime)
            LogManager.LogDebug(summary);
        else
            LogManager.LogWarning(summary);
        // The task has already ended well at this point, so the await neither waits nor throws. A
        // request that is late, has failed or brought no response gives null.
        return dataSave.IsCompletedSuccessfully ? (await dataSave)?.country : null;
    }

    private static async Task<bool> FetchRemoteFeatures()
    {
        LogManager.LogToAll("MasterInitMain MainInitProcessVeskFetch started");
        var stages = new StageLog("MasterInitMain");
        // Turns the callback into a task. The callback's argument is ignored, so true means only
        // that it was called, and TrySetResult lets a second call pass without an exception.
        var answered = new TaskCompletionSource<bool>();
        ConfigClient.GetFeaturesPartial(_ => answered.TrySetResult(true));
        await answered.Task;
        stages.Done("MainInitProcessVeskFetch finished in", "ms");
        return true;
    }

    private async Task<ApiModels.DataSaveResponse?> MainInitProcessGetDataSaveResponse()
    {
        LogManager.LogToAll("MasterInitMain SendDataSaveRequest start");
        var stages = new StageLog("MasterInitMain");
        var response = await SendDataSaveRequest(_boardEntity, await GetSavedGzipBoard(), isInit: true);
        // Rules may ask for it at the next start, if this one has gone on without.
        UserAttributes.SetCountry(response?.country);
        ConfigClient.FillDeviceRelatedData(_boardEntity);
        ConfigClient.OverrideInitAttributesViaBoardEntity();
        stages.Done("MainInitProcessGetDataSaveResponse finished", "ms");
        return response;
    }

    private async Task ApplyRemoteFeatures(string? country)
    {
        try
        {
            var stages = new StageLog("MasterInit");
            _isRecordFinal = true;
            SessionFunnelController.SetGameStatus(GameSessionStatus.VeskCalculateFeatures, GameStatusState.Start);
            await SetAttributesAndCalculateFeatures(_boardEntity, country);
            stages.Done("SetVeskAttributesAndCalculateFeatures");
            SessionFunnelController.SetGameStatus(GameSessionStatus.VeskCalculateFeatures, GameStatusState.Finish);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            LogManager.LogFailure("GetFeatures Processing Exception", e);
            // The board waits for this without a limit; the local defaults are a complete game.
            ConfigClient.FeaturesActivated = true;
        }
    }

    /// <summary>
    /// Each guarded step has its own catch, so one that fails does not keep the later ones from
    /// running.
    /// </summary>
    private void FinalizeMasterInit()
    {
        Guarded("1/InitializeHandlers", () => MasterFeatureHandler.InitializeHandlers(_boardEntity));
        Guarded("2/SpecialOffer", PlaceOffers);
        Guarded("3/IAP", IAPController.IAPPackageManager.Initialize);
        // Started once the package manager has had its turn, and not waited for: the steps below
        // may run before it is done.
        IAPController.GrantWhatCameAlong().Forget();
        Guarded("4/AddressableSplash", ContentDownloader.SplashProcedure);
        Guarded("5/InstallAppTracker", InstallAppTracker.Track);
        if (ConfigClient.IsTester())
            Guarded("6/DpSession", () => _boardEntity?.GetTesterEntity().InitializeSession());
        // RestartApp marks the new run as the same session, and this step is then left out. A
        // restart after hours away counts as a new session and runs it.
        if (!RestartState.IsSameSession)
            Guarded("7/RewardConvert", ItemRewardConvertHandler.RaiseConvertHandlers);

        // Catches what the step throws while it runs, cancellations included. Work that a step
        // starts and leaves running is outside this catch.
        static void Guarded(string name, Action step)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                LogManager.LogFailure($"FinalizeMasterInit[{name}]", e);
            }
        }
    }

    /// <summary>Logs how long each of a run of stages took.</summary>
    private sealed class StageLog(string prefix)
    {
        /// <summary>
        /// Moves on with each Done, so a stage is measured from the one before it. Created at 1000,
        /// with Done at 1300 and 1450, it logs 300 and then 150.
        /// </summary>
        private long _mark = DateUtils.CurrentMillisecond();

        public void Done(string stage, string unit = "")
        {
            var now = DateUtils.CurrentMillisecond();
            LogManager.LogToAll($"{prefix} {stage} {now - _mark}{unit}");
            _mark = now;
        }
    }
}

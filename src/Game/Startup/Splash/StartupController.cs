/*
 * Takes the game from its first frame to the loading of the main scene. OnStart runs StartServices
 * and then ShowDialogOrOpenFirstScene inside one error handler, which restarts the game a limited
 * number of times. If a dialog is shown, the sequence ends without loading a scene, and
 * ContinueStartup resumes it at OpenFirstScene. That method waits for both the content and the
 * initialization, which StartServices has left running in the background.
 */
namespace RibbonRoom;

public sealed class StartupController : GameComponent
{
    private const float ConfigTimeoutSeconds = 10,
        ServiceStartTimeoutSeconds = 10;
    private const int MaxRestartsAfterFailedStart = 2;

    public Node DialogParent = null!;

    private bool _isFirstSceneLoadStarted;

    /// <summary>
    /// Reads the instance anew at each use, because StartServices creates it only after this
    /// component has started.
    /// </summary>
    private static GameRoot GameRoot => GameRoot.Instance;

    /// <summary>Returns true if the message should be shown now, and then also counts it as shown.</summary>
    public static bool TryCountSplashDialogAsShown(SplashDialogConfig? splashDialog)
    {
        // A missing dialog, a retry of 0 or less, or a blank key means that nothing is shown or
        // counted.
        if (splashDialog is not { retry: > 0 } || string.IsNullOrWhiteSpace(splashDialog.attribute))
            return false;
        var shown = ConfigClient.GetSavedInt(splashDialog.attribute);
        if (shown >= splashDialog.retry)
            return false;
        // Counts before the dialog opens. With retry = 1, the first call saves 1 and returns true,
        // and the next finds 1 >= 1 and returns false.
        ConfigClient.SaveInt(splashDialog.attribute, shown + 1);
        return true;
    }

    public void ContinueStartup() => OpenFirstScene().FireAndForget();

    protected override void OnStart() => StartGameOrRestart().FireAndForget();

    /// <summary>If an error interrupts the start of the game, the game starts again in the same window.</summary>
    private async Task StartGameOrRestart()
    {
        // The filter lets cancellation through, so a wait ended by DestroyToken does not cause a
        // restart.
        try
        {
            await StartServices();
            await ShowDialogOrOpenFirstScene();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            LogManager.LogFailedAction("The game could not start", failure);
            // Counts of 0 and 1 lead to a restart and become 1 and 2. At 2 the failure is only
            // logged and the game stays where it is.
            if (CurrentGame.ProgramSession.FailedStartCount >= MaxRestartsAfterFailedStart)
                return;
            CurrentGame.ProgramSession.FailedStartCount++;
            RestartTransition.Current.SaveScreenshotBeforeRestart(Node, isBoardShown: false, continuesProgramSession: true);
            App.RequestRestart();
        }
    }

    private async Task StartServices()
    {
        // Initializes the random value first, because GoOnlineReminderSettings uses it.
        RandomValueForExperiments.Initialize();
        new Node(nameof(GoOnlineReminderSettings)).AddComponent<GoOnlineReminderSettings>();
        ViewFactory.Create(nameof(GameRoot));
        await Async.WaitForNextFrame(DestroyToken);
        new Node(nameof(AdsAndAnalyticsController)).AddComponent<AdsAndAnalyticsController>();
        // The property patterns are false for null, so the wait also covers the time before the
        // instances exist.
        var areServicesStarted = await Async.WaitUntil(
            () =>
                GameRoot is { AreServicesCreated: true, IsStarted: true }
                && AdsAndAnalyticsController.Instance is { AreServicesStarted: true },
            ServiceStartTimeoutSeconds,
            DestroyToken
        );
        // Unlike the config timeout, this one is fatal: the exception reaches StartGameOrRestart
        // and counts as a failed start.
        if (!areServicesStarted)
            throw new TimeoutException("The services of the game have not started");

        GameRoot.SplashScreen.Open();
        // Not awaited, so that the config and dialogs are handled meanwhile;
        // WaitForContentAndInitialization waits for its end.
        GameRoot.Initialization.Initialize(GameRoot.DestroyToken).FireAndForget();
    }

    private async Task ShowDialogOrOpenFirstScene()
    {
        // The result is ignored on purpose of going on: after 10 seconds startup continues with
        // the values that RemoteFeatures then has.
        await Async.WaitUntil(() => CurrentGame.IsRemoteConfigActivated, ConfigTimeoutSeconds, DestroyToken);
        LogManager.Log("VeskClient Main config Is Responded : " + CurrentGame.IsRemoteConfigActivated);

        var config = RemoteFeatures.MainSwitches.Value;
        SplashSceneData.SaveSeasonalBackground(config.use_concept_splash, config.concept_splash);
        // An optional update halts startup here just as a required one does; the dialog is only
        // told which it is.
        if (config.IsUpdateAvailable() || config.IsUpdateRequired())
        {
            ShowGameUpdateDialog(config.IsUpdateRequired(), config.update_desc);
            return;
        }

        var dialog = RemoteFeatures.SplashDialog.Value;
        // The order matters, because the second call uses up a showing, which must not happen
        // offline.
        var isDialogDue = Device.IsOnline && TryCountSplashDialogAsShown(dialog);
        if (isDialogDue)
            ViewFactory.Create<SplashScreenMessagePopup>(nameof(SplashScreenMessagePopup), DialogParent).Initialize(dialog!);
        else
            await OpenFirstScene();
    }

    private void ShowGameUpdateDialog(bool isUpdateForced, string? descriptionKeySuffix)
    {
        ViewFactory.Create<UpdateRequiredPopup>(nameof(UpdateRequiredPopup), DialogParent).Initialize(isUpdateForced, descriptionKeySuffix);
        GameRoot.SplashScreen.ShowTitleAndHideProgress();
    }

    private async Task OpenFirstScene()
    {
        await WaitForContentAndInitialization();
        // Must come after the wait: several calls can be waiting together, and only the first to
        // pass may start the load.
        if (_isFirstSceneLoadStarted)
            return;
        _isFirstSceneLoadStarted = true;
        const int noEvent = -1;
        var mainScene = new SceneData
        {
            PreviousSceneIndex = GameScenes.SplashSceneIndex,
            SceneIndex = GameScenes.MainSceneIndex,
            BoardWeekId = noEvent,
        };
        GameRoot.LoadingScreenController.StartSceneLoading(mainScene, isGameStart: true);
    }

    private async Task WaitForContentAndInitialization()
    {
        GameRoot.StartupStepReporter.SetStepState(StartupStep.MainSceneWaitAddressable, StartupStepState.Start);
        if (!GameRoot.Progress.IsInitializationFinished)
            LogManager.LogAlways("Waiting init response");
        // Has no timeout, so a download that the player has to repeat can take as long as it
        // needs.
        await Async.WaitUntil(
            () =>
                GameRoot.ContentDownloader.StartupDownloadStatus == ContentDownloadStatus.Valid
                && GameRoot.Progress.IsInitializationFinished,
            DestroyToken
        );
        GameRoot.StartupStepReporter.SetStepState(StartupStep.MainSceneWaitAddressable, StartupStepState.Finish);
    }
}

namespace RibbonRoom;

// The splash screen, and the restart that goes through it again.
public sealed partial class MasterController
{
    /// <summary>Starts over from the stored record without leaving the process.</summary>
    public void RestartApp()
    {
        EndRun();
        GameScene.Load(GameScene.SplashSceneIndex).Forget();
    }

    private void EndRun()
    {
        AdController.Instance?.AnswerBeforeTheEnd();
        FinishSaving();
        IsMainSceneStarted = IsMasterControllerInitCompletelyFinished = _isRecordFinal = false;
        SplashScreen.ResetController();
        OpenSplashScreen();
        ForgetPlayer();
        MasterFeatureHandler.PrepareForReInitialize();
        TopCollectableController.OnAppRestart();
        PopupManager.RestartApp();
        AvatarPortraitController.ClearPortraitCache();
        SDKController.Instance?.RestartAppProcess();
    }

    /// <summary>Starts over from the copy before the one that the board could not be built from; answers whether there is one.</summary>
    public bool TryOlderRecord()
    {
        if (IsFirstSession)
            return false;
        // What is left of the record in play must not take the copy's place.
        JsonUtils.SetAsyncSaveLocked(true);
        if (!JsonUtils.TryOlderCopy(KeyDefaultBoardLabel))
            return false;
        _isSaveRescued = true;
        RestartApp();
        return true;
    }

    /// <summary>The record that is loaded next may be somebody else's. Whatever a field here knows of the player ends with her.</summary>
    private void ForgetPlayer()
    {
        SceneData = new SceneData { IsAppRestart = true };
        (WaitingChest, _levelAnalyticsEntity) = (null, null);
        HasWaitingAnimationForMeta = WaitingRolloutXPFix = ReturnsToBoard = false;
        _inventoryOfferShown = _inventoryOfferShownForBoardEvent = false;
        MasterAnimationController.Forget();
        LeaderboardController.EndSession();
        // All that hold rewards sign up again as the game starts anew.
        ItemRewardConvertHandler.Initialize();
    }

    public void OpenSplashScreen()
    {
        SplashScreen.Init(GameConfig.SplashSceneData);
        SplashScreen.Node.SetActive(true);
    }

    public void CloseSplashScreen()
    {
        SessionFunnelController.SetGameStatus(GameSessionStatus.CloseSplash, GameStatusState.Finish);
        IsMainSceneStarted = Packs.AreInPlay = true;
        SplashScreen.Node.SetActive(false);
        SplashScreen.Close();
        MasterFeatureHandler.Tell<IMainSceneStartedHandler>(nameof(IMainSceneStartedHandler.OnMainSceneStarted), feature =>
            feature.OnMainSceneStarted()
        );
        TellOfRescuedSave().Forget();
        TopCollectableController.UpdateTexts();
        SessionFunnelController.FinalizeGameStatusEvents();
        LogManager.LogAll($"Ready to play after {Time.RealNow - SplashScreen.CinematicSeconds:0.0} s");
    }

    /// <summary>The start cannot go on without content that did not come.</summary>
    public void ShowCharDownloadPopup()
    {
        ScreenInput.EndScreenChange();
        SplashScreen.HideStatusTexts();
        EventBus<SplashScreenEvent.OpenDownloadCharPopup>.Raise(new());
        Views
            .Create<DownloadCharPopup>(nameof(DownloadCharPopup), SplashScreen.DownloadPopupParent)
            .InitializeInSplash(SplashScreen.HelpButton);
    }

    public bool IsLoadingScreensActive() => SplashScreen.Node.IsActiveInTree || LoadingScreenController.LoadingScreenParent.Active;

    public int GetSplashOpenDuration() => (int)(DateUtils.CurrentMillisecond() - (SDKController.Instance?.SdkInitStartTime ?? 0));
}

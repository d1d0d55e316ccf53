namespace RibbonRoom;

// The splash screen, and the restart that begins with it.
public sealed partial class MasterController
{
    /// <summary>Another game begins in this one's place with what is stored, which may be another player's. Her session goes on.</summary>
    public void RestartApp()
    {
        // A button may ask several times.
        if (App.IsRestartPending)
            return;
        // When the game closes, nobody listens any more.
        PopupManager.GetActivePopups().ForEach(popup => popup.ReportClosed());
        _ = ScreenInput.Block(this);
        _isRestarting = true;
        RestartState.SetLastScreen(SplashScreen.Node, isBoard: false, isSameSession: true);
        App.RequestRestart();
    }

    /// <summary>Starts over from the copy before the one that the board could not be built from; answers whether there is one.</summary>
    public bool TryRestartWithOlderSave()
    {
        if (IsFirstSession)
            return false;
        // What is left of the record in play must not take the copy's place.
        SaveWorker.Instance?.IsLocked = true;
        if (!JsonUtils.TryRestoreOlderCopy(MainBoardLabel, CurrentGame.Session.UnplayableSaveCopies))
            return false;
        CurrentGame.Session.IsRecoveredSaveWarningDue = true;
        RestartApp();
        return true;
    }

    public void CloseSplashScreen()
    {
        SessionFunnelController.SetStepState(StartupStep.CloseSplash, StartupStepState.Finish);
        Packs.AreActiveFilesFrozen = true;
        IsMainSceneStarted = true;
        SplashScreen.Node.SetActive(false);
        SplashScreen.Close();
        MasterFeatureHandler.NotifyFeatures<ISplashClosedHandler>(nameof(ISplashClosedHandler.OnSplashClosed), feature =>
            feature.OnSplashClosed()
        );
        ShowSaveWarningWhenIdle().FireAndForget();
        CurrencyCounters.RefreshAllCounters();
        SessionFunnelController.StopReportingSteps();
        LogManager.LogAlways($"Ready to play after {Time.RealSeconds - SplashScreen.CinematicSeconds:0.0} s");
    }

    /// <summary>The start cannot go on without content that did not come.</summary>
    public void ShowCharacterDownloadPopup()
    {
        ScreenInput.EndScreenChange();
        SplashScreen.HideStatusTexts();
        SplashScreen.HelpButton.SkipWaitBeforeFirstRetry();
        Views
            .Create<DownloadCharacterPopup>(nameof(DownloadCharacterPopup), SplashScreen.DownloadPopupParent)
            .InitializeOnSplashScreen(SplashScreen.HelpButton);
    }

    public bool IsLoadingScreenActive() => SplashScreen.Node.IsActiveInTree || LoadingScreenController.LoadingScreenParent.Active;

    public int GetMillisecondsSinceSdkStart() => (int)(DateUtils.GetCurrentMilliseconds() - (SDKController.Instance?.SdkStartTimeMs ?? 0));
}

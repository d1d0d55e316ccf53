namespace RibbonRoom;

public sealed partial class GameRoot : IGameWithReplaceableSave
{
    /// <summary>
    /// Restarts the game in the same window and loads the save from disk. By then, this may be the save of another player.
    /// </summary>
    public void RestartApp()
    {
        // Ignores further calls, because the player may click a button several times.
        if (App.IsRestartPending)
            return;
        // Reports the closing of the popups now, because it is too late while the game closes.
        PopupManager.GetActivePopups().ForEach(popup => popup.ReportClosed());
        _ = InputBlocker.Block(this);
        _isRestarting = true;
        RestartTransition.SaveScreenshotBeforeRestart(SplashScreen.Node, isBoardShown: false, continuesProgramSession: true);
        App.RequestRestart();
    }

    public Task WaitUntilRestartInterruptsNothing() =>
        Async.WaitUntil(() => IsMainSceneStarted && !InputBlocker.IsAnyBlockActive && !WouldRestartInterruptPlayer, DestroyToken);

    /// <summary>
    /// Restarts with an older copy of the save, because the current one can't be loaded, or no board can be built from it. If there is no
    /// such copy, opens the support dialog.
    /// </summary>
    public void RestartWithOlderSaveOrOfferSupport()
    {
        if (!TryRestartWithOlderSave())
            SplashScreen.HelpButton.OpenSupportDialog();
    }

    private bool TryRestartWithOlderSave()
    {
        if (IsFirstSession)
            return false;
        StopSavingUnplayableSave();
        var isRestored = JsonUtils.TrySwitchToOlderSaveCopy(SaveKeys.Player, CurrentGame.ProgramSession.UnplayableSaveCopies);
        if (!isRestored)
            return false;
        CurrentGame.ProgramSession.ShouldWarnAboutRecoveredSave = true;
        RestartApp();
        return true;
    }

    // Disables saving, because later changes of the unplayable save could overwrite the older copy.
    private static void StopSavingUnplayableSave() => QueuedSaveWriter.Instance?.IsSavingDisabled = true;

    public void CloseSplashScreen()
    {
        StartupStepReporter.SetStepState(StartupStep.CloseSplash, StartupStepState.Finish);
        ContentPacks.MustKeepActiveFiles = true;
        IsMainSceneStarted = true;
        SplashScreen.Node.SetActive(false);
        SplashScreen.Close();
        FeatureManager.NotifyFeatures<ISplashScreenClosedHandler>(nameof(ISplashScreenClosedHandler.OnSplashScreenClosed), feature =>
            feature.OnSplashScreenClosed()
        );
        SaveWarnings.ShowWarningAboutLoadedSaveWhenIdle(IsFirstSession, DestroyToken).FireAndForget();
        CurrencyCounters.RefreshAllCounters();
        StartupStepReporter.StopReportingSteps();
        LogManager.LogAlways($"Ready to play after {Time.RealSeconds - SplashScreen.WatchedCinematicSeconds:0.0} s");
    }

    public void ShowCharacterDownloadPopup()
    {
        InputBlocker.EndInputBlockOfScreenChange();
        SplashScreen.ShowTitleAndHideProgress();
        SplashScreen.HelpButton.KeepHiddenUntilFirstDownloadRetry();
        ViewFactory
            .Create<DownloadContentPopup>(nameof(DownloadContentPopup), SplashScreen.DownloadPopupParent)
            .InitializeOnSplashScreen(SplashScreen.HelpButton);
    }

    public bool IsLoadingScreenActive() => SplashScreen.Node.IsActiveInTree || LoadingScreenController.LoadingScreenParent.Active;

    public int GetMsSinceAnalyticsStart() =>
        (int)(DateUtils.GetCurrentUnixMilliseconds() - (AdsAndAnalyticsController.Instance?.AnalyticsStartTimeMs ?? 0));
}

namespace RibbonRoom;

/// <summary>Restarts the game in the same window. The new game loads the save from the disk, which may belong to another player.</summary>
public sealed class GameRestart(
    SaveStore saveStore,
    SplashScreenController splashScreen,
    StartupProgress progress,
    CancellationToken destroyToken
)
{
    private const double IdleSecondsBeforeRestart = 4 * 3600;

    public bool IsRestarting { get; private set; }

    private static bool WouldRestartInterruptPlayer =>
        GameRoot.Instance.IsAdOpen || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.IsTextInputActive;

    public void RestartApp()
    {
        // Ignores further calls, because the player may click a button several times.
        if (App.IsRestartPending)
            return;
        // Reports the closing of the popups now, because it is too late while the game closes.
        PopupManager.GetActivePopups().ForEach(popup => popup.ReportClosed());
        _ = InputBlocker.Block(splashScreen);
        IsRestarting = true;
        RestartTransition.Current.SaveScreenshotBeforeRestart(splashScreen.Node, isBoardShown: false, continuesProgramSession: true);
        App.RequestRestart();
    }

    public Task WaitUntilRestartInterruptsNothing() =>
        Async.WaitUntil(() => progress.IsMainSceneStarted && !InputBlocker.IsAnyBlockActive && !WouldRestartInterruptPlayer, destroyToken);

    /// <summary>
    /// Restarts with an older copy of the save, because the current one can't be loaded, or no board can be built from it. If there is no
    /// such copy, opens the support dialog.
    /// </summary>
    public void RestartWithOlderSaveOrOfferSupport()
    {
        if (!TryRestartWithOlderSave())
            splashScreen.HelpButton.OpenSupportDialog();
    }

    private bool TryRestartWithOlderSave()
    {
        if (progress.IsFirstSession)
            return false;
        // Disables saving, because later changes of the unplayable save could overwrite the older copy.
        QueuedSaveWriter.Instance?.IsSavingDisabled = true;
        var isRestored = StoredSaves.TrySwitchToOlderSaveCopy(SaveKeys.Player, CurrentGame.ProgramSession.UnplayableSaveCopies);
        if (!isRestored)
            return false;
        CurrentGame.ProgramSession.ShouldWarnAboutRecoveredSave = true;
        RestartApp();
        return true;
    }

    /// <summary>
    /// Prepares a restart if the player comes back after several hours, because some data is requested only at the start and would be
    /// outdated. Returns false if the game must continue without a restart.
    /// </summary>
    public bool TryPrepareRestartAfterAbsence()
    {
        if (Pointer.IdleSeconds < IdleSecondsBeforeRestart || !progress.IsMainSceneStarted || WouldRestartInterruptPlayer)
            return false;
        // Does not restart if the save can't be written or read at the moment, because the restart would then lose the progress that exists
        // only in memory.
        var isSaved = saveStore.SaveToDiskNow();
        if (!isSaved || !PlayerDataFiles.CanReadAllFiles)
            return false;
        LogManager.LogAlways("The player is back after hours");
        IsRestarting = true;
        // The board is still shown for a moment when the game already goes home, for example to grant the discovery box of a new level.
        var isMainBoardShown =
            CurrentGame.IsBoardShown && !CurrentGame.IsHomeScreenSelected && CurrentGame.ShownBoard is { IsEventBoard: false };
        RestartTransition.Current.SaveScreenshotBeforeRestart(splashScreen.Node, isMainBoardShown, continuesProgramSession: false);
        return true;
    }
}

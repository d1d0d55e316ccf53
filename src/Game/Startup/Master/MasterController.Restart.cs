namespace RibbonRoom;

// The splash screen, and the restart that begins with it.
public sealed partial class MasterController
{
    /// <summary>Another game begins in this one's place with what is stored, which may be another player's. Her session goes on.</summary>
    public void RestartApp()
    {
        // A button may ask several times.
        if (App.IsRestartDue)
            return;
        // When the game closes, nobody listens any more.
        PopupManager.GetActivePopups().ForEach(popup => popup.SendDismissEvent());
        _ = ScreenInput.Hold(this);
        _isFollowed = true;
        RestartState.Keep(SplashScreen.Node, isBoard: false, isSameSession: true);
        App.Restart();
    }

    /// <summary>Starts over from the copy before the one that the board could not be built from; answers whether there is one.</summary>
    public bool TryOlderRecord()
    {
        if (IsFirstSession)
            return false;
        // What is left of the record in play must not take the copy's place.
        SaveWorker.Instance?.IsLocked = true;
        if (!JsonUtils.TryOlderCopy(KeyDefaultBoardLabel, CurrentGame.Session.UnplayableCopies))
            return false;
        CurrentGame.Session.IsSaveRescued = true;
        RestartApp();
        return true;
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
        LogManager.LogToAll($"Ready to play after {Time.RealNow - SplashScreen.CinematicSeconds:0.0} s");
    }

    /// <summary>The start cannot go on without content that did not come.</summary>
    public void ShowCharDownloadPopup()
    {
        ScreenInput.EndScreenChange();
        SplashScreen.HideStatusTexts();
        SplashScreen.HelpButton.LeaveItToDialog();
        Views
            .Create<DownloadCharPopup>(nameof(DownloadCharPopup), SplashScreen.DownloadPopupParent)
            .InitializeInSplash(SplashScreen.HelpButton);
    }

    public bool IsLoadingScreensActive() => SplashScreen.Node.IsActiveInTree || LoadingScreenController.LoadingScreenParent.Active;

    public int GetSplashOpenDuration() => (int)(DateUtils.CurrentMillisecond() - (SDKController.Instance?.SdkInitStartTime ?? 0));
}

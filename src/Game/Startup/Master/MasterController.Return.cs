namespace RibbonRoom.Startup;

// Nobody ends a desktop game, and what is asked once at a start would grow old in one that stays open. So a return after hours is a start.
public sealed partial class MasterController
{
    /// <summary>Longer than a pause in the day, and shorter than a night.</summary>
    private const double HoursAwaySeconds = 4 * 3600;

    private const float FarewellSeconds = 0.25f;

    // By the machine's uptime: a clock that was set is no absence.
    private double _lastTouchedAt = Device.SystemUptime;

    /// <summary>The start brings her back to the board, where she was.</summary>
    public bool ReturnsToBoard { get; private set; }

    /// <summary>What a new start would take from her: a clip, a purchase, or what she has half typed.</summary>
    private bool HasSomethingUnderWay => IsAdsOpened || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.WantsText;

    /// <summary>A window that was left open gives no notice. Her first move in it is the return.</summary>
    private void WatchHands()
    {
        if (Pointer.LastUsed < Time.RealNow)
            return;
        StartAnewAfterHours();
        _lastTouchedAt = Device.SystemUptime;
    }

    private void StartAnewAfterHours()
    {
        var isLong = Device.SystemUptime - _lastTouchedAt >= HoursAwaySeconds;
        if (!isLong || !IsMainSceneStarted || IsLoadingScreensActive() || HasSomethingUnderWay)
            return;
        LogManager.LogAll("The player is back after hours");
        var wasOnBoard = PopupManager.IsGameplayActive && !BoardController.IsEventBoard;
        // What she has before her eyes gives way to the title softly.
        var before = PopupFarewell.PictureOf(Node.Root, SplashScreen.Node);
        before.Fade(0, FarewellSeconds).OnComplete(before.Node.Destroy);
        Store.SetString(KeyClock, _clock.Memory);
        BeginSession();
        EndRun();
        (ReturnsToBoard, _lastTouchedAt) = (wasOnBoard, Device.SystemUptime);
        // At once: another frame of the old game would note that the new day has been played.
        Scenes.Load(GameScene.ViewOf(GameScene.SplashSceneIndex));
    }

    private void BeginSession()
    {
        var analytics = ConfigClient.AnalyticsEntity!;
        analytics.IsFirstSession = false;
        analytics.StartSession();
        LastSessionDurationAtStartupMillisecond = DateUtils.GetLastSessionDuration();
        (SessionCounts, _lastSessionDurationMs) = (new(), 0);
        PopupManager.Manners.EndSitting();
        IAPController.IAPPackageManager.BeginSession();
    }
}

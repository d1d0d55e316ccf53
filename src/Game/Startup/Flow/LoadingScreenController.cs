namespace RibbonRoom;

/// <summary>The curtain that covers changes of screen and loads of scenes. At the start of the game the splash stands in for it.</summary>
public sealed class LoadingScreenController : BaseSubscriber
{
    private const float LabelSeconds = 0.15f;

    public Node LoadingScreenParent = null!;
    public Node LeftSide = null!;
    public Node RightSide = null!;
    public Node Loading = null!;

    /// <summary>What holds the halves together, unless the way leads to or from an event that has something of its own for it.</summary>
    public Node UsualBrooch = null!;
    public float CloseSeconds = 0.25f;
    public float OpenSeconds = 0.3f;

    /// <summary>How far each half is drawn aside when the curtain is open.</summary>
    public float OpenDistance = 900;

    private int _closings;

    private static MasterController Master => MasterController.Instance;

    /// <summary>Closes the curtain and changes the screen behind it. Whoever shows the new one opens it.</summary>
    public async Task Close(Action change)
    {
        await Draw(null);
        await Async.Delay(0.2f, Life);
        change();
    }

    public async Task CloseAndOpen(Action change, Action whenOpen)
    {
        await Close(change);
        await Async.Delay(0.3f, Life);
        await Open(whenOpen);
    }

    public async Task Open(Action whenOpen)
    {
        Loading.KillTweens();
        _ = Loading.ScaleTo(0, LabelSeconds).OnComplete(() => Loading.SetActive(false));
        var closings = _closings;
        await Slide(OpenDistance, OpenSeconds, Ease.InCubic);
        // The next switch may have begun to close it again meanwhile.
        if (closings == _closings)
            LoadingScreenParent.SetActive(false);
        whenOpen();
    }

    /// <summary>The splash, which stood in for the curtain, makes way for the first screen.</summary>
    public static async Task FinishSplash(Action whenOpen)
    {
        EventBus<ReportEvent.SplashOpened>.Raise(new());
        Master.SessionFunnelController.SetGameStatus(GameSessionStatus.CloseSplash, GameStatusState.Start);
        await Master.SplashScreen.Finish();
        Master.CloseSplashScreen();
        whenOpen();
    }

    /// <summary>Covers the screen and loads a scene. The new scene's navigator uncovers it when its first screen is ready.</summary>
    public void StartSceneLoading(SceneData sceneData, bool appOpen = false)
    {
        Master.Flights.AnimationEndTargets.ClearBoosters();
        Master.SceneData = sceneData;
        ScreenInput.BeginScreenChange();
        LoadScene(sceneData, appOpen).Forget();
    }

    private async Task LoadScene(SceneData sceneData, bool appOpen)
    {
        if (!appOpen)
        {
            // The way back wears what the way there did.
            var boardWeek = Math.Max(sceneData.EventIndex, sceneData.PreviousSceneData);
            await Draw(boardWeek > 0 ? Master.GetEventData(boardWeek) : null);
            await Async.Delay(0.25f, Life);
            Loading.SetScale(0);
            Loading.SetActive(true);
            await Loading.ScaleTo(1, LabelSeconds).Wait(Life);
        }

        var start = DateUtils.CurrentMillisecond();
        await GameScene.Load(sceneData.SceneIndex);
        var duration = DateUtils.CurrentMillisecond() - start;
        LogManager.Log("Scene loading last: " + duration);
        if (appOpen)
            ReportFirstLoadTime((int)duration);
        sceneData.LoadingProgress = 100;
        PopupManager.HandleOnSceneTranssion(sceneData);
    }

    private Task Draw(EventData? look)
    {
        EventThemeApplier.Dress(LoadingScreenParent, look);
        UsualBrooch.SetActive(look?.CurtainChar == null);
        _closings++;
        LoadingScreenParent.SetActive(true);
        return Slide(0, CloseSeconds, Ease.OutCubic);
    }

    private Task Slide(float distance, float seconds, Ease ease)
    {
        LeftSide.MoveAnchored(new(-distance, 0), seconds).With(ease);
        return RightSide.MoveAnchored(new(distance, 0), seconds).With(ease).Wait(Life);
    }

    // Analytics always get the first load ever measured on this machine.
    private static void ReportFirstLoadTime(int duration)
    {
        var first = Store.GetInt(JsonUtils.KeyFirstSceneLoadTime);
        if (first < 1)
            Store.SetInt(JsonUtils.KeyFirstSceneLoadTime, duration);
        LogManager.LogToAll(first < 1 ? $"Scene Loading time in ms: {duration}" : $"First Scene Loading time in ms: {first}");
        EventBus<ReportEvent.ScreenLoadFinished>.Raise(new(first < 1 ? duration : first));
    }
}

namespace RibbonRoom;

/// <summary>
/// The loading screen: a curtain that covers the screen while the game loads a scene or switches between home screen and board.
/// </summary>
public sealed class LoadingScreenController : GameComponent
{
    public const string SceneLoadDurationOfFirstStartKey = "first_scene_load_time";

    private const float LabelDelaySeconds = 0.25f;
    private const float LabelScaleAnimationSeconds = 0.15f;

    public Node LoadingScreenParent = null!;
    public Node LeftCurtain = null!;
    public Node RightCurtain = null!;
    public Node LoadingLabel = null!;

    /// <summary>The brooch that holds the two halves of the curtain together.</summary>
    public Node DefaultCurtainBrooch = null!;
    public float CurtainClosingSeconds = 0.25f;
    public float CurtainOpeningSeconds = 0.3f;

    public float CurtainOffsetXWhenOpen = 900;

    /// <summary>
    /// If an error was logged while the curtain is closed, it opens after this time. The code that should open it may have been
    /// interrupted.
    /// </summary>
    private const float MaxClosedSecondsAfterError = 12;

    private int _curtainClosingCount;
    private int _errorCountAtClosing;
    private float _closedSeconds;

    private static GameRoot GameRoot => GameRoot.Instance;

    /// <summary>
    /// Closes the curtain and then calls <paramref name="onCovered"/>, which changes the screen behind it. The caller must open the curtain
    /// again.
    /// </summary>
    public async Task CoverScreen(Action onCovered)
    {
        await Async.RunAndLogErrors(() => CloseCurtain(null));
        await Async.Delay(0.2f, DestroyToken);
        // If the screen behind the curtain cannot be changed, the curtain must still open again.
        Log.RunAndLogErrors(onCovered);
    }

    public async Task CoverAndUncoverScreen(Action onCovered, Action onUncovered)
    {
        await CoverScreen(onCovered);
        await Async.Delay(0.3f, DestroyToken);
        await UncoverScreen(onUncovered);
    }

    public async Task UncoverScreen(Action onUncovered)
    {
        LoadingLabel.KillTweens();
        _ = LoadingLabel.ScaleTo(0, LabelScaleAnimationSeconds).OnComplete(() => LoadingLabel.SetActive(false));
        var closings = _curtainClosingCount;
        await Async.RunAndLogErrors(() => SlideCurtains(CurtainOffsetXWhenOpen, CurtainOpeningSeconds, Ease.InCubic));
        // Hides the opened curtain, unless another switch of screens has already started to close it again.
        if (closings == _curtainClosingCount)
            LoadingScreenParent.SetActive(false);
        onUncovered();
    }

    /// <summary>Replaces the splash screen with the first screen.</summary>
    public static async Task FadeOutSplashScreen(Action onClosed)
    {
        EventBus<AnalyticsEvents.SplashScreenOpened>.Raise(new());
        GameRoot.StartupStepReporter.SetStepState(StartupStep.CloseSplash, StartupStepState.Start);
        await GameRoot.SplashScreen.FinishLoadingAndFadeOut();
        GameRoot.CloseSplashScreen();
        onClosed();
    }

    /// <summary>
    /// Closes the curtain and loads a scene. The navigator of the new scene opens the curtain again when the first screen is ready.
    /// </summary>
    public void StartSceneLoading(SceneData sceneData, bool isGameStart = false)
    {
        GameRoot.RewardFlights.FlightTargets.ClearBoosterButtons();
        GameRoot.SceneData = sceneData;
        InputBlocker.BlockInputForScreenChange();
        LoadScene(sceneData, isGameStart).FireAndForget();
    }

    protected override void UpdateEveryFrame()
    {
        _closedSeconds = LoadingScreenParent.Active ? _closedSeconds + Time.RealDeltaSeconds : 0;
        if (_closedSeconds < MaxClosedSecondsAfterError || Log.ErrorCount == _errorCountAtClosing)
            return;
        _closedSeconds = 0;
        UncoverScreen(() => BoardSceneController.Instance?.CameraController.RaiseScreenChangeCompleted()).FireAndForget();
    }

    private async Task LoadScene(SceneData sceneData, bool isGameStart)
    {
        if (!isGameStart)
            await CloseCurtainAndShowLabel(sceneData);

        var start = DateUtils.GetCurrentUnixMilliseconds();
        await GameScenes.LoadScene(sceneData.SceneIndex);
        var duration = DateUtils.GetCurrentUnixMilliseconds() - start;
        LogManager.Log("Scene loading last: " + duration);
        if (isGameStart)
            ReportSceneLoadTimeOfVeryFirstStart((int)duration);
        sceneData.SceneLoadingPercent = 100;
        PopupManager.OnSceneChanged(sceneData);
    }

    private async Task CloseCurtainAndShowLabel(SceneData sceneData)
    {
        // Uses the theme of the event for the curtain, both on the way to the event's board and on the way back.
        var boardWeek = Math.Max(sceneData.BoardWeekId, sceneData.PreviousBoardWeekId);
        await CloseCurtain(boardWeek > 0 ? GameRoot.FeatureManager.BoardWeekHandler.GetEventTheme(boardWeek) : null);
        await Async.Delay(LabelDelaySeconds, DestroyToken);
        LoadingLabel.SetScale(0);
        LoadingLabel.SetActive(true);
        await LoadingLabel.ScaleTo(1, LabelScaleAnimationSeconds).WaitForEnd(DestroyToken);
    }

    private Task CloseCurtain(BoardWeekThemeData? eventTheme)
    {
        Log.RunAndLogErrors(() => EventThemeApplier.ApplyThemeToTree(LoadingScreenParent, eventTheme));
        DefaultCurtainBrooch.SetActive(eventTheme?.CurtainChar == null);
        _curtainClosingCount++;
        _errorCountAtClosing = Log.ErrorCount;
        LoadingScreenParent.SetActive(true);
        return SlideCurtains(0, CurtainClosingSeconds, Ease.OutCubic);
    }

    private Task SlideCurtains(float offsetX, float seconds, Ease ease)
    {
        LeftCurtain.MoveToAnchoredPosition(new(-offsetX, 0), seconds).SetEase(ease);
        return RightCurtain.MoveToAnchoredPosition(new(offsetX, 0), seconds).SetEase(ease).WaitForEnd(DestroyToken);
    }

    // Reports how long the very first loading of a scene on this computer took. Later starts report the stored value again.
    private static void ReportSceneLoadTimeOfVeryFirstStart(int durationOfThisStartMs)
    {
        var firstDuration = KeyValueStore.GetInt(SceneLoadDurationOfFirstStartKey);
        var isVeryFirstStart = firstDuration < 1;
        if (isVeryFirstStart)
        {
            firstDuration = durationOfThisStartMs;
            KeyValueStore.SetInt(SceneLoadDurationOfFirstStartKey, durationOfThisStartMs);
            LogManager.LogAlways($"Scene Loading time in ms: {durationOfThisStartMs}");
        }
        else
            LogManager.LogAlways($"First Scene Loading time in ms: {firstDuration}");
        EventBus<AnalyticsEvents.ScreenLoadFinished>.Raise(new(firstDuration));
    }
}

namespace RibbonRoom;

/// <summary>
/// The splash screen, which is shown until the first screen is ready. It starts with the publisher's logo, and shows the title and the
/// loading bar if startup takes longer.
/// </summary>
public sealed class SplashScreenController : GameComponent, IConfigFetchPhaseListener
{
    private const int PercentageAtDownloadStart = 65,
        PercentageAtDownloadEnd = 98;
    private const float LoadingPercentPerSecondDuringStep = 20;
    private const float SecondsPerTip = 2;
    private const float FadeSeconds = 0.25f;
    private const float MinLogoSeconds = 0.6f;
    private const float TitleDelaySeconds = 1;
    private const float TitleDelaySecondsIfLoadingDone = 3;
    private const float TitleSecondsForNewPlayer = 0.9f;

    // Limits the speed of the loading bar. Without a download, startup takes only a few frames, and the bar would be full at once.
    private const float MaxBarPercentPerSecond = 200;

    public Group RootGroup = null!;
    public Node Logo = null!;
    public Group TitleScreen = null!;
    public Picture SplashScreenBackground = null!;
    public Node Title = null!;
    public Node ProgressRoot = null!;
    public Node LoadingBarFill = null!;
    public Label LoadingBarText = null!;
    public Label VersionText = null!;
    public Label UserIDText = null!;
    public Node DownloadPopupParent = null!;
    public SplashScreenHelpButton HelpButton = null!;

    private readonly SplashScreenTips _tips = new();
    private float _animatedBarPercentage,
        _maxPercentageDuringStep,
        _loadingPercentage,
        _tipShownSeconds;
    private string _shownTip = "";
    private int _percentageInText = -1;
    private bool _isCinematicOver,
        _isOpen,
        _isTitleShown;

    /// <summary>How many seconds of the opening scene the player watched after the game was already loaded.</summary>
    public double WatchedCinematicSeconds { get; private set; }

    /// <summary>The progress of startup in percent. It never decreases.</summary>
    public int LoadingPercentage => (int)_loadingPercentage;

    public void SetBackground(SplashSceneData splashScreenData)
    {
        SplashScreenBackground.Sprite = splashScreenData.GetBackgroundSprite();
    }

    public void Open()
    {
        _isOpen = true;
        _tips.ReloadTexts();
        ShowNextTip();
        ProgressRoot.SetActive(true);
        VersionText.Text = "v" + App.Version;
        UserIDText.Text = Installation.DeviceId;
        HelpButton.Init();
    }

    public void ShowTitleAndHideProgress()
    {
        ShowTitle();
        ProgressRoot.SetActive(false);
    }

    /// <summary>
    /// True for new players, also if the game starts again because an error has interrupted the start. Players who restart the game, and
    /// scripts that skip the tutorial, don't see the opening scene.
    /// </summary>
    private static bool ShouldPlayCinematic =>
        GameRoot.Instance.IsFirstSession
        && (!RestartTransition.IsProgramSessionContinued || CurrentGame.ProgramSession.FailedStartCount > 0)
        && AppSettings.Get(TutorialController.TutorialsEnabledSettingName) != "off";

    /// <summary>Plays the opening scene if a new player has to wait for startup.</summary>
    public async Task PlayCinematicWhileLoading()
    {
        if (!ShouldPlayCinematic)
            return;
        await Async.WaitUntil(() => Time.RealSeconds >= MinLogoSeconds, DestroyToken);
        var scene = await PlayCinematicThenBlockInput();
        _isCinematicOver = true;
        InputBlocker.EndInputBlockOfScreenChange();
        Logo.Active = false;
        TitleScreen.Alpha = 1;
        _isTitleShown = true;
        _ = scene.GetComponent<CinematicView>()!.RootGroup.Fade(0, FadeSeconds).OnComplete(scene.Destroy);
    }

    public async Task FinishLoadingAndFadeOut()
    {
        SetLoadingBarValue(100);
        // Reads the item sprites only now, because reading them earlier would delay startup.
        if (!Sprite.IsDrawingCacheBuiltIntoGame)
            Sprite.PreloadInBackground("items");
        if (_isTitleShown)
            await Async.WaitUntil(() => _animatedBarPercentage >= 100, DestroyToken);
        await Async.WaitUntil(() => Time.RealSeconds >= MinLogoSeconds, DestroyToken);
        App.RunsAtMaxSpeed = false;
        var cinematicToFadeOut = await PlayCinematicOrShowTitle();
        await DrawFirstFramesBehindSplashScreen();
        await RootGroup.Fade(0, FadeSeconds).WaitForEnd(DestroyToken);
        cinematicToFadeOut?.Destroy();
    }

    /// <returns>The node of the opening scene, or null if it is not played now.</returns>
    private async Task<Node?> PlayCinematicOrShowTitle()
    {
        if (_isCinematicOver)
            return null;
        if (!ShouldPlayCinematic)
        {
            await ShowTitleInsteadOfCinematic();
            return null;
        }
        var cinematicToFadeOut = await PlayCinematicThenBlockInput();
        HideLogoAndTitle();
        return cinematicToFadeOut;
    }

    private async Task ShowTitleInsteadOfCinematic()
    {
        if (!RestartTransition.IsProgramSessionContinued)
            CinematicView.LogCinematicDecision(willPlay: false);
        if (_isTitleShown || !GameRoot.Instance.IsFirstSession)
            return;
        ShowTitleAndHideProgress();
        await Async.Delay(TitleSecondsForNewPlayer, DestroyToken);
    }

    private void HideLogoAndTitle()
    {
        Logo.SetActive(false);
        TitleScreen.Alpha = 0;
    }

    // Draws the new screen before the splash screen fades out, because its first frame takes long and would cut the fade short.
    private async Task DrawFirstFramesBehindSplashScreen()
    {
        const float almostOpaque = 0.999f;
        RootGroup.Alpha = almostOpaque;
        await Async.WaitForFrames(2, DestroyToken);
    }

    private async Task<Node> PlayCinematicThenBlockInput()
    {
        HelpButton.IsAppearanceCountdownPaused = true;
        var startedAt = Time.RealSeconds;
        var scene = await CinematicView.PlayCinematic(RootGroup.Node);
        HelpButton.IsAppearanceCountdownPaused = false;
        WatchedCinematicSeconds = Time.RealSeconds - startedAt;
        return scene;
    }

    public void Close()
    {
        _isOpen = false;
        HelpButton.HideButtonAndSupportPopup();
    }

    public void ShowDownloadProgress(int percentage) =>
        SetLoadingBarValue(
            PercentageAtDownloadStart + (PercentageAtDownloadEnd - PercentageAtDownloadStart) * Math.Clamp(percentage, 0, 100) / 100
        );

    /// <summary>Updates the loading bar when a step of startup begins or ends.</summary>
    public void ShowStartupStep(StartupStep step, StartupStepState state)
    {
        const int unchanged = 0;
        var (startPercentage, slowTargetPercentage, finishPercentage) = step switch
        {
            StartupStep.SplashSceneStart => (1, unchanged, unchanged),
            StartupStep.MasterInitialize => (2, unchanged, 3),
            StartupStep.SendDataSave => (4, 20, 21),
            StartupStep.VeskGetFeatures => (22, 51, 59),
            StartupStep.VeskWaitAppsflyer => (60, unchanged, 61),
            StartupStep.VeskCalculateFeatures => (62, unchanged, 63),
            StartupStep.MainSceneWaitAddressable => (64, unchanged, 99),
            _ => (unchanged, unchanged, unchanged),
        };
        int reachedPercentage = state == StartupStepState.Start ? startPercentage : finishPercentage;
        if (reachedPercentage != unchanged)
            SetLoadingBarValue(reachedPercentage, maxPercentageDuringStep: slowTargetPercentage);
    }

    public void OnFetchPhaseChanged(ConfigFetchPhase phase, ConfigFetchPhaseState state)
    {
        if ((phase, state) == (ConfigFetchPhase.EncryptedDecryptData, ConfigFetchPhaseState.Start))
            SetLoadingBarValue(52);
        else if ((phase, state) == (ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Start))
            SetLoadingBarValue(53, maxPercentageDuringStep: 57);
        else if ((phase, state) == (ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Finish))
            SetLoadingBarValue(58);
    }

    public void OnFetchedConfigDefinitionsApplied() { }

    protected override void OnCreate()
    {
        base.OnCreate();
        TitleScreen.Alpha = 0;
        UpdateLoadingBar();
    }

    protected override void UpdateEveryFrame()
    {
        if (!_isOpen)
            return;
        AdvanceLoadingProgress();
        ShowNextTipIfDue();
        UpdateLoadingBar();
        // If everything is already loaded, the title is shown only after a longer delay, because the board will probably appear first.
        var isLoaded = _loadingPercentage >= 99;
        var titleDelaySeconds = isLoaded ? TitleDelaySecondsIfLoadingDone : TitleDelaySeconds;
        if (Time.RealSeconds > titleDelaySeconds)
            ShowTitle();
    }

    private void AdvanceLoadingProgress()
    {
        if (_loadingPercentage < _maxPercentageDuringStep)
            _loadingPercentage = Math.Min(
                _maxPercentageDuringStep,
                _loadingPercentage + LoadingPercentPerSecondDuringStep * Time.DeltaSeconds
            );
        _animatedBarPercentage = Math.Min(_loadingPercentage, _animatedBarPercentage + MaxBarPercentPerSecond * Time.DeltaSeconds);
    }

    private void ShowNextTipIfDue()
    {
        _tipShownSeconds += Time.DeltaSeconds;
        if (_tipShownSeconds >= SecondsPerTip)
            ShowNextTip();
    }

    private void ShowTitle()
    {
        if (_isTitleShown)
            return;
        _isTitleShown = true;
        TitleScreen.Fade(1, FadeSeconds).OnComplete(() => Logo.SetActive(false));
        Title.SetScale(0.7f);
        Title.ScaleTo(1, 0.5f).SetEase(Ease.OutBack);
    }

    /// <param name="percentage">The progress that has been reached.</param>
    /// <param name="maxPercentageDuringStep">The progress toward which the bar moves slowly while the next step is running.</param>
    private void SetLoadingBarValue(int percentage, int maxPercentageDuringStep = 0)
    {
        _loadingPercentage = Math.Clamp(percentage, _loadingPercentage, 100);
        _maxPercentageDuringStep = Math.Max(_maxPercentageDuringStep, maxPercentageDuringStep);
        ProgressRoot.SetActive(true);
    }

    private void ShowNextTip()
    {
        _shownTip = _tips.GetNextText();
        _tipShownSeconds = 0;
        _percentageInText = -1;
    }

    private void UpdateLoadingBar()
    {
        // Keeps the fill of the loading bar wide enough for its round ends.
        LoadingBarFill.AnchorMax = new(Maths.Lerp(0.07f, 1, _animatedBarPercentage / 100), 1);
        if (_percentageInText == (int)_animatedBarPercentage)
            return;
        _percentageInText = (int)_animatedBarPercentage;
        LoadingBarText.Text = $"{_shownTip} {NumberAndDateFormatter.FormatPercent(_percentageInText)}";
    }
}

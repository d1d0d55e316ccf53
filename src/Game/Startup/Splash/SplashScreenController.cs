namespace RibbonRoom;

/// <summary>
/// The splash screen, which is shown until the first screen is ready. It starts with the publisher's logo, and shows the title and the
/// loading bar if startup takes longer.
/// </summary>
public sealed class SplashScreenController : GameComponent
{
    private const float FadeSeconds = 0.25f;
    private const float MinLogoSeconds = 0.6f;
    private const float TitleDelaySeconds = 1;
    private const float TitleDelaySecondsIfLoadingDone = 3;
    private const float TitleSecondsForNewPlayer = 0.9f;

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

    private bool _isCinematicOver,
        _isOpen,
        _isTitleShown;

    /// <summary>How many seconds of the opening scene the player watched after the game was already loaded.</summary>
    public double WatchedCinematicSeconds { get; private set; }

    public LoadingBar LoadingBar => field ??= new(ProgressRoot, LoadingBarFill, LoadingBarText);

    public void SetBackground(SplashSceneData splashScreenData)
    {
        SplashScreenBackground.Sprite = splashScreenData.GetBackgroundSprite();
    }

    public void Open()
    {
        _isOpen = true;
        LoadingBar.Open();
        VersionText.Text = "v" + App.Version;
        UserIDText.Text = Installation.DeviceId;
        HelpButton.Init();
    }

    public void ShowTitleAndHideProgress()
    {
        ShowTitle();
        LoadingBar.Hide();
    }

    /// <summary>
    /// True for new players, also if the game starts again because an error has interrupted the start. Players who restart the game, and
    /// scripts that skip the tutorial, don't see the opening scene.
    /// </summary>
    private static bool ShouldPlayCinematic =>
        GameRoot.Instance.Progress.IsFirstSession
        && (!RestartTransition.Current.IsProgramSessionContinued || CurrentGame.ProgramSession.FailedStartCount > 0)
        && Tutorials.AreEnabled;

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
        LoadingBar.ShowLoadingFinished();
        // Reads the item sprites only now, because reading them earlier would delay startup.
        if (!Sprite.IsDrawingCacheBuiltIntoGame)
            Sprite.PreloadInBackground("items");
        if (_isTitleShown)
            await Async.WaitUntil(() => LoadingBar.IsFull, DestroyToken);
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
        if (!RestartTransition.Current.IsProgramSessionContinued)
            CinematicView.LogCinematicDecision(willPlay: false);
        if (_isTitleShown || !GameRoot.Instance.Progress.IsFirstSession)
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

    /// <summary>Lets the player repeat the download of content without which the game can't start.</summary>
    public void ShowDownloadPopup()
    {
        InputBlocker.EndInputBlockOfScreenChange();
        ShowTitleAndHideProgress();
        HelpButton.KeepHiddenUntilFirstDownloadRetry();
        ViewFactory.Create<DownloadContentPopup>(nameof(DownloadContentPopup), DownloadPopupParent).InitializeOnSplashScreen(HelpButton);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        TitleScreen.Alpha = 0;
        LoadingBar.UpdateView();
    }

    protected override void UpdateEveryFrame()
    {
        if (!_isOpen)
            return;
        LoadingBar.Advance();
        // If everything is already loaded, the title is shown only after a longer delay, because the board will probably appear first.
        var isLoaded = LoadingBar.LoadingPercentage >= 99;
        var titleDelaySeconds = isLoaded ? TitleDelaySecondsIfLoadingDone : TitleDelaySeconds;
        if (Time.RealSeconds > titleDelaySeconds)
            ShowTitle();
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
}

namespace RibbonRoom;

/// <summary>
/// The picture until the first screen is ready. It goes on showing the publisher's mark; title, loading bar and teasers come for those
/// who wait longer. A new player meets the title in any case.
/// </summary>
public sealed class SplashScreenController : BaseSubscriber, IConfigStatusListener
{
    private const float CreepPointsPerSecond = 20;
    private const float TeaserSeconds = 2;
    private const float FadeSeconds = 0.25f;
    private const float MarkSeconds = 0.6f;
    private const float PatienceSeconds = 1;
    private const float FirstMeetingSeconds = 0.9f;

    // The steps of a local start all end within a few frames; the bar follows them at a pace the eye can.
    private const float ShownPointsPerSecond = 200;

    public Group Whole = null!;
    public Node Mark = null!;
    public Group TitleScreen = null!;
    public Picture SplashScreenBackground = null!;
    public Node Title = null!;
    public Node ProgressRoot = null!;
    public Node BarFill = null!;
    public Label BarText = null!;
    public Label VersionText = null!;
    public Label UserIDText = null!;
    public Node DownloadPopupParent = null!;
    public SplashSceneHelpButtonController HelpButton = null!;

    private readonly MakeoverRandomTextProcessor _teasers = new();
    private float _shown,
        _creepTo,
        _percentage,
        _teaserAge;
    private string _loadingText = "";
    private int _writtenPercentage = -1;
    private bool _isOpeningOver,
        _isOpen,
        _isTitleShown;

    /// <summary>For how long the opening scene kept the player from a game that was ready.</summary>
    public double CinematicSeconds { get; private set; }

    /// <summary>How far the start has come. It only grows.</summary>
    public int Percentage => (int)_percentage;

    public void Init(SplashSceneData splashScreenData)
    {
        SplashScreenBackground.Sprite = splashScreenData.GetSplashScreen();
    }

    public void Open()
    {
        _isOpen = true;
        _teasers.Init();
        ShowNextTeaser();
        ProgressRoot.SetActive(true);
        VersionText.Text = "v" + App.Version;
        UserIDText.Text = SDKController.Instance?.AnalyticsEntity?.IdentifierEntity?.DeviceID ?? "";
        HelpButton.Init();
    }

    public void HideStatusTexts()
    {
        ShowTitle();
        ProgressRoot.SetActive(false);
    }

    /// <summary>A new player first sees how it all began. Who knows the game already, or lets a script play it, does not.</summary>
    private static bool IsCinematicExist =>
        MasterController.Instance.IsFirstSession && !RestartState.IsSameSession && Settings.Get(TutorialController.LessonsSetting) != "off";

    /// <summary>For a new player who has to wait: the opening scene comes now, and the title with its bar after it.</summary>
    public async Task PlayOpening()
    {
        if (!IsCinematicExist)
            return;
        await Async.Until(() => Time.RealNow >= MarkSeconds, Life);
        var scene = await PlayCinematic();
        _isOpeningOver = true;
        ScreenInput.EndScreenChange();
        (Mark.Active, TitleScreen.Alpha, _isTitleShown) = (false, 1, true);
        _ = scene.Get<CinematicView>()!.Whole.Fade(0, FadeSeconds).OnComplete(scene.Destroy);
    }

    /// <summary>Fills the bar, if there is one, and fades away.</summary>
    public async Task Finish()
    {
        SetLoadingBarValue(100);
        // Most pieces are not on the board yet: reading them all earlier would only keep the start waiting.
        if (!Sprite.AreDrawn)
            Sprite.WarmUp("items");
        if (_isTitleShown)
            await Async.Until(() => _shown >= 100, Life);
        await Async.Until(() => Time.RealNow >= MarkSeconds, Life);
        App.IsInHurry = false;
        if (!IsCinematicExist && !RestartState.IsSameSession)
            CinematicView.LogChoice(isPlayed: false);
        Node? scene = null;
        if (IsCinematicExist && !_isOpeningOver)
        {
            scene = await PlayCinematic();
            Mark.SetActive(false);
            TitleScreen.Alpha = 0;
        }
        else if (!_isTitleShown && MasterController.Instance.IsFirstSession)
        {
            HideStatusTexts();
            await Async.Delay(FirstMeetingSeconds, Life);
        }
        // The first look at what lies behind takes long, and would take it from the fading.
        Whole.Alpha = 0.999f;
        await Async.Frames(2, Life);
        await Whole.Fade(0, FadeSeconds).Wait(Life);
        scene?.Destroy();
    }

    private async Task<Node> PlayCinematic()
    {
        (HelpButton.IsPaused, var began) = (true, Time.RealNow);
        var scene = await CinematicView.Play(Whole.Node);
        (HelpButton.IsPaused, CinematicSeconds) = (false, Time.RealNow - began);
        return scene;
    }

    public void Close()
    {
        _isOpen = false;
        HelpButton.Close();
    }

    /// <summary>Maps the progress of a content download onto its stretch of the bar.</summary>
    public void OpenDownloadingState(int percentage) => SetLoadingBarValue(65 + 33 * Math.Clamp(percentage, 0, 100) / 100);

    /// <summary>The start has begun or ended one of its steps.</summary>
    public void ShowStep(GameSessionStatus status, GameStatusState state)
    {
        var (start, creepTo, finish) = status switch
        {
            GameSessionStatus.SplashSceneStart => (1, 0, 0),
            GameSessionStatus.MasterInitialize => (2, 0, 3),
            GameSessionStatus.SendDataSave => (4, 20, 21),
            GameSessionStatus.VeskGetFeatures => (22, 51, 59),
            GameSessionStatus.VeskWaitAppsflyer => (60, 0, 61),
            GameSessionStatus.VeskCalculateFeatures => (62, 0, 63),
            GameSessionStatus.MainSceneWaitAddressable => (64, 0, 99),
            _ => (0, 0, 0),
        };
        SetLoadingBarValue(state == GameStatusState.Start ? start : finish, creepTo);
    }

    public void SetListenerStatus(ConfigStatus status, StatusState state)
    {
        if ((status, state) == (ConfigStatus.EncryptedDecryptData, StatusState.Start))
            SetLoadingBarValue(52);
        else if ((status, state) == (ConfigStatus.SaveFeaturesTotal, StatusState.Start))
            SetLoadingBarValue(53, creepTo: 57);
        else if ((status, state) == (ConfigStatus.SaveFeaturesTotal, StatusState.Finish))
            SetLoadingBarValue(58);
    }

    public void AllStatusFinalized() { }

    protected override void OnCreate()
    {
        base.OnCreate();
        TitleScreen.Alpha = 0;
        ShowBar();
    }

    protected override void UpdateTick()
    {
        if (!_isOpen)
            return;
        if (_percentage < _creepTo)
            _percentage = Math.Min(_creepTo, _percentage + CreepPointsPerSecond * Time.Delta);
        _shown = Math.Min(_percentage, _shown + ShownPointsPerSecond * Time.Delta);
        _teaserAge += Time.Delta;
        if (_teaserAge >= TeaserSeconds)
            ShowNextTeaser();
        ShowBar();
        // Once all is loaded the board is only a moment away.
        if (Time.RealNow > (_percentage < 99 ? 1 : 3) * PatienceSeconds)
            ShowTitle();
    }

    private void ShowTitle()
    {
        if (_isTitleShown)
            return;
        _isTitleShown = true;
        TitleScreen.Fade(1, FadeSeconds).OnComplete(() => Mark.SetActive(false));
        Title.SetScale(0.7f);
        Title.ScaleTo(1, 0.5f).With(Ease.OutBack);
    }

    /// <param name="percentage">What has been reached.</param>
    /// <param name="creepTo">Where the bar creeps while the next step keeps it waiting.</param>
    private void SetLoadingBarValue(int percentage, int creepTo = 0)
    {
        if (percentage == 0)
            return;
        _percentage = Math.Clamp(percentage, _percentage, 100);
        _creepTo = Math.Max(_creepTo, creepTo);
        ProgressRoot.SetActive(true);
    }

    private void ShowNextTeaser() => (_loadingText, _teaserAge, _writtenPercentage) = (_teasers.GetNextText(), 0, -1);

    private void ShowBar()
    {
        // Never narrower than its own round ends.
        BarFill.AnchorMax = new(Maths.Lerp(0.07f, 1, _shown / 100), 1);
        if (_writtenPercentage == (int)_shown)
            return;
        _writtenPercentage = (int)_shown;
        BarText.Text = $"{_loadingText} {Written.Share(_writtenPercentage)}";
    }
}

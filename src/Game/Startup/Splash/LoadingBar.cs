namespace RibbonRoom;

/// <summary>The loading bar of the splash screen, with a tip above it. It shows how much of the start is done, and never moves back.</summary>
public sealed class LoadingBar(Node root, Node fill, Label text) : IConfigFetchPhaseListener
{
    private const int PercentageAtDownloadStart = 65,
        PercentageAtDownloadEnd = 98;
    private const float LoadingPercentPerSecondDuringStep = 20;
    private const float SecondsPerTip = 2;

    // Limits the speed of the loading bar. Without a download, startup takes only a few frames, and the bar would be full at once.
    private const float MaxBarPercentPerSecond = 200;

    private readonly SplashScreenTips _tips = new();
    private float _animatedBarPercentage,
        _maxPercentageDuringStep,
        _loadingPercentage,
        _tipShownSeconds;
    private string _shownTip = "";
    private int _percentageInText = -1;

    /// <summary>The progress of startup in percent. It never decreases.</summary>
    public int LoadingPercentage => (int)_loadingPercentage;

    /// <summary>True if the visible bar has reached its end.</summary>
    public bool IsFull => _animatedBarPercentage >= 100;

    public void Open()
    {
        _tips.ReloadTexts();
        ShowNextTip();
        root.SetActive(true);
    }

    public void Hide() => root.SetActive(false);

    public void ShowLoadingFinished() => SetPercentage(100);

    public void ShowDownloadProgress(int percentage) =>
        SetPercentage(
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
            SetPercentage(reachedPercentage, maxPercentageDuringStep: slowTargetPercentage);
    }

    public void OnFetchPhaseChanged(ConfigFetchPhase phase, ConfigFetchPhaseState state)
    {
        if ((phase, state) == (ConfigFetchPhase.EncryptedDecryptData, ConfigFetchPhaseState.Start))
            SetPercentage(52);
        else if ((phase, state) == (ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Start))
            SetPercentage(53, maxPercentageDuringStep: 57);
        else if ((phase, state) == (ConfigFetchPhase.SaveFeaturesTotal, ConfigFetchPhaseState.Finish))
            SetPercentage(58);
    }

    public void OnFetchedConfigDefinitionsApplied() { }

    /// <summary>Moves the bar by the time of one frame.</summary>
    public void Advance()
    {
        if (_loadingPercentage < _maxPercentageDuringStep)
            _loadingPercentage = Math.Min(
                _maxPercentageDuringStep,
                _loadingPercentage + LoadingPercentPerSecondDuringStep * Time.DeltaSeconds
            );
        _animatedBarPercentage = Math.Min(_loadingPercentage, _animatedBarPercentage + MaxBarPercentPerSecond * Time.DeltaSeconds);
        _tipShownSeconds += Time.DeltaSeconds;
        if (_tipShownSeconds >= SecondsPerTip)
            ShowNextTip();
        UpdateView();
    }

    public void UpdateView()
    {
        // Keeps the fill of the loading bar wide enough for its round ends.
        fill.AnchorMax = new(Maths.Lerp(0.07f, 1, _animatedBarPercentage / 100), 1);
        if (_percentageInText == (int)_animatedBarPercentage)
            return;
        _percentageInText = (int)_animatedBarPercentage;
        text.Text = $"{_shownTip} {NumberAndDateFormatter.FormatPercent(_percentageInText)}";
    }

    /// <param name="percentage">The progress that has been reached.</param>
    /// <param name="maxPercentageDuringStep">The progress toward which the bar moves slowly while the next step is running.</param>
    private void SetPercentage(int percentage, int maxPercentageDuringStep = 0)
    {
        _loadingPercentage = Math.Clamp(percentage, _loadingPercentage, 100);
        _maxPercentageDuringStep = Math.Max(_maxPercentageDuringStep, maxPercentageDuringStep);
        root.SetActive(true);
    }

    private void ShowNextTip()
    {
        _shownTip = _tips.GetNextText();
        _tipShownSeconds = 0;
        _percentageInText = -1;
    }
}

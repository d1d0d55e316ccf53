namespace RibbonRoom;

/// <summary>The help button, which appears when startup takes far too long. It stays hidden as long as a download makes progress.</summary>
public sealed class SplashScreenHelpButton
    : GameComponent,
        IEventReceiver<BoardEvents.RetryContentDownload>,
        IEventReceiver<SplashScreenEvents.DownloadProgressChanged>
{
    private const float SecondsUntilShown = 23,
        SecondsUntilShownDuringDownload = 13;

    public Node Button = null!;
    public Node DialogParent = null!;

    private SplashScreenSupportPopup? _supportPopup;
    private float _remainingWaitSeconds;
    private bool _hasRetriedDownload;

    public bool IsShown => Button.Active;
    public bool IsSupportPopupShown => _supportPopup is { IsShown: true };

    /// <summary>True while the opening scene plays. Its time does not count towards the wait after which the help button appears.</summary>
    public bool IsAppearanceCountdownPaused { get; set; }

    public void Init()
    {
        HideButtonAndSupportPopup();
        _remainingWaitSeconds = SecondsUntilShown;
        _hasRetriedDownload = false;
        IsAppearanceCountdownPaused = false;
    }

    public void HideButtonAndSupportPopup()
    {
        _remainingWaitSeconds = 0;
        SetButtonShown(false);
        GeneralUtils.DestroyNodeAndClearReference(ref _supportPopup);
    }

    public void OnClicked()
    {
        HideButtonAndSupportPopup();
        _supportPopup = ViewFactory.Create<SplashScreenSupportPopup>(nameof(SplashScreenSupportPopup), DialogParent);
        _supportPopup.OpenSupportPopup();
    }

    /// <summary>Opens the support dialog when the game can't start.</summary>
    public void OpenSupportDialog()
    {
        InputBlocker.EndInputBlockOfScreenChange();
        OnClicked();
    }

    /// <summary>
    /// Stops the countdown after which the help button appears, because the download popup, which is open now, also offers help.
    /// </summary>
    public void KeepHiddenUntilFirstDownloadRetry()
    {
        if (!_hasRetriedDownload)
            _remainingWaitSeconds = 0;
    }

    public void OnEvent(BoardEvents.RetryContentDownload e)
    {
        if (!_hasRetriedDownload)
            _remainingWaitSeconds = SecondsUntilShownDuringDownload;
        _hasRetriedDownload = true;
    }

    public void OnEvent(SplashScreenEvents.DownloadProgressChanged e)
    {
        if (IsSupportPopupShown)
            _supportPopup!.OnCloseClicked();
        HideButtonAndSupportPopup();
        _remainingWaitSeconds = SecondsUntilShownDuringDownload;
        _hasRetriedDownload = false;
    }

    protected override void UpdateEveryFrame()
    {
        if (_remainingWaitSeconds <= 0 || IsAppearanceCountdownPaused)
            return;
        _remainingWaitSeconds -= Time.DeltaSeconds;
        if (_remainingWaitSeconds > 0)
            return;
        InputBlocker.EndInputBlockOfScreenChange();
        SetButtonShown(true);
    }

    private void SetButtonShown(bool isShown)
    {
        if (Button.Active == isShown)
            return;
        Button.SetActive(isShown);
        EventBus<SplashScreenEvents.HelpButtonToggled>.Raise(new(isShown));
    }
}

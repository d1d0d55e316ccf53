namespace RibbonRoom;

/// <summary>The button that appears when the start takes far too long. A download that gets on keeps it away.</summary>
public sealed class SplashSceneHelpButtonController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.RetryContentDownload>,
        IEventReceiver<SplashScreenEvent.ForegroundDownloadNewStepStarted>
{
    private const float InitialWaitSeconds = 23,
        DownloadWaitSeconds = 13;

    public Node Button = null!;
    public Node DialogParent = null!;

    private SplashScreenSupportPopup? _supportPopup;
    private float _wait;
    private bool _hasRetried;

    public bool IsShown => Button.Active;
    public bool IsSupportShown => _supportPopup is { IsShown: true };

    /// <summary>The opening scene takes nobody's patience.</summary>
    public bool IsPaused { get; set; }

    public void Init()
    {
        Close();
        (_wait, _hasRetried, IsPaused) = (InitialWaitSeconds, false, false);
    }

    public void Close()
    {
        _wait = 0;
        Show(false);
        GeneralUtils.DestroyMakeNull(ref _supportPopup);
    }

    public void OnClick()
    {
        Close();
        _supportPopup = Views.Create<SplashScreenSupportPopup>(nameof(SplashScreenSupportPopup), DialogParent);
        _supportPopup.Open();
    }

    /// <summary>For a start that cannot go on.</summary>
    public void OfferSupport()
    {
        ScreenInput.EndScreenChange();
        OnClick();
    }

    /// <summary>The first time the dialog that asks to try again is help enough.</summary>
    public void LeaveItToDialog()
    {
        if (!_hasRetried)
            _wait = 0;
    }

    public void OnEvent(BoardEvent.RetryContentDownload e)
    {
        if (!_hasRetried)
            _wait = DownloadWaitSeconds;
        _hasRetried = true;
    }

    public void OnEvent(SplashScreenEvent.ForegroundDownloadNewStepStarted e)
    {
        if (IsSupportShown)
            _supportPopup!.CloseClicked();
        Close();
        (_wait, _hasRetried) = (DownloadWaitSeconds, false);
    }

    protected override void UpdateTick()
    {
        if (_wait <= 0 || IsPaused || (_wait -= Time.Delta) > 0)
            return;
        ScreenInput.EndScreenChange();
        Show(true);
    }

    private void Show(bool isShown)
    {
        if (Button.Active == isShown)
            return;
        Button.SetActive(isShown);
        EventBus<SplashScreenEvent.HelpButtonActive>.Raise(new(isShown));
    }
}

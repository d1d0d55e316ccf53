namespace VevazAzovaz.Startup;

/// <summary>The button that appears when the start takes far too long.</summary>
public sealed class SplashSceneHelpButtonController : BaseSubscriber
{
    private const float InitialWaitSeconds = 23;

    public Node Button = null!;
    public Node DialogParent = null!;

    private Tween? _countdown;
    private SplashScreenSupportPopup? _supportPopup;

    public void Init()
    {
        Close();
        _countdown = Tween.After(InitialWaitSeconds, OpenHelpButton, Node);
    }

    public void Close()
    {
        _countdown?.Kill();
        Button.SetActive(false);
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

    private void OpenHelpButton()
    {
        ScreenInput.EndScreenChange();
        Button.SetActive(true);
    }
}

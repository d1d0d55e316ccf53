/*
 * Offers a download in three situations and leads on from it. Initialize serves the next character
 * and a visit, InitializeInSplash serves the splash, and both end in Arrange, which sets the parts
 * from the flags. DownloadClick checks the connection first; on the splash it then destroys the
 * popup and raises an event for a retry, and elsewhere it runs Download, which ends in a visit, a
 * new popup or a warning. The splash events hide the popup while support is open.
 */
namespace RibbonRoom;

/// <summary>
/// Fetches what is missing: the next character, one that the player visits, or, over the splash, whatever the start cannot do without.
/// </summary>
public sealed class DownloadCharPopup
    : BasePopup,
        IEventReceiver<SplashScreenEvent.SupportPopupOpened>,
        IEventReceiver<SplashScreenEvent.SupportPopupClosed>,
        IEventReceiver<SplashScreenEvent.HelpButtonActive>
{
    private const string CheckYourInternet = "key_checkyourinternet";

    // Over the picture, but not over a face.
    private const float WarningHeight = 1.2f;

    public Label DownloadText = null!,
        ImageText = null!,
        ProgressText = null!;
    public Node ScreenBlocker = null!,
        PopupHolder = null!;
    public Node ContinueRoot = null!,
        ProgressRoot = null!;
    public Node CloseButton = null!,
        NotifyRoot = null!,
        NewCharsBackground = null!;
    public ProgressBar ProgressBar = null!;

    /// <summary>
    /// _isPressed stops a second tap from starting a second download. Download clears it when the
    /// attempt is over; on the splash it stays set, as the popup is destroyed.
    /// </summary>
    private bool _isSplash,
        _isVisit,
        _isPressed;
    private int _charIndexToDownload;

    private static MasterController Master => MasterController.Instance;

    /// <summary>
    /// On the splash the back action must not close the popup, just as Arrange hides the close
    /// button there.
    /// </summary>
    public override Action BackAction => _isSplash ? StayOpen : CloseClick;

    public override string GetName() => "download_character";

    public void Initialize(int charIndexToDownload, bool isVisit)
    {
        (_charIndexToDownload, _isVisit) = (charIndexToDownload, isVisit);
        Arrange();
    }

    /// <summary>Stands over the splash, which has no popup queue. It cannot be closed, only tried.</summary>
    public void InitializeInSplash(SplashSceneHelpButtonController helpButton)
    {
        // Must be set before Arrange, which reads it for the blocker, the close button and the
        // texts.
        _isSplash = true;
        Arrange();
        // Arrange has just switched the blocker on, so this has to come after it.
        ScreenBlocker.SetActive(!helpButton.IsShown);
        // Support may have been opened before this popup existed, in which case its opening event
        // has already passed.
        if (helpButton.IsSupportShown)
            GiveWayToSupport(true);
        PopupHolder.SetScale(0.7f);
        PopupHolder.ScaleTo(1, 0.38f).With(Ease.OutBack);
        SendShowEvent();
    }

    public void DownloadClick()
    {
        // Being offline leaves _isPressed unset, so the player can tap again as soon as the
        // connection is back.
        if (!Device.IsOnline)
        {
            LogManager.Log("Error. Check internet connection!");
            ThrowWarning();
        }
        else if (!_isPressed)
        {
            _isPressed = true;
            if (_isSplash)
            {
                Node.Destroy();
                EventBus<BoardEvent.RetryContentDownload>.Raise(new());
            }
            else
                Download().Forget();
        }
    }

    public void CloseClick() => Close();

    public void OnEvent(SplashScreenEvent.SupportPopupOpened e) => GiveWayToSupport(true);

    public void OnEvent(SplashScreenEvent.SupportPopupClosed e) => GiveWayToSupport(false);

    /// <summary>The help button lies below the blocker.</summary>
    public void OnEvent(SplashScreenEvent.HelpButtonActive e) => ScreenBlocker.SetActive(_isSplash && !e.IsActive);

    /// <summary>
    /// Hides the holder and not the whole node, so the popup keeps its state and can be shown
    /// again. Outside the splash the blocker stays off either way.
    /// </summary>
    private void GiveWayToSupport(bool isSupportOpen)
    {
        PopupHolder.SetActive(!isSupportOpen);
        ScreenBlocker.SetActive(_isSplash && !isSupportOpen);
    }

    private void ThrowWarning()
    {
        var (toasts, place, text) = (
            Master.CommonFactoryService.WarningTextFactory,
            PopupHolder.WorldPosition + new Vector2(0, WarningHeight),
            Localizer.Text(CheckYourInternet)
        );
        if (_isSplash)
            toasts.ThrowWithOptionsCreate(place, text, Node, WarningText.Options.BigOption with { SortingData = new("TopLayer", 30_015) });
        else
            toasts.ThrowWithOptions(place, text, WarningText.Options.BigOption);
    }

    private void Arrange()
    {
        ProgressBar.Initialize(100, 0);
        ContinueRoot.SetActive(true);
        ProgressRoot.SetActive(false);
        CloseButton.SetActive(!_isSplash);
        ScreenBlocker.SetActive(_isSplash);
        NotifyRoot.SetActive(_isSplash);
        NewCharsBackground.SetActive(!_isSplash);
        // The next character shows DownloadText, a visit shows ImageText, and the splash shows
        // neither but has NotifyRoot. The title is shared by the splash and a visit.
        DownloadText.Node.SetActive(!_isVisit && !_isSplash);
        TitleText!.Text = Localizer.Text(_isSplash || _isVisit ? "key_update" : "key_newcharacter");
        ImageText.Text = Localizer.Text(_isVisit ? "key_downloadrequired_2" : "key_newcharacter");
        ImageText.Node.SetActive(_isVisit);
    }

    private async Task Download()
    {
        ContinueRoot.SetActive(false);
        // Resets the text and the bar before they become visible, so that a second try does not
        // flash the progress of the failed one.
        ShowProgress(0);
        ProgressRoot.SetActive(true);
        var isHere = await Master.ContentDownloader.DownloadCharacter(_charIndexToDownload, ShowProgress);
        // The player can close the popup while the download runs. Nothing may then touch its nodes
        // or open a visit that she no longer waits for.
        if (IsDestroyed)
            return;
        _isPressed = false;
        if (!isHere)
        {
            // A failed download brings the button back, and with _isPressed cleared the player can
            // try again in the same popup.
            ContinueRoot.SetActive(true);
            ProgressRoot.SetActive(false);
            ThrowWarning();
        }
        else if (_isVisit)
        {
            Close();
            CollectionCharGroupItemController.Visit(_charIndexToDownload);
        }
        else
            NewCharacterPopup.Open();
    }

    private void ShowProgress(float share)
    {
        // The downloader holds this method as a callback and may still report after the popup is
        // gone.
        if (IsDestroyed)
            return;
        // The share runs from 0 to 1 and the cast cuts off the fraction, so 0.996 shows as 99 and
        // not as 100.
        var percentage = (int)(100 * share);
        ProgressText.Text = Written.Share(percentage);
        ProgressBar.Initialize(100, percentage);
    }
}

/*
 * Offers a content download and follows it through. Initialize (for a character) or
 * InitializeOnSplashScreen (for the start of the game) sets the mode flags, and UpdateUI derives
 * from them what is visible, so one of the two has to run before the player can act. A tap on the
 * download button then either destroys the popup and raises an event that asks for the content
 * again, or runs DownloadCharacter, which shows progress and ends by offering a retry, visiting
 * the character or opening the new character's popup.
 */
namespace RibbonRoom;

/// <summary>Downloads missing content: a character or, on the splash screen, everything that the game needs to start.</summary>
public sealed class DownloadContentPopup
    : BasePopup,
        IEventReceiver<SplashScreenEvents.SupportPopupOpened>,
        IEventReceiver<SplashScreenEvents.SupportPopupClosed>,
        IEventReceiver<SplashScreenEvents.HelpButtonToggled>
{
    private const string NoConnectionTextKey = "key_checkyourinternet";

    // The distance of the connection warning from the popup's center. It is chosen so that the warning covers no face.
    private const float ConnectionWarningOffsetY = 1.2f;

    public Label NewCharacterText = null!,
        DownloadRequiredText = null!,
        ProgressText = null!;
    public Node ClickBlocker = null!,
        PopupPanel = null!;
    public Node DownloadPanel = null!,
        ProgressPanel = null!;
    public Node CloseButton = null!,
        NoticeShownOnSplashScreen = null!,
        NewCharacterBackground = null!;
    public ProgressBar ProgressBar = null!;

    /// <summary>
    /// The first two flags choose the mode and are set before UpdateUI reads them.
    /// _isDownloadStarted stays true while a character download runs, so further taps are ignored.
    /// </summary>
    private bool _isOnSplashScreen,
        _isVisitingCharacter,
        _isDownloadStarted;
    private int _levelOfCharacterToDownload;

    private static GameRoot GameRoot => GameRoot.Instance;

    public override Action EscapeOrOutsideClickAction => _isOnSplashScreen ? DoNothing : OnCloseButtonClicked;

    public override string GetNameForAnalytics() => "download_character";

    public void Initialize(int characterLevel, bool isVisitingCharacter)
    {
        _levelOfCharacterToDownload = characterLevel;
        _isVisitingCharacter = isVisitingCharacter;
        UpdateUI();
    }

    /// <summary>Shows the popup on the splash screen, where no popup queue exists and the popup can't be closed.</summary>
    public void InitializeOnSplashScreen(SplashScreenHelpButton helpButton)
    {
        _isOnSplashScreen = true;
        UpdateUI();
        // UpdateUI has just activated the blocker, so this has to follow it: with the help button
        // shown, the blocker goes off again.
        ClickBlocker.SetActive(!helpButton.IsShown);
        // The support popup can already be open, in which case no opened event is going to arrive
        // to hide the panel.
        if (helpButton.IsSupportPopupShown)
            HideWhileSupportPopupIsOpen(true);
        PopupPanel.SetScale(0.7f);
        PopupPanel.ScaleTo(1, 0.38f).SetEase(Ease.OutBack);
        ReportOpened();
    }

    public void OnDownloadClicked()
    {
        // This check comes before the flag is set, so a tap without a connection shows the warning
        // and leaves the button usable.
        if (!Device.IsOnline)
        {
            LogManager.Log("Error. Check internet connection!");
            ShowConnectionWarning();
            return;
        }
        if (_isDownloadStarted)
            return;
        _isDownloadStarted = true;
        if (_isOnSplashScreen)
        {
            Node.Destroy();
            EventBus<BoardEvents.RetryContentDownload>.Raise(new());
        }
        else
            DownloadCharacter().FireAndForget();
    }

    public void OnCloseButtonClicked() => Close();

    public void OnEvent(SplashScreenEvents.SupportPopupOpened e) => HideWhileSupportPopupIsOpen(true);

    public void OnEvent(SplashScreenEvents.SupportPopupClosed e) => HideWhileSupportPopupIsOpen(false);

    /// <summary>Deactivates the click blocker while the help button is shown, because it would cover the button.</summary>
    public void OnEvent(SplashScreenEvents.HelpButtonToggled e) => ClickBlocker.SetActive(_isOnSplashScreen && !e.IsShown);

    private void HideWhileSupportPopupIsOpen(bool isSupportPopupOpen)
    {
        PopupPanel.SetActive(!isSupportPopupOpen);
        ClickBlocker.SetActive(_isOnSplashScreen && !isSupportPopupOpen);
    }

    private void ShowConnectionWarning()
    {
        var warnings = GameRoot.CrossSceneViewPool.WarningTextPresenter;
        var position = PopupPanel.WorldPosition + new Vector2(0, ConnectionWarningOffsetY);
        var text = Localizer.GetText(NoConnectionTextKey);
        if (_isOnSplashScreen)
            warnings.ShowOnLoadingScreen(
                position,
                text,
                Node,
                WarningText.Options.Large with
                {
                    SortingLayerAndOrder = new(SortingLayer.TopLayer, 30_015),
                }
            );
        else
            warnings.ShowWithOptions(position, text, WarningText.Options.Large);
    }

    private void UpdateUI()
    {
        ProgressBar.Initialize(100, 0);
        DownloadPanel.SetActive(true);
        ProgressPanel.SetActive(false);
        CloseButton.SetActive(!_isOnSplashScreen);
        ClickBlocker.SetActive(_isOnSplashScreen);
        NoticeShownOnSplashScreen.SetActive(_isOnSplashScreen);
        NewCharacterBackground.SetActive(!_isOnSplashScreen);
        DownloadRequiredText.Text = Localizer.GetText("key_downloadrequired_2");
        DownloadRequiredText.Node.SetActive(_isVisitingCharacter);

        // Example: when visiting a character, the title is key_update, the download notice is
        // visible and the new character text is hidden. On the splash screen both texts are
        // hidden.
        var isForNewCharacter = !_isVisitingCharacter && !_isOnSplashScreen;
        NewCharacterText.Node.SetActive(isForNewCharacter);
        TitleText!.Text = Localizer.GetText(isForNewCharacter ? "key_newcharacter" : "key_update");
    }

    private async Task DownloadCharacter()
    {
        DownloadPanel.SetActive(false);
        // Resetting the bar before its panel appears keeps a retry from showing the percentage of
        // the failed attempt.
        ShowDownloadProgress(0);
        ProgressPanel.SetActive(true);
        var isDownloaded = await GameRoot.CharacterContent.Download(_levelOfCharacterToDownload, ShowDownloadProgress);
        // The popup can be destroyed during the download. Its views must not be touched then, and
        // no other popup or visit may follow.
        if (IsDestroyed)
            return;
        _isDownloadStarted = false;
        if (!isDownloaded)
        {
            DownloadPanel.SetActive(true);
            ProgressPanel.SetActive(false);
            ShowConnectionWarning();
        }
        else if (_isVisitingCharacter)
        {
            Close();
            CharacterCard.VisitCharacter(_levelOfCharacterToDownload);
        }
        else
            NewCharacterPopup.Open();
    }

    /// <summary>
    /// Also serves as the progress callback of the download, which can still report after the popup
    /// is destroyed.
    /// </summary>
    private void ShowDownloadProgress(float progress)
    {
        if (IsDestroyed)
            return;
        // The cast truncates, so 0.999 gives 99, and a progress of 1 is needed for 100.
        var percentage = (int)(100 * progress);
        ProgressText.Text = NumberAndDateFormatter.FormatPercent(percentage);
        ProgressBar.Initialize(100, percentage);
    }
}

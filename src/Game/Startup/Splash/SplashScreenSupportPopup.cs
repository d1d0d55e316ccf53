/*
 * Holds two startup dialogs that differ in what closing does: the support popup only raises an
 * event, while the message popup continues the startup that was halted for it. In both, the
 * support button also closes the dialog through OnCloseClicked, so the follow-up step is the same
 * for either button.
 */
namespace RibbonRoom;

/// <summary>Offers to contact support when startup takes too long or can't continue.</summary>
public sealed class SplashScreenSupportPopup : SplashDialog
{
    public void OpenSupportPopup()
    {
        TitleText.Text = Localizer.GetText("key_reach_us_title");
        EventBus<SplashScreenEvents.SupportPopupOpened>.Raise(new());
        Show();
    }

    public void OnSupportClicked()
    {
        SupportMail.OpenMailProgram();
        OnCloseClicked();
    }

    /// <summary>
    /// Also reached from the support button and from the help button when a download makes
    /// progress, so SupportPopupClosed is raised in these cases too.
    /// </summary>
    public override void OnCloseClicked()
    {
        Hide();
        EventBus<SplashScreenEvents.SupportPopupClosed>.Raise(new());
    }
}

/// <summary>Shows a message from the config during startup, and offers to contact support.</summary>
public sealed class SplashScreenMessagePopup : SplashDialog
{
    private const int ShownCountAfterSupportClick = 1000;

    private string _shownCountKey = "";

    public void Initialize(SplashDialogConfig dialogConfig)
    {
        string? MessageIn(string language) => dialogConfig.msg_list?.Find(message => message.lang == language)?.msg;

        _shownCountKey = dialogConfig.attribute ?? "";
        TitleText.Text = Localizer.GetText("key_reach_us_title");
        DescriptionText.Text = MessageIn(Localizer.Instance.GetCurrentLanguageCode())
            ?? MessageIn(LocalizedTexts.EnglishLanguageCode)
            ?? Localizer.GetText("key_splash_screen_help_explanation");
        Show();
    }

    public void OnSupportClicked()
    {
        // Overwrites the count of showings under the same key, so with retry = 3 the test 1000 >=
        // 3 keeps the message away afterwards.
        ConfigClient.SaveInt(_shownCountKey, ShownCountAfterSupportClick);
        OnCloseClicked();
        SupportMail.OpenMailProgram("\nSource: " + _shownCountKey);
    }

    public override void OnCloseClicked()
    {
        Hide();
        ContinueStartup();
    }
}

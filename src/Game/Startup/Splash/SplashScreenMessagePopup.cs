/*
 * Shows the configured message during startup; both buttons end in OnCloseClicked, which hides the
 * dialog and lets startup continue.
 */
namespace RibbonRoom;

public sealed class SplashScreenMessagePopup : SplashDialog
{
    private const int ShownCountAfterContactingSupport = 1000;

    private string _shownCountKey = "";

    public void Initialize(SplashDialogConfig dialogConfig)
    {
        string? MessageIn(string language) => dialogConfig.msg_list?.Find(message => message.lang == language)?.msg;

        _shownCountKey = dialogConfig.attribute ?? "";
        TitleText.Text = Localizer.GetText("key_reach_us_title");
        // Tries the current language, then English, then the built-in text; a missing list or
        // message gives null and moves on to the next.
        DescriptionText.Text = MessageIn(Localizer.Instance.GetCurrentLanguageCode())
            ?? MessageIn(LocalizedTexts.EnglishLanguageCode)
            ?? Localizer.GetText("key_splash_screen_help_explanation");
        Show();
    }

    public void OnSupportClicked()
    {
        // Raises the count to 1000, so that a retry limit up to that number counts as used up.
        ConfigClient.SaveInt(_shownCountKey, ShownCountAfterContactingSupport);
        OnCloseClicked();
        SupportMail.OpenMailProgram("\nSource: " + _shownCountKey);
    }

    public override void OnCloseClicked()
    {
        Hide();
        ContinueStartup();
    }
}

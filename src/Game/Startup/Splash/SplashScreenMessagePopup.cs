namespace RibbonRoom;

/// <summary>A message from the remote configuration that offers to write to support.</summary>
public sealed class SplashScreenMessagePopup : SplashDialog
{
    private const int ShownOftenEnough = 1000;

    private string _attribute = "";

    public void Initialize(SplashDialogConfig dialogData)
    {
        string? MessageIn(string language) => dialogData.msg_list?.Find(message => message.lang == language)?.msg;

        _attribute = dialogData.attribute ?? "";
        TitleText.Text = Localizer.Text("key_reach_us_title");
        DescriptionText.Text = MessageIn(Localizer.Instance.GetCurrentLocale())
            ?? MessageIn(LocalizedTexts.English)
            ?? Localizer.Text("key_splash_screen_help_explanation");
        Show();
    }

    public void SupportButtonClicked()
    {
        ConfigClient.SetConfigPrefInt(_attribute, ShownOftenEnough);
        CloseClicked();
        SupportMail.Open("\nSource: " + _attribute);
    }

    public override void CloseClicked()
    {
        Hide();
        ContinueStart();
    }
}

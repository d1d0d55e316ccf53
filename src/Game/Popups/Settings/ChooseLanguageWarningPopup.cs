namespace RibbonRoom;

/// <summary>Asks before the language changes, because the game starts over so that every text follows.</summary>
public sealed class ChooseLanguageWarningPopup : BasePopup
{
    public Label LanguageText = null!;

    private string _selectedLanguageCode = "";

    public override string GetReportedName() => "choose_language_warning";

    public void Initialize(string languageCode)
    {
        _selectedLanguageCode = languageCode;
        LanguageText.Text = Localizer.GetLanguageName(languageCode);
    }

    public void OnOkClicked()
    {
        Localizer.Instance.SelectLanguage(_selectedLanguageCode);
        MasterController.Instance.RestartApp();
    }
}

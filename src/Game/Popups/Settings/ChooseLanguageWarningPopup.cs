namespace RibbonRoom;

/// <summary>Asks for confirmation before the language changes, because the game must restart to update all texts.</summary>
public sealed class ChooseLanguageWarningPopup : BasePopup
{
    public Label LanguageText = null!;

    private string _selectedLanguageCode = "";

    public override string GetNameForAnalytics() => "choose_language_warning";

    public void Initialize(string languageCode)
    {
        _selectedLanguageCode = languageCode;
        LanguageText.Text = Localizer.GetLanguageName(languageCode);
    }

    public void OnOkClicked()
    {
        Localizer.Instance.SelectLanguage(_selectedLanguageCode);
        GameRoot.Instance.GameRestart.RestartApp();
    }
}

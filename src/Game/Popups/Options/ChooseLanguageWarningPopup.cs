namespace RibbonRoom;

/// <summary>Asks before the language changes, because the game starts over so that every text follows.</summary>
public sealed class ChooseLanguageWarningPopup : BasePopup
{
    public Label LanguageText = null!;

    private string _selectedLanguageCode = "";

    public override string GetName() => "choose_language_warning";

    public void Initialize(string code)
    {
        _selectedLanguageCode = code;
        LanguageText.Text = Localizer.LanguageName(code);
    }

    public void OnOkButtonClicked()
    {
        Localizer.Instance.SelectLanguage(_selectedLanguageCode);
        MasterController.Instance.RestartApp();
    }
}

/*
 * Shows one language in the list and marks it if it is the current one. Initialize stores the code
 * that a click later hands to ChooseLanguageWarningPopup, so it has to run first; the click itself
 * changes no language.
 */
namespace RibbonRoom;

public sealed class LanguageButton : Component
{
    public Label NameText = null!;
    public Node SelectedBackground = null!;
    public Node CheckMark = null!;

    private string _languageCode = "";

    public void Initialize(string languageCode)
    {
        Node.Name = _languageCode = languageCode;
        NameText.Text = Localizer.GetLanguageName(languageCode);
        var isCurrent = languageCode == Localizer.Instance.GetCurrentLanguageCode();
        SelectedBackground.SetActive(isCurrent);
        CheckMark.SetActive(isCurrent);
    }

    public void OnClicked() => PopupManager.Open<ChooseLanguageWarningPopup>(popup => popup.Initialize(_languageCode));
}

/*
 * Fills one row of a language list and marks it if its code is the current locale. A tap only
 * opens ChooseLanguageWarningPopup with that code; the language changes when the player confirms
 * there.
 */
namespace RibbonRoom;

/// <summary>One language in the list.</summary>
public sealed class LanguageButton : Component
{
    public Label NameText = null!;
    public Node SelectedImage = null!;
    public Node Tick = null!;

    private string _code = "";

    public void Initialize(string code)
    {
        Node.Name = _code = code;
        NameText.Text = Localizer.LanguageName(code);
        var isCurrent = code == Localizer.Instance.GetCurrentLocale();
        SelectedImage.SetActive(isCurrent);
        Tick.SetActive(isCurrent);
    }

    public void OnLanguageSelected() => PopupManager.Open<ChooseLanguageWarningPopup>(popup => popup.Initialize(_code));
}

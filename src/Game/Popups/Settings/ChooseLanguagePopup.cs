namespace RibbonRoom;

/// <summary>Lists the available languages and marks the current one.</summary>
public sealed class ChooseLanguagePopup : BasePopup
{
    public Node LanguageButtonsParent = null!;

    public override string GetNameForAnalytics() => "choose_language";

    public void Initialize()
    {
        foreach (var code in Localizer.LanguageCodes)
            ViewFactory.Create<LanguageButton>(nameof(LanguageButton), LanguageButtonsParent).Initialize(code);
    }
}

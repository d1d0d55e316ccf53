namespace RibbonRoom;

/// <summary>A popup with a title, a text and a button to confirm.</summary>
public sealed class NoticePopup : BasePopup
{
    public Label NoticeText = null!;

    private string _nameForAnalytics = "notice";

    public void Initialize(string titleKey, string descriptionKey, string reportedName)
    {
        _nameForAnalytics = reportedName;
        TitleText?.Text = Localizer.GetText(titleKey);
        NoticeText.Text = Localizer.GetText(descriptionKey);
    }

    public override string GetNameForAnalytics() => _nameForAnalytics;
}

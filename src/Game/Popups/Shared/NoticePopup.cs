namespace RibbonRoom;

/// <summary>A popup with a title, a text and a button to confirm.</summary>
public sealed class NoticePopup : BasePopup
{
    public Label NoticeText = null!;

    private string _reportedName = "notice";

    public void Initialize(string titleKey, string descriptionKey, string reportedName)
    {
        _reportedName = reportedName;
        TitleText?.Text = Localizer.GetText(titleKey);
        NoticeText.Text = Localizer.GetText(descriptionKey);
    }

    public override string GetReportedName() => _reportedName;
}

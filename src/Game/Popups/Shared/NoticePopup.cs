namespace RibbonRoom;

/// <summary>A title, a text and a button to say that it was read.</summary>
public sealed class NoticePopup : BasePopup
{
    public Label NoticeText = null!;

    private string _noticeName = "notice";

    public void Initialize(string titleKey, string descriptionKey, string trigger)
    {
        _noticeName = trigger;
        TitleText?.Text = Localizer.Text(titleKey);
        NoticeText.Text = Localizer.Text(descriptionKey);
    }

    public override string GetName() => _noticeName;
}

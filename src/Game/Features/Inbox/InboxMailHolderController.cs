namespace RibbonRoom.TimedFeatures;

/// <summary>A letter in the inbox.</summary>
public sealed class InboxMailHolderController : Component
{
    public Button MailButton = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;
    public Label DateText = null!;
    public Node MailOpenedIconObject = null!;
    public Node MailGiftIconObject = null!;
    public Node MailClosedIconObject = null!;

    public void Initialize(CouponClientModel mail, Action<CouponClientModel> onMailClicked)
    {
        MailButton.Clicked += () => onMailClicked(mail);
        TitleText.Text = mail.GetMailTitleText();
        ShowBeginning(string.Join(' ', mail.GetMailDescriptionText().Split('\n', StringSplitOptions.RemoveEmptyEntries)));
        DateText.Text = mail.GetMailDateText();
        MailGiftIconObject.SetActive(mail.IsGiftMail());
        MailOpenedIconObject.SetActive(mail.IsMailOpened());
        MailClosedIconObject.SetActive(!mail.IsMailOpened());
    }

    private void ShowBeginning(string text)
    {
        DescriptionText.Text = text;
        var share = DescriptionText.Node.Size.X / DescriptionText.PreferredSize.X;
        if (share < 1)
            DescriptionText.Text = text[..(int)(text.Length * share * 0.95f)].TrimEnd(' ', '.', ',', '。', '、') + "…";
    }
}

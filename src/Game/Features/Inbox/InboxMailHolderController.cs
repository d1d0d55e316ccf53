/*
 * Fills one row of the inbox from a mail and passes clicks on it to the callback of its owner.
 * Title and description are cut to the width of their labels by ShowBeginning. Initialize is meant
 * to run once per row, because each call adds another click handler.
 */
namespace RibbonRoom;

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
        ShowBeginning(TitleText, mail.GetMailTitleText(), TitleText.Shrink);
        // Line breaks become spaces, so that the whole description counts as one line when it is
        // measured.
        ShowBeginning(DescriptionText, string.Join(' ', mail.GetMailDescriptionText().Split('\n', StringSplitOptions.RemoveEmptyEntries)));
        DateText.Text = mail.GetMailDateText();
        MailGiftIconObject.SetActive(mail.IsGiftMail());
        MailOpenedIconObject.SetActive(mail.IsMailOpened());
        MailClosedIconObject.SetActive(!mail.IsMailOpened());
    }

    /// <summary>As much of a text as its line holds.</summary>
    /// <param name="shrink">The share of its size down to which it may shrink for that.</param>
    private static void ShowBeginning(Label label, string text, float shrink = 1)
    {
        label.Text = text;
        var share = label.Node.Size.X / (label.PreferredSize.X * shrink);
        if (share >= 1)
            return;
        // With 50 characters and a share of 0.5, 23 are kept; the 5 percent held back leave room
        // for the ellipsis.
        int length = (int)(text.Length * share * 0.95f);
        // Steps back by one, so that a surrogate pair is not cut in half.
        if (char.IsLowSurrogate(text[length]))
            length--;
        label.Text = text[..length].TrimEnd(' ', '.', ',', '。', '、') + "…";
    }
}

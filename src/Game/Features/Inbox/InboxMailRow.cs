/*
 * Fills one row of the inbox list from a mail and reports clicks on it to the popup that created
 * it. Texts too long for their label are shortened to one line with an ellipsis. A row is
 * initialized once, because every call would subscribe one more click handler.
 */
namespace RibbonRoom;

public sealed class InboxMailRow : Component
{
    public Button MailButton = null!;
    public Label TitleText = null!;
    public Label DescriptionText = null!;
    public Label DateText = null!;
    public Node OpenedMailIcon = null!;
    public Node GiftMailIcon = null!;
    public Node ClosedMailIcon = null!;

    public void Initialize(InboxMail mail, Action<InboxMail> onMailClicked)
    {
        MailButton.Clicked += () => onMailClicked(mail);
        // Only the title may shrink before it is cut; the description keeps the default scale of
        // 1.
        ShowTruncatedText(TitleText, mail.GetMailTitleText(), TitleText.MinFontScale);
        ShowTruncatedText(
            DescriptionText,
            string.Join(' ', mail.GetMailDescriptionText().Split('\n', StringSplitOptions.RemoveEmptyEntries))
        );
        DateText.Text = mail.GetMailDateText();
        GiftMailIcon.SetActive(mail.IsGiftMail());
        OpenedMailIcon.SetActive(mail.IsMailOpened());
        ClosedMailIcon.SetActive(!mail.IsMailOpened());
    }

    /// <summary>Shows as much of the text as fits into one line.</summary>
    /// <param name="minFontScale">The scale down to which the text may shrink before it is shortened.</param>
    private static void ShowTruncatedText(Label label, string text, float minFontScale = 1)
    {
        const float ShareWithoutEllipsis = 0.95f;
        label.Text = text;
        // A label 200 wide with a text of 500 and a scale of 0.8 shows 200 / 400 = 0.5 of the
        // text.
        var visibleShare = label.Node.Size.X / (label.TextSizeWithoutShrinking.X * minFontScale);
        if (visibleShare >= 1)
            return;
        int length = (int)(text.Length * visibleShare * ShareWithoutEllipsis);
        // The index is within the text, because the share is below 1 here.
        bool wouldSplitCharacter = char.IsLowSurrogate(text[length]);
        if (wouldSplitCharacter)
            length--;
        label.Text = text[..length].TrimEnd(' ', '.', ',', '。', '、') + "…";
    }
}

/*
 * Builds a row for each mail that InboxService holds, or shows a hint if there are none. The list
 * is read once in Initialize, so later changes appear only when the popup is opened anew. Closing
 * leads back to the settings.
 */
namespace RibbonRoom;

/// <summary>The list of mails whose rewards are not claimed yet.</summary>
public sealed class InboxPopup : BasePopup
{
    public Node MailRowsParent = null!;
    public Node NoMailsText = null!;

    public override string GetNameForAnalytics() => "inbox";

    public void Initialize()
    {
        var mails = InboxService.GetMails();
        NoMailsText.SetActive(mails.Count == 0);
        foreach (var mail in mails)
            ViewFactory.Create<InboxMailRow>("InboxMailHolder", MailRowsParent).Initialize(mail, OnInboxMailClicked);
        PopupDetailForAnalytics = $"{mails.Count}";
    }

    public override void OnCloseClicked()
    {
        Close();
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
    }

    private void OnInboxMailClicked(InboxMail mail)
    {
        // Saved first, so that the row has the opened icon when the inbox is built again.
        mail.MarkAsOpened();
        Close();
        PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(mail));
    }
}

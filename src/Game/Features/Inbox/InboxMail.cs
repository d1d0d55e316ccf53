/*
 * Presents one coupon as a mail: title, text, date, gift and opened state are worked out from it
 * on each call. The opened state is not held here but looked up in the save by coupon ID through
 * InboxService, so two mails with the same coupon agree.
 */
namespace RibbonRoom;

/// <summary>A mail in the inbox, based on a coupon.</summary>
public sealed class InboxMail(Coupon coupon)
{
    public Coupon Coupon => coupon;

    public string GetMailTitleText() => GetCustomOrDefaultText(coupon.CustomDescription?.Header, "key_inbox_mail_title");

    public string GetMailDescriptionText() => GetCustomOrDefaultText(coupon.CustomDescription?.Text, "key_inbox_mail_text");

    public string GetMailDateText() => TimeFormatter.GetDateText(coupon.CreatedAt);

    public bool IsGiftMail() => coupon.HasReward();

    /// <summary>
    /// A coupon without a saved entry gives null, which counts as unopened.
    /// </summary>
    public bool IsMailOpened() => InboxService.FindSavedCoupon(coupon)?.IsOpened == true;

    public void MarkAsOpened() => InboxService.MarkMailAsOpened(coupon);

    public override string ToString() => $"Coupon: {coupon}";

    /// <summary>
    /// A null, empty or blank custom text falls back to the localized default.
    /// </summary>
    private static string GetCustomOrDefaultText(string? customText, string defaultKey) =>
        string.IsNullOrWhiteSpace(customText) ? Localizer.GetText(defaultKey) : customText;
}

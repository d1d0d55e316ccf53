/*
 * Wraps a coupon for display as mail: texts and date come from the coupon itself, whereas the
 * opened state is read and written through CouponClientService.
 */
namespace RibbonRoom;

/// <summary>A mail of the inbox.</summary>
public sealed class CouponClientModel(CouponModel coupon)
{
    public CouponModel Coupon => coupon;

    public string GetMailTitleText() => TextOr(coupon.CustomDescription?.Header, "key_inbox_mail_title");

    public string GetMailDescriptionText() => TextOr(coupon.CustomDescription?.Text, "key_inbox_mail_text");

    public string GetMailDateText() => TimeTexts.ConvertMillisecondsToDateString(coupon.CreatedAt);

    public bool IsGiftMail() => coupon.ContainsReward();

    /// <summary>
    /// A mail without a saved record counts as unopened, just like one whose record says so.
    /// </summary>
    public bool IsMailOpened() => CouponClientService.FindSaved(coupon)?.IsOpened == true;

    public void SetMailOpened() => CouponClientService.SetMailOpened(coupon);

    public override string ToString() => $"Coupon: {coupon}";

    /// <summary>
    /// A text of only spaces also falls back to the general one.
    /// </summary>
    private static string TextOr(string? own, string generalKey) => string.IsNullOrWhiteSpace(own) ? Localizer.Text(generalKey) : own;
}

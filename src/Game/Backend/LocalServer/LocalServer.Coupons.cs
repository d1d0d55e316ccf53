/*
 * Adds coupons to an account, lists them and marks them as used. RespondToRequest passes the list
 * and use requests here with their query string, whose user id selects the account; if
 * FindAuthenticatedAccount returns null, the answer is an error. AddCoupon and MarkCouponsUsed
 * save the changed account, and used coupons stay in its list as inactive.
 */
namespace RibbonRoom;

// Handles requests about the player's coupons. A request must contain the token of the account that owns them.
public sealed partial class LocalServer
{
    private const int MinPlayerLevelForWelcomeCoupon = 3,
        WelcomeCouponDescriptionId = 1;

    internal void AddCoupon(string id, CouponDTO coupon)
    {
        if (FindAccount(id) is not { } account)
            return;
        account.coupons.Add(coupon);
        SaveAccount(id, account);
    }

    private static string GetUserIdFromQuery(string query)
    {
        const string Name = "user_id=";
        // The first match counts and is decoded: "a=1&user_id=x%20y" gives "x y". Without the
        // parameter the id is empty.
        var parameter = Array.Find(query.Split('&'), part => part.StartsWith(Name, StringComparison.Ordinal));
        return parameter == null ? "" : Uri.UnescapeDataString(parameter[Name.Length..]);
    }

    private HttpResponse GetCoupons(HttpRequest request, string query)
    {
        if (FindAuthenticatedAccount(request, GetUserIdFromQuery(query)) is not { } account)
            return CreateErrorResponse();
        // The texts are looked up at each request, and this method doesn't save the account with
        // them.
        foreach (var welcomeCoupon in account.coupons.Where(coupon => coupon.description_id == WelcomeCouponDescriptionId))
            welcomeCoupon.custom_description = new() { header = text("key_letter_title"), text = text("key_letter_text") };
        return CreateResponse(new CouponsResponseDTO { coupons = account.coupons });
    }

    // A coupon that the game reports as used a second time gets the same response, because the game may have been closed before it granted
    // the reward.
    private HttpResponse MarkCouponsUsed(HttpRequest request, string query)
    {
        var id = GetUserIdFromQuery(query);
        var account = FindAuthenticatedAccount(request, id);
        if (account == null)
            return CreateErrorResponse();
        var report = ParseRequestBody<UsedCouponsRequestDTO>(request);
        // The body names the user too, and both ids must agree before a coupon is changed.
        if (report == null || report.user_id != id)
            return CreateErrorResponse();
        // Matches by id alone, so inactive coupons are found again. Reported ids that the account
        // lacks are missing from the response.
        var usedCoupons = account.coupons.FindAll(coupon => report.coupons.Exists(used => used.coupon_id == coupon.coupon_id));
        foreach (var coupon in usedCoupons)
        {
            coupon.is_active = false;
            coupon.updated_at = CurrentTimeMs;
        }
        SaveAccount(id, account);
        return CreateResponse(new UsedCouponsResponseDTO { coupons = [.. usedCoupons.Select(coupon => coupon.coupon_id)] });
    }

    /// <summary>
    /// GetCoupons recognizes this coupon by its description_id and fills in the texts, so none are
    /// set here.
    /// </summary>
    private CouponDTO CreateWelcomeCoupon() =>
        new()
        {
            coupon_id = "welcome",
            description_id = WelcomeCouponDescriptionId,
            currencies = [new() { id = (int)CollectableType.Energy, quantity = 30 }, new() { id = (int)CollectableType.Gem, quantity = 5 }],
            created_at = CurrentTimeMs,
            updated_at = CurrentTimeMs,
            is_active = true,
        };
}

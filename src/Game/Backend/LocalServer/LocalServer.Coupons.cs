namespace RibbonRoom;

// The player's post. Only the token of that very player opens it.
public sealed partial class LocalServer
{
    private const int WelcomeCouponLevel = 3,
        WelcomeCouponDescriptionId = 1;

    internal void AddCoupon(string id, CouponDTO coupon)
    {
        if (FindAccount(id) is not { } account)
            return;
        account.coupons.Add(coupon);
        SaveAccount(id, account);
    }

    private static string GetUserId(string query) =>
        query.Split('&').Select(part => part.Split('=', 2)).FirstOrDefault(part => part is ["user_id", _]) is [_, var id]
            ? Uri.UnescapeDataString(id)
            : "";

    private HttpResponse GetCoupons(HttpRequest request, string query)
    {
        if (FindAuthenticatedAccount(request, GetUserId(query)) is not { } account)
            return CreateErrorResponse();
        foreach (var letter in account.coupons.Where(coupon => coupon.description_id == WelcomeCouponDescriptionId))
            letter.custom_description = new() { header = text("key_letter_title"), text = text("key_letter_text") };
        return CreateResponse(new CouponGetResponseDTO { coupons = account.coupons });
    }

    // A second report is answered like the first: the game may have died before it could pay.
    private HttpResponse MarkCouponsUsed(HttpRequest request, string query)
    {
        var id = GetUserId(query);
        if (
            FindAuthenticatedAccount(request, id) is not { } account
            || ReadBody<CouponUsedPostRequestDTO>(request) is not { } report
            || report.user_id != id
        )
            return CreateErrorResponse();
        var used = account.coupons.Where(coupon => report.coupons.Exists(named => named.coupon_id == coupon.coupon_id)).ToList();
        foreach (var coupon in used)
            (coupon.is_active, coupon.updated_at) = (false, Now);
        SaveAccount(id, account);
        return CreateResponse(new CouponUsedPostResponseDTO { coupons = [.. used.Select(coupon => coupon.coupon_id)] });
    }

    private CouponDTO CreateWelcomeCoupon() =>
        new()
        {
            coupon_id = "welcome",
            description_id = WelcomeCouponDescriptionId,
            currencies = [new() { id = (int)CollectableType.Energy, quantity = 30 }, new() { id = (int)CollectableType.Gem, quantity = 5 }],
            created_at = Now,
            updated_at = Now,
            is_active = true,
        };
}

/*
 * Hands out and redeems the coupons stored in a player's account. Post and WriteLetter supply
 * coupons, Coupons lists them, and UseCoupons marks the reported ones inactive without removing
 * them. The player is named in the query, and FindHolder matches that name with the request's
 * token.
 */
namespace RibbonRoom;

// The player's post. Only the token of that very player opens it.
public sealed partial class LocalServer
{
    private const int LetterLevel = 3,
        LetterDescription = 1;

    /// <summary>
    /// Ignores an id that has no account, and needs no token since it is called from within the
    /// game.
    /// </summary>
    internal void Post(string id, CouponDTO coupon)
    {
        if (Find(id) is not { } account)
            return;
        account.coupons.Add(coupon);
        Keep(id, account);
    }

    /// <summary>
    /// Takes the first user_id and undoes its escaping: x=1&amp;user_id=a%20b gives "a b". Without
    /// one the result is empty, which FindHolder refuses.
    /// </summary>
    private static string UserIn(string query) =>
        query.Split('&').Select(part => part.Split('=', 2)).FirstOrDefault(part => part is ["user_id", _]) is [_, var id]
            ? Uri.UnescapeDataString(id)
            : "";

    private HttpResponse Coupons(HttpRequest request, string query)
    {
        if (FindHolder(request, UserIn(query)) is not { } account)
            return Refused();
        // The letter's text is filled in for this answer and not written back, so it is looked up
        // afresh at each request.
        foreach (var letter in account.coupons.Where(coupon => coupon.description_id == LetterDescription))
            letter.custom_description = new() { header = text("key_letter_title"), text = text("key_letter_text") };
        return Ok(new CouponGetResponseDTO { coupons = account.coupons });
    }

    // A second report is answered like the first: the game may have died before it could pay.
    private HttpResponse UseCoupons(HttpRequest request, string query)
    {
        var id = UserIn(query);
        if (FindHolder(request, id) is not { } account || Body<CouponUsedPostRequestDTO>(request) is not { } report || report.user_id != id)
            return Refused();
        // Starts from the account's own coupons, so reported ids it doesn't hold are left out of
        // the answer.
        var used = account.coupons.Where(coupon => report.coupons.Exists(named => named.coupon_id == coupon.coupon_id)).ToList();
        foreach (var coupon in used)
            (coupon.is_active, coupon.updated_at) = (false, Now);
        Keep(id, account);
        return Ok(new CouponUsedPostResponseDTO { coupons = [.. used.Select(coupon => coupon.coupon_id)] });
    }

    /// <summary>
    /// Note adds this when a reported level first passes from below LetterLevel to it or beyond.
    /// </summary>
    private CouponDTO WriteLetter() =>
        new()
        {
            coupon_id = "welcome",
            description_id = LetterDescription,
            currencies = [new() { id = (int)CollectableType.Energy, quantity = 30 }, new() { id = (int)CollectableType.Gem, quantity = 5 }],
            created_at = Now,
            updated_at = Now,
            is_active = true,
        };
}

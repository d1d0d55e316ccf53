namespace RibbonRoom;

/// <summary>Sends coupon requests to the backend. Both methods return null if the request failed.</summary>
public interface ICouponRestClient
{
    Task<CouponsResponseDTO?> RequestCoupons(string userId);
    Task<UsedCouponsResponseDTO?> ReportUsedCoupons(UsedCouponsRequestDTO request);
}

/// <summary>The coupons of one player, as of the last request.</summary>
public sealed class CouponHandler(string userId, ICouponRestClient restClient)
{
    public Dictionary<string, Coupon> CouponsById { get; private set; } = [];

    /// <summary>Returns true if the backend has sent a list. A list with missing or duplicate coupon ids counts as empty.</summary>
    public async Task<bool> TryFetchCoupons()
    {
        var response = await restClient.RequestCoupons(userId);
        if (response == null)
            return false;
        var ids = (response.coupons ?? []).ConvertAll(coupon => coupon?.coupon_id);
        var haveAllIds = ids.TrueForAll(id => !string.IsNullOrEmpty(id));
        var areIdsUnique = ids.Distinct().Count() == ids.Count;
        CouponsById = haveAllIds && areIdsUnique ? response.ToCoupons().ToDictionary(coupon => coupon.CouponId) : [];
        return true;
    }

    public List<Coupon> GetCouponsThatSkipTutorials() =>
        [.. CouponsById.Values.Where(coupon => coupon is { IsActive: true, TutorialSteps.Count: > 0 })];

    public List<Coupon> GetCouponsWithRewards() => [.. CouponsById.Values.Where(coupon => coupon.IsActive && coupon.HasReward())];

    /// <summary>
    /// Returns true if the backend has answered with a list of used coupons. A coupon that was reported earlier may be missing in it.
    /// </summary>
    public async Task<bool> TryReportUsedCoupon(Coupon usedCoupon)
    {
        if (userId == "")
            return false;
        var response = await restClient.ReportUsedCoupons(CouponDtoExtensions.CreateUsedCouponsRequest(userId, usedCoupon));
        var usedIds = response?.coupons;
        if (usedIds == null)
            return false;
        foreach (var coupon in CouponsById.Values.Where(coupon => usedIds.Contains(coupon.CouponId)))
            coupon.MarkAsUsed();
        return true;
    }
}

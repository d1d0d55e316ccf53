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

    /// <summary>
    /// Fetches the player's coupons. Returns true if the backend has sent a list. If coupon ids are missing or duplicate, the whole list
    /// counts as empty.
    /// </summary>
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
    /// Reports a coupon as used. Returns true if the backend has answered with a list of used coupons. The coupon may be missing in this
    /// list if it was already reported earlier.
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

/// <summary>Sends the requests as the signed-in player, because only that player may see and use the coupons.</summary>
public sealed class CouponRestClient : ICouponRestClient
{
    private static LeaderboardEntity SignedInAccount => GameRoot.Instance.BackendAccountController.LeaderboardEntity;

    public Task<CouponsResponseDTO?> RequestCoupons(string userId) =>
        BackendClient.SendRequestAndParseResponse<CouponsResponseDTO>(
            BackendApiConfig.GetCouponListEndpoint(userId),
            SignedInAccount,
            body: null
        );

    public Task<UsedCouponsResponseDTO?> ReportUsedCoupons(UsedCouponsRequestDTO request) =>
        BackendClient.SendRequestAndParseResponse<UsedCouponsResponseDTO>(
            BackendApiConfig.GetCouponUseEndpoint(request.user_id),
            SignedInAccount,
            request
        );
}

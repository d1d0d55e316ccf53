namespace RibbonRoom.Coupons;

/// <summary>The road to the backend's coupons. Each answers nothing when the request has failed.</summary>
public interface ICouponRestClient
{
    Task<CouponGetResponseDTO?> GetCouponRequest(string userId);
    Task<CouponUsedPostResponseDTO?> SendUsedCouponPostRequest(CouponUsedPostRequestDTO request);
}

/// <summary>The coupons of one player, as they were when they were last fetched.</summary>
public sealed class CouponHandler(string userId, ICouponRestClient restClient)
{
    public Dictionary<string, CouponModel> Coupons { get; private set; } = [];

    /// <summary>Answers whether a list has come. One that makes no sense counts as empty.</summary>
    public async Task<bool> GetCouponDetails()
    {
        if (await restClient.GetCouponRequest(userId) is not { } response)
            return false;
        var ids = (response.coupons ?? []).ConvertAll(coupon => coupon?.coupon_id);
        var isSound = ids.TrueForAll(id => !string.IsNullOrEmpty(id)) && ids.Distinct().Count() == ids.Count;
        Coupons = isSound ? response.ToRuntimeCoupons().ToDictionary(coupon => coupon.CouponId) : [];
        return true;
    }

    public List<CouponModel> GetTutorialCoupons() =>
        [.. Coupons.Values.Where(coupon => coupon is { IsActive: true, TutorialSteps.Count: > 0 })];

    public List<CouponModel> GetRewardCoupons() => [.. Coupons.Values.Where(coupon => coupon.IsActive && coupon.ContainsReward())];

    /// <summary>Reports the coupon as used; answers whether the backend agrees that it is, and null while it has not said.</summary>
    /// <param name="coupon">The one that is claimed.</param>
    /// <param name="isRepeated">An earlier report may have arrived though its answer didn't. The backend need not name the coupon again.</param>
    public async Task<bool?> UseCoupon(CouponModel coupon, bool isRepeated = false)
    {
        if (userId == "")
            return null;
        var response = await restClient.SendUsedCouponPostRequest(CouponMappingExtensions.CreateUsedPostRequest(userId, coupon));
        if (response?.coupons is not { } used)
            return null;
        if (!used.Contains(coupon.CouponId) && !(isRepeated && used.Count == 0))
            return false;
        coupon.SetUsed();
        return true;
    }
}

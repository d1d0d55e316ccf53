namespace RibbonRoom;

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

    /// <summary>Reports the coupon as used; answers whether a list has come back. It need not name the coupon: an earlier report may have.</summary>
    public async Task<bool> UseCoupon(CouponModel coupon)
    {
        if (userId == "")
            return false;
        var response = await restClient.SendUsedCouponPostRequest(CouponMappingExtensions.CreateUsedPostRequest(userId, coupon));
        if (response?.coupons is not { } used)
            return false;
        foreach (var known in Coupons.Values.Where(known => used.Contains(known.CouponId)))
            known.SetUsed();
        return true;
    }
}

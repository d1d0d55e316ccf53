namespace RibbonRoom;

/// <summary>Asks the backend as the player who is signed in: nobody else gets to see or use her coupons.</summary>
public sealed class CouponRestClient : ICouponRestClient
{
    private static LeaderboardEntity Player => MasterController.Instance.LeaderboardController.LeaderboardEntity;

    public Task<CouponGetResponseDTO?> GetCouponRequest(string userId) =>
        MasterApiController.Ask<CouponGetResponseDTO>(ApiConfig.CouponEndpoint(userId), Player, body: null);

    public Task<CouponUsedPostResponseDTO?> SendUsedCouponPostRequest(CouponUsedPostRequestDTO request) =>
        MasterApiController.Ask<CouponUsedPostResponseDTO>(ApiConfig.UsedCouponEndpoint(request.user_id), Player, request);
}

namespace RibbonRoom;

/// <summary>Sends the requests as the signed-in player, because only that player may see and use the coupons.</summary>
public sealed class CouponRestClient : ICouponRestClient
{
    private static LeaderboardEntity SignedInPlayer => MasterController.Instance.LeaderboardController.LeaderboardEntity;

    public Task<CouponGetResponseDTO?> RequestCoupons(string userId) =>
        MasterApiController.SendAndReadResponse<CouponGetResponseDTO>(ApiConfig.GetCouponEndpoint(userId), SignedInPlayer, body: null);

    public Task<CouponUsedPostResponseDTO?> ReportUsedCoupons(CouponUsedPostRequestDTO request) =>
        MasterApiController.SendAndReadResponse<CouponUsedPostResponseDTO>(
            ApiConfig.GetUsedCouponEndpoint(request.user_id),
            SignedInPlayer,
            request
        );
}

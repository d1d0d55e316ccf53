namespace RibbonRoom;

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

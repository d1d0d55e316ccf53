namespace Tests.InboxTests;

public class CouponHandlerTests
{
    [Theory]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":null,"items":[{"set_id":11}]}]}""", 1)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":[{"id":1}]}]}""", 1)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"currencies":[{"id":1}]}]}""", 1)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":false,"items":[{"set_id":11}]}]}""", 0)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"tutorial_steps":[{"index":29}]}]}""", 0)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":"a"}]}""", 0)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":null}]}""", 0)]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},null]}""", 0)]
    [InlineData("{}", 0)]
    public async Task CouponsWithoutRewardsAndMalformedListsCountAsNoMail(string response, int couponCount)
    {
        var handler = new CouponHandler("rosie", new TestClient(response));
        Assert.True(await handler.TryFetchCoupons());
        Assert.Equal(couponCount, handler.GetRewardCoupons().Count);
    }

    [Fact]
    public async Task CouponsAreRequestedAgainAfterARequestFailed()
    {
        var client = new TestClient("");
        var handler = new CouponHandler("rosie", client);
        Assert.False(await handler.TryFetchCoupons());
        client.Response = """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{"set_id":11}]}]}""";
        Assert.True(await handler.TryFetchCoupons());
        Assert.Single(handler.GetRewardCoupons());
    }

    private sealed class TestClient(string response) : ICouponRestClient
    {
        public string Response { get; set; } = response;

        public Task<CouponGetResponseDTO?> RequestCoupons(string userId) =>
            Task.FromResult(JsonUtils.Deserialize<CouponGetResponseDTO>(Response));

        public Task<CouponUsedPostResponseDTO?> ReportUsedCoupons(CouponUsedPostRequestDTO request) =>
            Task.FromResult<CouponUsedPostResponseDTO?>(null);
    }
}

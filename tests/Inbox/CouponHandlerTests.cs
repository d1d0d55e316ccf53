namespace Tests.InboxTests;

public class CouponHandlerTests
{
    [Theory]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":null,"items":[{"set_id":11}]}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":[{"id":1}]}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"currencies":[{"id":1}]}]}""")]
    public async Task AnActiveCouponWithARewardIsAMail(string response) => Assert.Equal(1, await CountMails(response));

    [Fact]
    public async Task AnInactiveCouponIsNoMail() =>
        Assert.Equal(0, await CountMails("""{"coupons":[{"coupon_id":"a","is_active":false,"items":[{"set_id":11}]}]}"""));

    [Fact]
    public async Task ACouponThatOnlyCompletesATutorialStepIsNoMail() =>
        Assert.Equal(0, await CountMails("""{"coupons":[{"coupon_id":"a","is_active":true,"tutorial_steps":[{"index":29}]}]}"""));

    /// <summary>A valid coupon does not count if its list also has the same coupon twice, a coupon without an id, or an empty entry.</summary>
    [Theory]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":"a"}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":null}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},null]}""")]
    [InlineData("{}")]
    public async Task AMalformedListOfCouponsContainsNoMail(string response) => Assert.Equal(0, await CountMails(response));

    private static async Task<int> CountMails(string response)
    {
        var handler = new CouponHandler("rosie", new TestClient(response));
        Assert.True(await handler.TryFetchCoupons());
        return handler.GetRewardCoupons().Count;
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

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
    public async Task A_list_that_makes_no_sense_counts_as_empty(string answer, int gifts)
    {
        var handler = new CouponHandler("rosie", new Backend(answer));
        Assert.True(await handler.TryFetchCoupons());
        Assert.Equal(gifts, handler.GetRewardCoupons().Count);
    }

    [Fact]
    public async Task Where_no_answer_came_the_next_call_asks_again()
    {
        var backend = new Backend("");
        var handler = new CouponHandler("rosie", backend);
        Assert.False(await handler.TryFetchCoupons());
        backend.Answer = """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{"set_id":11}]}]}""";
        Assert.True(await handler.TryFetchCoupons());
        Assert.Single(handler.GetRewardCoupons());
    }

    private sealed class Backend(string answer) : ICouponRestClient
    {
        public string Answer { get; set; } = answer;

        public Task<CouponGetResponseDTO?> RequestCoupons(string userId) =>
            Task.FromResult(JsonUtils.Deserialize<CouponGetResponseDTO>(Answer));

        public Task<CouponUsedPostResponseDTO?> ReportUsedCoupons(CouponUsedPostRequestDTO request) =>
            Task.FromResult<CouponUsedPostResponseDTO?>(null);
    }
}

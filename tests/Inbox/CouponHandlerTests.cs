/*
 * Feeds canned JSON to a CouponHandler and counts the coupons that it passes on as mails. The text
 * goes through the real deserialization in the nested client, TryFetchCoupons takes in the result,
 * and GetCouponsWithRewards returns what may be shown, so parsing, checking and filtering are
 * tested together. A fetch has to come before the count, because the handler keeps the coupons
 * between the two calls.
 */
namespace Tests.InboxTests;

public class CouponHandlerTests
{
    /// <summary>
    /// Each row has one kind of reward: an item, a booster or a currency. The first row sets
    /// boosters to null and the others leave lists out, so neither may break the check for rewards.
    /// </summary>
    [Theory]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":null,"items":[{"set_id":11}]}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"boosters":[{"id":1}]}]}""")]
    [InlineData("""{"coupons":[{"coupon_id":"a","is_active":true,"currencies":[{"id":1}]}]}""")]
    public async Task AnActiveCouponWithARewardIsShownAsMail(string response) => Assert.Equal(1, await FetchCouponsAndCountMails(response));

    [Fact]
    public async Task AnInactiveCouponIsNotShownAsMail() =>
        Assert.Equal(0, await FetchCouponsAndCountMails("""{"coupons":[{"coupon_id":"a","is_active":false,"items":[{"set_id":11}]}]}"""));

    [Fact]
    public async Task ACouponThatOnlyCompletesATutorialStepIsNotShownAsMail() =>
        Assert.Equal(
            0,
            await FetchCouponsAndCountMails("""{"coupons":[{"coupon_id":"a","is_active":true,"tutorial_steps":[{"index":29}]}]}""")
        );

    /// <summary>Even a valid coupon is not shown if its list has an error.</summary>
    [Theory]
    [InlineData("the same coupon twice", """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":"a"}]}""")]
    [InlineData("a coupon without an id", """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},{"coupon_id":null}]}""")]
    [InlineData("an empty entry", """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{}]},null]}""")]
    [InlineData("no list", "{}")]
    public async Task ACouponListWithAnErrorGivesNoMails(string error, string response)
    {
        var mailCount = await FetchCouponsAndCountMails(response);
        Assert.True(mailCount == 0, $"{mailCount} mails although the response has {error}");
    }

    /// <summary>
    /// Expects the fetch to succeed even for a list with an error: such a list gives true and 0
    /// mails, whereas a failed request gives false.
    /// </summary>
    private static async Task<int> FetchCouponsAndCountMails(string response)
    {
        var handler = new CouponHandler("rosie", new TestCouponClient(response));
        Assert.True(await handler.TryFetchCoupons());
        return handler.GetCouponsWithRewards().Count;
    }

    [Fact]
    public async Task CouponsAreRequestedAgainAfterARequestFailed()
    {
        const string FailedResponse = "";
        var client = new TestCouponClient(FailedResponse);
        var handler = new CouponHandler("rosie", client);
        Assert.False(await handler.TryFetchCoupons());
        // Handler and client stay the same, so the second fetch succeeds only if the handler does
        // not treat the failed one as done.
        client.CouponListJson = """{"coupons":[{"coupon_id":"a","is_active":true,"items":[{"set_id":11}]}]}""";
        Assert.True(await handler.TryFetchCoupons());
        Assert.Single(handler.GetCouponsWithRewards());
    }

    private sealed class TestCouponClient(string response) : ICouponRestClient
    {
        public string CouponListJson { get; set; } = response;

        /// <summary>
        /// Reads the property at each call, so a test can change the response between two requests.
        /// </summary>
        public Task<CouponsResponseDTO?> RequestCoupons(string userId) =>
            Task.FromResult(JsonUtils.Deserialize<CouponsResponseDTO>(CouponListJson));

        public Task<UsedCouponsResponseDTO?> ReportUsedCoupons(UsedCouponsRequestDTO request) =>
            Task.FromResult<UsedCouponsResponseDTO?>(null);
    }
}

namespace Tests.GroundworkTests;

public class HelperTests
{
    [Theory]
    [InlineData("12_3", 12, 3)]
    [InlineData(" 12 _3", 12, 3)]
    [InlineData("ab_3", 0, 3)]
    [InlineData("12_3_4", 0, 0)]
    [InlineData("123", 0, 0)]
    [InlineData(null, 0, 0)]
    public void Item_keys_are_read_leniently(string? key, int set, int level) =>
        Assert.Equal(new ItemInfo(set, level), ItemKeyParser.ParseItemInfo(key));

    /// <summary>The service takes no more than a hundred letters.</summary>
    [Fact]
    public void AFailureIsReportedWithAsMuchAsFits()
    {
        using var bench = new HeadlessEngine { ExpectedErrorText = "a long story" };
        var reports = new Heard<ReportEvents.AsyncTaskFailed>();
        new CapturedStackTrace("test").LogErrorWithOriginalStack("a long story" + new string('.', 200));
        Assert.InRange(JsonConvert.SerializeObject(Assert.Single(reports)).Length, 50, 130);
    }

    [Theory]
    [InlineData(Ease.InExpo, 0, 0.00098f)]
    [InlineData(Ease.OutExpo, 1, 0.99902f)]
    [InlineData(Ease.OutElastic, 0.15f, 1.35355f)]
    [InlineData(Ease.InOutBack, 0.25f, -0.04385f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.76562f)]
    public void Glides_use_their_own_forms_of_the_eases(Ease ease, float t, float eased) =>
        Assert.Equal(eased, EaseFunctions.GetEaseFunction(ease)!(t), 0.0001f);

    [Fact]
    public void The_rewards_of_every_chest_lie_apart_and_on_the_screen()
    {
        for (int count = 1; count <= 11; count++)
        {
            var places = Enumerable.Range(1, count).Select(i => AnimationHelper.GetChestRewardPosition(count, i)).ToList();
            Assert.All(places, place => Assert.InRange(place.Y, 30, 34));
            Assert.All(places, place => Assert.Single(places, other => Vector2.Distance(place, other) < 1));
        }
    }

    [Theory]
    [InlineData(8, 1, -1.8f, 31.8f)]
    [InlineData(9, 9, 0, 28.8f)]
    public void Many_rewards_lie_in_centred_rows_of_four(int count, int index, float x, float y) =>
        Assert.Equal(0, Vector2.Distance(new(x, y), AnimationHelper.GetRewardGridPosition(count, index)), 0.001f);
}

namespace Tests.GroundworkTests;

public class AnimationHelperTests
{
    [Theory]
    [InlineData(Ease.InExpo, 0, 0.00098f)]
    [InlineData(Ease.OutExpo, 1, 0.99902f)]
    [InlineData(Ease.OutElastic, 0.15f, 1.35355f)]
    [InlineData(Ease.InOutBack, 0.25f, -0.04385f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.76562f)]
    public void EaseFunctionsHaveTheExpectedValues(Ease ease, float t, float expected) =>
        Assert.Equal(expected, EaseFunctions.GetEaseFunction(ease)!(t), 0.0001f);

    [Fact]
    public void TheRewardsOfAChestNeverOverlapAndAreAllOnTheScreen()
    {
        for (int count = 1; count <= 11; count++)
        {
            var positions = Enumerable.Range(1, count).Select(i => AnimationHelper.GetChestRewardPosition(count, i)).ToList();
            Assert.All(positions, position => Assert.InRange(position.Y, 30, 34));
            Assert.All(positions, position => Assert.Single(positions, other => Vector2.Distance(position, other) < 1));
        }
    }

    [Theory]
    [InlineData(8, 1, -1.8f, 31.8f)]
    [InlineData(9, 9, 0, 28.8f)]
    public void ManyRewardsAreArrangedInCenteredRowsOfFour(int count, int index, float x, float y) =>
        Assert.Equal(0, Vector2.Distance(new(x, y), AnimationHelper.GetRewardGridPosition(count, index)), 0.001f);
}

/*
 * Checks the numeric results of the easing functions and the layout of the rewards that appear
 * above a chest. The layout tests try each reward count up to the maximum, because the positions
 * depend on the count. They ask for visible heights, for enough distance between each pair and for
 * exact places in the grid.
 */
namespace Tests.GroundworkTests;

public class EaseFunctionAndRewardPositionTests
{
    /// <summary>
    /// The expected values come from the formulas. InExpo starts at 2^-10 = 1/1024 instead of 0,
    /// OutExpo ends as far below 1, and InOutBack gives 0.25 * (2.70158 * 0.5 - 1.70158) / 2 =
    /// -0.04385.
    /// </summary>
    [Theory]
    [InlineData(Ease.InExpo, 0, 1 / 1024f)]
    [InlineData(Ease.OutExpo, 1, 1 - 1 / 1024f)]
    [InlineData(Ease.OutElastic, 0.15f, 1.35355f)]
    [InlineData(Ease.InOutBack, 0.25f, -0.04385f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.76562f)]
    public void EaseFunctionsFollowTheUsualFormulas(Ease ease, float progress, float expectedValue) =>
        Assert.Equal(expectedValue, EaseFunctions.GetEaseFunction(ease)!(progress), 0.0001f);

    [Fact]
    public void NoRewardOfAChestIsAboveOrBelowTheScreen()
    {
        const float LowestVisibleY = 30,
            HighestVisibleY = 34;
        for (int count = 1; count <= MaxRewardsInChest; count++)
            Assert.All(GetChestRewardPositions(count), position => Assert.InRange(position.Y, LowestVisibleY, HighestVisibleY));
    }

    [Fact]
    public void TheRewardsOfAChestDoNotOverlap()
    {
        const float RewardSize = 1;
        for (int count = 1; count <= MaxRewardsInChest; count++)
        {
            var positions = GetChestRewardPositions(count);
            for (int i = 0; i < count; i++)
            for (int other = 0; other < i; other++)
                Assert.True(Vector2.Distance(positions[i], positions[other]) >= RewardSize, $"{count} rewards: {other} and {i} overlap");
        }
    }

    private const int MaxRewardsInChest = 11;

    /// <summary>
    /// Reward numbers start at 1, so index i of the list holds reward i + 1.
    /// </summary>
    private static List<Vector2> GetChestRewardPositions(int count) =>
        [.. Enumerable.Range(1, count).Select(number => RewardPositionsAndPulse.GetRewardPositionAboveChest(count, number))];

    [Theory]
    [InlineData("the first of two full rows", 8, 1, -1.5f, 0.5f)]
    [InlineData("the only one in the third row", 9, 9, 0, -1)]
    public void ManyRewardsAreArrangedInCenteredRowsOfFour(
        string positionInRow,
        int rewardCount,
        int rewardNumber,
        float columnsFromCenter,
        float rowsAboveCenter
    )
    {
        const float DistanceBetweenRewards = 1.2f,
            CenterY = 30;
        // The first of eight rewards is expected at x = 1.2 * -1.5 = -1.8 and y = 30 + 1.2 * 0.5 =
        // 30.6.
        var expected = new Vector2(DistanceBetweenRewards * columnsFromCenter, CenterY + DistanceBetweenRewards * rowsAboveCenter);
        var position = RewardPositionsAndPulse.GetPositionInRewardGrid(rewardCount, rewardNumber);
        Assert.True(Vector2.Distance(expected, position) <= 0.001f, $"{positionInRow}: {position}");
    }
}

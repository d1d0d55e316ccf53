namespace Tests.RewardFxTests;

public class RewardLayoutTests
{
    /// <summary>There are nine places. The tenth reward starts where the first one did.</summary>
    [Theory]
    [InlineData(GameRewardType.Collectable, 4)]
    [InlineData(GameRewardType.Item, 18)]
    public void RewardsThatFlyTogetherStartSideBySideOnTheScreen(GameRewardType kind, int maxCount)
    {
        const int Places = 9;
        for (int count = 1; count <= maxCount; count++)
        {
            List<RewardEntry> rewards = [.. Enumerable.Repeat(new RewardEntry(kind, 11, 1, 1), count)];
            var positions = rewards.Select((_, i) => RewardFlightStartPositions.GetStartPosition(i, rewards)).ToList();
            Assert.All(positions, position => Assert.True(MathF.Abs(position.X) < 2 && position.Y is > -2 and < 4));

            // Each reward keeps its distance from all others, so only the reward itself is that near.
            const float MinDistance = 1.2f;
            var firstPositions = positions.Take(Places).ToList();
            Assert.All(firstPositions, position => Assert.Single(firstPositions, other => Vector2.Distance(position, other) < MinDistance));
            var furtherPositions = positions.Skip(Places).ToList();
            Assert.Equal(furtherPositions, firstPositions.Take(furtherPositions.Count));
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("gift-box")]
    public void ThePicturesOfARewardPresentationDoNotOverlapAndStayOnTheScreen(string? figure)
    {
        var layout = RewardPresentationUIData.Load(new() { ChestFigureName = figure }).RewardsPositions!;
        var sizes = RewardAnimationConfig.Load().AnimatedEpisodeCreationData;
        for (int count = 1; count <= new CrowdedRewardsOptions().MaxUncrowdedRewards; count++)
        {
            const int PictureWidth = 237;
            float pictureSize = PictureWidth / Screen.UnitsPerWorldUnit * sizes.GetScaleForRewardCount(count);
            var places = Enumerable.Range(1, count).Select(i => layout.GetPosition(count, i)).ToList();
            Assert.All(places, place => Assert.True((MathF.Abs(place.X) + pictureSize / 2) * Screen.UnitsPerWorldUnit < Screen.Width / 2));
            Assert.All(places, place => Assert.Single(places, other => Vector2.Distance(place, other) < pictureSize));
        }
    }

    /// <summary>In the first balance group energy always has the second place, and a booster the third.</summary>
    [Theory]
    [InlineData("default", "Energy Coin Gem Booster Item")]
    [InlineData("group-a", "Coin Energy Booster Gem Item")]
    public void TheOrderOfRewardsInALevelUpChestDependsOnTheBalanceGroup(string profile, string expected)
    {
        using var game = new HeadlessGame();
        AppSettings.OverridingValues["ServiceProfile"] = profile;
        game.Start();
        var chest = new LevelUpReward
        {
            MaxEnergyCount = 5,
            MaxCoinCount = 5,
            MaxGemCount = 5,
            Boosters = [new() { ID = 1, Amount = 1 }],
            Rewards = [new() { ItemSet = 11, ItemLevel = 2 }],
        };
        var rewards = new LevelUpPresentationOptions(new(chest, new(), IsFromEventBoard: false)).GetRewardsInDisplayOrder();
        Assert.Equal(
            expected,
            string.Join(
                ' ',
                rewards.Select(reward => reward.Kind == GameRewardType.Collectable ? $"{(CollectableType)reward.Id}" : $"{reward.Kind}")
            )
        );
    }

    [Fact]
    public void ALayoutCanReuseTheShiftedPositionsOfASmallerLayout()
    {
        const float OffsetOfAll = 30,
            OffsetOfSecondLayout = 1.5f;
        var data = new RewardsPositionData
        {
            GeneralOffset = new(0, OffsetOfAll),
            PositionCases =
            [
                new() { IndexPositions = [new() { Index = 1, Position = new(1, 2) }], DefaultPosition = new(5, 5) },
                new() { RecursiveCaseTierCount = 1, RecursiveCaseYOffset = OffsetOfSecondLayout },
            ],
        };

        Assert.Equal(new(1, 2 + OffsetOfSecondLayout + OffsetOfAll), data.GetPosition(2, 1));
        Assert.Equal(new(5, 5 + OffsetOfSecondLayout + OffsetOfAll), data.GetPosition(2, 2));
    }

    [Fact]
    public void AMissingOrSelfReferencingLayoutHasOnlyTheGeneralOffset()
    {
        var generalOffset = new Vector2(0, 30);
        var data = new RewardsPositionData
        {
            GeneralOffset = generalOffset,
            PositionCases = [new() { DefaultPosition = new(5, 5) }, new() { RecursiveCaseTierCount = 2 }],
        };

        Assert.Equal(generalOffset, data.GetPosition(2, 1));
        Assert.Equal(generalOffset, data.GetPosition(3, 1));
    }
}

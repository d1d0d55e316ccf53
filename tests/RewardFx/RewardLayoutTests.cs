namespace Tests.RewardFxTests;

public class RewardLayoutTests
{
    /// <summary>There are nine places. The tenth reward starts where the first one did.</summary>
    [Theory]
    [InlineData(GameRewardType.Collectable, 4)]
    [InlineData(GameRewardType.Item, 18)]
    public void RewardsThatFlyTogetherStartSideBySideOnTheScreen(GameRewardType kind, int maxCount)
    {
        for (int count = 1; count <= maxCount; count++)
        {
            List<RewardEntry> tier = [.. Enumerable.Repeat(new RewardEntry(kind, 11, 1, 1), count)];
            var places = tier.Select((_, i) => FlightStartPositions.GetStartPosition(i, tier)).ToList();
            Assert.All(places, place => Assert.True(MathF.Abs(place.X) < 2 && place.Y is > -2 and < 4));
            var first = places.Take(9).ToList();
            Assert.All(first, place => Assert.Single(first, other => Vector2.Distance(place, other) < 1.2f));
            Assert.Equal(places.Skip(9), places.Take(count - first.Count));
        }
    }

    [Theory]
    [InlineData(null)]
    [InlineData("gift-box")]
    public void ThePicturesOfARewardsShowDoNotOverlapAndStayOnTheScreen(string? figure)
    {
        var layout = RewardsShowUIData.Load(new() { ChestFigureName = figure }).RewardsPositions!;
        var sizes = AnimationData.Load().AnimatedEpisodeCreationData;
        for (int count = 1; count <= new CrowdedDisplayOptions().MaxUncrowdedRewards; count++)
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
        Settings.OverriddenValues["ServiceProfile"] = profile;
        game.Start();
        var chest = new LevelUpReward
        {
            MaxEnergyCount = 5,
            MaxCoinCount = 5,
            MaxGemCount = 5,
            Boosters = [new() { ID = 1, Amount = 1 }],
            Rewards = [new() { ItemSet = 11, ItemLevel = 2 }],
        };
        var rewards = new LevelUpShowOptions(new(chest, new(), IsFromEventBoard: false)).GetRewards();
        Assert.Equal(
            expected,
            string.Join(
                ' ',
                rewards.Select(reward => reward.Kind == GameRewardType.Collectable ? $"{(CollectableType)reward.Id}" : $"{reward.Kind}")
            )
        );
    }

    [Fact]
    public void ALayoutCanReuseThePositionsOfASmallerOneAndCircularReferencesCauseNoEndlessLoop()
    {
        var data = new RewardsPositionData
        {
            GeneralOffset = new(0, 30),
            PositionCases =
            [
                new() { IndexPositions = [new() { Index = 1, Position = new(1, 2) }], DefaultPosition = new(5, 5) },
                new() { RecursiveCaseTierCount = 1, RecursiveCaseYOffset = 1.5f },
                new() { RecursiveCaseTierCount = 3 },
            ],
        };

        // The case for two rewards takes its positions from the case for one, 1.5 higher. The general offset adds 30.
        Assert.Equal(new(1, 2 + 1.5f + 30), data.GetPosition(2, 1));
        Assert.Equal(new(5, 5 + 1.5f + 30), data.GetPosition(2, 2));

        // The case for three refers to itself, and there is none for four.
        Assert.Equal(new(0, 30), data.GetPosition(3, 1));
        Assert.Equal(new(0, 30), data.GetPosition(4, 1));
    }
}

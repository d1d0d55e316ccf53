namespace Tests.RewardFxTests;

public class LayoutTests
{
    /// <summary>The tenth takes the place that the first has left.</summary>
    [Theory]
    [InlineData(GameRewardType.Collectable, 4)]
    [InlineData(GameRewardType.Item, 18)]
    public void EachPrizeOfATierHasRoomOnTheScreen(GameRewardType kind, int most)
    {
        for (int count = 1; count <= most; count++)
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
    public void The_plates_of_a_show_neither_overlap_nor_leave_the_screen(string? figure)
    {
        var layout = RewardsShowUIData.Load(new() { ChestFigureName = figure }).RewardsPositions!;
        var sizes = AnimationData.Load().AnimatedEpisodeCreationData;
        for (int count = 1; count <= new CrowdedDisplayOptions().MaxUncrowdedRewards; count++)
        {
            float plate = 237 / Screen.UnitsPerWorldUnit * sizes.GetScaleForRewardCount(count);
            var places = Enumerable.Range(1, count).Select(i => layout.GetPosition(count, i)).ToList();
            Assert.All(places, place => Assert.True((MathF.Abs(place.X) + plate / 2) * Screen.UnitsPerWorldUnit < Screen.Width / 2));
            Assert.All(places, place => Assert.Single(places, other => Vector2.Distance(place, other) < plate));
        }
    }

    /// <summary>In the first balance group energy always has the second place, and a booster the third.</summary>
    [Theory]
    [InlineData("default", "Energy Coin Gem Booster Item")]
    [InlineData("group-a", "Coin Energy Booster Gem Item")]
    public void EachGroupHasItsOrderInTheChestOfALevel(string profile, string expected)
    {
        using var game = new HeadlessGame();
        Settings.Overrides["ServiceProfile"] = profile;
        game.Start();
        var chest = new LevelUpReward
        {
            MaxEnergyCount = 5,
            MaxCoinCount = 5,
            MaxGemCount = 5,
            Boosters = [new() { ID = 1, Amount = 1 }],
            Rewards = [new() { ItemSet = 11, ItemLevel = 2 }],
        };
        var prizes = new LevelUpShowOptions(new(chest, new(), IsFromEventBoard: false)).GetRewards();
        Assert.Equal(
            expected,
            string.Join(
                ' ',
                prizes.Select(prize => prize.Kind == GameRewardType.Collectable ? $"{(CollectableType)prize.Id}" : $"{prize.Kind}")
            )
        );
    }

    [Fact]
    public void A_case_borrows_places_from_a_smaller_one_and_a_circle_of_cases_ends()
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

        Assert.Equal(new(1, 33.5f), data.GetPosition(2, 1));
        Assert.Equal(new(5, 36.5f), data.GetPosition(2, 2));
        Assert.Equal(new(0, 30), data.GetPosition(3, 1));
        Assert.Equal(new(0, 30), data.GetPosition(4, 1));
    }
}

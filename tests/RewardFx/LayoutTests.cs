/*
 * Checks where rewards are placed on screen and in which order a level's chest lists its prizes.
 * The layout functions take a count and a position and are tested for exact places, distinct
 * places and screen limits. The last test builds position data by hand to follow how one case
 * refers to another.
 */
namespace Tests.RewardFxTests;

public class LayoutTests
{
    /// <summary>
    /// Positions count from 1. With 11 rewards the second stands right at 1.3 and the ninth left at
    /// -1.3, while the last two share a row at -0.65 and 0.65. With 10 the last one is alone in its
    /// row and stands at 0.
    /// </summary>
    [Theory]
    [InlineData(5, 1, 0, 32.5)]
    [InlineData(5, 4, 0, 28.75)]
    [InlineData(8, 3, -1.25, 32.5)]
    [InlineData(11, 1, 0, 33)]
    [InlineData(11, 2, 1.3, 33)]
    [InlineData(11, 9, -1.3, 31)]
    [InlineData(11, 10, -0.65, 30)]
    [InlineData(11, 11, 0.65, 30)]
    [InlineData(10, 10, 0, 30)]
    public void Items_take_their_places_and_rows_read_centre_right_left(int count, int i, float x, float y) =>
        Assert.Equal(new Vector2(x, y), RewardLayouts.ItemOrBooster(count, i));

    [Fact]
    public void No_two_rewards_of_a_tier_share_a_place_and_all_are_on_the_home_screen()
    {
        // Each layout is checked by itself, so a place used by both would not be noticed here.
        foreach (var layout in new[] { RewardLayouts.Collectable, RewardLayouts.ItemOrBooster })
        {
            for (int count = 1; count <= 14; count++)
            {
                var places = Enumerable.Range(1, count).Select(i => layout(count, i)).ToList();
                Assert.Distinct(places);
                Assert.All(places, place => Assert.InRange(place.Y, 23, 37));
            }
        }
    }

    /// <summary>The tenth takes the place that the first has left.</summary>
    [Fact]
    public void MorePrizesThanThereIsRoomForTakeTurnsInNinePlaces()
    {
        // Positions count from 0 here, so 18 of them make two rounds of nine.
        var places = Enumerable.Range(0, 18).Select(RewardLayouts.Crowded).ToList();
        Assert.Equal(places[..9], places[9..]);
        Assert.All(places, place => Assert.True(MathF.Abs(place.X) < 2 && place.Y is > 28 and < 34));
        // The one match is the place itself, so no other lies within 1.5 of it.
        Assert.All(places[..9], place => Assert.Single(places[..9], other => Vector2.Distance(place, other) < 1.5f));
    }

    [Theory]
    [InlineData(MainAnimationType.Empty)]
    [InlineData(MainAnimationType.LevelUpChest)]
    public void The_plates_of_a_show_neither_overlap_nor_leave_the_screen(MainAnimationType show)
    {
        var layout = RewardsShowUIData.Load(show).RewardsPositions!;
        var sizes = AnimationData.Load().AnimatedEpisodeCreationData;
        for (int count = 1; count <= new TooMuchRewardParameters().RewardsAreaShowLimit; count++)
        {
            // Converts the plate's width to world units and scales it by the number of rewards
            // shown.
            float plate = 237 / Screen.UnitsPerWorldUnit * sizes.GetScaleFactorAccQuantity(count);
            var places = Enumerable.Range(1, count).Select(i => layout.GetPosition(count, i)).ToList();
            // The outer edge is the distance from the middle plus half a plate, compared with half
            // the screen.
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
        using var game = new PlayedGame();
        // Set before Start, so that the game starts with this profile.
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
        var prizes = new LevelUpRewardsHandler(
            new(chest, game.Board, game.User, 5, 5, 5, 0, RegularRewardsGained: null, new(), IsEvent: false)
        ).GetPrizes();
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

        // The count picks the case, starting at 1. Case 2 borrows from case 1 and adds its own
        // offset: 30 + 2 + 1.5 = 33.5.
        Assert.Equal(new(1, 33.5f), data.GetPosition(2, 1));
        // Case 1 lists no second position, so its default applies: 30 + 5 + 1.5 = 36.5.
        Assert.Equal(new(5, 36.5f), data.GetPosition(2, 2));
        // Case 3 refers to itself, and the search ends with the general offset alone.
        Assert.Equal(new(0, 30), data.GetPosition(3, 1));
        // There is no fourth case, which gives the general offset as well.
        Assert.Equal(new(0, 30), data.GetPosition(4, 1));
    }
}

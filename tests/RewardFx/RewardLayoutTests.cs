/*
 * Checks where rewards are placed: at the start of a flight, inside a presentation, in the order
 * of a level-up chest, and in layout data built by hand. The first tests share
 * StartPositionsOfEachFlight, which holds one list of positions for each reward count, so a rule
 * is checked for short and long flights alike. Only the test of the order starts a HeadlessGame,
 * because that order depends on a service profile setting; the others call the layout classes
 * directly. The last two tests build their own RewardsPositionData, so their expected values do
 * not depend on the loaded configuration.
 */
using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public class RewardLayoutTests
{
    /// <summary>
    /// Start positions repeat after this many rewards, so index 9 starts where index 0 does. Item
    /// flights are built up to twice this number, 18, which covers one full repetition.
    /// </summary>
    private const int FlightStartPositionCount = 9;

    /// <summary>The start positions of one reward, of two rewards, and so on. At most four currencies fly together.</summary>
    private static IEnumerable<List<Vector2>> StartPositionsOfEachFlight =>
        [
            .. GetStartPositionsForEachRewardCount(RewardKind.Collectable, maxRewardCount: 4),
            .. GetStartPositionsForEachRewardCount(RewardKind.Item, maxRewardCount: 2 * FlightStartPositionCount),
        ];

    /// <summary>
    /// Yields a separate list for each count, since a start position is computed from the whole
    /// reward list and not from the index alone. A maximum of 4 gives lists of 1, 2, 3 and 4
    /// positions.
    /// </summary>
    private static IEnumerable<List<Vector2>> GetStartPositionsForEachRewardCount(RewardKind kind, int maxRewardCount)
    {
        for (int count = 1; count <= maxRewardCount; count++)
        {
            List<RewardEntry> rewards = [.. Enumerable.Repeat(new RewardEntry(kind, MakeupSetId, 1, 1), count)];
            yield return [.. rewards.Select((_, i) => RewardFlightStartPositions.GetStartPosition(i, rewards))];
        }
    }

    /// <summary>The screen is about 7 units wide and 16 units high, and its middle is at (0, 0).</summary>
    [Fact]
    public void RewardsStartTheirFlightNearTheMiddleOfTheScreen() =>
        Assert.All(StartPositionsOfEachFlight.SelectMany(positions => positions), position =>
            Assert.True(MathF.Abs(position.X) < 2 && position.Y is > -2 and < 4)
        );

    [Fact]
    public void TheFirstNineRewardsOfAFlightStartSideBySide()
    {
        const float MinDistance = 1.2f;
        Assert.All(StartPositionsOfEachFlight, positions =>
        {
            // Take returns fewer positions when the flight is shorter than nine, so small flights
            // are checked too.
            var firstPositions = positions.Take(FlightStartPositionCount).ToList();
            // Only the position itself is within the minimum distance.
            Assert.All(firstPositions, position => Assert.Single(firstPositions, other => Vector2.Distance(position, other) < MinDistance));
        });
    }

    [Fact]
    public void FurtherRewardsReuseTheStartPositionsOfTheFirstNine() => Assert.All(StartPositionsOfEachFlight, positions =>
        {
            // Empty for flights of up to nine rewards, for which the comparison holds trivially.
            // For 12 rewards, the last three positions must equal the first three.
            var furtherPositions = positions.Skip(FlightStartPositionCount).ToList();
            Assert.Equal(positions.Take(furtherPositions.Count), furtherPositions);
        });

    [Theory]
    [InlineData(null)]
    [InlineData("gift-box")]
    public void ThePicturesOfARewardPresentationDoNotOverlapAndStayOnTheScreen(string? chestPicture)
    {
        var layout = RewardPresentationUIData.Load(new() { ChestArtName = chestPicture }).RewardsPositions!;
        var sizes = RewardAnimationConfig.Load().AnimatedEpisodeCreationData;
        // The limit is read from the layout class, so raising it there makes this test cover the
        // added counts.
        for (int count = 1; count <= new LayoutForManyRewards().MaxRewardsInNormalLayout; count++)
        {
            const int PictureWidth = 237;
            // Positions are in world units, so the picture's width is converted to them before the
            // scale for this reward count is applied.
            float pictureSize = PictureWidth / Screen.ScreenUnitsPerWorldUnit * sizes.GetScaleForRewardCount(count);
            // Reward indices start at 1 in this layout, while those of the flight start positions
            // start at 0.
            var positions = Enumerable.Range(1, count).Select(i => layout.GetPosition(count, i)).ToList();
            Assert.All(positions, position => Assert.True(IsOnScreen(position, pictureSize)));
            // Only the picture itself is closer than its size.
            Assert.All(positions, position => Assert.Single(positions, other => Vector2.Distance(position, other) < pictureSize));
        }

        // Checks the left and right edges but not the top and bottom. The absolute value covers
        // both sides: the picture's outer edge lies half its size beyond its center and must stay
        // within half the screen width.
        static bool IsOnScreen(Vector2 position, float pictureSize) =>
            (MathF.Abs(position.X) + pictureSize / 2) * Screen.ScreenUnitsPerWorldUnit < Screen.Width / 2;
    }

    /// <summary>In balance test group A, energy always has the second place, and a booster the third.</summary>
    [Theory]
    [InlineData("default", "Energy Coin Gem Booster Item")]
    [InlineData("group-a", "Coin Energy Booster Gem Item")]
    public void TheOrderOfRewardsInALevelUpChestDependsOnTheBalanceTestGroup(string profile, string expected)
    {
        using var game = new HeadlessGame();
        // Set before Start, so that the game already starts with this profile.
        AppSettings.SettingOverridesByName["ServiceProfile"] = profile;
        game.Start();
        // Holds one reward of each of the five sorts named in the expected string, so the result
        // shows their complete order.
        var chest = new LevelUpReward
        {
            MaxEnergyCount = 5,
            MaxCoinCount = 5,
            MaxGemCount = 5,
            Boosters = [new() { ID = 1, Amount = 1 }],
            Rewards = [new() { ItemSet = 11, ItemLevel = 2 }],
        };
        var rewards = new LevelUpPresentationOptions(new(chest, new(), IsFromEventBoard: false)).GetRewardsInDisplayOrder();
        // Energy, coins and gems share the kind Collectable, so their id tells them apart; other
        // rewards are written as their kind.
        Assert.Equal(
            expected,
            string.Join(
                ' ',
                rewards.Select(reward => reward.Kind == RewardKind.Collectable ? $"{(CollectableType)reward.Id}" : $"{reward.Kind}")
            )
        );
    }

    [Fact]
    public void ALayoutCanReferToThePositionsOfAnotherLayoutAndShiftThem()
    {
        const float OffsetOfAllLayouts = 30,
            ShiftOfSecondLayout = 1.5f;
        // Layouts are numbered from 1, so this refers to the first entry of PositionCases.
        const int NumberOfFirstLayout = 1;
        var firstPosition = new Vector2(1, 2);
        var defaultPosition = new Vector2(5, 5);
        var layoutForOneReward = new LayoutForRewardCount
        {
            IndexPositions = [new() { Index = 1, Position = firstPosition }],
            DefaultPosition = defaultPosition,
        };
        // This layout shifts the positions of the layout for one reward.
        var layoutForTwoRewards = new LayoutForRewardCount
        {
            RecursiveCaseTierCount = NumberOfFirstLayout,
            RecursiveCaseYOffset = ShiftOfSecondLayout,
        };
        var data = new RewardsPositionData
        {
            GeneralOffset = new(0, OffsetOfAllLayouts),
            PositionCases = [layoutForOneReward, layoutForTwoRewards],
        };

        // Both shifts add up to 1.5 + 30 = 31.5. Reward 1 is expected at (1, 33.5), and reward 2,
        // which has no position of its own, at the default (5, 36.5).
        var offset = new Vector2(0, ShiftOfSecondLayout + OffsetOfAllLayouts);
        Assert.Equal(firstPosition + offset, data.GetPosition(rewardCount: 2, rewardIndex: 1));
        Assert.Equal(defaultPosition + offset, data.GetPosition(rewardCount: 2, rewardIndex: 2));
    }

    [Fact]
    public void ALayoutThatIsMissingOrRefersToItselfHasOnlyTheGeneralOffset()
    {
        const int SelfReferencingLayout = 2,
            MissingLayout = 3;
        var generalOffset = new Vector2(0, 30);
        // Layout 2 points to itself, so following its reference without a stop would never end,
        // and there is no layout 3. The default position of layout 1 must not appear in either
        // result.
        var data = new RewardsPositionData
        {
            GeneralOffset = generalOffset,
            PositionCases = [new() { DefaultPosition = new(5, 5) }, new() { RecursiveCaseTierCount = SelfReferencingLayout }],
        };

        Assert.Equal(generalOffset, data.GetPosition(SelfReferencingLayout, rewardIndex: 1));
        Assert.Equal(generalOffset, data.GetPosition(MissingLayout, rewardIndex: 1));
    }
}

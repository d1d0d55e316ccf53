/*
 * Checks that a calendar chest turns its tables of weighted values into concrete rewards.
 */
namespace RulesTests;

public sealed class CalendarChestPickerTests
{
    /// <summary>Each table lists the possible values of one property. Most tables here have a single value, so nothing is random.</summary>
    [Fact]
    public void AChestContainsRewardsFromItsRewardTables()
    {
        // The amounts and IDs differ from each other, so a value read from the wrong table would
        // change the result.
        const long RewardCount = 5,
            UnlimitedEnergyMinutes = 7,
            Gems = 11,
            Energy = 13,
            BoosterId = 2,
            ItemSet = 190,
            ItemLevel = 3;
        long[] rewardKinds = [4, 3, 2, 1, 0];
        // Tables are told apart only by their position in this list, so their order must not
        // change.
        long[][] tables =
        [
            [RewardCount],
            rewardKinds,
            [UnlimitedEnergyMinutes],
            [Gems],
            [Energy],
            [BoosterId],
            [ItemSet],
            [ItemLevel],
        ];
        RandomRewardConfig chest = new()
        {
            ProbabilityTierList =
            [
                .. tables.Select(values => new WeightedValueTable
                {
                    GenericProbabilityList = [.. values.Select(value => new WeightedValue { Value = value, Percentage = 1 })],
                }),
            ],
        };
        // Five rewards are drawn from five kinds, and each kind is expected once, so no kind may
        // be drawn twice. Unlimited energy is configured in minutes but granted in seconds: 7
        // minutes become 420.
        Assert.Equal(
            [
                RewardEntry.CreateForCurrency((int)CollectableType.Gem, (int)Gems),
                RewardEntry.CreateForCurrency((int)CollectableType.Energy, (int)Energy),
                RewardEntry.CreateForUnlimitedEnergy((int)UnlimitedEnergyMinutes * 60),
                RewardEntry.CreateForBooster((int)BoosterId, 1),
                RewardEntry.CreateForItem((int)ItemSet, (int)ItemLevel, 1),
            ],
            CalendarChestRewardPicker.PickRewards(chest)
        );
    }
}

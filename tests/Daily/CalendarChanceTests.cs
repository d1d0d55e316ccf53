/*
 * Checks how CalendarChestPicker turns the weighted tables of a chest into rewards; the result is
 * certain, because five kinds are drawn from five and the other tables hold a single value.
 */
namespace Tests.DailyTests;

public sealed class CalendarChanceTests
{
    [Fact]
    public void AChestHoldsWhatItsTablesSay()
    {
        // How many kinds, and which; then the minutes, gems, energy, booster, and the item with its level.
        long[][] tables =
        [
            [5],
            [4, 3, 2, 1, 0],
            [7],
            [11],
            [13],
            [2],
            [190],
            [3],
        ];
        BalanceProbabilityMechanicModel chest = new()
        {
            ProbabilityTierList =
            [
                .. tables.Select(values => new WeightedValueTable
                {
                    GenericProbabilityList = [.. values.Select(value => new WeightedValue { Value = value, Percentage = 1 })],
                }),
            ],
        };
        // Gems are expected first although the table of kinds begins with 4, and the 7 minutes
        // come back as 420 seconds.
        Assert.Equal(
            [
                RewardEntry.CreateCurrency((int)CollectableType.Gem, 11),
                RewardEntry.CreateCurrency((int)CollectableType.Energy, 13),
                RewardEntry.CreateUnlimitedEnergy(7 * 60),
                RewardEntry.CreateBooster(2, 1),
                RewardEntry.CreateItem(190, 3, 1),
            ],
            CalendarChestPicker.PickRewards(chest)
        );
    }
}

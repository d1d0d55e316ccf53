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
                .. tables.Select(values => new GenericRewardProbability
                {
                    GenericProbabilityList = [.. values.Select(value => new GenericProbabilityItem { Value = value, Percentage = 1 })],
                }),
            ],
        };
        Assert.Equal(
            [
                RewardEntry.Currency((int)CollectableType.Gem, 11),
                RewardEntry.Currency((int)CollectableType.Energy, 13),
                RewardEntry.UnlimitedEnergy(7 * 60),
                RewardEntry.Booster(2, 1),
                RewardEntry.Item(190, 3, 1),
            ],
            CalendarChestPicker.Draw(chest)
        );
    }
}

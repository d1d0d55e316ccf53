namespace Tests.PopupsTests;

/// <summary>The rewards that a player gets from the daily calendar, and their reports.</summary>
public class CalendarRewardTests : PopupTestBase
{
    private static UserEntity User => MasterController.Instance.BoardEntity.User;

    private static DailyRewardData Chest =>
        new()
        {
            ID = 15,
            SurpriseBox = true,
            Currencies =
            [
                new() { Id = (int)CollectableType.Gem, Quantity = 3 },
                new() { Id = (int)CollectableType.Coin, Quantity = 40 },
                new() { Id = (int)CollectableType.Gem, Quantity = 4 },
            ],
            GameplayBoosters = [new() { Id = 1, Quantity = 2 }, new() { Id = 2, Quantity = 9 }],
            UnlimitedEnergy = new() { Duration = 5 },
        };

    [Fact]
    public void ASurpriseBoxGrantsAllItsRewardsAndReportsEachOfThem()
    {
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        var (gems, coins) = (User.Gem, User.Coin);
        var paid = CurrentGame.Features!.DailyCalendarHandler.ClaimSeventhDayRewards(Chest);

        const int FiveMinutesInMs = 300_000;
        Assert.Equal((gems + 3 + 4, coins + 40), (User.Gem, User.Coin));
        Assert.Equal(FiveMinutesInMs, User.UnlimitedEnergyEntity.Duration);
        Assert.Equal((2, 9), (User.Boosters[0].BoosterCount, User.Boosters[1].BoosterCount));
        Assert.Equal(6, paid.Rewards.Count);
        Assert.Equal(
            ["3 gem", "40 coin", "4 gem", "2 booster_1", "9 booster_2", "5 unlimited_energy", "1 surprise_box_300"],
            reports.Select(report => $"{report.Amount} {report.RewardName}")
        );
        Assert.All(reports, report => Assert.Equal((2, 1), (report.CalendarType, report.RewardDay)));
    }

    [Fact]
    public void AChestReportsItsRewardsInOrderButNotItsItem()
    {
        var (reports, spawned) = (new RecordedEvents<ReportEvents.CalendarRewardClaimed>(), new RecordedEvents<ReportEvents.RewardAdded>());
        var calendar = CurrentGame.Features!.DailyCalendarHandler;
        // The chest has five rewards, one of each kind.
        var tables = calendar.ChestsOfCurrentRound[0].ChestData.ProbabilityTierList;
        tables[0].GenericProbabilityList = [new() { Value = 5, Percentage = 1 }];
        tables[1].GenericProbabilityList.ForEach(kind => kind.Percentage = 1);
        var paid = calendar.ClaimChest(0);
        Assert.Equal((5, 1), (paid.Rewards.Count, User.ActiveRewards.Count));
        Assert.Equal(["unlimited_energy", "gem", "energy", "booster_"], reports.Select(report => report.RewardName.TrimEnd([.. "1234"])));
        Assert.Empty(spawned);
    }

    /// <summary>The kinds have the numbers 0 to 3. Number 2 is certain.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    [InlineData(6, 4)]
    public void ARandomChestContainsItsGuaranteedKindOfRewardAndNoKindTwice(int wantedKinds, int pickedKinds)
    {
        var kinds = new WeightedValueTable
        {
            GenericProbabilityList =
            [
                .. new[] { 0.6f, 0.3f, 1, 0.1f }.Select((share, i) => new WeightedValue { Value = i, Percentage = share }),
            ],
        };
        for (int round = 0; round < 50; round++)
        {
            var result = CalendarChestPicker.PickRewardKinds(new() { ProbabilityTierList = [new(), kinds] }, wantedKinds);
            Assert.Contains(2, result);
            Assert.Equal(pickedKinds, result.Count);
            Assert.Equal(pickedKinds, result.Distinct().Count());
        }
    }

    /// <summary>
    /// The last kind gets the probability that the other kinds leave. If it is already picked, its probability must not go to another kind.
    /// </summary>
    [Fact]
    public void ARewardKindWithoutProbabilityIsHardlyEverPickedTogetherWithTheLastKind()
    {
        var kinds = new WeightedValueTable
        {
            GenericProbabilityList = [.. new[] { 0.3f, 0, 0 }.Select((share, i) => new WeightedValue { Value = i, Percentage = share })],
        };
        BalanceProbabilityMechanicModel chest = new() { ProbabilityTierList = [new(), kinds] };
        var timesPicked = Enumerable.Range(0, 200).Count(_ => CalendarChestPicker.PickRewardKinds(chest, 2).Contains(1));
        Assert.InRange(timesPicked, 0, 50);
    }
}

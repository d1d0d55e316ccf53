namespace Tests.PopupsTests;

/// <summary>The rewards that a player gets from the daily calendar, and their reports.</summary>
public class CalendarRewardTests : PopupTestBase
{
    private static UserEntity User => MasterController.Instance.BoardEntity.User;

    private const int FirstGems = 3,
        Coins = 40,
        SecondGems = 4,
        FirstBoosters = 2,
        SecondBoosters = 9,
        EnergyMinutes = 5,
        DayOfBox = 15;

    private static DailyRewardData SurpriseBox =>
        new()
        {
            ID = DayOfBox,
            SurpriseBox = true,
            Currencies =
            [
                new() { Id = (int)CollectableType.Gem, Quantity = FirstGems },
                new() { Id = (int)CollectableType.Coin, Quantity = Coins },
                new() { Id = (int)CollectableType.Gem, Quantity = SecondGems },
            ],
            GameplayBoosters = [new() { Id = 1, Quantity = FirstBoosters }, new() { Id = 2, Quantity = SecondBoosters }],
            UnlimitedEnergy = new() { Duration = EnergyMinutes },
        };

    [Fact]
    public void ASurpriseBoxGrantsAllItsRewards()
    {
        var (gems, coins) = (User.Gem, User.Coin);
        var granted = CurrentGame.Features!.DailyCalendarHandler.ClaimSeventhDayRewards(SurpriseBox);

        Assert.Equal(gems + FirstGems + SecondGems, User.Gem);
        Assert.Equal(coins + Coins, User.Coin);
        Assert.Equal(EnergyMinutes * 60_000, User.UnlimitedEnergyEntity.Duration);
        Assert.Equal(FirstBoosters, User.Boosters[0].BoosterCount);
        Assert.Equal(SecondBoosters, User.Boosters[1].BoosterCount);
        string[] rewardsInBox = ["gems", "coins", "more gems", "first booster", "second booster", "unlimited energy"];
        Assert.Equal(rewardsInBox.Length, granted.Rewards.Count);
    }

    [Fact]
    public void EachRewardOfASurpriseBoxAndTheBoxItselfAreReported()
    {
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        CurrentGame.Features!.DailyCalendarHandler.ClaimSeventhDayRewards(SurpriseBox);
        Assert.Equal(
            [
                $"{FirstGems} gem",
                $"{Coins} coin",
                $"{SecondGems} gem",
                $"{FirstBoosters} booster_1",
                $"{SecondBoosters} booster_2",
                $"{EnergyMinutes} unlimited_energy",
                "1 surprise_box_300",
            ],
            reports.Select(report => $"{report.Amount} {report.RewardName}")
        );
        // The day of the box is reported as a number of full weeks and a day of the week.
        Assert.All(reports, report => Assert.Equal(DayOfBox / 7, report.CalendarType));
        Assert.All(reports, report => Assert.Equal(DayOfBox % 7, report.RewardDay));
    }

    [Fact]
    public void AChestReportsItsRewardsInOrderButNotItsItem()
    {
        var reports = new RecordedEvents<ReportEvents.CalendarRewardClaimed>();
        var itemReports = new RecordedEvents<ReportEvents.RewardAdded>();
        var calendar = CurrentGame.Features!.DailyCalendarHandler;
        PutOneRewardOfEachKindInto(calendar.ChestsOfCurrentRound[0].ChestData);
        var granted = calendar.ClaimChest(0);
        Assert.Equal(5, granted.Rewards.Count);
        Assert.Single(User.ActiveRewards);
        // The name of a booster ends with its number, which is random.
        Assert.Equal(["unlimited_energy", "gem", "energy", "booster_"], reports.Select(report => report.RewardName.TrimEnd([.. "1234"])));
        Assert.Empty(itemReports);

        static void PutOneRewardOfEachKindInto(BalanceProbabilityMechanicModel chest)
        {
            var (rewardCounts, rewardKinds) = (chest.ProbabilityTierList[0], chest.ProbabilityTierList[1]);
            rewardCounts.GenericProbabilityList = [new() { Value = 5, Percentage = 1 }];
            rewardKinds.GenericProbabilityList.ForEach(kind => kind.Percentage = 1);
        }
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    [InlineData(KindCount + 2, KindCount)]
    public void ARandomChestContainsItsGuaranteedKindOfRewardAndNoKindTwice(int wantedKinds, int pickedKinds)
    {
        const int GuaranteedKind = 2;
        float[] probabilitiesOfKinds = [0.6f, 0.3f, 1, 0.1f];
        Assert.Equal(KindCount, probabilitiesOfKinds.Length);
        for (int round = 0; round < 50; round++)
        {
            var result = CalendarChestPicker.PickRewardKinds(CreateChest(probabilitiesOfKinds), wantedKinds);
            Assert.Contains(GuaranteedKind, result);
            Assert.Equal(pickedKinds, result.Count);
            Assert.Equal(pickedKinds, result.Distinct().Count());
        }
    }

    private const int KindCount = 4;

    /// <summary>Creates a chest with kinds of rewards that are numbered from 0.</summary>
    private static BalanceProbabilityMechanicModel CreateChest(float[] probabilitiesOfKinds)
    {
        var kinds = new WeightedValueTable
        {
            GenericProbabilityList =
            [
                .. probabilitiesOfKinds.Select((probability, kind) => new WeightedValue { Value = kind, Percentage = probability }),
            ],
        };
        return new() { ProbabilityTierList = [new(), kinds] };
    }

    /// <summary>
    /// The last kind gets the probability that the other kinds leave. If it is already picked, its probability must not go to another kind.
    /// </summary>
    [Fact]
    public void ARewardKindWithoutProbabilityIsHardlyEverPickedTogetherWithTheLastKind()
    {
        const int KindWithoutProbability = 1,
            Chests = 200;
        var chest = CreateChest(probabilitiesOfKinds: [0.3f, 0, 0]);
        var timesPicked = Enumerable
            .Range(0, Chests)
            .Count(_ => CalendarChestPicker.PickRewardKinds(chest, 2).Contains(KindWithoutProbability));
        Assert.InRange(timesPicked, 0, Chests / 4);
    }
}

/*
 * Checks what the daily calendar grants and reports for surprise boxes and chests, and how
 * CalendarChestRewardPicker draws the kinds of rewards in a chest. The claiming tests compare the
 * player's save and the recorded analytics events with the configured amounts. The picker is
 * random, so its tests build small probability tables with CreateRandomChest and repeat the draw
 * many times.
 */
namespace Tests.PopupsTests;

public class CalendarRewardTests : PopupTestBase
{
    private static UserEntity User => GameRoot.Instance.PlayerSave.User;

    /// <summary>
    /// The amounts all differ, so a reward that is mixed up with another one is noticed. Day 15 is
    /// two full weeks and one day, which gives different numbers for the week and the day in the
    /// reports.
    /// </summary>
    private const int AmountOfFirstGemReward = 3,
        CoinAmount = 40,
        AmountOfSecondGemReward = 4,
        AxeBoosterCount = 2,
        WandBoosterCount = 9,
        UnlimitedEnergyMinutes = 5,
        DayNumberOfSurpriseBox = 15;

    /// <summary>
    /// Each access creates new data, so a claim cannot change the box that another test uses. Gems
    /// occur twice on purpose: both entries must be granted and reported separately.
    /// </summary>
    private static DailyRewardData SurpriseBox =>
        new()
        {
            ID = DayNumberOfSurpriseBox,
            SurpriseBox = true,
            Currencies =
            [
                new() { Id = (int)CollectableType.Gem, Quantity = AmountOfFirstGemReward },
                new() { Id = (int)CollectableType.Coin, Quantity = CoinAmount },
                new() { Id = (int)CollectableType.Gem, Quantity = AmountOfSecondGemReward },
            ],
            GameplayBoosters = [new() { Id = 1, Quantity = AxeBoosterCount }, new() { Id = 2, Quantity = WandBoosterCount }],
            UnlimitedEnergy = new() { Duration = UnlimitedEnergyMinutes },
        };

    [Fact]
    public void ASurpriseBoxGrantsAllItsRewards()
    {
        // The save may already contain gems and coins, so the balances are read before the claim.
        // The gems must then grow by 3 + 4 = 7.
        var (gems, coins) = (User.Gem, User.Coin);
        var granted = CurrentGame.Features!.DailyCalendar.ClaimSeventhDayRewards(SurpriseBox);

        Assert.Equal(gems + AmountOfFirstGemReward + AmountOfSecondGemReward, User.Gem);
        Assert.Equal(coins + CoinAmount, User.Coin);
        // The save holds milliseconds: 5 minutes are 300,000.
        Assert.Equal(UnlimitedEnergyMinutes * 60_000, User.UnlimitedEnergyEntity.Duration);
        Assert.Equal(AxeBoosterCount, User.Boosters[0].BoosterCount);
        Assert.Equal(WandBoosterCount, User.Boosters[1].BoosterCount);
        // The texts only explain the count of six. The two gem rewards are not merged.
        string[] rewardsInBox = ["gems", "coins", "more gems", "first booster", "second booster", "unlimited energy"];
        Assert.Equal(rewardsInBox.Length, granted.Rewards.Count);
    }

    [Fact]
    public void EachRewardOfASurpriseBoxAndTheBoxItselfAreReported()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.CalendarRewardClaimed>();
        CurrentGame.Features!.DailyCalendar.ClaimSeventhDayRewards(SurpriseBox);
        // The order matters too: the rewards come in the order of the data, with the box itself as
        // the last report.
        Assert.Equal(
            [
                $"{AmountOfFirstGemReward} gem",
                $"{CoinAmount} coin",
                $"{AmountOfSecondGemReward} gem",
                $"{AxeBoosterCount} booster_1",
                $"{WandBoosterCount} booster_2",
                $"{UnlimitedEnergyMinutes} unlimited_energy",
                "1 surprise_box_300",
            ],
            reports.Select(report => $"{report.AmountText} {report.RewardName}")
        );
        // Reports contain the number of full weeks and the day within the week.
        Assert.All(reports, report => Assert.Equal(DayNumberOfSurpriseBox / 7, report.WeekIndex));
        // Day 15 gives 15 / 7 = 2 full weeks and 15 % 7 = 1 as the day.
        Assert.All(reports, report => Assert.Equal(DayNumberOfSurpriseBox % 7, report.RewardDay));
    }

    [Fact]
    public void TheReportsOfAChestBeginWithUnlimitedEnergyAndOmitItems()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.CalendarRewardClaimed>();
        var itemReports = new RecordedBusEvents<AnalyticsEvents.RewardAddedToRewardsArea>();
        var calendar = CurrentGame.Features!.DailyCalendar;
        // The chest is changed in place before the claim, so ClaimChest(0) draws from the changed
        // tables of the same chest.
        PutOneRewardOfEachKindInto(calendar.ChestsOfCurrentRound[0].ChestData);
        var granted = calendar.ClaimChest(0);

        // TrimEnd removes the digits 1 to 4 at the end of a name, so "booster_3" becomes
        // "booster_". The other names end with letters and stay as they are.
        string[] reportedRewards = ["unlimited_energy", "gem", "energy", "booster_"];
        const int ItemCount = 1;
        Assert.Equal(reportedRewards.Length + ItemCount, granted.Rewards.Count);
        // The item was granted, but neither kind of report mentions it.
        Assert.Single(User.ActiveRewards);
        // The name of a booster ends with a random number.
        Assert.Equal(reportedRewards, reports.Select(report => report.RewardName.TrimEnd([.. "1234"])));
        Assert.Empty(itemReports);

        static void PutOneRewardOfEachKindInto(RandomRewardConfig chest)
        {
            const float Certain = 1;
            // The first table decides how many rewards the chest gives, the second which kinds
            // they are. With the count set to the number of kinds and each kind certain, one
            // reward of each kind is drawn.
            var (rewardCounts, rewardKinds) = (chest.ProbabilityTierList[0], chest.ProbabilityTierList[1]);
            var kindCount = rewardKinds.GenericProbabilityList.Count;
            rewardCounts.GenericProbabilityList = [new() { Value = kindCount, Percentage = Certain }];
            rewardKinds.GenericProbabilityList.ForEach(kind => kind.Percentage = Certain);
        }
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 3)]
    [InlineData(RewardKindCount + 2, RewardKindCount)]
    public void ARandomChestContainsItsGuaranteedRewardKindAndNoRewardKindTwice(int wantedKindCount, int pickedKindCount)
    {
        float[] probabilitiesOfKinds = [0.6f, 0.3f, 1, 0.1f];
        // The kind with probability 1 is at index 2, and CreateRandomChest uses the index as the
        // number of the kind.
        var guaranteedKind = Array.IndexOf(probabilitiesOfKinds, 1);
        Assert.Equal(RewardKindCount, probabilitiesOfKinds.Length);
        // A single draw could be right by chance, so it is repeated. If 6 kinds are wanted, only
        // the 4 existing ones can be picked.
        for (int round = 0; round < 50; round++)
        {
            var result = CalendarChestRewardPicker.PickRewardKinds(CreateRandomChest(probabilitiesOfKinds), wantedKindCount);
            Assert.Contains(guaranteedKind, result);
            Assert.Equal(pickedKindCount, result.Count);
            Assert.Distinct(result);
        }
    }

    private const int RewardKindCount = 4;

    /// <summary>The kinds of rewards are numbered from 0.</summary>
    private static RandomRewardConfig CreateRandomChest(float[] rewardKindProbabilities)
    {
        var kinds = new WeightedValueTable
        {
            GenericProbabilityList =
            [
                .. rewardKindProbabilities.Select((probability, kind) => new WeightedValue { Value = kind, Percentage = probability }),
            ],
        };
        // The first table, for the number of rewards, can stay empty because the tests pass that
        // number to the picker directly.
        return new() { ProbabilityTierList = [new(), kinds] };
    }

    /// <summary>If the probabilities add up to less than 1, the last kind gets the rest.</summary>
    [Fact]
    public void TheRestOfTheProbabilityGoesOnlyToTheLastRewardKind()
    {
        const int KindWithoutProbability = 1,
            KindsPerChest = 2,
            Chests = 200;
        // Kind 0 has 0.3, and the missing 0.7 belongs to kind 2. Kind 1 should therefore appear
        // only as a substitute for a repeated draw.
        var chest = CreateRandomChest(rewardKindProbabilities: [0.3f, 0, 0]);
        // About 18 of the 200 chests are expected to contain the kind. With a wrongly shared rest
        // it would be about 116, so the limit of 50 tells the two apart despite the randomness.
        var timesPicked = Enumerable
            .Range(0, Chests)
            .Count(_ => CalendarChestRewardPicker.PickRewardKinds(chest, KindsPerChest).Contains(KindWithoutProbability));
        // This kind is picked only if the first kind is drawn twice, in 0.3 * 0.3 = 9 % of the chests. If it could get the rest, 0.7 * 0.7
        // = 49 % more would contain it.
        Assert.InRange(timesPicked, 0, Chests / 4);
    }
}

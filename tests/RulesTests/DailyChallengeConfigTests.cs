namespace RulesTests;

public class DailyChallengeConfigTests
{
    private const int MondayChallengeId = 102,
        TuesdayChallengeId = 103;

    /// <summary>
    /// Three weekly plans are used in turn, with challenges only on Monday and Tuesday. The first plan starts on January 13, 2025.
    /// </summary>
    /// <param name="hourOfDayStart">The hour at which a day of the challenge starts.</param>
    [Theory]
    [InlineData("2025-01-13T00:00:00Z", 0, 1, MondayChallengeId, "2025-01-13T00:00:00Z")]
    // The day before the first plan belongs to the last one.
    [InlineData("2025-01-12T23:59:59.999Z", 0, 3, null, "2025-01-12T00:00:00Z")]
    [InlineData("2025-01-19T23:59:59.999Z", 0, 1, null, "2025-01-19T00:00:00Z")]
    [InlineData("2025-01-20T00:00:00Z", 0, 2, MondayChallengeId, "2025-01-20T00:00:00Z")]
    // After seven weeks, the second plan is used again.
    [InlineData("2025-03-04T12:00:00Z", 0, 2, TuesdayChallengeId, "2025-03-04T00:00:00Z")]
    // If days start at 5:00, earlier hours belong to the previous day.
    [InlineData("2025-01-20T04:59:59Z", 5, 1, null, "2025-01-19T05:00:00Z")]
    [InlineData("2025-01-20T05:00:00Z", 5, 2, MondayChallengeId, "2025-01-20T05:00:00Z")]
    public void TheWeekPlanAndTheChallengeAndTheStartOfTheDayDependOnTheTime(
        string currentTime,
        int hourOfDayStart,
        int expectedPlanNumber,
        int? expectedChallenge,
        string expectedDayStart
    )
    {
        var config = new DailyChallengeConfig { NewDayStartTime = hourOfDayStart };
        AddWeekPlan(1);
        AddWeekPlan(2);
        AddWeekPlan(3);
        Assert.Equal(expectedPlanNumber, config.GetWeekConfig(ToUnixMs(currentTime))?.WeekID);
        Assert.Equal(expectedChallenge, config.GetDayConfig(ToUnixMs(currentTime))?.ConceptID);
        Assert.Equal(ToUnixMs(expectedDayStart), config.GetDayStartMs(ToUnixMs(currentTime)));

        void AddWeekPlan(int number)
        {
            // The plans' keys need not be consecutive.
            var key = number * 10;
            config.DayConfigDictionary[key] = [new() { ConceptID = MondayChallengeId }, new() { ConceptID = TuesdayChallengeId }];
            config.WeekConfigDictionary[key] = new() { WeekID = number };
        }
    }

    /// <summary>Amounts with their weights.</summary>
    [Theory]
    [InlineData("1:10 4:40", "1:10 2:20 3:30 4:40")]
    [InlineData("5:10 2:40", "5:10 4:20 3:30 2:40")]
    [InlineData("3:10 3:50", "3:10 3:50")]
    // The middle entry belongs to two ranges.
    [InlineData("1:10 3:30 4:10", "1:10 2:20 3:30 4:10")]
    public void RewardAmountsBetweenTheConfiguredOnesGetInterpolatedWeights(string configuredWeights, string expectedWeights)
    {
        var weights = configuredWeights
            .Split(' ')
            .Select(entry => entry.Split(':').Select(int.Parse).ToArray())
            .Select(entry => new DailyChallengeRewardAmountWeight { Amount = entry[0], Weight = entry[1] })
            .ToList();
        var reward = DailyChallengeRewardAmountWeight.CreateRewardWithPossibleAmounts(
            RewardEntry.CreateForCurrency((int)CollectableType.Gem, 0),
            weights
        );
        Assert.Equal(expectedWeights, string.Join(' ', reward.AmountWeights!.Select(entry => $"{entry.Amount}:{entry.Weight}")));
    }

    private static long ToUnixMs(string timeText) => DateTimeOffset.Parse(timeText).ToUnixTimeMilliseconds();
}

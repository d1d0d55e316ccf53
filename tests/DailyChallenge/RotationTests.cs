using VevazAzovaz.DailyChallenge;

namespace Tests.DailyChallengeTests;

public class RotationTests
{
    private const int Monday = 102,
        Tuesday = 103;

    [Theory]
    [InlineData("2025-01-13T00:00:00Z", 0, 1, Monday, "2025-01-13T00:00:00Z")]
    [InlineData("2025-01-12T23:59:59.999Z", 0, 3, null, "2025-01-12T00:00:00Z")]
    [InlineData("2025-01-19T23:59:59.999Z", 0, 1, null, "2025-01-19T00:00:00Z")]
    [InlineData("2025-01-20T00:00:00Z", 0, 2, Monday, "2025-01-20T00:00:00Z")]
    [InlineData("2025-03-04T12:00:00Z", 0, 2, Tuesday, "2025-03-04T00:00:00Z")]
    // A day that begins at five belongs to yesterday until then, and so does its week.
    [InlineData("2025-01-20T04:59:59Z", 5, 1, null, "2025-01-19T05:00:00Z")]
    [InlineData("2025-01-20T05:00:00Z", 5, 2, Monday, "2025-01-20T05:00:00Z")]
    public void PlansTakeTurnsFromTheirFirstMondayOn(string now, int startHour, int track, int? party, string dayStart)
    {
        var config = new VeskDailyChallengeConfig { NewDayStartTime = startHour };
        foreach (int number in new[] { 1, 2, 3 })
        {
            config.DayConfigDictionary[number * 10] = [new() { ConceptID = Monday }, new() { ConceptID = Tuesday }];
            config.WeekConfigDictionary[number * 10] = new() { WeekID = number };
        }
        Assert.Equal((track, party), (config.GetWeek(Ms(now))?.WeekID, config.GetDay(Ms(now))?.ConceptID));
        Assert.Equal(Ms(dayStart), config.GetDayStartTime(Ms(now)));
    }

    [Theory]
    [InlineData("5:1", "0 0.5 1", "5 5 5")]
    [InlineData("1:10 4:40", "0 0.09 0.29 0.59 1", "1 1 2 3 4")]
    [InlineData("5:10 2:40", "0.09 0.29 1", "5 4 2")]
    [InlineData("3:10 3:50", "0 0.5 1", "3 3 3")]
    [InlineData("1:0 2:0", "0 1", "1 1")]
    // The one in the middle counts once: 1, 2, 3 and 4 weigh 10, 20, 30 and 10.
    [InlineData("1:10 3:30 4:10", "0.42 0.85 0.87", "2 3 4")]
    [InlineData("", "0 1", "0 0")]
    public void AmountsBetweenTheConfiguredOnesAreDrawnToo(string weights, string rolls, string amounts)
    {
        var points = weights
            .Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(point => point.Split(':').Select(int.Parse).ToArray())
            .Select(point => new QuantityWeight { Amount = point[0], Weight = point[1] })
            .ToList();
        var drawn = rolls.Split(' ').Select(roll => DailyChallengeRewardDataExtension.CalculateQuantity(points, float.Parse(roll)));
        Assert.Equal(amounts, string.Join(' ', drawn));
    }

    private static long Ms(string time) => DateTimeOffset.Parse(time).ToUnixTimeMilliseconds();
}

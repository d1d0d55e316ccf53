/*
 * Feeds hand-made configs to the calendar of the daily challenge and to the reward draw, and
 * compares the results. The first test asks one config for the week, the party and the start of
 * the day at a given moment. The second fills the gaps in a short list of weighted amounts.
 * Moments are written as UTC text, which Ms turns into Unix milliseconds.
 */
namespace Tests.DailyChallengeTests;

public class RotationTests
{
    private const int Monday = 102,
        Tuesday = 103;

    /// <summary>
    /// The configs repeat 1, 2, 3 by week, counted from Monday, January 13. March 4 lies seven
    /// weeks after that week, and 7 mod 3 is 1, so it gets the second config. The Sunday before the
    /// first week wraps back to 3.
    /// </summary>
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
        var config = new DailyChallengeConfig { NewDayStartTime = startHour };
        foreach (int number in new[] { 1, 2, 3 })
        {
            config.DayConfigDictionary[number * 10] = [new() { ConceptID = Monday }, new() { ConceptID = Tuesday }];
            config.WeekConfigDictionary[number * 10] = new() { WeekID = number };
        }
        Assert.Equal((track, party), (config.GetWeekConfig(Ms(now))?.WeekID, config.GetDayConfig(Ms(now))?.ConceptID));
        Assert.Equal(Ms(dayStart), config.GetDayStartTime(Ms(now)));
    }

    /// <summary>
    /// Missing amounts get weights on a straight line between their neighbours: from 1:10 to 4:40,
    /// each step adds 10.
    /// </summary>
    [Theory]
    [InlineData("1:10 4:40", "1:10 2:20 3:30 4:40")]
    [InlineData("5:10 2:40", "5:10 4:20 3:30 2:40")]
    [InlineData("3:10 3:50", "3:10 3:50")]
    // The one in the middle counts once.
    [InlineData("1:10 3:30 4:10", "1:10 2:20 3:30 4:10")]
    public void AmountsBetweenTheConfiguredOnesAreDrawnToo(string weights, string odds)
    {
        var points = weights
            .Split(' ')
            .Select(point => point.Split(':').Select(int.Parse).ToArray())
            .Select(point => new QuantityWeight { Amount = point[0], Weight = point[1] })
            .ToList();
        var prize = QuantityWeight.AddPossibleAmounts(RewardEntry.CreateCurrency(62, 0), points);
        Assert.Equal(odds, string.Join(' ', prize.AmountWeights!.Select(point => $"{point.Amount}:{point.Weight}")));
    }

    private static long Ms(string time) => DateTimeOffset.Parse(time).ToUnixTimeMilliseconds();
}

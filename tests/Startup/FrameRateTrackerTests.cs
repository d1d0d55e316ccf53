/*
 * Checks the trackers for the median, the variance and the drops of the frame rate, first alone
 * with hand-picked samples and then through the reports of a whole game. The last test runs frames
 * of chosen lengths, pauses the game by minimizing its window and reads the frame rate figures
 * from the pause reports. The trackers keep their samples between calls, so each test creates its
 * own.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

public sealed class FrameRateTrackerTests
{
    /// <summary>
    /// Without samples the median is 0, and a sample of 300 is capped at 240.
    /// </summary>
    [Theory]
    // The lower of two middle values is the median.
    [InlineData(30, 30f, 60f)]
    // Fractions are cut off.
    [InlineData(60, 30f, 60.9f, 60.9f)]
    [InlineData(0)]
    [InlineData(240, 300f)]
    public void TheMedianFrameRateIsAWholeNumberUpTo240(float expectedMedian, params float[] samples)
    {
        var tracker = new FpsMedianTracker();
        Array.ForEach(samples, tracker.AddSample);
        Assert.Equal(expectedMedian, tracker.GetMedian());
    }

    [Fact]
    public void TheVarianceIsZeroUntilThereAreTwoSamples()
    {
        var tracker = new StandardDeviationTracker();
        tracker.AddSample(2);
        Assert.Equal(0, tracker.Variance);
    }

    /// <summary>
    /// The samples 2 and 4 are each 1 away from their mean of 3, so the variance is (1 + 1) / 2 =
    /// 1. Dividing by one less than the number of samples would give 2.
    /// </summary>
    [Fact]
    public void TheVarianceIsTheMeanSquaredDistanceFromTheMean()
    {
        var tracker = new StandardDeviationTracker();
        tracker.AddSample(3 - 1);
        tracker.AddSample(3 + 1);
        Assert.Equal(3, tracker.Mean);
        Assert.Equal(1, tracker.Variance);
    }

    [Fact]
    public void ADropInFrameRateCountsForEveryThresholdItReaches()
    {
        var tracker = new StutterTracker();
        // The drop from 60 to 45 reaches the thresholds 10 and 15, and the drop from 45 to 33 only 10.
        var largestReachedThresholds = new float[] { 60, 45, 33, 32, 60 }
            .Select(tracker.AddSampleAndFindReachedThreshold)
            .ToArray();
        // The first sample has nothing before it, 33 to 32 is a drop of only 1, and 32 to 60 is a
        // rise, so these three give null.
        Assert.Equal([null, 15, 10, null, null], largestReachedThresholds);
        Assert.Equal(2, tracker.GetStutterCount(10));
        Assert.Equal(1, tracker.GetStutterCount(15));
    }

    [Fact]
    public void TheLargestDropAndTheMostDropsInARowAreRecorded()
    {
        const float LargestDrop = 15,
            NextDrop = 12,
            Threshold = 10;
        var tracker = new StutterTracker();
        foreach (var fps in new[] { 60, 60 - LargestDrop, 60 - LargestDrop - NextDrop, 32, 60 })
            tracker.AddSampleAndFindReachedThreshold(fps);
        // The largest single drop counts, not the 27 that both drops make together.
        Assert.Equal(LargestDrop, tracker.MaxFpsDrop);
        // The small drop from 33 to 32 stays below the threshold and ends the row at two.
        Assert.Equal(2, tracker.GetStutterCountsByThreshold()[Threshold].MaxConsecutiveStutterCount);
    }

    [Fact]
    public void TheFirstFrameRateAfterAResetIsNoDrop()
    {
        var tracker = new StutterTracker();
        tracker.AddSampleAndFindReachedThreshold(60);
        tracker.Reset();
        // Without the reset this would be a drop of 59.
        Assert.Null(tracker.AddSampleAndFindReachedThreshold(1));
    }

    [Fact]
    public void EachPauseReportsTheFrameRatesSinceThePreviousPause()
    {
        const int SecondsAt45 = 2,
            SecondsAt35 = 1,
            SecondsAt25 = 1,
            WholeSecondsAt10 = 4;
        using var game = new HeadlessGame();
        game.StartAnalyticsReportJournal();
        game.Start().MinimizeWindowFor(1);
        // Discards the reports of the start and the first pause, so that the slow period comes
        // first in the list below.
        game.AnalyticsReportJournal!.GetReportsSinceLastCall();

        RunAt(framesPerSecond: 60, seconds: 1);
        RunAt(framesPerSecond: 45, SecondsAt45);
        RunAt(framesPerSecond: 35, SecondsAt35);
        RunAt(framesPerSecond: 25, SecondsAt25);
        // The report counts only whole seconds.
        RunAt(framesPerSecond: 10, WholeSecondsAt10 + 0.5f);
        game.MinimizeWindowFor(1);
        game.RunFor(2);
        game.MinimizeWindowFor(1);
        // Each report holds its figures in two JSON objects. Joining their texts and turning the
        // inner braces into a comma makes one object: {"a":1}{"b":2} becomes {"a":1,"b":2}.
        var periods = game
            .AnalyticsReportJournal.GetReportsSinceLastCall("app_pause")
            .Select(report => JObject.Parse($"{report["fps"]}{report["fps_ext"]}".Replace("}{", ",")))
            .ToList();
        Assert.Equal(2, periods.Count);
        Assert.All(periods, fps => Assert.Equal("60.00", $"{fps["max"]}"));
        var (slowPeriod, smoothPeriod) = (periods[0], periods[1]);
        // A slow second counts for each limit above its rate, so the expected values are 8, 6, 5
        // and 4 seconds.
        AssertSecondsBelow(
            slowPeriod,
            below50: SecondsAt45 + SecondsAt35 + SecondsAt25 + WholeSecondsAt10,
            below40: SecondsAt35 + SecondsAt25 + WholeSecondsAt10,
            below30: SecondsAt25 + WholeSecondsAt10,
            below20: WholeSecondsAt10
        );
        AssertSecondsBelow(smoothPeriod, below50: 0, below40: 0, below30: 0, below20: 0);
        Assert.True(CountDropsByTen(slowPeriod) > 0);
        Assert.Equal(0, CountDropsByTen(smoothPeriod));

        // The frame count is cut to a whole number: 4.5 seconds at 10 frames per second are 45
        // frames of 0.1 seconds.
        void RunAt(int framesPerSecond, float seconds) => game.RunFrames((int)(framesPerSecond * seconds), 1f / framesPerSecond);

        static void AssertSecondsBelow(JObject fps, int below50, int below40, int below30, int below20)
        {
            Assert.Equal(below50, (int)fps["50_b"]!);
            Assert.Equal(below40, (int)fps["40_b"]!);
            Assert.Equal(below30, (int)fps["30_b"]!);
            Assert.Equal(below20, (int)fps["20_b"]!);
        }

        static int CountDropsByTen(JObject fps) => (int)fps["sttr_10"]!;
    }
}

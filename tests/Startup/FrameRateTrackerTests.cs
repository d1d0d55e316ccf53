namespace Tests.StartupTests;

/// <summary>The statistics of frame rates that the game reports.</summary>
public sealed class FrameRateTrackerTests
{
    [Theory]
    [InlineData(0)]
    [InlineData(30, 30f, 60f)]
    [InlineData(60, 30f, 60f, 60.9f)]
    [InlineData(240, 300f)]
    public void TheMedianIsTheLowerOfTheTwoMiddleValues(float median, params float[] samples)
    {
        var tracker = new FpsMedianTracker();
        Array.ForEach(samples, tracker.AddSample);
        Assert.Equal(median, tracker.GetMedian());
    }

    [Fact]
    public void TheVarianceIsZeroUntilThereAreTwoSamples()
    {
        var tracker = new StandardDeviationTracker();
        tracker.AddSample(2);
        Assert.Equal(0, tracker.Variance);
    }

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
        // From 60 to 45 the rate drops by 15, which reaches both thresholds; from 45 to 33 by 12, which reaches only that of 10.
        var reachedThresholds = new float[] { 60, 45, 33, 32, 60 }
            .Select(tracker.AddSampleAndFindStutterThreshold)
            .ToArray();
        Assert.Equal([null, 15, 10, null, null], reachedThresholds);
        Assert.Equal(2, tracker.GetStutterCount(10));
        Assert.Equal(1, tracker.GetStutterCount(15));
        Assert.Equal(15f, tracker.MaxFpsDrop);
        Assert.Equal(2, tracker.GetStutterDataByThreshold()[10].MaxConsecutiveStutterCount);
    }

    [Fact]
    public void TheFirstFrameRateAfterAResetIsNoDrop()
    {
        var tracker = new StutterTracker();
        tracker.AddSampleAndFindStutterThreshold(60);
        tracker.Reset();
        Assert.Null(tracker.AddSampleAndFindStutterThreshold(1));
    }

    [Fact]
    public void EachPauseReportsTheFrameRatesSinceThePreviousOne()
    {
        using var game = new HeadlessGame();
        game.StartReportJournal();
        game.Start().MinimizeWindowFor(1);
        game.Journal!.TakeNewEntries();
        foreach (var (framesPerSecond, seconds) in new[] { (60, 1f), (45, 2), (35, 1), (25, 1), (10, 4.5f) })
            game.RunFrames((int)(framesPerSecond * seconds), 1f / framesPerSecond);
        game.MinimizeWindowFor(1);
        game.RunFor(2);
        game.MinimizeWindowFor(1);
        var periods = game
            .Journal.TakeNewEntries("app_pause")
            .Select(report => Newtonsoft.Json.Linq.JObject.Parse($"{report["fps"]}{report["fps_ext"]}".Replace("}{", ",")));
        // The highest rate, the whole seconds below 50, 40, 30 and 20 frames per second, and whether there was a drop by 10.
        Assert.Equal(
            [$"60.00 {2 + 1 + 1 + 4} {1 + 1 + 4} {1 + 4} {4} True", "60.00 0 0 0 0 False"],
            periods.Select(fps => $"{fps["max"]} {fps["50_b"]} {fps["40_b"]} {fps["30_b"]} {fps["20_b"]} {(int)fps["sttr_10"]! > 0}")
        );
    }
}

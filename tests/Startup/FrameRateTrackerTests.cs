namespace Tests.StartupTests;

public sealed class FrameRateTrackerTests
{
    [Theory]
    [InlineData(0)]
    [InlineData(30, 30f, 60f)]
    [InlineData(60, 30f, 60f, 60.9f)]
    [InlineData(240, 300f)]
    public void TheMedianIsTheLowerMiddleBucket(float median, params float[] samples)
    {
        var tracker = new FpsMedianTracker();
        Array.ForEach(samples, tracker.AddSample);
        Assert.Equal(median, tracker.GetMedian());
    }

    [Fact]
    public void TheDeviationNeedsTwoSamples()
    {
        var tracker = new StandardDeviationTracker();
        tracker.AddSample(2);
        Assert.Equal(0, tracker.Variance);
        tracker.AddSample(4);
        Assert.Equal((3, 1), (tracker.Mean, tracker.Variance));
    }

    [Fact]
    public void ADropCountsForEveryThresholdItReaches()
    {
        var tracker = new StutterTracker();
        Assert.Equal(
            [null, 15, 10, null, null],
            new float[] { 60, 45, 33, 32, 60 }
                .Select(tracker.AddSample)
                .ToArray()
        );
        Assert.Equal((2, 1, 15f), (tracker.GetStutterCount(10), tracker.GetStutterCount(15), tracker.MaxFpsDrop));
        Assert.Equal(2, tracker.GetStutterDataByThreshold()[10].MaxConsecutiveCount);

        tracker.Reset();
        Assert.Null(tracker.AddSample(1));
    }

    [Fact]
    public void EachPeriodOfPlayIsReportedByItself()
    {
        using var game = new HeadlessGame();
        game.StartReportJournal();
        game.Start().MinimizeFor(1);
        game.Journal!.TakeNewEntries();
        foreach (var (rate, frames) in new[] { (60, 60), (45, 90), (35, 35), (25, 25), (10, 45) })
            game.RunFrames(frames, 1f / rate);
        game.MinimizeFor(1);
        game.RunFor(2);
        game.MinimizeFor(1);
        var periods = game
            .Journal.TakeNewEntries("app_pause")
            .Select(report => Newtonsoft.Json.Linq.JObject.Parse($"{report["fps"]}{report["fps_ext"]}".Replace("}{", ",")));
        Assert.Equal(
            ["60.00 8 6 5 4 True", "60.00 0 0 0 0 False"],
            periods.Select(fps => $"{fps["max"]} {fps["50_b"]} {fps["40_b"]} {fps["30_b"]} {fps["20_b"]} {(int)fps["sttr_10"]! > 0}")
        );
    }
}

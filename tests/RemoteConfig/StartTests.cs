/*
 * Boots the whole game on a headless engine and checks how it copes with a silent config service,
 * a damaged cache, different profiles and a late report service. Tests set up their conditions
 * first and then call Start, which steps the engine until the board accepts input.
 */
namespace Tests.RemoteConfigTests;

/// <summary>The configuration inside the whole game.</summary>
public sealed class StartTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void WithAHangingServiceAndADamagedCacheTheBoardIsPlayableWithinSeconds()
    {
        var usual = Start();
        // Exactly these two requests are expected, in this order.
        Assert.Equal(["check", "features/1881"], LocalConfigService.Requests);
        Store.Flush();
        // Written after the first start and the flush, so that neither can replace the damaged
        // text with a good cache.
        DataFiles.WriteText("all_config_data.txt", "damaged");
        _bench.Boot();
        // A null answer means a server that never responds, so neither the service nor the cache
        // can help this start.
        Http.Serve(LocalConfigService.Address, _ => null);
        Assert.True(Start() - usual < 5);
    }

    [Theory]
    [InlineData("default", 1, 5)]
    [InlineData("group-a", 0, 4)]
    public void EachProfileStartsWithItsGroupAndItsGiftBox(string profile, int group, int giftBoxLevels)
    {
        // The profile has to be set before the start that reads it.
        Settings.Overrides["ServiceProfile"] = profile;
        Start();
        Assert.Equal(group, MasterController.Instance!.BoardEntity!.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(giftBoxLevels, BoardDataLoader.LoadMainBoard().GetBoardItemSetItems(41)!.Count);
    }

    [Fact]
    public void FailuresFromBeforeReportsStartedFollowTheNextOneAndEachKindGoesOutOnce()
    {
        // Connect stays pending until the test sets this result, which lets it send reports before
        // the service is ready.
        var service = new TaskCompletionSource<bool>();
        var sent = new List<string>();
        ReportController.PlatformReports = () => new SlowReports(service.Task, sent);
        Start();
        var reports = new Heard<ReportEvent.GenericErrorEvent>();
        ConfigLogger.Report(ConfigError.GetFeatures, "first");
        ConfigLogger.Report(ConfigError.DecompressGzip, "second");
        SDKController.Instance!.ReportController.SendReport("early", []);
        Assert.Empty(sent);
        service.SetResult(true);
        _bench.Frames(2);
        Assert.Contains("early", sent);
        // GetFeatures was already reported with "first", so this message must not appear below.
        // "third" is a new kind: it goes out and draws the two waiting failures after it, in their
        // old order.
        ConfigLogger.Report(ConfigError.GetFeatures, "same kind");
        ConfigLogger.Report(ConfigError.ProcessExperiment, "third");
        Assert.Equal(["third", "first", "second"], reports.Select(report => report.Message));
    }

    private double Start()
    {
        GameBoot.Start();
        // The pattern also fails while there is no instance yet, so the wait covers the whole
        // boot.
        _bench.StepUntil(() => MasterController.Instance is { IsMainSceneStarted: true } && !Pointer.Blocked);
        return Time.RealNow;
    }

    private sealed class SlowReports(Task<bool> answer, List<string> sent) : IReports
    {
        public Task<bool> Connect() => answer;

        public void SetUserID(string id) { }

        public void SetProperty(string name, string value) { }

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values) => sent.Add(report);
    }
}

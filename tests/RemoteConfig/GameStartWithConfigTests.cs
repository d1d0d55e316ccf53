namespace Tests.RemoteConfigTests;

/// <summary>The remote config at the start of the whole game.</summary>
public sealed class GameStartWithConfigTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void WithoutServiceAndCacheTheBoardIsPlayableWithinSeconds()
    {
        var usualSeconds = Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);
        Store.Flush();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        _bench.RestartProcess();
        Http.AddLocalServer(LocalConfigService.Url, _ => null);
        Assert.True(Start() - usualSeconds < 5);
    }

    [Theory]
    [InlineData("default", 1, 5)]
    [InlineData("group-a", 0, 4)]
    public void EachProfileHasItsBalanceGroupAndItsGiftBox(string profile, int group, int giftBoxLevels)
    {
        const int GiftBoxSet = 41;
        Settings.Overrides["ServiceProfile"] = profile;
        Start();
        Assert.Equal(group, MasterController.Instance!.BoardEntity!.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(giftBoxLevels, BoardDataLoader.LoadMainBoard().FindItems(GiftBoxSet)!.Count);
    }

    [Fact]
    public void EarlyConfigErrorsAreReportedAfterTheNextErrorAndEachKindOnlyOnce()
    {
        var service = new TaskCompletionSource<bool>();
        var sent = new List<string>();
        ReportController.PlatformReportService = () => new SlowReportService(service.Task, sent);
        Start();
        var reports = new RecordedEvents<ReportEvents.ErrorOccurred>();
        ConfigLogger.LogAndReport(ConfigError.GetFeatures, "first");
        ConfigLogger.LogAndReport(ConfigError.DecompressGzip, "second");
        SDKController.Instance!.ReportController.SendReport("early", []);
        Assert.Empty(sent);
        service.SetResult(true);
        _bench.RunFrames(2);
        Assert.Contains("early", sent);
        ConfigLogger.LogAndReport(ConfigError.GetFeatures, "same kind");
        ConfigLogger.LogAndReport(ConfigError.ProcessExperiment, "third");
        Assert.Equal(["third", "first", "second"], reports.Select(report => report.Message));
    }

    private double Start()
    {
        GameBoot.StartGame();
        _bench.RunUntil(() => MasterController.Instance is { IsMainSceneStarted: true } && !Pointer.IsBlocked);
        return Time.RealSeconds;
    }

    private sealed class SlowReportService(Task<bool> answer, List<string> sent) : IReportService
    {
        public Task<bool> Connect() => answer;

        public void SetPlayerId(string id) { }

        public void SetProperty(string name, string value) { }

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values) => sent.Add(report);
    }
}

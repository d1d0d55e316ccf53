/*
 * Boots the whole game in a HeadlessEngine and checks how it copes with a silent config service,
 * different profiles and a late report service. Tests prepare what the start depends on and then
 * call StartAndGetSeconds, which runs the engine until the main scene has started and input is
 * free. StartWithSlowReportService does this with a fake report service and returns the action
 * that lets it connect. xUnit creates a new instance for each test case, so no engine is shared.
 */
using static Tests.ItemCodes;

namespace Tests.RemoteConfigTests;

/// <summary>The remote config at the start of the whole game.</summary>
public sealed class GameStartWithConfigTests : IDisposable
{
    private const int GroupA = 0,
        GroupB = 1;

    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void TheGameStartsWithinSecondsIfTheConfigServiceDoesNotAnswerAndTheCacheIsDamaged()
    {
        // This start supplies the comparison value, so it must come before the cache is damaged
        // and the service falls silent.
        var usualSeconds = StartAndGetSeconds();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);
        Store.Flush();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        _bench.RestartProcess();
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => null);

        const int MaxExtraSeconds = 5;
        Assert.True(StartAndGetSeconds() - usualSeconds < MaxExtraSeconds);
    }

    [Theory]
    [InlineData("default", GroupB, 5)]
    [InlineData("group-a", GroupA, 4)]
    public void EachProfileHasItsBalanceGroupAndItsGiftBox(string profile, int group, int giftBoxLevels)
    {
        // The profile must be set before the start, since the balance group and the board are read
        // from the started game.
        Settings.OverriddenValues["ServiceProfile"] = profile;
        StartAndGetSeconds();
        Assert.Equal(group, MasterController.Instance!.BoardEntity!.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(giftBoxLevels, BoardDataLoader.LoadMainBoard().FindItems(GiftBoxSetId)!.Count);
    }

    [Fact]
    public void ConfigErrorsFromBeforeTheReportServiceConnectsAreReportedAfterTheNextError()
    {
        var connectReportService = StartWithSlowReportService([]);
        var reports = new RecordedEvents<ReportEvents.ErrorOccurred>();
        ConfigLogger.LogAndReport(ConfigError.GetFeatures, "first early error");
        ConfigLogger.LogAndReport(ConfigError.DecompressGzip, "second early error");
        connectReportService();
        // This error goes out first, and the two held ones follow in the order they were logged.
        // All three differ in kind, because a repeated kind is dropped.
        ConfigLogger.LogAndReport(ConfigError.ProcessExperiment, "next error");
        Assert.Equal(["next error", "first early error", "second early error"], reports.Select(report => report.Message));
    }

    [Fact]
    public void EachKindOfConfigErrorIsReportedOnlyOnce()
    {
        var connectReportService = StartWithSlowReportService([]);
        var reports = new RecordedEvents<ReportEvents.ErrorOccurred>();
        ConfigLogger.LogAndReport(ConfigError.GetFeatures, "first of its kind");
        connectReportService();
        // This error is dropped although the first of its kind was still unreported when the
        // service connected.
        ConfigLogger.LogAndReport(ConfigError.GetFeatures, "second of its kind");
        ConfigLogger.LogAndReport(ConfigError.ProcessExperiment, "another kind");
        Assert.Equal(["another kind", "first of its kind"], reports.Select(report => report.Message));
    }

    [Fact]
    public void AReportFromBeforeTheReportServiceConnectsIsSentAfterwards()
    {
        List<string> sent = [];
        var connectReportService = StartWithSlowReportService(sent);
        SDKController.Instance!.ReportController.SendReport("early", []);
        Assert.Empty(sent);
        connectReportService();
        Assert.Contains("early", sent);
    }

    /// <summary>Starts the game with a report service that connects only when the returned action is called.</summary>
    private Action StartWithSlowReportService(List<string> sent)
    {
        // The task stays incomplete until SetResult, so Connect is pending throughout the start.
        // Calling the returned action twice would throw, because a TaskCompletionSource accepts
        // one result.
        var connection = new TaskCompletionSource<bool>();
        ReportController.PlatformReportServiceFactory = () => new SlowReportService(connection.Task, sent);
        StartAndGetSeconds();
        return () =>
        {
            connection.SetResult(true);
            // The game needs frames to react to the completed connection.
            _bench.RunFrames(2);
        };
    }

    private double StartAndGetSeconds()
    {
        GameBoot.StartGame();
        // The pattern is false while Instance is null, so the wait also covers the time before the
        // controller exists.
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

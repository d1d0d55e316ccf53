/*
 * Starts the complete game in a HeadlessGame and checks the time limit without a config service,
 * the effect of the config profile, and the fate of errors and reports from before analytics
 * connects. Settings and service factories have to be in place before StartGameAndMeasureSeconds,
 * which boots the game and waits until the player could act. The analytics tests get back an
 * action from StartGameBeforeAnalyticsServiceConnects and call it at the moment the connection
 * should succeed.
 */
using static Tests.ItemCodes;

namespace Tests.RemoteConfigTests;

public sealed class GameStartWithRemoteConfigTests : IDisposable
{
    private const int BalanceTestGroupA = 0,
        BalanceTestGroupB = 1;

    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheGameStartsWithinSecondsIfTheConfigServiceDoesNotAnswerAndTheCacheIsDamaged()
    {
        // Measured while the service still answers, as the yardstick for the second start.
        var usualSeconds = StartGameAndMeasureSeconds();
        // The game asks for changed configs, and then for all values.
        Assert.Equal(["check", ConfigFetchTests.RequestPathForAllConfigValues], LocalConfigService.RequestedPaths);

        KeyValueStore.Flush();
        // The file is damaged between the first start and the restart, so the second start is the
        // one that meets it.
        PlayerDataFiles.WriteText("all_config_data.txt", "damaged");
        _game.SimulateProcessRestart();
        const HttpResponse? NoAnswer = null;
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => NoAnswer);

        const int MaxExtraSeconds = 5;
        // The limit is relative and strict: if the usual start gives 3 seconds, 7.9 passes and 8
        // fails.
        Assert.True(StartGameAndMeasureSeconds() - usualSeconds < MaxExtraSeconds);
    }

    [Theory]
    [InlineData("default", BalanceTestGroupB, 5)]
    [InlineData("group-a", BalanceTestGroupA, 4)]
    public void TheConfigProfileDeterminesTheBalanceTestGroupAndTheNumberOfGiftBoxLevels(string profile, int group, int giftBoxLevelCount)
    {
        AppSettings.SettingOverridesByName["ServiceProfile"] = profile;
        StartGameAndMeasureSeconds();
        Assert.Equal(group, GameRoot.Instance!.PlayerSave!.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(giftBoxLevelCount, BoardDataLoader.LoadMainBoard().FindItems(GiftBoxSetId)!.Count);
    }

    /// <summary>Connecting alone does not send the earlier errors.</summary>
    [Fact]
    public void ConfigErrorsThatOccurBeforeAnalyticsConnectsAreReportedAfterTheNextConfigError()
    {
        var connectReportService = StartGameBeforeAnalyticsServiceConnects([]);
        var reports = new RecordedBusEvents<AnalyticsEvents.ErrorOccurred>();
        ConfigLogger.LogAndReportError(ConfigError.GetFeatures, "first early error");
        ConfigLogger.LogAndReportError(ConfigError.DecompressGzip, "second early error");
        connectReportService();
        // A third kind is used because a repeated kind would not be reported. It triggers the
        // reporting of the two earlier errors, which is why it comes first in the expected list.
        ConfigLogger.LogAndReportError(ConfigError.ProcessExperiment, "next error");
        Assert.Equal(["next error", "first early error", "second early error"], reports.Select(report => report.Message));
    }

    [Fact]
    public void EachKindOfConfigErrorIsReportedOnlyOnce()
    {
        var connectReportService = StartGameBeforeAnalyticsServiceConnects([]);
        var reports = new RecordedBusEvents<AnalyticsEvents.ErrorOccurred>();
        ConfigLogger.LogAndReportError(ConfigError.GetFeatures, "first of its kind");
        connectReportService();
        // The kind counts as used from the first call, even though that error was logged before
        // the connection.
        ConfigLogger.LogAndReportError(ConfigError.GetFeatures, "second of its kind");
        ConfigLogger.LogAndReportError(ConfigError.ProcessExperiment, "another kind");
        // The errors from before the connection come last.
        Assert.Equal(["another kind", "first of its kind"], reports.Select(report => report.Message));
    }

    [Fact]
    public void AnEarlyReportIsSentWhenTheAnalyticsServiceConnects()
    {
        List<string> sent = [];
        var connectReportService = StartGameBeforeAnalyticsServiceConnects(sent);
        AdsAndAnalyticsController.Instance!.AnalyticsController.SendReport("early", []);
        // Without this check the test would also pass if the report had been sent before the
        // connection.
        Assert.Empty(sent);
        connectReportService();
        Assert.Contains("early", sent);
    }

    private Action StartGameBeforeAnalyticsServiceConnects(List<string> sentReports)
    {
        var connection = new TaskCompletionSource<bool>();
        // The fake must replace the factory before the game starts. It writes into the caller's
        // list, so the test sees each sent report at once.
        PlatformServices.Current.AnalyticsServiceFactory = () => new SlowAnalyticsService(connection.Task, sentReports);
        StartGameAndMeasureSeconds();
        return () =>
        {
            // Completes the task that ConnectToService returned. The action can be called once,
            // since a second SetResult throws.
            connection.SetResult(true);
            _game.RunFrames(2);
        };
    }

    private double StartGameAndMeasureSeconds()
    {
        GameBoot.StartGame();
        // A missing GameRoot or Progress makes the pattern false instead of throwing, so polling
        // can begin right after StartGame. The pointer check extends the wait until input is
        // accepted.
        _game.RunUntil(() => GameRoot.Instance is { Progress.IsMainSceneStarted: true } && !Pointer.IsBlocked);
        return Time.RealSeconds;
    }

    private sealed class SlowAnalyticsService(Task<bool> answer, List<string> sent) : IAnalyticsService
    {
        public Task<bool> ConnectToService() => answer;

        public void SetPlayerId(string id) { }

        public void SetUserProperty(string name, string value) { }

        public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) => sent.Add(reportName);
    }
}

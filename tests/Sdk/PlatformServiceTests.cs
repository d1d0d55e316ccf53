using System.Runtime.CompilerServices;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>Services that a platform supplies instead of the local ones: ads, reports and attribution.</summary>
public class PlatformServiceTests : ScreenTestBase
{
    [Fact]
    public void AnAdClipIsRewardedIfTheNetworkReportsTheReward()
    {
        var network = RestartWithAdNetwork();
        WatchAdClip(network, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(EnergyAtStart + EnergyOfFirstClip, User.Energy);
        Assert.NotEqual(nameof(EnergyPopup), Game.PopupName);

        // A second clip can be watched.
        WatchAdClip(network, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(2, network.ShownAds.Count);
        Assert.NotEqual(nameof(EnergyPopup), Game.PopupName);
    }

    [Theory]
    [InlineData(AdEventType.Hidden)]
    [InlineData(AdEventType.DisplayFailed)]
    public void AnAdClipIsNotRewardedIfTheNetworkReportsOnlyItsEnd(AdEventType end)
    {
        var network = RestartWithAdNetwork();
        WatchAdClip(network, end);
        Assert.Equal(EnergyAtStart, User.Energy);
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();

        // A second clip can be tried.
        WatchAdClip(network, end);
        Assert.Equal(2, network.ShownAds.Count);
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
    }

    private const int EnergyAtStart = 100,
        EnergyOfFirstClip = 30;

    private TestAdNetwork RestartWithAdNetwork()
    {
        var network = new TestAdNetwork();
        RestartWith(() => AdController.PlatformAdsFactory = () => network);
        return network;
    }

    private void WatchAdClip(TestAdNetwork network, params AdEventType[] events)
    {
        // The network needs time to load a clip.
        Game.RunFor(5);
        int clipsBefore = network.ShownAds.Count;
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.True(Game.Master.IsAdOpen);
        Assert.Equal(clipsBefore + 1, network.ShownAds.Count);
        foreach (var adEvent in events)
            network.RaiseEvent(adEvent);
        WaitUntilIdle();
        Assert.False(Game.Master.IsAdOpen);
    }

    [Fact]
    public void ReportServicesThatConnectReceiveThePlayerId()
    {
        var (reports, attribution) = RestartWithReportServices(canConnect: true);
        var controller = SDKController.Instance!.ReportController;
        Assert.Equal(ReportStatus.INIT_SUCCESS, controller.ReportStatus);
        Assert.NotNull(controller.ReportService);
        Assert.True(EventBus<ReportEvents.InstalledAppsFound>.HasReceivers);
        Assert.Equal(Device.Id, reports.UserID);
        Assert.Equal(Device.Id, attribution.UserID);
    }

    [Fact]
    public void ReportServicesThatCannotConnectAreNotUsed()
    {
        var (reports, attribution) = RestartWithReportServices(canConnect: false);
        var controller = SDKController.Instance!.ReportController;
        Assert.Equal(ReportStatus.INIT_FAILED, controller.ReportStatus);
        Assert.Null(controller.ReportService);
        // Without a service, no reports are collected.
        Assert.False(EventBus<ReportEvents.InstalledAppsFound>.HasReceivers);
        Assert.Null(reports.UserID);
        Assert.Null(attribution.UserID);
    }

    private (ReportService Reports, ReportService Attribution) RestartWithReportServices(bool canConnect)
    {
        var (reports, attribution) = (new ReportService(canConnect), new ReportService(canConnect));
        RestartWith(() =>
        {
            ReportController.PlatformReportServiceFactory = () => reports;
            AttributionController.PlatformAttributionServiceFactory = () => attribution;
        });
        return (reports, attribution);
    }

    [Theory]
    [InlineData(nameof(IReportService.SetPlayerId))]
    [InlineData(nameof(IReportService.SetProperty))]
    public void AReportServiceThatThrowsOnceStillReceivesItsReports(string throwingMember)
    {
        var reports = new ReportService(canConnect: true) { ThrowingMember = throwingMember };
        Game.ExpectedErrorText = "no service";
        RestartWith(() => ReportController.PlatformReportServiceFactory = () => reports);
        Game.RunFor(10);
        Assert.Equal("", reports.ThrowingMember);
        Assert.Contains("zq_session_id", reports.Properties);
        Assert.Contains("session_start_summary", reports.SentReports);
    }

    private void RestartWith(Action service)
    {
        Game.Close();
        service();
        Game.Start();
    }

    private sealed class ReportService(bool canConnect) : IAttributionService
    {
        public string? UserID { get; private set; }
        public HashSet<string> Properties { get; } = [];
        public List<string> SentReports { get; } = [];

        /// <summary>The name of the member whose next call throws an exception.</summary>
        public string ThrowingMember { get; set; } = "";

        public async Task<bool> Connect()
        {
            await Async.WaitForFrames(3);
            return canConnect;
        }

        public Task<IReadOnlyDictionary<string, string>> GetConversionData() =>
            Task.FromResult(AttributionController.OrganicConversionData);

        public void SetPlayerId(string id)
        {
            ThrowIfBroken();
            UserID = id;
        }

        public void SetProperty(string name, string value)
        {
            ThrowIfBroken();
            Properties.Add(name);
        }

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values) => SentReports.Add(report);

        private void ThrowIfBroken([CallerMemberName] string member = "")
        {
            if (ThrowingMember != member)
                return;
            ThrowingMember = "";
            throw new IOException("no service");
        }
    }
}

using System.Runtime.CompilerServices;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>Services that a platform supplies instead of the local ones: ads, reports and attribution.</summary>
public class PlatformServiceTests : ScreenTestBase
{
    [Theory]
    [InlineData(new[] { AdEventType.RewardReceived, AdEventType.Hidden }, 130, false)]
    [InlineData(new[] { AdEventType.Hidden }, 100, true)]
    [InlineData(new[] { AdEventType.DisplayFailed }, 100, true)]
    public void AnAdClipIsRewardedOnlyIfTheNetworkReportsTheReward(AdEventType[] events, int energy, bool isEnergyPopupLeftOpen)
    {
        var network = new TestAdNetwork();
        RestartWith(() => AdController.PlatformAdsFactory = () => network);
        for (var clip = 1; clip <= 2; clip++)
        {
            // The network needs time to load a clip.
            Game.RunFor(5);
            Tap("EnergyPanel");
            Game.Tap("AdRefillButton");
            Assert.True(Game.Master.IsAdOpen);
            Assert.Equal(clip, network.ShownAds.Count);
            foreach (var adEvent in events)
                network.RaiseEvent(adEvent);
            WaitUntilIdle();
            Assert.False(Game.Master.IsAdOpen);
            Assert.Equal(isEnergyPopupLeftOpen, Game.PopupName == nameof(EnergyPopup));
            if (clip == 1)
                Assert.Equal(energy, User.Energy);
            if (isEnergyPopupLeftOpen)
                Game.PressKey(Key.Escape);
            WaitUntilIdle();
        }
    }

    [Theory]
    [InlineData(true, ReportStatus.INIT_SUCCESS)]
    [InlineData(false, ReportStatus.INIT_FAILED)]
    public void AReportServiceReceivesThePlayerIdOnlyIfItConnects(bool canConnect, ReportStatus status)
    {
        var (reports, attribution) = (new ReportService(canConnect), new ReportService(canConnect));
        RestartWith(() =>
            (ReportController.PlatformReportServiceFactory, AttributionController.PlatformAttributionServiceFactory) = (
                () => reports,
                () => attribution
            )
        );
        var controller = SDKController.Instance!.ReportController;
        Assert.Equal(status, controller.ReportStatus);
        Assert.Equal(canConnect, controller.ReportService != null);
        // Without a service, no reports are collected.
        Assert.Equal(canConnect, EventBus<ReportEvents.InstalledAppsFound>.HasReceivers);
        var playerId = canConnect ? Device.Id : null;
        Assert.Equal((playerId, playerId), (reports.UserID, attribution.UserID));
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

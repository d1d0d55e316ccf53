using System.Runtime.CompilerServices;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>A platform brings its own services through the same doors as the local ones.</summary>
public class PlatformServiceTests : ScreenTest
{
    [Theory]
    [InlineData(new[] { AdEventType.RewardReceived, AdEventType.Hidden }, 130, false)]
    [InlineData(new[] { AdEventType.Hidden }, 100, true)]
    [InlineData(new[] { AdEventType.DisplayFailed }, 100, true)]
    public void AnAdNetworksNoticesDecideWhetherTheClipPays(AdEventType[] moments, int energy, bool staysOpen)
    {
        var network = new TestNetwork();
        Plug(() => AdController.PlatformAdsFactory = () => network);
        for (var clip = 1; clip <= 2; clip++)
        {
            // A network needs time to load one.
            Game.RunFor(5);
            Tap("EnergyPanel");
            Game.Tap("AdRefillButton");
            Assert.True(Game.Master.IsAdOpen);
            Assert.Equal(clip, network.Shown.Count);
            foreach (var moment in moments)
                network.Tell(moment);
            Settle();
            Assert.False(Game.Master.IsAdOpen);
            Assert.Equal(staysOpen, Game.PopupName == nameof(EnergyPopup));
            if (clip == 1)
                Assert.Equal(energy, User.Energy);
            if (staysOpen)
                Game.PressKey(Key.Escape);
            Settle();
        }
    }

    [Theory]
    [InlineData(true, ReportStatus.INIT_SUCCESS)]
    [InlineData(false, ReportStatus.INIT_FAILED)]
    public void AServiceForReportsIsToldWhoPlaysOnceItHasAnswered(bool works, ReportStatus status)
    {
        var (reports, advertisements) = (new ReportService(works), new ReportService(works));
        Plug(() =>
            (ReportController.PlatformReportService, AttributionController.PlatformAttributionService) = (
                () => reports,
                () => advertisements
            )
        );
        var controller = SDKController.Instance!.ReportController;
        Assert.Equal((status, works), (controller.ReportStatus, controller.ReportService != null));
        // Nobody gathers what nobody takes.
        Assert.Equal(works, EventBus<ReportEvents.InstalledAppsFound>.HasReceivers);
        var player = works ? Device.Id : null;
        Assert.Equal((player, player), (reports.UserID, advertisements.UserID));
    }

    [Theory]
    [InlineData(nameof(IReportService.SetPlayerId))]
    [InlineData(nameof(IReportService.SetProperty))]
    public void AServiceThatFailsOnceGetsItsReportsAllTheSame(string failing)
    {
        var reports = new ReportService(works: true) { Failing = failing };
        Game.ExpectedErrorText = "no service";
        Plug(() => ReportController.PlatformReportService = () => reports);
        Game.RunFor(10);
        Assert.Equal("", reports.Failing);
        Assert.Contains("zq_session_id", reports.Properties);
        Assert.Contains("session_start_summary", reports.Sent);
    }

    private void Plug(Action service)
    {
        Game.Close();
        service();
        Game.Start();
    }

    private sealed class ReportService(bool works) : IAttributionService
    {
        public string? UserID { get; private set; }
        public HashSet<string> Properties { get; } = [];
        public List<string> Sent { get; } = [];

        /// <summary>The member that throws when it is next called.</summary>
        public string Failing { get; set; } = "";

        public async Task<bool> Connect()
        {
            await Async.WaitForFrames(3);
            return works;
        }

        public Task<IReadOnlyDictionary<string, string>> GetConversionData() =>
            Task.FromResult(AttributionController.OrganicConversionData);

        public void SetPlayerId(string id)
        {
            Fail();
            UserID = id;
        }

        public void SetProperty(string name, string value)
        {
            Fail();
            Properties.Add(name);
        }

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values) => Sent.Add(report);

        private void Fail([CallerMemberName] string member = "")
        {
            if (Failing != member)
                return;
            Failing = "";
            throw new IOException("no service");
        }
    }
}

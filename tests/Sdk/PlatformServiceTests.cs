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
        Plug(() => AdController.PlatformAds = () => network);
        for (var clip = 1; clip <= 2; clip++)
        {
            // A network needs time to load one.
            Game.Step(5);
            Tap("EnergyPanelBackground");
            Game.Tap("AdRefillBtn");
            Assert.True(Game.Master.IsAdsOpened);
            Assert.Equal(clip, network.Shown.Count);
            foreach (var moment in moments)
                network.Tell(moment);
            Settle();
            Assert.False(Game.Master.IsAdsOpened);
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
        Plug(() => (ReportController.PlatformReports, AttributionController.PlatformAttribution) = (() => reports, () => advertisements));
        var controller = SDKController.Instance!.ReportController;
        Assert.Equal((status, works), (controller.ReportStatus, controller.Reports != null));
        // Nobody gathers what nobody takes.
        Assert.Equal(works, EventBus<ReportEvent.InstalledApps>.IsHeard);
        var player = works ? Device.Id : null;
        Assert.Equal((player, player), (reports.UserID, advertisements.UserID));
    }

    [Theory]
    [InlineData(nameof(IReports.SetUserID))]
    [InlineData(nameof(IReports.SetProperty))]
    public void AServiceThatFailsOnceGetsItsReportsAllTheSame(string failing)
    {
        var reports = new ReportService(works: true) { Failing = failing };
        Game.BrokenOnPurpose = "no service";
        Plug(() => ReportController.PlatformReports = () => reports);
        Game.Step(10);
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

    private sealed class ReportService(bool works) : IAttribution
    {
        public string? UserID { get; private set; }
        public HashSet<string> Properties { get; } = [];
        public List<string> Sent { get; } = [];

        /// <summary>The member that throws when it is next called.</summary>
        public string Failing { get; set; } = "";

        public async Task<bool> Connect()
        {
            await Async.Frames(3);
            return works;
        }

        public Task<IReadOnlyDictionary<string, string>> GetConversionData() => Task.FromResult(AttributionController.OrganicAnswer);

        public void SetUserID(string id)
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

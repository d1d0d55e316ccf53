/*
 * Runs the game headlessly with fake ad and analytics services in place of local ones, and checks
 * how it reacts to their answers. A test creates a fake, and RestartWithPlatformService closes the
 * game, sets a factory on PlatformServices.Current and starts the game again, so the factory is in
 * place before the start. The factory hands out the instance that the test holds, so the test can
 * raise events on it and read what the game sent to it. The ad tests then go through WatchAdClip,
 * while the analytics tests read the state of the controller and of the fakes.
 */
using System.Runtime.CompilerServices;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>Services that a platform supplies instead of the local ones.</summary>
public class PlatformServiceTests : ScreenTestBase
{
    [Fact]
    public void AnAdClipIsRewardedIfTheNetworkReportsTheReward()
    {
        var network = RestartWithAdNetwork();
        WatchAdClip(network, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip, User.Energy);
        // A reward closes the popup.
        Assert.NotEqual(nameof(EnergyPopup), Game.PopupName);

        // A second clip shows that the first one left the ad flow usable. The energy is not
        // compared again, because EnergyFromFirstAdClip holds for the first clip.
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
        // Without a reward, the popup stays open.
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        // The popup is still open here. It has to go before WatchAdClip can tap the energy panel
        // again.
        Game.PressKey(Key.Escape);
        WaitUntilIdle();

        WatchAdClip(network, end);
        Assert.Equal(2, network.ShownAds.Count);
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
    }

    private const int EnergyAtStart = 100,
        EnergyFromFirstAdClip = 30;

    private FakeAdNetwork RestartWithAdNetwork()
    {
        var network = new FakeAdNetwork();
        RestartWithPlatformService(() => PlatformServices.Current.AdNetworkFactory = () => network);
        return network;
    }

    /// <summary>
    /// Expects a screen on which the energy panel can be tapped. The events are raised in the given
    /// order and must end with one that closes the ad, such as Hidden or DisplayFailed, or the last
    /// check fails.
    /// </summary>
    private void WatchAdClip(FakeAdNetwork network, params AdEventType[] events)
    {
        // The network needs time to load a clip.
        Game.RunFor(5);
        // Comparing with the count before the tap lets a test call this repeatedly with the same
        // network, and proves that one tap shows exactly one ad.
        int clipsBefore = network.ShownAds.Count;
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.True(Game.GameRoot.IsAdOpen);
        Assert.Equal(clipsBefore + 1, network.ShownAds.Count);
        foreach (var adEvent in events)
            network.RaiseAdEvent(adEvent);
        WaitUntilIdle();
        Assert.False(Game.GameRoot.IsAdOpen);
    }

    [Fact]
    public void AnalyticsServicesThatCanConnectAreUsedAndReceiveThePlayerId()
    {
        var (reports, attribution) = RestartWithAnalyticsServices(canConnect: true);
        var controller = AdsAndAnalyticsController.Instance!.AnalyticsController;
        Assert.Equal(AnalyticsServiceStatus.INIT_SUCCESS, controller.AnalyticsServiceStatus);
        Assert.NotNull(controller.AnalyticsService);
        Assert.True(AreReportsCollected);
        Assert.Equal(Device.Id, reports.UserID);
        Assert.Equal(Device.Id, attribution.UserID);
    }

    [Fact]
    public void AnalyticsServicesThatCannotConnectAreNotUsed()
    {
        var (reports, attribution) = RestartWithAnalyticsServices(canConnect: false);
        var controller = AdsAndAnalyticsController.Instance!.AnalyticsController;
        Assert.Equal(AnalyticsServiceStatus.INIT_FAILED, controller.AnalyticsServiceStatus);
        Assert.Null(controller.AnalyticsService);
        Assert.False(AreReportsCollected);
        Assert.Null(reports.UserID);
        Assert.Null(attribution.UserID);
    }

    // Any other reported event could be checked instead.
    private static bool AreReportsCollected => EventBus<AnalyticsEvents.InstalledAppsFound>.HasReceivers;

    /// <summary>
    /// Both fakes get the same canConnect, so they succeed or fail together. The game receives
    /// these instances through the factories, which is why the returned pair shows what it did.
    /// </summary>
    private (FakeAnalyticsService Reports, FakeAnalyticsService Attribution) RestartWithAnalyticsServices(bool canConnect)
    {
        var (reports, attribution) = (new FakeAnalyticsService(canConnect), new FakeAnalyticsService(canConnect));
        RestartWithPlatformService(() =>
        {
            PlatformServices.Current.AnalyticsServiceFactory = () => reports;
            PlatformServices.Current.AttributionServiceFactory = () => attribution;
        });
        return (reports, attribution);
    }

    [Theory]
    [InlineData(nameof(IAnalyticsService.SetPlayerId))]
    [InlineData(nameof(IAnalyticsService.SetUserProperty))]
    public void AnAnalyticsServiceThatThrowsOnceStillReceivesItsReports(string throwingMember)
    {
        var reports = new FakeAnalyticsService(canConnect: true) { NameOfThrowingMember = throwingMember };
        // This matches the message of the exception in the fake. It is set before the restart
        // because the game may already call the service while it starts.
        Game.ExpectedErrorText = "no service";
        RestartWithPlatformService(() => PlatformServices.Current.AnalyticsServiceFactory = () => reports);
        Game.RunFor(10);
        Assert.True(reports.HasThrown);
        Assert.Contains("zq_session_id", reports.PropertyNames);
        Assert.Contains("session_start_summary", reports.SentReports);
    }

    private void RestartWithPlatformService(Action registerService)
    {
        Game.Close();
        registerService();
        Game.Start();
    }

    private sealed class FakeAnalyticsService(bool canConnect) : IAdAttributionService
    {
        public string? UserID { get; private set; }
        public HashSet<string> PropertyNames { get; } = [];
        public List<string> SentReports { get; } = [];

        /// <summary>The first call of this member throws an exception.</summary>
        public string NameOfThrowingMember { get; init; } = "";

        public bool HasThrown { get; private set; }

        /// <summary>
        /// The answer comes three frames after the call, so the game has to wait for a connection
        /// as it would with a real service.
        /// </summary>
        public async Task<bool> ConnectToService()
        {
            await Async.WaitForFrames(3);
            return canConnect;
        }

        public Task<IReadOnlyDictionary<string, string>> GetAttributionData() =>
            Task.FromResult(AdAttributionController.OrganicAttributionData);

        /// <summary>
        /// The exception comes before the assignment, so a failed call leaves UserID unchanged.
        /// SetUserProperty keeps the same order.
        /// </summary>
        public void SetPlayerId(string id)
        {
            ThrowOnceIfRequestedByTest();
            UserID = id;
        }

        public void SetUserProperty(string name, string value)
        {
            ThrowOnceIfRequestedByTest();
            PropertyNames.Add(name);
        }

        public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) => SentReports.Add(reportName);

        /// <summary>
        /// The compiler fills in the name of the calling member, so this must be called without an
        /// argument and directly from the member that is to fail.
        /// </summary>
        private void ThrowOnceIfRequestedByTest([CallerMemberName] string member = "")
        {
            if (HasThrown || NameOfThrowingMember != member)
                return;
            // Must be set before the throw. It limits the fake to one exception and tells the test
            // that the failure took place.
            HasThrown = true;
            throw new IOException("no service");
        }
    }
}

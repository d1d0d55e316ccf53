/*
 * Runs the game against a fake ad network that records load requests and shown ads, and that
 * answers with the revenue set for each ad unit or throws on demand. A test sets up the fake,
 * restarts the game with a remote configuration of one feature, and lets game time pass until ads
 * are loaded. It then taps the ad button in the energy popup, raises the events a real network
 * would send, and checks energy, analytics reports or the recorded requests. Two tests use the
 * waterfall classes directly, without a restart. The moment of each setting matters, as it decides
 * whether connecting, loading or showing is affected.
 */
using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>
/// The default mediation is "max". With "AdMob", the game loads each ad itself. A waterfall is a list of ad units that the game tries one
/// after the other.
/// </summary>
public class AdNetworkTests : ScreenTestBase
{
    private const string DefaultRewardedAdUnitId = "c2097ea4486bd135",
        DefaultInterstitialAdUnitId = "5be0c41d93fa7712";

    private const int EnergyAtStart = 100,
        EnergyFromFirstAdClip = 30,
        EnergyFromSecondAdClip = 25;

    /// <summary>
    /// Long enough for the waterfall's retries as well, which come 2 and then 4 seconds after the
    /// request before.
    /// </summary>
    private const int SecondsToConnectAndLoadAds = 20;

    /// <summary>With the default mediation, this is also enough for the first ad.</summary>
    private const int SecondsToLoadOneAd = 8;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the recorded requests start
    /// empty. Within a test, the same fake serves the game after the restart.
    /// </summary>
    private readonly FakeAdNetwork _adNetwork = new();

    [Fact]
    public void TheAdWaterfallRetriesAFailingAdUnitAfterLongerAndLongerWaits()
    {
        RestartWithAdWaterfall();
        // Each time is paired with the next one: requests at 1, 3 and 7 seconds give the waits 2
        // and 4. There are two waits because the unit may fail three times per session; a fourth
        // request would add a third wait.
        var loadTimes = _adNetwork.LoadRequests.Where(load => load.Unit == FailingAdUnit).Select(load => load.Time).ToList();
        var secondsBetweenRequests = loadTimes.Zip(loadTimes.Skip(1), (before, after) => Math.Round(after - before));
        Assert.Equal([2, 4], secondsBetweenRequests);
    }

    [Fact]
    public void TheNetworkIsToldNotToRetryAUnitWhoseConfigForbidsIt()
    {
        RestartWithAdWaterfall();
        Assert.Equal([FailingAdUnit], _adNetwork.AdUnitsWithoutRetries);
    }

    /// <summary>
    /// The best paid unit is the last in the configured order, after one that fails and one that
    /// pays 0.01, so the order alone would not select it.
    /// </summary>
    [Fact]
    public void TheAdWaterfallShowsAndReportsTheAdWithTheHighestRevenue()
    {
        RestartWithAdWaterfall();
        var report = ShowAdClipAndGetReportOfRequest();
        Assert.Equal(BestPaidAdUnit, _adNetwork.ShownAds.Single().AdUnitId);
        Assert.Equal("test", report.AdNetwork);
        Assert.Equal(HighestRevenue, report.Revenue, precision: 4);
    }

    /// <summary>Only later reports of the same ad contain the reason why it is shown.</summary>
    [Fact]
    public void TheRequestToShowAnAdIsReportedWithoutAReason()
    {
        RestartWithAdWaterfall();
        Assert.Equal("", ShowAdClipAndGetReportOfRequest().ShowReason);
    }

    private AnalyticsEvents.AdStatusChanged ShowAdClipAndGetReportOfRequest()
    {
        Tap("EnergyPanel");
        // Created just before the tap, so the reports of loading are not recorded. Single then
        // also proves that the tap sends exactly one show request.
        var reports = new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>();
        Game.Tap("AdRefillButton");
        return reports.Single(report => report.AdStage == AdStage.ShowRequest);
    }

    [Fact]
    public void TheNetworkGetsTheNameOfTheAdWaterfallAndTheKindOfTheShownAd()
    {
        RestartWithAdWaterfall();
        var playerData = ShowAdClipAndGetPlayerDataForNetwork();
        Assert.NotNull(playerData["waterfall_name"]);
        // The interpolation turns the JSON value into plain text, and a missing field into an
        // empty text, so the comparison fails instead of throwing.
        Assert.Equal("rewarded", $"{playerData["imp_trigger"]}");
    }

    /// <summary>The network reads the fields in a fixed order.</summary>
    [Fact]
    public void PlayerDataForTheAdNetworkContainsTheAdReasonRightAfterThePlayerLevel()
    {
        RestartWithDefaultMediation();
        Game.RunFor(SecondsToLoadOneAd);
        // A parsed JObject keeps the order of its fields, so Previous is the field written
        // directly before this one.
        var reason = ShowAdClipAndGetPlayerDataForNetwork().Property("trigger")!;
        Assert.Equal("level", ((JProperty)reason.Previous!).Name);
    }

    /// <summary>
    /// Works for one shown ad per test, since Single throws if the network has already shown
    /// another.
    /// </summary>
    private JObject ShowAdClipAndGetPlayerDataForNetwork()
    {
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        return JObject.Parse(_adNetwork.ShownAds.Single().PlayerDataJson);
    }

    /// <summary>
    /// The configured units are ignored when the waterfall is off, although they are still in the
    /// config.
    /// </summary>
    [Fact]
    public void OnlyTheDefaultAdUnitIsLoadedWithoutAnAdWaterfall() =>
        Assert.Equal([DefaultRewardedAdUnitId], GetAdUnitsRequestedFromUnresponsiveNetwork(isWaterfallEnabled: false));

    /// <summary>
    /// The cache for three ads leaves room for the default unit after the two enabled ones. The
    /// unit without Enabled is skipped.
    /// </summary>
    [Fact]
    public void TheAdWaterfallDoesNotWaitForAnAdUnitThatDoesNotAnswer() =>
        Assert.Equal(["first", "second", DefaultRewardedAdUnitId], GetAdUnitsRequestedFromUnresponsiveNetwork());

    /// <summary>
    /// The two enabled units already fill the cache, so the default unit is not requested any more.
    /// </summary>
    [Fact]
    public void TheAdWaterfallRequestsNoMoreAdsThanItsCacheCanHold() =>
        Assert.Equal(["first", "second"], GetAdUnitsRequestedFromUnresponsiveNetwork(maxCachedAds: 2));

    /// <summary>
    /// The first unit never answers, so the request for the second one never comes.
    /// </summary>
    [Fact]
    public void TheAdWaterfallWaitsForTheResponseOfEachAdUnitIfTheConfigRequiresIt() =>
        Assert.Equal(["first"], GetAdUnitsRequestedFromUnresponsiveNetwork(waitsForEachResponse: true));

    /// <summary>Starts the game with two ad units that never answer, and returns those that were requested.</summary>
    private IEnumerable<string> GetAdUnitsRequestedFromUnresponsiveNetwork(
        bool isWaterfallEnabled = true,
        bool waitsForEachResponse = false,
        int maxCachedAds = 3
    )
    {
        // NaN means no answer at all, unlike null, with which the network answers that it has no
        // ad. A waterfall that waits for responses is held up only by the former.
        const double NeverAnswers = double.NaN;
        (_adNetwork.RevenueByAdUnit["first"], _adNetwork.RevenueByAdUnit["second"]) = (NeverAnswers, NeverAnswers);
        RestartWithConfig(
            RemoteFeatures.AdWaterfalls.Key,
            new WaterfallConfig
            {
                WaterfallEnabled = isWaterfallEnabled,
                BackToBackAdRequest = waitsForEachResponse,
                MaxCachedAdCountRewarded = maxCachedAds,
                AndroidRewardedAdUnits =
                [
                    new() { Enabled = true, AdUnitId = "first" },
                    new() { AdUnitId = "switched off" },
                    new() { Enabled = true, AdUnitId = "second" },
                ],
            }
        );
        Game.RunFor(8);
        return _adNetwork.LoadRequests.Select(load => load.Unit);
    }

    /// <summary>
    /// The second call returns null because no time has passed since the first. Once the virtual
    /// clock has moved on by the delay of the config, the same call yields the second unit.
    /// </summary>
    [Fact]
    public void TheAdWaterfallPausesBeforeItRequestsTheNextAdUnit()
    {
        AdUnitConfig[] units = [new() { Enabled = true, AdUnitId = "first" }, new() { Enabled = true, AdUnitId = "second" }];
        var config = new WaterfallConfig
        {
            WaterfallEnabled = true,
            MaxCachedAdCountRewarded = 2,
            AndroidRewardedAdUnits = [.. units],
        };
        var waterfall = new AdWaterfall(AdKind.Rewarded, config, "first");
        Assert.Equal("first", waterfall.MarkNextUnitAsLoading()?.UnitId);
        Assert.Null(waterfall.MarkNextUnitAsLoading());
        Device.AdvanceVirtualTime(config.RequestDelay);
        Assert.Equal("second", waterfall.MarkNextUnitAsLoading()?.UnitId);
    }

    /// <summary>
    /// With a limit of one failure, the offline failure leaves the unit usable, and the same
    /// failure online uses up the limit.
    /// </summary>
    [Fact]
    public void AFailureToLoadAnAdCountsTowardsTheLimitOfItsUnitOnlyWhileTheDeviceIsOnline()
    {
        const int AllowedFailures = 1;
        var unit = new AdUnit("first", "first", AllowedFailures);
        Device.IsOnline = false;
        FailToLoad();
        Assert.True(unit.CanRetryLoading);

        Device.IsOnline = true;
        FailToLoad();
        Assert.False(unit.CanRetryLoading);

        void FailToLoad() => unit.UpdateStatus(new(AdEventType.LoadFailed, AdKind.Rewarded, "first"), 0);
    }

    /// <summary>In the first hour, the game does not check whether the network can still show the ad.</summary>
    [Fact]
    public void AnExpiredAdIsRequestedAgainOneHourAfterItWasLoaded()
    {
        const int OneHour = 3600,
            AFewMinutes = 200;
        // The ad is loaded first and loses its revenue afterwards, so the game holds an ad that
        // the network can no longer show.
        RestartWithDefaultMediation();
        Game.RunFor(SecondsToLoadOneAd);
        LetLoadedAdExpire();

        // The clock moves to 3400 seconds after loading, where the first request is still the only
        // one, and then to 3800, where the second must have been made. The 200 seconds on either
        // side leave room for the short time that the game itself runs.
        Game.ShiftClock(OneHour - AFewMinutes);
        Game.RunFor(1);
        Assert.Equal(1, CountRequests());
        Game.ShiftClock(2 * AFewMinutes);
        Game.RunFor(1);
        Assert.Equal(2, CountRequests());

        // Without a revenue, the network has no ad.
        void LetLoadedAdExpire() => _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId] = null;

        int CountRequests() => _adNetwork.LoadRequests.Count(load => load.Unit == DefaultRewardedAdUnitId);
    }

    [Fact]
    public void AnAdNetworkThatFailsToConnectIsConnectedAgainWhenThePlayerWantsAnAdClip()
    {
        const int FailedConnections = 1;
        // Set before the restart, so that the exception hits the connection and not a later call.
        _adNetwork.UpcomingExceptionCount = FailedConnections;
        RestartWithDefaultMediation();
        Game.RunFor(3);

        // The first tap connects to the network.
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        // The popup stays open after the failed attempt, so the button can be tapped again without
        // opening the panel.
        Assert.Empty(_adNetwork.ShownAds);
        Game.RunFor(SecondsToLoadOneAd);
        Game.Tap("AdRefillButton");
        Assert.Single(_adNetwork.ShownAds);
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AnExceptionWhileLoadingOrShowingAnAdDoesNotBlockTheNextAdClip(string mediation)
    {
        RestartWithMediation(mediation);
        Game.ExpectedErrorText = "no network";
        const int FailedAttemptsToLoad = 2,
            FailedAttemptsToShow = 1;
        // Set after the restart, so that the exceptions hit the loading. Two attempts fail, and
        // the third one provides the ad for the first tap.
        _adNetwork.UpcomingExceptionCount = FailedAttemptsToLoad;
        const int SecondsUntilThirdAttemptToLoad = 25;
        Game.RunFor(SecondsUntilThirdAttemptToLoad);
        Tap("EnergyPanel");
        // The ad is loaded by now, so the next call that throws is the one that shows it.
        _adNetwork.UpcomingExceptionCount = FailedAttemptsToShow;
        Game.Tap("AdRefillButton");
        Assert.Empty(_adNetwork.ShownAds);
        // If the failed clip were still marked as open, the game would be waiting for an ad that
        // never ends.
        Assert.False(Game.GameRoot.IsAdOpen);

        Game.RunFor(SecondsToLoadOneAd);
        Game.Tap("AdRefillButton");
        Assert.Single(_adNetwork.ShownAds);
    }

    /// <summary>
    /// The names are compile-time constants, as attribute arguments must be. They select which
    /// member of the fake throws until the test clears them.
    /// </summary>
    [Theory]
    // The network cannot even be created.
    [InlineData("max", nameof(FakeAdNetwork.GetAdNetworkOrThrow))]
    [InlineData("max", nameof(IAdNetwork.MustLoadAdsBeforeShowing))]
    [InlineData("AdMob", nameof(IAdNetwork.MustLoadAdsBeforeShowing))]
    [InlineData("max", nameof(IAdNetwork.SupportsAdKind))]
    public void AnAdNetworkThatThrowsFromTheStartShowsAdClipsAsSoonAsItWorks(string mediation, string throwingMember)
    {
        Game.ExpectedErrorText = "no network";
        // Set before the restart, since the game may already use these members while it starts.
        _adNetwork.NamesOfThrowingMembers = throwingMember;
        RestartWithMediation(mediation);
        Game.RunFor(SecondsToConnectAndLoadAds);
        AssertEnergyPopupStillOpens();

        _adNetwork.NamesOfThrowingMembers = "";
        Game.RunFor(5);
        Tap("EnergyPanel");
        TapAdButtonOnceOrTwice();
        Assert.Single(_adNetwork.ShownAds);

        // A broken network must not keep the popup from opening. Escape closes it again so that
        // the later tap on the panel starts from the same screen.
        void AssertEnergyPopupStillOpens()
        {
            Tap("EnergyPanel");
            Assert.Equal(nameof(EnergyPopup), Game.PopupName);
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
        }

        // If the network could not be created before, the first tap only creates it.
        void TapAdButtonOnceOrTwice()
        {
            Game.Tap("AdRefillButton");
            // A second tap after a shown ad could show another one, and the test expects exactly
            // one.
            if (_adNetwork.ShownAds.Count > 0)
                return;
            Game.RunFor(SecondsToLoadOneAd);
            Game.Tap("AdRefillButton");
        }
    }

    /// <summary>
    /// The interstitial has to pay more than the clip: 0.02 against 0.01 replaces it, while 0.01
    /// against 0.01 does not. With AdMob even 0.02 changes nothing.
    /// </summary>
    [Theory]
    [InlineData("max", 0.02, AdKind.Interstitial)]
    [InlineData("max", 0.01, AdKind.Rewarded)]
    [InlineData("AdMob", 0.02, AdKind.Rewarded)]
    public void OnlyTheDefaultMediationReplacesAnAdClipByABetterPaidInterstitial(
        string mediation,
        double interstitialRevenue,
        AdKind shownAdKind
    )
    {
        const double AdClipRevenue = 0.01;
        const int SecondsAfterAdClip = 90;
        RestartWithMediation(mediation);
        // The rules and the revenues are both set before the game runs on, so that the ads are
        // loaded and compared with these values.
        Installation.SavedData!.OverrideInterstitialConfigForSession(
            new()
            {
                ConfigItemList =
                [
                    new()
                    {
                        Values = CreateInterstitialConfigValues(SecondsAfterAdClip),
                        RewardedCpmLogicEnabled = true,
                        InterstitialSessionCap = 1,
                    },
                ],
            }
        );
        (_adNetwork.RevenueByAdUnit[DefaultInterstitialAdUnitId], _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId]) = (
            interstitialRevenue,
            AdClipRevenue
        );
        Game.RunFor(SecondsToConnectAndLoadAds);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        var shownAd = _adNetwork.ShownAds.Single();
        Assert.Equal(shownAdKind, shownAd.Kind);
        // The network is told that a clip was wanted, even if an interstitial takes its place.
        Assert.Equal("rewarded", $"{JObject.Parse(shownAd.PlayerDataJson)["imp_trigger"]}");
        _adNetwork.RaiseAdEvent(AdEventType.Displayed);
        Game.ShiftClock(Game.GameRoot.GameConfig.RewardedAdTime + 1);
        // An interstitial sends no reward event. It earns the energy by its time on screen, which
        // the clock shift has made one second longer than needed.
        if (shownAdKind == AdKind.Rewarded)
            _adNetwork.RaiseAdEvent(AdEventType.RewardReceived);
        _adNetwork.RaiseAdEvent(AdEventType.Hidden);
        WaitUntilIdle();
        // Either kind of ad gives the reward of an ad clip.
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip, User.Energy);
        Assert.Equal(1, User.RewardedAdEntity.EnergyRefillAdCount);
        // A replacing interstitial counts for the day, but it does not use up the session cap of
        // 1, or the last check of this test would fail in that case.
        Assert.Equal(shownAdKind == AdKind.Interstitial ? 1 : 0, User.DailyInterstitialCount);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.False(AdController.Instance!.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false));
        // The rules demand 90 seconds after an ad clip. The check before this shift is still
        // within them, and the one after it is past them, at 91 seconds or more.
        Game.ShiftClock(SecondsAfterAdClip + 1);
        Game.RunFor(1);
        Assert.True(AdController.Instance.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false));
    }

    /// <summary>If interstitials can replace ad clips, a missing clip counts only while an interstitial is loaded.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void WithoutAnyLoadedAdAMissingAdClipIsCountedUnlessInterstitialsCanReplaceIt(
        bool canInterstitialsReplaceClips,
        int missingClips
    )
    {
        RestartWithDefaultMediation();
        Installation.SavedData!.OverrideInterstitialConfigForSession(
            new()
            {
                ConfigItemList =
                [
                    new() { Values = CreateInterstitialConfigValues(), RewardedCpmLogicEnabled = canInterstitialsReplaceClips },
                ],
            }
        );
        // Done before the ads have time to load, so neither kind is available at the tap.
        LetNetworkHaveNoAds();
        Game.RunFor(SecondsToConnectAndLoadAds);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        const int ShownInterstitials = 0,
            MissingInterstitials = 0,
            ShownClips = 0;
        // The summary is one text of four counts in the order of these constants, so the two cases
        // expect 0,0,0,1 and 0,0,0,0.
        Assert.Equal(
            $"{ShownInterstitials},{MissingInterstitials},{ShownClips},{missingClips}",
            Game.GameRoot.PlayerSave.GetSessionSummary().GetAdShowResultsText()
        );

        void LetNetworkHaveNoAds()
        {
            _adNetwork.RevenueByAdUnit[DefaultInterstitialAdUnitId] = null;
            _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId] = null;
        }
    }

    /// <summary>
    /// The config holds these numbers by position, so their order must not change. Without an
    /// argument the result is 0, 0, 0, -1, 0, which makes no interstitial wait.
    /// </summary>
    private static List<int> CreateInterstitialConfigValues(int secondsAfterAdClip = 0)
    {
        const int SecondsBeforeFirst = 0,
            SecondsBetween = 0,
            NoTaskBeforeNoAdsOffer = -1,
            FirstTaskNumber = 0;
        return [SecondsBeforeFirst, SecondsBetween, secondsAfterAdClip, NoTaskBeforeNoAdsOffer, FirstTaskNumber];
    }

    [Theory]
    [InlineData("max", "")]
    [InlineData("AdMob", "admob")]
    public void AnAdNetworkWithoutANameIsReportedWithADefaultNameOnlyForAdMob(string mediation, string reportedName)
    {
        _adNetwork.Name = "";
        RestartWithMediation(mediation);
        Game.RunFor(SecondsToConnectAndLoadAds);
        // Both recorders start after loading, so they hold only what the tap and the revenue event
        // cause.
        var stages = new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>();
        var shownClips = new RecordedBusEvents<AnalyticsEvents.RewardedAdShown>();
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        _adNetwork.RaiseAdEvent(AdEventType.RevenuePaid);
        Assert.Equal(reportedName, Assert.Single(shownClips).Ad.AdNetwork);
        // Comparing the distinct names with a list of one proves that at least one stage was
        // reported, and that no stage had another name.
        Assert.Equal([reportedName], stages.Select(stage => stage.AdNetwork).Distinct());
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void OnlyAdClipsAreLoadedAfterBuyingTheRemovalOfAds(string mediation)
    {
        // Set before the restart, so that the purchase is already known when the game requests its
        // first ads.
        User.NoAds = true;
        RestartWithMediation(mediation);
        Game.RunFor(SecondsToConnectAndLoadAds);
        // Distinct drops repeated requests, so one interstitial request fails the test, and so
        // does a session without any request.
        Assert.Equal([AdKind.Rewarded], _adNetwork.LoadRequests.Select(load => load.Kind).Distinct());
    }

    /// <summary>
    /// No reward event is raised here. The time between Displayed and Hidden decides alone: two
    /// seconds less than RewardedAdTime earn nothing, two seconds more earn 30.
    /// </summary>
    [Theory]
    [InlineData(-2, 0)]
    [InlineData(2, EnergyFromFirstAdClip)]
    public void AnAdClipWithoutARewardEventIsRewardedIfItWasShownLongEnough(int secondsLongerThanNeeded, int earnedEnergy)
    {
        RestartWithDefaultMediation();
        Game.RunFor(SecondsToLoadOneAd);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        _adNetwork.RaiseAdEvent(AdEventType.Displayed);
        Game.ShiftClock(Game.GameRoot.GameConfig.RewardedAdTime + secondsLongerThanNeeded);
        _adNetwork.RaiseAdEvent(AdEventType.Hidden);
        WaitUntilIdle();
        Assert.Equal(EnergyAtStart + earnedEnergy, User.Energy);
    }

    /// <summary>
    /// The tap itself causes ShowRequest. Each raised event then adds one stage in the same order:
    /// Displayed becomes ShowResponse, Clicked becomes AdClick, and so on.
    /// </summary>
    [Fact]
    public void EachStageOfAnAdClipAfterTheRequestIsReportedWithTheSameReason()
    {
        var stages = RestartAndRecordAdStatusChanges();
        PlayAdClip(AdEventType.Displayed, AdEventType.Clicked, AdEventType.RevenuePaid, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(
            ["ShowRequest", "ShowResponse", "AdClick", "RevenuePaid", "ReceiveReward", "AdHidden"],
            GetAdStagesExceptLoading(stages)
        );
        // Only the requests to load and to show the ad have no reason.
        Assert.Single(stages.Where(report => report.ShowReason != "").Select(report => report.ShowReason).Distinct());
    }

    [Fact]
    public void AnAdClipThatCannotBeShownIsReportedAsFailed()
    {
        var stages = RestartAndRecordAdStatusChanges();
        var failures = new RecordedBusEvents<AnalyticsEvents.RewardedAdFailedToShow>();
        PlayAdClip(AdEventType.DisplayFailed);
        Assert.Equal(["ShowRequest", "ShowResponse"], GetAdStagesExceptLoading(stages));
        // A clip that fails is reported at the same stage as one that is displayed, so only the
        // status tells them apart.
        Assert.Equal("fail", stages.Last(report => report.AdStage == AdStage.ShowResponse).Status);
        Assert.Single(failures);
    }

    /// <summary>
    /// The first clip gives 30, the failed one nothing and the third 25, which makes 155. A reward
    /// left over from the failed clip would raise the sum.
    /// </summary>
    [Fact]
    public void TheRewardOfAFailedAdClipIsNotGrantedWithTheNextClip()
    {
        RestartAndRecordAdStatusChanges();
        PlayAdClip(AdEventType.Displayed, AdEventType.RewardReceived, AdEventType.Hidden);
        PlayAdClip(AdEventType.DisplayFailed);
        PlayAdClip(AdEventType.Displayed, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip + EnergyFromSecondAdClip, User.Energy);
    }

    /// <summary>
    /// The recorder is created after the first ad is loaded, so its list begins with whatever the
    /// test does next.
    /// </summary>
    private RecordedBusEvents<AnalyticsEvents.AdStatusChanged> RestartAndRecordAdStatusChanges()
    {
        RestartWithDefaultMediation();
        Game.RunFor(SecondsToLoadOneAd);
        return new();
    }

    private void PlayAdClip(params AdEventType[] adEvents)
    {
        // The energy popup can still be open from the clip before, and then the panel must not be
        // tapped again.
        if (Game.PopupName != nameof(EnergyPopup))
            Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        foreach (var adEvent in adEvents)
            _adNetwork.RaiseAdEvent(adEvent, revenue: 0.02);
        WaitUntilIdle();
    }

    /// <summary>Leaves out the loading of the next ad.</summary>
    private static IEnumerable<string> GetAdStagesExceptLoading(IEnumerable<AnalyticsEvents.AdStatusChanged> statusChanges) =>
        statusChanges.Select(report => $"{report.AdStage}").Where(stage => !stage.StartsWith("Load"));

    /// <summary>The network leaves out the loading time and the error code.</summary>
    [Theory]
    [InlineData("max", "-1", "Unspecified")]
    // AdMob reports an unknown error with the same code as no error.
    [InlineData("AdMob", "0", "0")]
    public void AShownOrFailedAdClipWithoutDetailsIsReportedWithTheDefaultsOfItsMediation(
        string mediation,
        string defaultLoadSeconds,
        string defaultErrorCode
    )
    {
        RestartWithMediation(mediation);
        Game.RunFor(SecondsToConnectAndLoadAds);
        Tap("EnergyPanel");
        var stages = new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>();

        var reportOfShownClip = ShowClipAndGetReport(AdEventType.Hidden);
        Assert.Equal("AdHidden", $"{reportOfShownClip.AdStage}");
        Assert.Equal(defaultLoadSeconds, $"{reportOfShownClip.LoadSeconds}");
        const string NoError = "0";
        Assert.Equal(NoError, $"{reportOfShownClip.ErrorCode}");

        var reportOfFailedClip = ShowClipAndGetReport(AdEventType.DisplayFailed);
        Assert.Equal("ShowResponse", $"{reportOfFailedClip.AdStage}");
        Assert.Equal(defaultLoadSeconds, $"{reportOfFailedClip.LoadSeconds}");
        Assert.Equal(defaultErrorCode, $"{reportOfFailedClip.ErrorCode}");

        AnalyticsEvents.AdStatusChanged ShowClipAndGetReport(AdEventType adEvent)
        {
            Game.Tap("AdRefillButton");
            // Cleared after the tap to drop the show request, so that the first report found below
            // is the answer to the raised event. The filter by format skips reports about
            // interstitials.
            stages.Clear();
            _adNetwork.RaiseAdEventWithoutDetails(adEvent);
            WaitUntilIdle();
            return stages.First(report => report.AdFormat == AdFormat.rewarded);
        }
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AnAdClipDoesNotCountTowardsTheCapOfInterstitials(string mediation)
    {
        RestartWithMediation(mediation);
        // Joined to the text 0,0,0,-1,0, because the cheat takes the rules as one string.
        var rulesWithoutWaitingTimes = string.Join(',', CreateInterstitialConfigValues());
        AdCheats.SetInterstitialRules(rulesWithoutWaitingTimes, sessionCap: 1);
        Game.RunFor(SecondsToConnectAndLoadAds);

        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        WatchAd(AdEventType.RewardReceived);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // The cap is 1, so an interstitial is still allowed here only if the clip was not counted.
        Assert.True(CanShowInterstitial());

        AdController.Instance!.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.Board);
        Game.RunFor(1);
        WatchAd();
        // The next interstitial is loaded, so only the cap can keep the game from showing it.
        Game.RunFor(SecondsToConnectAndLoadAds);
        Assert.False(CanShowInterstitial());

        static bool CanShowInterstitial() =>
            AdController.Instance!.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: false);

        void WatchAd(params AdEventType[] eventsWhileShown)
        {
            // The cast gives the collection expression a type, which foreach needs. Displayed
            // comes first and Hidden last, with the given events in between.
            foreach (var adEvent in (AdEventType[])[AdEventType.Displayed, .. eventsWhileShown, AdEventType.Hidden])
                _adNetwork.RaiseAdEvent(adEvent);
            WaitUntilIdle();
        }
    }

    private const string FailingAdUnit = "failing",
        CheapAdUnit = "cheap",
        BestPaidAdUnit = DefaultRewardedAdUnitId;

    private const double HighestRevenue = 0.05;

    /// <summary>Only the waterfall, and not the network, retries the failing unit.</summary>
    private void RestartWithAdWaterfall()
    {
        string[] units = [FailingAdUnit, CheapAdUnit, BestPaidAdUnit];
        RestartWithConfig(
            RemoteFeatures.AdWaterfalls.Key,
            new WaterfallConfig
            {
                WaterfallEnabled = true,
                MaxCachedAdCountRewarded = 3,
                AndroidRewardedAdUnits =
                [
                    .. units.Select(unit => new AdUnitConfig
                    {
                        Enabled = true,
                        AdUnitId = unit,
                        MaxLoadFailCountPerSession = 3,
                        DisableAutoRetry = unit == FailingAdUnit,
                    }),
                ],
            }
        );
        // Null makes each load of the first unit fail. The other two units load, and their
        // revenues decide which ad is shown.
        _adNetwork.RevenueByAdUnit[FailingAdUnit] = null;
        _adNetwork.RevenueByAdUnit[CheapAdUnit] = 0.01;
        _adNetwork.RevenueByAdUnit[BestPaidAdUnit] = HighestRevenue;
        Game.RunFor(SecondsToConnectAndLoadAds);
    }

    /// <summary>
    /// An empty object names no mediation, so the game keeps its default.
    /// </summary>
    private void RestartWithDefaultMediation() => RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });

    private void RestartWithMediation(string mediation) =>
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });

    /// <summary>The remote configuration contains only this feature.</summary>
    private void RestartWithConfig(string feature, object value)
    {
        // The game is closed before the factory and the configuration are replaced, and started
        // only afterwards, so that it reads both from the beginning.
        Game.Close();
        PlatformServices.Current.AdNetworkFactory = _adNetwork.GetAdNetworkOrThrow;
        // The answer has the shape {"features": {"<feature>": {"Rules": [{"Force": <value>}]}}},
        // so the value comes from a single rule.
        var rules = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = JToken.FromObject(value) }) };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [feature] = rules } }.ToString())
        );
        Game.Start();
        WaitUntilIdle();
    }
}

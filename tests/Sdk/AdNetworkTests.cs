using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>
/// Ads of a platform's network: loading, showing and reporting them. The mediation "max" is the default; with "AdMob" the game loads each ad
/// itself.
/// </summary>
public class AdNetworkTests : ScreenTestBase
{
    private const string DefaultRewardedAdUnitId = "c2097ea4486bd135",
        DefaultInterstitialAdUnitId = "5be0c41d93fa7712";

    private const int EnergyAtStart = 100,
        EnergyFromFirstAdClip = 30,
        EnergyFromSecondAdClip = 25;

    /// <summary>Long enough to connect to the network and to load an ad.</summary>
    private const int SecondsToLoadAds = 20;

    private readonly TestAdNetwork _adNetwork = new();

    [Fact]
    public void TheWaterfallRetriesAFailingUnitAfterLongerAndLongerWaits()
    {
        string[] units = ["failing", "cheap", DefaultRewardedAdUnitId];
        RestartWithWaterfall(units);
        var loadTimes = _adNetwork.LoadRequests.Where(load => load.Unit == "failing").Select(load => load.Time).ToList();
        var waits = loadTimes.Zip(loadTimes.Skip(1), (before, after) => Math.Round(after - before));
        Assert.Equal([2, 4], waits);
        Assert.Equal(["failing"], _adNetwork.AdUnitsWithoutRetries);
    }

    [Fact]
    public void TheWaterfallShowsAndReportsTheAdWithTheHighestRevenue()
    {
        string[] units = ["failing", "cheap", DefaultRewardedAdUnitId];
        RestartWithWaterfall(units);
        Tap("EnergyPanel");
        var reports = new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>();
        Game.Tap("AdRefillButton");
        var shownAd = _adNetwork.ShownAds.Single();
        Assert.Equal(DefaultRewardedAdUnitId, shownAd.AdUnitId);

        // The game's own report names the network and the revenue.
        var report = reports.Single(report => report.AdStage == WaterfallAdController.AdStage.ShowRequest);
        Assert.Equal("test", report.AdNetwork);
        Assert.Equal(0.05, report.Revenue, precision: 4);
        Assert.Equal("", report.Reason);

        // The network gets the name of the waterfall and the kind of the ad.
        var customData = JObject.Parse(shownAd.CustomData);
        Assert.NotNull(customData["waterfall_name"]);
        Assert.Equal("rewarded", $"{customData["imp_trigger"]}");
        // The order of the fields matters to the receiver.
        Assert.Equal("level", ((JProperty)customData.Property("trigger")!.Previous!).Name);
    }

    [Fact]
    public void WithoutAWaterfallOnlyTheDefaultUnitIsLoaded() =>
        Assert.Equal([DefaultRewardedAdUnitId], GetUnitsRequestedFromSilentNetwork(isWaterfallEnabled: false));

    [Fact]
    public void TheWaterfallDoesNotWaitForAUnitThatDoesNotAnswer() =>
        Assert.Equal(["first", "second", DefaultRewardedAdUnitId], GetUnitsRequestedFromSilentNetwork());

    [Fact]
    public void TheWaterfallLoadsOnlyAsManyAdsAsItMayCache() =>
        Assert.Equal(["first", "second"], GetUnitsRequestedFromSilentNetwork(maxCachedAds: 2));

    [Fact]
    public void InBackToBackModeTheWaterfallWaitsForTheResponseOfEachUnit() =>
        Assert.Equal(["first"], GetUnitsRequestedFromSilentNetwork(isBackToBack: true));

    /// <summary>
    /// Starts the game with a waterfall of two units that never answer. Returns the units that the game has tried to load after some seconds.
    /// </summary>
    private IEnumerable<string> GetUnitsRequestedFromSilentNetwork(
        bool isWaterfallEnabled = true,
        bool isBackToBack = false,
        int maxCachedAds = 3
    )
    {
        const double NeverAnswers = double.NaN;
        (_adNetwork.RevenueByAdUnit["first"], _adNetwork.RevenueByAdUnit["second"]) = (NeverAnswers, NeverAnswers);
        RestartWithConfig(
            RemoteFeatures.AdWaterfalls.Key,
            new WaterfallConfig
            {
                WaterfallEnabled = isWaterfallEnabled,
                BackToBackAdRequest = isBackToBack,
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

    [Fact]
    public void TheWaterfallWaitsBetweenTwoRequests()
    {
        AdUnitConfig[] units = [new() { Enabled = true, AdUnitId = "first" }, new() { Enabled = true, AdUnitId = "second" }];
        var config = new WaterfallConfig
        {
            WaterfallEnabled = true,
            MaxCachedAdCountRewarded = 2,
            AndroidRewardedAdUnits = [.. units],
        };
        var waterfall = new AdWaterfall(AdKind.Rewarded, config, "first");
        Assert.Equal("first", waterfall.StartLoadingNextUnit()?.UnitId);
        Assert.Null(waterfall.StartLoadingNextUnit());
        Device.AdvanceVirtualTime(config.RequestDelay);
        Assert.Equal("second", waterfall.StartLoadingNextUnit()?.UnitId);
    }

    [Fact]
    public void AnAdUnitRetriesLoadingOnlyIfTheDeviceWasOffline()
    {
        var unit = new AdUnit("first", "first", 1);
        Device.IsOnline = false;
        FailToLoad();
        Assert.True(unit.CanRetryLoading);

        Device.IsOnline = true;
        FailToLoad();
        Assert.False(unit.CanRetryLoading);

        void FailToLoad() => unit.UpdateStatus(new(AdEventType.LoadFailed, AdKind.Rewarded, "first"), 0);
    }

    [Fact]
    public void AnExpiredAdIsLoadedAgainAfterAnHour()
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        // The loaded ad expires: the network no longer has an ad for this unit.
        _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId] = null;
        const int OneHour = 3600;
        Game.ShiftClock(OneHour - 100);
        Game.RunFor(1);
        Assert.Equal(1, CountRequests());
        Game.ShiftClock(100 + 100);
        Game.RunFor(1);
        Assert.Equal(2, CountRequests());

        int CountRequests() => _adNetwork.LoadRequests.Count(load => load.Unit == DefaultRewardedAdUnitId);
    }

    [Fact]
    public void AnAdNetworkThatFailsToConnectIsConnectedAgainWithTheNextAdClip()
    {
        _adNetwork.RemainingExceptionCount = 1;
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(3);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.Empty(_adNetwork.ShownAds);
        Game.RunFor(8);
        Game.Tap("AdRefillButton");
        Assert.Single(_adNetwork.ShownAds);
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AnExceptionWhileLoadingOrShowingAnAdDoesNotBlockTheNextAdClip(string mediation)
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.ExpectedErrorText = "no network";
        // The first two attempts to load an ad fail.
        _adNetwork.RemainingExceptionCount = 2;
        Game.RunFor(25);
        Tap("EnergyPanel");
        // The next attempt to show one fails.
        _adNetwork.RemainingExceptionCount = 1;
        Game.Tap("AdRefillButton");
        Assert.Empty(_adNetwork.ShownAds);
        Assert.False(Game.Master.IsAdOpen);
        Game.RunFor(8);
        Game.Tap("AdRefillButton");
        Assert.Single(_adNetwork.ShownAds);
    }

    /// <summary>The network throws from the start of the game on, and the game remains playable.</summary>
    [Theory]
    [InlineData("max", nameof(TestAdNetwork.Create))]
    [InlineData("max", nameof(IAdNetwork.MustLoadAdsBeforeShowing))]
    [InlineData("AdMob", nameof(IAdNetwork.MustLoadAdsBeforeShowing))]
    [InlineData("max", nameof(IAdNetwork.HasAdsOfKind))]
    public void AnAdNetworkThatThrowsShowsAdClipsAgainAsSoonAsItWorks(string mediation, string throwingMember)
    {
        Game.ExpectedErrorText = "no network";
        _adNetwork.ThrowingMembers = throwingMember;
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        Tap("EnergyPanel");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        _adNetwork.ThrowingMembers = "";
        Game.RunFor(5);
        Tap("EnergyPanel");
        // If the network could not even be created before, the first tap only creates it, and the second one shows the ad clip.
        Game.Tap("AdRefillButton");
        if (_adNetwork.ShownAds.Count == 0)
        {
            Game.RunFor(8);
            Game.Tap("AdRefillButton");
        }
        Assert.Single(_adNetwork.ShownAds);
    }

    [Theory]
    [InlineData("max", 0.02, AdKind.Interstitial)]
    [InlineData("max", 0.01, AdKind.Rewarded)]
    [InlineData("AdMob", 0.02, AdKind.Rewarded)]
    public void OnlyTheDefaultMediationReplacesAnAdClipByABetterPaidInterstitial(string mediation, double revenue, AdKind shown)
    {
        const int SecondsAfterAdClip = 90;
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        ConfigClient.AnalyticsSaveData!.OverrideInterstitialConfig(
            new()
            {
                ConfigItemList =
                [
                    new()
                    {
                        // The third value is the time between an ad clip and the next interstitial.
                        Values = [0, 0, SecondsAfterAdClip, -1, 0],
                        RewardedCpmLogicEnabled = true,
                        InterstitialSessionCap = 1,
                    },
                ],
            }
        );
        (_adNetwork.RevenueByAdUnit[DefaultInterstitialAdUnitId], _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId]) = (revenue, 0.01);
        Game.RunFor(20);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        var request = _adNetwork.ShownAds.Single();
        Assert.Equal(shown, request.Kind);
        Assert.Equal("rewarded", $"{JObject.Parse(request.CustomData)["imp_trigger"]}");
        _adNetwork.RaiseEvent(AdEventType.Displayed);
        Game.ShiftClock(Game.Master.GameConfig.RewardedAdTime + 1);
        if (shown == AdKind.Rewarded)
            _adNetwork.RaiseEvent(AdEventType.RewardReceived);
        _adNetwork.RaiseEvent(AdEventType.Hidden);
        WaitUntilIdle();
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip, User.Energy);
        Assert.Equal(1, User.RewardedAdEntity.EnergyRefillAdCount);
        Assert.Equal(shown == AdKind.Interstitial ? 1 : 0, User.DailyInterstitialCount);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // The next interstitial is allowed 90 seconds after an ad clip, and none was counted.
        Assert.False(AdController.Instance!.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
        Game.ShiftClock(SecondsAfterAdClip + 1);
        Game.RunFor(1);
        Assert.True(AdController.Instance.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void AMissingAdClipIsCountedUnlessInterstitialsCanReplaceIt(bool canInterstitialsReplaceClips, int countedClips)
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });
        ConfigClient.AnalyticsSaveData!.OverrideInterstitialConfig(
            new() { ConfigItemList = [new() { Values = [0, 0, 90, -1, 0], RewardedCpmLogicEnabled = canInterstitialsReplaceClips }] }
        );
        (_adNetwork.RevenueByAdUnit[DefaultInterstitialAdUnitId], _adNetwork.RevenueByAdUnit[DefaultRewardedAdUnitId]) = (null, null);
        Game.RunFor(20);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        // The numbers of shown and missing interstitials, and of shown and missing ad clips.
        Assert.Equal($"0,0,0,{countedClips}", Game.Master.BoardEntity.GetSessionSummary().GetAdShowResultsText());
    }

    [Theory]
    [InlineData("max", "")]
    [InlineData("AdMob", "admob")]
    public void AnAdNetworkWithoutANameIsReportedByTheNameOfItsMediation(string mediation, string name)
    {
        _adNetwork.Name = "";
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        var (stages, shown) = (
            new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>(),
            new RecordedBusEvents<AnalyticsEvents.RewardedAdShown>()
        );
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        _adNetwork.RaiseEvent(AdEventType.RevenuePaid);
        Assert.Equal(name, Assert.Single(shown).Ad.AdNetwork);
        Assert.Equal([name], stages.Select(stage => stage.AdNetwork).Distinct());
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AfterBuyingTheRemovalOfAdsOnlyAdClipsAreLoaded(string mediation)
    {
        User.NoAds = true;
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        Assert.Equal([AdKind.Rewarded], _adNetwork.LoadRequests.Select(load => load.Kind).Distinct());
    }

    [Fact]
    public void AFullyWatchedAdClipIsRewardedEvenWithoutAMessageFromTheNetwork()
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        Tap("EnergyPanel");
        Assert.Equal(EnergyAtStart, GetEnergyAfterClip(secondsLongerThanNeeded: -2));
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip, GetEnergyAfterClip(secondsLongerThanNeeded: 2));

        int GetEnergyAfterClip(int secondsLongerThanNeeded)
        {
            Game.Tap("AdRefillButton");
            _adNetwork.RaiseEvent(AdEventType.Displayed);
            Game.ShiftClock(Game.Master.GameConfig.RewardedAdTime + secondsLongerThanNeeded);
            _adNetwork.RaiseEvent(AdEventType.Hidden);
            WaitUntilIdle();
            return User.Energy;
        }
    }

    [Fact]
    public void EachStageOfAnAdClipIsReportedAndAClipThatFailsGivesNoReward()
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        var stages = new RecordedBusEvents<AnalyticsEvents.AdStatusChanged>();
        var failures = new RecordedBusEvents<AnalyticsEvents.RewardedAdFailedToShow>();

        WatchAdClip(AdEventType.Displayed, AdEventType.Clicked, AdEventType.RevenuePaid, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(["ShowRequest", "ShowResponse", "AdClick", "RevenuePaid", "ReceiveReward", "AdHidden"], GetReportedStages());
        // All reports that name a reason for the clip name the same one.
        Assert.Single(stages.Where(report => report.Reason != "").Select(report => report.Reason).Distinct());

        WatchAdClip(AdEventType.DisplayFailed);
        Assert.Equal(["ShowRequest", "ShowResponse"], GetReportedStages());
        Assert.Equal("fail", stages.Last(report => report.AdStage == WaterfallAdController.AdStage.ShowResponse).Status);
        Assert.Single(failures);

        // The next clip grants only its own reward, not also that of the clip that failed.
        WatchAdClip(AdEventType.Displayed, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(EnergyAtStart + EnergyFromFirstAdClip + EnergyFromSecondAdClip, User.Energy);

        void WatchAdClip(params AdEventType[] adEvents)
        {
            stages.Clear();
            if (Game.PopupName != nameof(EnergyPopup))
                Tap("EnergyPanel");
            Game.Tap("AdRefillButton");
            foreach (var adEvent in adEvents)
                _adNetwork.RaiseEvent(adEvent, revenue: 0.02);
            WaitUntilIdle();
        }

        // Leaves out the stages of the next ad, which is loaded at the same time.
        IEnumerable<string> GetReportedStages() => stages.Select(report => $"{report.AdStage}").Where(stage => !stage.StartsWith("Load"));
    }

    [Theory]
    [InlineData("max", "-1", "Unspecified")]
    [InlineData("AdMob", "0", "0")]
    public void AnAdClipWithoutDetailsIsReportedWithTheDefaultsOfItsMediation(
        string mediation,
        string defaultLoadSeconds,
        string defaultErrorCode
    )
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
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
            stages.Clear();
            _adNetwork.RaiseEventWithoutDetails(adEvent);
            WaitUntilIdle();
            return stages.First(report => report.AdFormat == WaterfallAdController.AdFormat.rewarded);
        }
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AnAdClipDoesNotCountTowardsTheCapOfInterstitials(string mediation)
    {
        RestartWithConfig(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        AdCheats.SetInterstitialRules("0,0,0,-1,0", sessionCap: 1);
        Game.RunFor(20);

        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        WatchAd(AdEventType.RewardReceived);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        WaitBetweenAds();
        Assert.True(CanShowInterstitial());

        AdController.Instance!.TryShowInterstitial(AnalyticsEvents.ReportReasonPrefix.Board);
        Game.RunFor(1);
        WatchAd();
        WaitBetweenAds();
        Assert.False(CanShowInterstitial());

        // Longer than the required time between two ads.
        void WaitBetweenAds() => Game.ShiftClock(200);

        static bool CanShowInterstitial() => AdController.Instance!.CanShowInterstitial(isOnHomeScreen: false, printLogs: false);

        void WatchAd(params AdEventType[] eventsWhileShown)
        {
            foreach (var adEvent in (AdEventType[])[AdEventType.Displayed, .. eventsWhileShown, AdEventType.Hidden])
                _adNetwork.RaiseEvent(adEvent);
            WaitUntilIdle();
        }
    }

    /// <summary>Loads ads of three units: the first always fails, and the last earns most.</summary>
    private void RestartWithWaterfall(string[] units)
    {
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
                        DisableAutoRetry = unit == units[0],
                    }),
                ],
            }
        );
        _adNetwork.RevenueByAdUnit[units[0]] = null;
        _adNetwork.RevenueByAdUnit[units[1]] = 0.01;
        _adNetwork.RevenueByAdUnit[units[2]] = 0.05;
        Game.RunFor(SecondsToLoadAds);
    }

    /// <summary>Restarts the game with the ad network and a remote configuration that contains only this feature.</summary>
    private void RestartWithConfig(string feature, object value)
    {
        Game.Close();
        AdController.PlatformAdNetworkFactory = _adNetwork.Create;
        var rules = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = JToken.FromObject(value) }) };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [feature] = rules } }.ToString())
        );
        Game.Start();
        WaitUntilIdle();
    }
}

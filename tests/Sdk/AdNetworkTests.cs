using Newtonsoft.Json.Linq;
using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>How the game gets on with a real network.</summary>
public class AdNetworkTests : ScreenTest
{
    private readonly TestNetwork _network = new();

    [Fact]
    public void TheWaterfallTriesAFailingUnitLessAndLessOftenAndShowsTheDearestAd()
    {
        var units = new[] { "failing", "cheap", "c2097ea4486bd135" };
        Restart(
            RemoteFeatures.Waterfall.Key,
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
        _network.Revenue[units[0]] = null;
        _network.Revenue[units[1]] = 0.01;
        _network.Revenue[units[2]] = 0.05;
        Game.RunFor(20);

        var tries = _network.Loads.Where(load => load.Unit == units[0]).Select(load => load.Time).ToList();
        Assert.Equal([units[0]], _network.WithoutRetries);
        Assert.Equal([2, 4], tries.Zip(tries.Skip(1), (before, after) => Math.Round(after - before)));
        Tap("EnergyPanel");
        var reports = new Heard<ReportEvents.AdStatus>();
        Game.Tap("AdRefillButton");
        var shown = _network.Shown.Single();
        Assert.Equal(units[2], shown.Unit);
        var request = reports.Single(report => report.AdStage == WaterfallAdController.AdStage.ShowRequest);
        Assert.Equal(("test", 0.05, ""), (request.AdNetwork, Math.Round(request.Revenue, 4), request.Trigger));
        var told = JObject.Parse(shown.CustomData);
        Assert.NotNull(told["waterfall_name"]);
        Assert.Equal(("rewarded", "level"), ($"{told["imp_trigger"]}", ((JProperty)told.Property("trigger")!.Previous!).Name));
    }

    [Theory]
    [InlineData(false, false, 3, "c2097ea4486bd135")]
    [InlineData(true, false, 3, "first second c2097ea4486bd135")]
    [InlineData(true, false, 2, "first second")]
    [InlineData(true, true, 3, "first")]
    public void UnitsThatDoNotAnswerHoldUpTheOthersOnlyBackToBack(bool isOn, bool isBackToBack, int room, string asked)
    {
        (_network.Revenue["first"], _network.Revenue["second"]) = (double.NaN, double.NaN);
        Restart(
            RemoteFeatures.Waterfall.Key,
            new WaterfallConfig
            {
                WaterfallEnabled = isOn,
                BackToBackAdRequest = isBackToBack,
                MaxCachedAdCountRewarded = room,
                AndroidRewardedAdUnits =
                [
                    new() { Enabled = true, AdUnitId = "first" },
                    new() { AdUnitId = "switched off" },
                    new() { Enabled = true, AdUnitId = "second" },
                ],
            }
        );
        Game.RunFor(8);
        Assert.Equal(asked, string.Join(' ', _network.Loads.Select(load => load.Unit)));
    }

    [Fact]
    public void TwoUnitsAreNeverAskedInOneBreath()
    {
        AdUnitConfig[] units = [new() { Enabled = true, AdUnitId = "first" }, new() { Enabled = true, AdUnitId = "second" }];
        var config = new WaterfallConfig
        {
            WaterfallEnabled = true,
            MaxCachedAdCountRewarded = 2,
            AndroidRewardedAdUnits = [.. units],
        };
        var waterfall = new AdWaterfall(AdKind.Rewarded, config, "first");
        Assert.Equal(("first", null), (waterfall.StartLoadingNextUnit()?.Id, waterfall.StartLoadingNextUnit()?.Id));
        Device.AdvanceVirtualTime(config.RequestDelay);
        Assert.Equal("second", waterfall.StartLoadingNextUnit()?.Id);
    }

    [Fact]
    public void ALineThatIsCutIsNotTheUnitsFault()
    {
        var unit = new AdUnit("first", "first", 1);
        foreach (var isOnline in new[] { false, true })
        {
            Device.IsOnline = isOnline;
            unit.UpdateStatus(new(AdEventType.LoadFailed, AdKind.Rewarded, "first"), 0);
            Assert.Equal(!isOnline, unit.CanRetryLoading);
        }
    }

    [Fact]
    public void AnAdThatTheNetworkHasDroppedIsReplacedAfterAnHour()
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        _network.Revenue["c2097ea4486bd135"] = null;
        Game.ShiftClock(3500);
        Game.RunFor(1);
        Assert.Equal(1, Requests());
        Game.ShiftClock(200);
        Game.RunFor(1);
        Assert.Equal(2, Requests());

        int Requests() => _network.Loads.Count(load => load.Unit == "c2097ea4486bd135");
    }

    [Fact]
    public void ANetworkThatBreaksDownAtTheStartIsAskedAgainWithTheNextClip()
    {
        _network.Breakdowns = 1;
        Restart(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(3);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.Empty(_network.Shown);
        Game.RunFor(8);
        Game.Tap("AdRefillButton");
        Assert.Single(_network.Shown);
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void ANetworkThatBreaksDownAsItLoadsOrShowsCostsNoLaterClip(string mediation)
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.ExpectedErrorText = "no network";
        _network.Breakdowns = 2;
        Game.RunFor(25);
        Tap("EnergyPanel");
        _network.Breakdowns = 1;
        Game.Tap("AdRefillButton");
        Assert.Equal((0, false), (_network.Shown.Count, Game.Master.IsAdOpen));
        Game.RunFor(8);
        Game.Tap("AdRefillButton");
        Assert.Single(_network.Shown);
    }

    /// <summary>From the start of the game on, which has to go on all the same.</summary>
    [Theory]
    [InlineData("max", nameof(TestNetwork.Make))]
    [InlineData("max", nameof(IAdNetwork.NeedsLoading))]
    [InlineData("AdMob", nameof(IAdNetwork.NeedsLoading))]
    [InlineData("max", nameof(IAdNetwork.HasAdsOfKind))]
    public void ANetworkThatCannotBeAskedShowsItsClipsOnceItIsMended(string mediation, string broken)
    {
        Game.ExpectedErrorText = "no network";
        _network.Broken = broken;
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        Tap("EnergyPanel");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        Settle();
        _network.Broken = "";
        Game.RunFor(5);
        Tap("EnergyPanel");
        // One that could not even be connected is asked again with this tap.
        Game.Tap("AdRefillButton");
        if (_network.Shown.Count == 0)
        {
            Game.RunFor(8);
            Game.Tap("AdRefillButton");
        }
        Assert.Single(_network.Shown);
    }

    [Theory]
    [InlineData("max", 0.02, AdKind.Interstitial)]
    [InlineData("max", 0.01, AdKind.Rewarded)]
    [InlineData("AdMob", 0.02, AdKind.Rewarded)]
    public void OnlyTheUsualBackEndLetsABetterPaidInterstitialStandInForAClip(string mediation, double revenue, AdKind shown)
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        ConfigClient.AnalyticsEntity!.OverrideInterstitialConfig(
            new()
            {
                ConfigItemList =
                [
                    new()
                    {
                        Values = [0, 0, 90, -1, 0],
                        RewardedCpmLogicEnabled = true,
                        InterstitialSessionCap = 1,
                    },
                ],
            }
        );
        (_network.Revenue["5be0c41d93fa7712"], _network.Revenue["c2097ea4486bd135"]) = (revenue, 0.01);
        Game.RunFor(20);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.Equal((shown, "rewarded"), (_network.Shown.Single().Kind, $"{JObject.Parse(_network.Shown[0].CustomData)["imp_trigger"]}"));
        _network.Tell(AdEventType.Displayed);
        Game.ShiftClock(Game.Master.GameConfig.RewardedAdTime + 1);
        if (shown == AdKind.Rewarded)
            _network.Tell(AdEventType.RewardReceived);
        _network.Tell(AdEventType.Hidden);
        Settle();
        Assert.Equal((130, 1), (User.Energy, User.RewardedAdEntity.EnergyRefillAdCount));
        Assert.Equal(shown == AdKind.Interstitial ? 1 : 0, User.DailyInterstitialCount);
        Game.PressKey(Key.Escape);
        Settle();
        Assert.False(AdController.Instance!.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
        Game.ShiftClock(91);
        Game.RunFor(1);
        Assert.True(AdController.Instance.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
    }

    /// <summary>Where clips are compared with interstitials, there are none without them.</summary>
    [Theory]
    [InlineData(false, "0,0,0,1")]
    [InlineData(true, "0,0,0,0")]
    public void AWishForAClipIsCountedWhereThereCouldBeOne(bool isCompared, string counted)
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { });
        ConfigClient.AnalyticsEntity!.OverrideInterstitialConfig(
            new() { ConfigItemList = [new() { Values = [0, 0, 90, -1, 0], RewardedCpmLogicEnabled = isCompared }] }
        );
        (_network.Revenue["5be0c41d93fa7712"], _network.Revenue["c2097ea4486bd135"]) = (null, null);
        Game.RunFor(20);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        Assert.Equal(counted, Game.Master.BoardEntity.GetSessionSummary().GetAdShowResultString());
    }

    [Theory]
    [InlineData("max", "")]
    [InlineData("AdMob", "admob")]
    public void ANetworkWithoutANameIsReportedByItsBackEnds(string mediation, string name)
    {
        _network.Name = "";
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        var (stations, shown) = (new Heard<ReportEvents.AdStatus>(), new Heard<ReportEvents.RewardedShown>());
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        _network.Tell(AdEventType.RevenuePaid);
        Assert.Equal(name, Assert.Single(shown).Ad.AdNetwork);
        Assert.Equal([name], stations.Select(station => station.AdNetwork).Distinct());
    }

    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void WhoHasBoughtTheEndOfAdsLoadsOnlyClips(string mediation)
    {
        User.NoAds = true;
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        Assert.Equal([AdKind.Rewarded], _network.Loads.Select(load => load.Kind).Distinct());
    }

    [Fact]
    public void WhoHasWatchedLongEnoughIsPaidThoughTheNetworkForgetsToSaySo()
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        Tap("EnergyPanel");
        Assert.Equal([100, 130], [EnergyAfter(-2), EnergyAfter(2)]);

        int EnergyAfter(int spareSeconds)
        {
            Game.Tap("AdRefillButton");
            _network.Tell(AdEventType.Displayed);
            Game.ShiftClock(Game.Master.GameConfig.RewardedAdTime + spareSeconds);
            _network.Tell(AdEventType.Hidden);
            Settle();
            return User.Energy;
        }
    }

    [Fact]
    public void EachStationOfAClipIsReportedWithWhatItWasWatchedFor()
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { });
        Game.RunFor(8);
        var (stations, failures) = (new Heard<ReportEvents.AdStatus>(), new Heard<ReportEvents.RewardedFailedToShow>());
        Assert.Equal(
            "ShowRequest ShowResponse AdClick RevenuePaid ReceiveReward AdHidden",
            Watch(AdEventType.Displayed, AdEventType.Clicked, AdEventType.RevenuePaid, AdEventType.RewardReceived, AdEventType.Hidden)
        );
        Assert.Single(stations.Where(report => report.Trigger != "").Select(report => report.Trigger).Distinct());
        Assert.Equal("ShowRequest ShowResponse", Watch(AdEventType.DisplayFailed));
        Assert.Equal(
            ("fail", 1),
            (stations.Last(report => report.AdStage == WaterfallAdController.AdStage.ShowResponse).Status, failures.Count)
        );
        // The next clip pays for itself, and not also for the one that failed.
        Watch(AdEventType.Displayed, AdEventType.RewardReceived, AdEventType.Hidden);
        Assert.Equal(155, User.Energy);

        string Watch(params AdEventType[] moments)
        {
            stations.Clear();
            if (Game.PopupName != nameof(EnergyPopup))
                Tap("EnergyPanel");
            Game.Tap("AdRefillButton");
            foreach (var moment in moments)
                _network.Tell(moment, 0.02);
            Settle();
            return string.Join(' ', stations.Select(report => $"{report.AdStage}").Where(stage => !stage.StartsWith("Load")));
        }
    }

    [Theory]
    [InlineData("max", "AdHidden -1 0", "ShowResponse -1 Unspecified")]
    [InlineData("AdMob", "AdHidden 0 0", "ShowResponse 0 0")]
    public void AClipThatEndsWithoutAWordAboutItIsReportedAsItsBackEndDoes(string mediation, string hidden, string failed)
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        Game.RunFor(20);
        Tap("EnergyPanel");
        var stations = new Heard<ReportEvents.AdStatus>();
        Assert.Equal((hidden, failed), (End(AdEventType.Hidden), End(AdEventType.DisplayFailed)));

        string End(AdEventType moment)
        {
            Game.Tap("AdRefillButton");
            stations.Clear();
            _network.TellOnly(moment);
            Settle();
            var report = stations.First(report => report.AdFormat == WaterfallAdController.AdFormat.rewarded);
            return $"{report.AdStage} {report.LoadDuration} {report.ErrorCode}";
        }
    }

    /// <summary>Otherwise the players who watch most clips would bring the fewest interstitials.</summary>
    [Theory]
    [InlineData("max")]
    [InlineData("AdMob")]
    public void AClipIsNoInterstitialOfTheSession(string mediation)
    {
        Restart(RemoteFeatures.MainSwitches.Key, new { Mediation = mediation });
        AdCheats.SetInterstitialRules("0,0,0,-1,0", sessionCap: 1);
        Game.RunFor(20);
        Tap("EnergyPanel");
        Game.Tap("AdRefillButton");
        See(AdEventType.RewardReceived);
        Game.PressKey(Key.Escape);
        Settle();
        Game.ShiftClock(200);
        Assert.True(AdController.Instance!.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
        AdController.Instance.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunFor(1);
        See();
        Game.ShiftClock(200);
        Assert.False(AdController.Instance.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));

        void See(params AdEventType[] between)
        {
            foreach (var moment in (AdEventType[])[AdEventType.Displayed, .. between, AdEventType.Hidden])
                _network.Tell(moment);
            Settle();
        }
    }

    /// <summary>Starts anew with a network, under a service that sends but this.</summary>
    private void Restart(string feature, object value)
    {
        Game.Close();
        AdController.PlatformAdsFactory = _network.Make;
        var rules = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = JToken.FromObject(value) }) };
        Http.AddLocalServer(LocalConfigService.Url, _ =>
            new(200, new JObject { ["features"] = new JObject { [feature] = rules } }.ToString())
        );
        Game.Start();
        Settle();
    }
}

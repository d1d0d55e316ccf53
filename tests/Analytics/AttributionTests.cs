using Tests.SdkTests;

namespace Tests.AnalyticsTests;

/// <summary>The reports to the attribution service, which knows the advertisement that brought the player.</summary>
public sealed class AttributionTests : IDisposable
{
    private const int SecondsPerDay = 24 * 3600;

    private readonly HeadlessGame _game = new();

    public AttributionTests()
    {
        _game.StartReportJournal();
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachTenDollarsOfPurchasesAreReportedOnce()
    {
        Buy(cents: 950);
        Assert.Empty(GetSentReports("purchase_"));
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
        // With these purchases, the sum is $31.
        Buy(cents: 2150);
        Buy(cents: 10);
        Assert.Equal(["purchase_10", "purchase_20", "purchase_30"], GetSentReports("purchase_"));
    }

    [Fact]
    public void APlayersReturnIsReportedOnceOnEachDayOfTheFirstWeekAndOnDays14And30()
    {
        // The player returns on the days 1, 1, 2, 10, 14, 14 and 30.
        foreach (int daysLater in new[] { 1, 0, 1, 8, 4, 0, 16 })
            _game.Restart(daysLater * SecondsPerDay + 60);
        Assert.Equal(["retention_day_1", "retention_day_2", "retention_day_14", "retention_day_30"], GetSentReports("retention_"));
        Assert.Equal(["returning_day_2"], GetSentReports("returning_"));
    }

    [Theory]
    [InlineData(15, 1.9, new[] { "level_completed_15_1day", "level_completed_15" })]
    [InlineData(15, 3.9, new[] { "level_completed_15_3days", "level_completed_15" })]
    [InlineData(15, 4.1, new[] { "level_completed_15" })]
    [InlineData(110, 90, new[] { "level_completed_110" })]
    [InlineData(111, 90, new string[0])]
    [InlineData(500, 90, new[] { "level_completed_500" })]
    [InlineData(510, 90, new string[0])]
    public void ALevelIsReportedAndAgainIfItWasReachedWithinThreeDays(int level, double days, string[] reports)
    {
        _game.ShiftClock(days * SecondsPerDay);
        _game.User.Level = level;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
        Assert.Equal(reports, GetSentReports("level_completed_"));
        Assert.Equal($"{level}", Assert.Single(_game.Journal!.Entries, entry => entry.Name == "af_level_achieved")["af_level"]);
    }

    [Fact]
    public void TheResponseOfTheAttributionServiceIsReportedOnceAndSaved()
    {
        Assert.Equal("Organic", _game.Master.BoardEntity.AttributionEntity?.media_source);
        Assert.Equal("Organic", $"{UserAttributes.GetAttribute("media_source")}");
        _game.RunFor(1);
        _game.Restart();
        var report = Assert.Single(_game.Journal!.Entries, entry => entry.Name == "af_conversion_data");
        Assert.Contains(report.Values, value => value is { Key: "is_success", RawValue: "1" });
    }

    /// <summary>The game does not ask the service again, although the saved attributes of the rules are lost.</summary>
    [Fact]
    public void FeatureRulesUseTheSavedMediaSource()
    {
        _game.Master.BoardEntity.AttributionEntity!.media_source = "billboard";
        _game.User.SaveBoard();
        _game.RunFor(1);
        _game.Close();
        Store.Delete("vesk_attributes");
        _game.Start();
        Assert.Equal("billboard", $"{UserAttributes.GetAttribute("media_source")}");
    }

    [Fact]
    public void AfterACrashTheReasonOfAPurchaseIsFoundByItsTransaction()
    {
        PurchaseReasonStore.SaveReason("tx", "gems_1", "board", level: 5);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal("board", PurchaseReasonStore.FindReason("tx", "gems_1")!.trigger);
        Assert.Equal(5, PurchaseReasonStore.FindReason("tx", "")!.level);
    }

    [Fact]
    public void AfterACrashAnUnknownTransactionIsReportedWithTheLastReasonOfItsProduct()
    {
        PurchaseReasonStore.SaveReason("", "gems_2", "shop", level: 3);
        PurchaseReasonStore.SaveReason("", "gems_2", "click_meta", level: 4);
        PurchaseReasonStore.SaveReason("tx", "gems_1", "board", level: 5);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal("click_meta", PurchaseReasonStore.FindReason("other", "gems_2")?.trigger);
    }

    [Fact]
    public void OnlyTheReasonsOfTheLast200PurchasesAreKept()
    {
        const int MaxReasons = 200;
        for (int product = 0; product <= MaxReasons; product++)
            PurchaseReasonStore.SaveReason("", $"{product}", "board", level: 5);
        Assert.Null(PurchaseReasonStore.FindReason("", "0"));
        Assert.NotNull(PurchaseReasonStore.FindReason("", $"{MaxReasons}"));
    }

    [Fact]
    public void TheReasonOfAPurchaseIsRemovedAfterTwoWeeks()
    {
        PurchaseReasonStore.SaveReason("", "old", "board", level: 5);
        _game.ShiftClock(15 * SecondsPerDay);
        // Old reasons are removed when the next one is saved.
        PurchaseReasonStore.SaveReason("", "new", "board", level: 5);
        Assert.Null(PurchaseReasonStore.FindReason("", "old"));
    }

    [Fact]
    public void EachPurchaseIsReportedWithItsOwnReason()
    {
        foreach (var (reason, level) in new[] { ("board", 5), ("click_meta", 6) })
        {
            _game.User.Level = level;
            SDKController.Instance!.AttributionController.SavePurchaseReason("", "gems_1", reason, new("pickone", $"from_{reason}"));
            Buy(99);
        }
        string[] fields = ["af_content_id", "cents", "trigger", "offer_type", "offer_coating", "af_level"];
        var reports = _game.Journal!.Entries.Where(entry => entry.Name == "af_purchase");
        Assert.Equal(
            ["gems_1 99 board pickone from_board 5", "gems_1 99 click_meta pickone from_click_meta 6"],
            reports.Select(report => string.Join(' ', fields.Select(field => report[field])))
        );
    }

    [Theory]
    [InlineData("triple_treat", "purchase_triple_treat")]
    [InlineData("endless_2", "purchase_endless_2")]
    [InlineData("season_gold_pass", "purchase_season_gold_pass")]
    [InlineData("gems_1", null)]
    public void OnlySomeProductsHaveAReportOfTheirOwn(string product, string? expectedReport)
    {
        Buy(99, product);
        Assert.Equal(expectedReport, GetSentReports("purchase_").SingleOrDefault());
    }

    [Theory]
    [InlineData(true, new[] { "af_purchase", "purchase_triple_treat", "purchase_10" })]
    [InlineData(false, new string[0])]
    public void OnlySuccessfulPurchasesAreReported(bool isSuccess, string[] reports)
    {
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("triple_treat", IsSuccess: isSuccess, GlobalPrice: "1000"));
        Assert.Equal(reports, GetSentReports("af_purchase").Concat(GetSentReports("purchase_")));
    }

    /// <summary>
    /// The limits are in cents, and apply to the revenue of all ads together. Each limit is reported once, even if the game crashes in
    /// between.
    /// </summary>
    [Theory]
    [InlineData(AdKind.Interstitial, 5)]
    [InlineData(AdKind.Rewarded, 0)]
    public void EachLimitThatTheAdRevenueReachesIsReportedOnce(AdKind kind, int expectedSegmentReports)
    {
        _game.ShiftClock(SecondsPerDay / 2);
        ShowAds(kind, 0.1, 0.4);
        var revenueReports = _game.Journal!.Entries.Where(report => report.Name == "af_ad_revenue").ToList();
        Assert.Equal(["0.1", "0.4"], revenueReports.Select(report => report["revenue"]));
        Assert.All(revenueReports, report => Assert.Equal("AppLovin", report["mediation_network"]));
        Assert.Equal(["ad_rev_10", "ad_rev_25", "ad_rev_50"], GetSentReports("ad_rev_"));
        Assert.Equal(expectedSegmentReports, GetSentReports("segment_").Count());

        _game.ShiftClock(SecondsPerDay);
        ShowAds(kind, 0.5);
        Assert.Equal("ad_rev_100", GetSentReports("ad_rev_").Skip(3).Single());
        var limitReports = _game.Journal.Entries.Where(report => report.Name.StartsWith("ad_rev_"));
        Assert.Equal(["1", "1", "1", "0"], limitReports.Select(report => report["is_first_day"]));
    }

    /// <summary>Each ad is also reported without its number.</summary>
    [Theory]
    [InlineData(AdKind.Interstitial)]
    [InlineData(AdKind.Rewarded)]
    public void TheFirstTenAdsOfEachDayAreReportedWithTheirNumber(AdKind kind)
    {
        const int AdsOfFirstDay = 2,
            AdsOfSecondDay = 12;
        string reportName = $"{kind}_shown".ToLowerInvariant();
        _game.ShiftClock(SecondsPerDay / 2);
        ShowAds(kind, new double[AdsOfFirstDay]);
        _game.ShiftClock(SecondsPerDay);
        ShowAds(kind, new double[AdsOfSecondDay]);

        var reportedNumbers = GetSentReports($"{reportName}_").Select(report => int.Parse(report.Split('_')[^1]));
        Assert.Equal([1, 2, .. Enumerable.Range(1, 10)], reportedNumbers);
        Assert.Equal(AdsOfFirstDay + AdsOfSecondDay, _game.Journal!.Entries.Count(report => report.Name == reportName));
    }

    /// <summary>Restarts the game after a crash, and lets the ad network report the revenue of each ad in dollars.</summary>
    private void ShowAds(AdKind kind, params double[] revenues)
    {
        _game.RunFrames(2);
        Store.Flush();
        _game.SimulateCrash();
        var network = new TestAdNetwork();
        AdController.PlatformAdsFactory = () => network;
        _game.Start();
        network.ShowAd(new(kind, "test"));
        foreach (double revenue in revenues)
            network.RaiseEvent(AdEventType.RevenuePaid, revenue);
        _game.RunFor(2);
    }

    [Fact]
    public void EachGoalOfTheFirstDayIsReportedOnceWhenItIsReached()
    {
        var today = ConfigClient.AnalyticsEntity!;
        (Action Change, string[] ExpectedReports)[] steps =
        [
            (() => (_game.User.Level, today.RewardedRevenueUsd) = (7, 29), []),
            (() => today.RewardedRevenueUsd = 30, ["d0_lvl_completed_6_and_rvrev_30"]),
            (() => (today.IntersitialRevenueUsd, today.RewardedRevenueUsd) = (30, 39), []),
            (() => today.RewardedRevenueUsd = 40, ["d0_isrev_30_and_rvrev_40"]),
            (() => (today.IntersitialRevenueUsd, today.RewardedRevenueUsd) = (49, 50), ["d0_rvrev_50"]),
            (() => today.IntersitialRevenueUsd = 50, ["d0_isrev_50"]),
            (() => _game.User.Level = 8, ["d0_level_completed_8"]),
            (() => _game.User.Level = 10, ["d0_isrev_80_rvrev_80_lvl_completed_10"]),
            (() => (today.SessionCount, today.AvgSessionLength) = (3, 60), []),
            (() => today.AvgSessionLength = 75, ["d0_playtime_150_purchase"]),
            (() => (today.SessionCount, today.AvgSessionLength) = (4, 1800), ["d0_playtime_90_and_sessioncount_4"]),
            (() => today.SessionCount = 5, ["d0_sessioncount_5", "d0_playtime_120"]),
        ];
        foreach (var (change, expectedReports) in steps)
        {
            int reportsBefore = GetSentReports("d0_").Count();
            change();
            _game.RunFor(1.1f);
            Assert.Equal(expectedReports.Order(), GetSentReports("d0_").Skip(reportsBefore).Order());
        }
    }

    [Theory]
    [InlineData("qr_tester_rew", "qr_tester_rew")]
    [InlineData("anybody", "Organic")]
    public void ALinkCanSetTheMediaSourceForTestersButNotInTheSave(string link, string source)
    {
        using var game = new HeadlessGame();
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?qr_tester_media=" + link;
        game.Start();
        Assert.Equal(source, $"{UserAttributes.GetAttribute("media_source")}");
        Assert.Equal("Organic", game.Master.BoardEntity.AttributionEntity?.media_source);
    }

    [Fact]
    public void ReportsWaitForTheResponseOfTheServiceAndAreThenSent()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        game.StartReportJournal();
        game.StartFakeServices().AttributionServiceState = ServiceState.Slow;
        GameBoot.StartGame();
        game.RunUntil(() => SDKController.Instance is { IsSdkStarted: true });
        EventBus<ReportEvents.ABTestGroupAssigned>.Raise(new() { TestName = "shelf" });
        Assert.DoesNotContain(game.Journal!.Entries, entry => entry.WasSentToAttributionService);
        game.RunUntil(() => game.AcceptsInput);
        var test = game.Journal.Entries.Single(entry => entry.Name == "ab_test" && entry.WasSentToAttributionService);
        Assert.Equal(("shelf", "1"), (test["name"], test["is_new_user"]));

        game.RunUntil(() => TutorialController.Instance.ActiveStepConfig != null);
        game.RunFrames(160, secondsEach: 1);
        Assert.Single(game.Journal.Entries, entry => entry.Name == "d0_playtime_150_purchase");
    }

    /// <summary>
    /// The player reaches level 5 some hours after the first session. The limits are 18 to 48 hours, and the state of the service does not
    /// matter.
    /// </summary>
    [Theory]
    [InlineData(ServiceState.Well, 0, new[] { 18, 24, 30, 36, 48 })]
    [InlineData(ServiceState.Failing, 0, new[] { 18, 24, 30, 36, 48 })]
    [InlineData(ServiceState.Well, 25, new[] { 30, 36, 48 })]
    [InlineData(ServiceState.Well, 49, new int[0])]
    public void APlayerWhoReachesLevel5IsReportedForEachTimeLimitThatIsNotOver(ServiceState serviceState, int hours, int[] expectedLimits)
    {
        using var game = new HeadlessGame();
        game.StartFakeServices().AttributionServiceState = serviceState;
        game.Start();
        game.ShiftClock(hours * 3600);
        var reports = new RecordedEvents<ReportEvents.PlayerSegmentReached>();
        game.User.Level = 5;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(game.User, IsEventBoard: false));
        game.RunFor(2);
        Assert.Equal(expectedLimits, reports.Select(report => report.HoursSinceFirstSession));
    }

    [Theory]
    [InlineData(ServiceState.Failing)]
    [InlineData(ServiceState.Silent)]
    public void TheServiceIsAskedAgainAfterHoursIfItDidNotRespond(ServiceState serviceState)
    {
        using var game = new HeadlessGame();
        var services = game.StartFakeServices();
        services.AttributionServiceState = serviceState;
        services.AttributionData["media_source"] = services.AttributionData["af_status"] = "billboard";
        game.Start();
        Assert.Null(game.Master.BoardEntity.AttributionEntity);
        services.AttributionServiceState = ServiceState.Well;
        game.MinimizeWindowFor(5 * 3600);
        game.RunFor(1);
        Assert.Equal("billboard", game.Master.BoardEntity.AttributionEntity?.media_source);
    }

    private static void Buy(int cents, string product = "gems_1") =>
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(product, IsSuccess: true, GlobalPrice: $"{cents}"));

    private IEnumerable<string> GetSentReports(string prefix) =>
        _game
            .Journal!.Entries.Where(entry => entry.WasSentToAttributionService && entry.Name.StartsWith(prefix))
            .Select(entry => entry.Name);
}

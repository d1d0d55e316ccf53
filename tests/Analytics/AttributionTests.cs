using Tests.SdkTests;

namespace Tests.AnalyticsTests;

/// <summary>What the service hears that knows which advertisement brought the player.</summary>
public sealed class AttributionTests : IDisposable
{
    private const int Day = 24 * 3600;

    private readonly HeadlessGame _game = new();

    public AttributionTests()
    {
        _game.StartReportJournal();
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EveryTenDollarsAreReportedOnce()
    {
        Buy(950);
        Assert.Empty(Sent("purchase_"));
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
        Buy(2150);
        Buy(10);
        Assert.Equal(["purchase_10", "purchase_20", "purchase_30"], Sent("purchase_"));
    }

    [Fact]
    public void OfTheDaysOnlyTheFirstWeekTheFourteenthAndTheThirtiethCountEachOnce()
    {
        foreach (int days in new[] { 1, 0, 1, 8, 4, 0, 16 })
            _game.Restart(days * Day + 60);
        Assert.Equal(["retention_day_1", "retention_day_2", "retention_day_14", "retention_day_30"], Sent("retention_"));
        Assert.Equal(["returning_day_2"], Sent("returning_"));
    }

    [Theory]
    [InlineData(15, 1.9, new[] { "level_completed_15_1day", "level_completed_15" })]
    [InlineData(15, 3.9, new[] { "level_completed_15_3days", "level_completed_15" })]
    [InlineData(15, 4.1, new[] { "level_completed_15" })]
    [InlineData(110, 90, new[] { "level_completed_110" })]
    [InlineData(111, 90, new string[0])]
    [InlineData(500, 90, new[] { "level_completed_500" })]
    [InlineData(510, 90, new string[0])]
    public void ALevelIsReportedAndAnEarlyOneTwice(int level, double days, string[] reports)
    {
        _game.ShiftClock(days * Day);
        _game.User.Level = level;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
        Assert.Equal(reports, Sent("level_completed_"));
        Assert.Equal($"{level}", Assert.Single(_game.Journal!.Entries, entry => entry.Name == "af_level_achieved")["af_level"]);
    }

    [Fact]
    public void TheAnswerIsTakenOnceAndFollowsTheRecord()
    {
        Assert.Equal("Organic", _game.Master.BoardEntity.AttributionEntity?.media_source);
        Assert.Equal("Organic", $"{UserAttributes.GetAttribute("media_source")}");
        _game.RunFor(1);
        _game.Restart();
        var answer = Assert.Single(_game.Journal!.Entries, entry => entry.Name == "af_conversion_data");
        Assert.Contains(answer.Values, value => value is { Key: "is_success", RawValue: "1" });
    }

    /// <summary>A player who is known already is not asked about anew, though the rules' own memory is lost.</summary>
    [Fact]
    public void TheRulesLearnTheSourceFromTheRecord()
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
    public void APurchaseThatArrivesAfterARestartStillKnowsWhereItBegan()
    {
        // She has bought it before, and elsewhere.
        PurchaseReasonStore.SaveReason("", "gems_2", "shop", level: 3);
        PurchaseReasonStore.SaveReason("", "gems_2", "click_meta", level: 4);
        PurchaseReasonStore.SaveReason("tx", "gems_1", "board", level: 5);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal("click_meta", PurchaseReasonStore.FindReason("other", "gems_2")?.trigger);
        Assert.Equal(
            ("board", 5),
            (PurchaseReasonStore.FindReason("tx", "gems_2")!.trigger, PurchaseReasonStore.FindReason("tx", "")!.level)
        );

        for (int i = 0; i < 201; i++)
            PurchaseReasonStore.SaveReason("", $"{i}", "board", level: 5);
        Assert.Null(PurchaseReasonStore.FindReason("", "0"));
        _game.ShiftClock(15 * Day);
        PurchaseReasonStore.SaveReason("", "new", "board", level: 5);
        Assert.Null(PurchaseReasonStore.FindReason("", "200"));
    }

    [Fact]
    public void APurchaseIsReportedWithWhatLedToItAndNotToTheOneBefore()
    {
        foreach (var (tap, level) in new[] { ("board", 5), ("click_meta", 6) })
        {
            _game.User.Level = level;
            SDKController.Instance!.AttributionController.SavePurchaseReason("", "gems_1", tap, new("pickone", $"from_{tap}"));
            Buy(99);
        }
        Assert.Equal(
            ["gems_1 99 board pickone from_board 5", "gems_1 99 click_meta pickone from_click_meta 6"],
            _game
                .Journal!.Entries.Where(entry => entry.Name == "af_purchase")
                .Select(entry =>
                    string.Join(
                        ' ',
                        new[] { "af_content_id", "cents", "trigger", "offer_type", "offer_coating", "af_level" }.Select(name => entry[name])
                    )
                )
        );
    }

    [Theory]
    [InlineData("triple_treat", "purchase_triple_treat")]
    [InlineData("endless_2", "purchase_endless_2")]
    [InlineData("season_gold_pass", "purchase_season_gold_pass")]
    [InlineData("gems_1", null)]
    public void OffersTrailAndPassesAreReportedByTheirProduct(string product, string? report)
    {
        Buy(99, product);
        Assert.Equal(report, Sent("purchase_").SingleOrDefault());
    }

    [Theory]
    [InlineData(true, new[] { "af_purchase", "purchase_triple_treat", "purchase_10" })]
    [InlineData(false, new string[0])]
    public void OnlyAPurchaseThatSucceededBringsSomethingIn(bool isSuccess, string[] reports)
    {
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("triple_treat", IsSuccess: isSuccess, GlobalPrice: "1000"));
        Assert.Equal(reports, Sent("af_purchase").Concat(Sent("purchase_")));
    }

    /// <summary>A mark counts for all ads together and comes once, whatever the power does between them.</summary>
    [Theory]
    [InlineData(AdKind.Interstitial, 5)]
    [InlineData(AdKind.Rewarded, 0)]
    public void WhatAdsBringIsReportedAndSoIsEachMarkThatTheyReachTogether(AdKind kind, int segmentReports)
    {
        string shown = $"{kind}_shown".ToLowerInvariant();
        _game.ShiftClock(Day / 2);
        Earn(0.1, 0.4);
        Assert.Equal(
            ["0.1", "0.4"],
            _game.Journal!.Entries.Where(report => report.Name == "af_ad_revenue").Select(report => report["revenue"])
        );
        Assert.All(_game.Journal.Entries.Where(report => report.Name == "af_ad_revenue"), report =>
            Assert.Equal("AppLovin", report["mediation_network"])
        );
        Assert.Equal(["ad_rev_10", "ad_rev_25", "ad_rev_50"], Sent("ad_rev_"));
        Assert.Equal(segmentReports, Sent("segment_").Count());

        _game.ShiftClock(Day);
        Earn([0.5, .. new double[11]]);
        Assert.Equal("ad_rev_100", Sent("ad_rev_").Skip(3).Single());
        Assert.Equal(
            ["1", "1", "1", "0"],
            _game.Journal.Entries.Where(report => report.Name.StartsWith("ad_rev_")).Select(report => report["is_first_day"])
        );
        Assert.Equal([1, 2, .. Enumerable.Range(1, 10)], Sent($"{shown}_").Select(report => int.Parse(report.Split('_')[^1])));
        Assert.Equal(14, _game.Journal.Entries.Count(report => report.Name == shown));

        void Earn(params double[] revenues)
        {
            _game.RunFrames(2);
            Store.Flush();
            _game.SimulateCrash();
            var network = new TestNetwork();
            AdController.PlatformAdsFactory = () => network;
            _game.Start();
            network.ShowAd(new(kind, "test"));
            foreach (double revenue in revenues)
                network.Tell(AdEventType.RevenuePaid, revenue);
            _game.RunFor(2);
        }
    }

    [Fact]
    public void EachMarkOfTheFirstDayIsToldOnceAsSoonAsItIsReached()
    {
        var today = ConfigClient.AnalyticsEntity!;
        (Action Reach, string[] Told)[] steps =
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
        foreach (var (reach, told) in steps)
        {
            int before = Sent("d0_").Count();
            reach();
            _game.RunFor(1.1f);
            Assert.Equal(told.Order(), Sent("d0_").Skip(before).Order());
        }
    }

    [Theory]
    [InlineData("qr_tester_rew", "qr_tester_rew")]
    [InlineData("anybody", "Organic")]
    public void ALinkMakesATesterOfAdsAndTheRecordKeepsTheRealSource(string link, string source)
    {
        using var game = new HeadlessGame();
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?qr_tester_media=" + link;
        game.Start();
        Assert.Equal(source, $"{UserAttributes.GetAttribute("media_source")}");
        Assert.Equal("Organic", game.Master.BoardEntity.AttributionEntity?.media_source);
    }

    [Fact]
    public void WhatHappensInALessonBeforeTheServiceAnswersIsReportedOnceItHas()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        game.StartReportJournal();
        game.StartFakeServices().AttributionState = ServiceState.Slow;
        GameBoot.StartGame();
        game.RunUntil(() => SDKController.Instance is { IsStarted: true });
        EventBus<ReportEvents.ABTestGroupAssigned>.Raise(new() { TestName = "shelf" });
        Assert.DoesNotContain(game.Journal!.Entries, entry => entry.WasSentToAttribution);
        game.RunUntil(() => game.AcceptsInput);
        var test = game.Journal.Entries.Single(entry => entry.Name == "ab_test" && entry.WasSentToAttribution);
        Assert.Equal(("shelf", "1"), (test["name"], test["is_new_user"]));

        game.RunUntil(() => TutorialController.Instance.ActiveStepConfig != null);
        game.RunFrames(160, secondsEach: 1);
        Assert.Single(game.Journal.Entries, entry => entry.Name == "d0_playtime_150_purchase");
    }

    /// <summary>For as many hours after her first as she has not passed yet.</summary>
    [Theory]
    [InlineData(ServiceState.Well, 0, new[] { 18, 24, 30, 36, 48 })]
    [InlineData(ServiceState.Failing, 0, new[] { 18, 24, 30, 36, 48 })]
    [InlineData(ServiceState.Well, 25, new[] { 30, 36, 48 })]
    [InlineData(ServiceState.Well, 49, new int[0])]
    public void WhoComesFarIsReportedWhateverBecomesOfTheService(ServiceState mood, int hours, int[] intervals)
    {
        using var game = new HeadlessGame();
        game.StartFakeServices().AttributionState = mood;
        game.Start();
        game.ShiftClock(hours * 3600);
        var told = new Heard<ReportEvents.PlayerSegmentReached>();
        game.User.Level = 5;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(game.User, IsEventBoard: false));
        game.RunFor(2);
        Assert.Equal(intervals, told.Select(report => report.HoursSinceFirstSession));
    }

    [Theory]
    [InlineData(ServiceState.Failing)]
    [InlineData(ServiceState.Silent)]
    public void AServiceThatGaveNoAnswerIsAskedAgainWhenSheComesBackAfterHours(ServiceState mood)
    {
        using var game = new HeadlessGame();
        var services = game.StartFakeServices();
        services.AttributionState = mood;
        services.AttributionData["media_source"] = services.AttributionData["af_status"] = "billboard";
        game.Start();
        Assert.Null(game.Master.BoardEntity.AttributionEntity);
        services.AttributionState = ServiceState.Well;
        game.MinimizeFor(5 * 3600);
        game.RunFor(1);
        Assert.Equal("billboard", game.Master.BoardEntity.AttributionEntity?.media_source);
    }

    private static void Buy(int cents, string product = "gems_1") =>
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(product, IsSuccess: true, GlobalPrice: $"{cents}"));

    private IEnumerable<string> Sent(string prefix) =>
        _game.Journal!.Entries.Where(entry => entry.WasSentToAttribution && entry.Name.StartsWith(prefix)).Select(entry => entry.Name);
}

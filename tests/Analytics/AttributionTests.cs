/*
 * Plays the game headlessly and checks which reports reach the attribution service, how often, and
 * with which fields. The constructor starts a report journal and then the game; a test changes the
 * clock, level, saved revenue or purchases and then filters the journal, often by name prefix
 * through GetSentReportNames. The journal keeps its entries across restarts and crashes, so an
 * expected list covers the whole test and also shows that nothing was reported twice. Tests that
 * need another start, such as with a deeplink, tutorials or a slow or failing service, build a
 * second HeadlessGame of their own.
 */
using Tests.SdkTests;

namespace Tests.AnalyticsTests;

/// <summary>The attribution service knows which advertisement brought the player to the game.</summary>
public sealed class AttributionTests : IDisposable
{
    private const int SecondsPerDay = 24 * 3600,
        SecondsUntilMiddleOfFirstDay = SecondsPerDay / 2;
    private const string NoTransactionId = "";

    /// <summary>
    /// The test framework creates a new instance of this class for each test case, so each one gets
    /// its own game and journal, and Dispose ends that game.
    /// </summary>
    private readonly HeadlessGame _game = new();

    public AttributionTests()
    {
        // The journal has to run before the game starts, or reports sent during the start would be
        // missing from it.
        _game.StartAnalyticsReportJournal();
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachTenDollarsOfPurchasesAreReportedOnceDespiteACrash()
    {
        // $9.50 is just below the first threshold, so nothing may be reported yet. The amount only
        // matters later, when it must have survived the crash.
        BuyProduct(priceCents: 950);
        Assert.Empty(GetSentReportNames("purchase_"));
        WaitUntilPurchaseIsSavedAndCrash();
        // The player has now spent $31.10.
        BuyProduct(priceCents: 2150);
        // The $21.50 purchase lifts the total from $9.50 to $31.00 and passes three thresholds at
        // once. These last ten cents pass none, so they would reveal a threshold that is reported
        // again.
        BuyProduct(priceCents: 10);
        Assert.Equal(["purchase_10", "purchase_20", "purchase_30"], GetSentReportNames("purchase_"));

        void WaitUntilPurchaseIsSavedAndCrash()
        {
            // The game needs some running time to save the purchase. If the crash came at once,
            // the $9.50 could be lost, and the later total of $21.60 would not reach
            // "purchase_30".
            _game.RunFor(4);
            _game.SimulateCrash();
            _game.Start();
        }
    }

    [Fact]
    public void APlayersReturnIsReportedOnceOnEachDayOfTheFirstWeekAndOnDays14And30()
    {
        // The second restarts on days 1 and 14 must not repeat a report. Day 10 is after the first
        // week and is not one of the two later days, so it must cause none.
        RestartOnDays(1, 1, 2, 10, 14, 14, 30);
        Assert.Equal(["retention_day_1", "retention_day_2", "retention_day_14", "retention_day_30"], GetSentReportNames("retention_"));
    }

    [Fact]
    public void AReturningPlayerIsReportedOnlyIfNoDayWasMissed()
    {
        // Day 3 is skipped, so the return on day 4 breaks the series. Day 1 causes no "returning_"
        // report either, which leaves day 2 alone.
        const int DayAfterMissedDay = 4;
        RestartOnDays(1, 2, DayAfterMissedDay);
        Assert.Equal(["returning_day_2"], GetSentReportNames("returning_"));
    }

    /// <summary>The first session is on day 0, so "1day" ends after two days, and "3days" after four.</summary>
    [Theory]
    [InlineData(1.9, "level_completed_15_1day")]
    [InlineData(3.9, "level_completed_15_3days")]
    public void ReachingLevel15WithinFourDaysSendsAnAdditionalReport(double days, string expectedAdditionalReport)
    {
        // Elapsed days are rounded down to a day number: 1.9 is still day 1, and 3.9 is still day
        // 3, so both cases lie just inside their limit. The expected list also fixes the order,
        // with the additional report first.
        ReachLevelAfterDays(15, days);
        Assert.Equal([expectedAdditionalReport, "level_completed_15"], GetSentReportNames("level_completed_"));
    }

    [Fact]
    public void ReachingLevel15AfterFourDaysSendsOnlyTheOrdinaryReport()
    {
        // 4.1 days is just past the end of "3days", the longer of the two limits, so no additional
        // report is due.
        ReachLevelAfterDays(15, days: 4.1);
        Assert.Equal(["level_completed_15"], GetSentReportNames("level_completed_"));
    }

    [Theory]
    [InlineData(110)]
    [InlineData(500)]
    public void EachTenthLevelFrom100To500HasItsOwnReport(int level)
    {
        // After 90 days both limits for additional reports have passed, so the report of the level
        // itself must be the only match.
        ReachLevelAfterDays(level, days: 90);
        Assert.Equal([$"level_completed_{level}"], GetSentReportNames("level_completed_"));
    }

    /// <summary>
    /// 111 lies between two tenth levels, and 510 is the first tenth level above the range.
    /// ReachLevelAfterDays also asserts that "af_level_achieved" was sent, so an empty list here
    /// cannot mean that the level went unnoticed.
    /// </summary>
    [Theory]
    [InlineData(111)]
    [InlineData(510)]
    public void OtherLevelsAbove100HaveNoReportOfTheirOwn(int level)
    {
        ReachLevelAfterDays(level, days: 90);
        Assert.Empty(GetSentReportNames("level_completed_"));
    }

    /// <summary>"Organic" means that no advertisement brought the player to the game.</summary>
    [Fact]
    public void TheResponseOfTheAttributionServiceIsReportedOnceAndSaved()
    {
        Assert.Equal("Organic", _game.GameRoot.PlayerSave.AttributionEntity?.media_source);
        Assert.Equal("Organic", $"{UserAttributes.Current.GetAttribute("media_source")}");
        _game.RunFor(1);
        // The restart gives the game a second opportunity to report the same response.
        // Assert.Single then fails if it does.
        _game.Restart();
        var report = Assert.Single(_game.AnalyticsReportJournal!.Reports, entry => entry.Name == "af_conversion_data");
        Assert.Contains(report.Values, value => value is { ValueName: "is_success", RawValue: "1" });
    }

    /// <summary>The media source is the place where the player saw the advertisement.</summary>
    [Fact]
    public void FeatureRulesUseTheSavedMediaSource()
    {
        _game.GameRoot.PlayerSave.AttributionEntity!.media_source = "billboard";
        _game.User.SavePlayerData();
        _game.RunFor(1);
        _game.Close();
        // Without this, the rule attribute stored by the earlier session could satisfy the
        // assertion. Once it is deleted, "billboard" has to come from the saved player data.
        DeleteStoredAttributesOfFeatureRules();
        _game.Start();
        Assert.Equal("billboard", $"{UserAttributes.Current.GetAttribute("media_source")}");

        static void DeleteStoredAttributesOfFeatureRules() => KeyValueStore.Delete("vesk_attributes");
    }

    [Fact]
    public void ThePurchaseReasonIsFoundByItsTransactionIdAfterACrash()
    {
        PurchaseReasonHistory.SaveReason(transactionID: "tx", productID: "gems_1", reason: "board", playerLevel: 5);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal("board", PurchaseReasonHistory.FindReason(transactionID: "tx", productID: "gems_1")!.trigger);
        // Without the product, only the transaction ID can find the reason.
        Assert.Equal(5, PurchaseReasonHistory.FindReason(transactionID: "tx", productID: "")!.level);
    }

    [Fact]
    public void AfterACrashAnUnknownTransactionGetsTheLatestReasonSavedForItsProduct()
    {
        // The newest reason of all belongs to the other product. A search that ignored the product
        // would return "board", and one that took the first match would return "shop".
        const string Product = "gems_2",
            OtherProduct = "gems_1",
            LatestReason = "click_meta";
        PurchaseReasonHistory.SaveReason(NoTransactionId, Product, "shop", playerLevel: 3);
        PurchaseReasonHistory.SaveReason(NoTransactionId, Product, LatestReason, playerLevel: 4);
        PurchaseReasonHistory.SaveReason("tx", OtherProduct, "board", playerLevel: 5);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(LatestReason, PurchaseReasonHistory.FindReason("unknown transaction", Product)?.trigger);
    }

    [Fact]
    public void OnlyTheReasonsOfTheLast200PurchasesAreKept()
    {
        const int MaxReasons = 200;
        // The loop runs from 0 to 200 inclusive and so saves 201 reasons, one more than the limit.
        // Only the oldest, for product "0", has to give way.
        for (int product = 0; product <= MaxReasons; product++)
            PurchaseReasonHistory.SaveReason(NoTransactionId, $"{product}", "board", playerLevel: 5);
        Assert.Null(PurchaseReasonHistory.FindReason(NoTransactionId, "0"));
        Assert.NotNull(PurchaseReasonHistory.FindReason(NoTransactionId, $"{MaxReasons}"));
    }

    [Fact]
    public void TheReasonOfAPurchaseIsRemovedAfterTwoWeeks()
    {
        PurchaseReasonHistory.SaveReason(NoTransactionId, "old", "board", playerLevel: 5);
        // 15 days is one day more than the two weeks. Another reason is saved after the shift, so
        // the test does not show whether the old one would disappear without a new save.
        _game.ShiftClock(15 * SecondsPerDay);
        PurchaseReasonHistory.SaveReason(NoTransactionId, "new", "board", playerLevel: 5);
        Assert.Null(PurchaseReasonHistory.FindReason(NoTransactionId, "old"));
    }

    [Fact]
    public void EachPurchaseIsReportedWithItsOwnReason()
    {
        BuyGemsForReason("board", level: 5);
        BuyGemsForReason("click_meta", level: 6);
        // The third to fifth fields come from the saved reason and offer, and the last from the
        // player's level. All of them must differ between the two reports, except for the offer
        // type.
        string[] fields = ["af_content_id", "cents", "trigger", "offer_type", "offer_coating", "af_level"];
        var reports = _game.AnalyticsReportJournal!.Reports.Where(entry => entry.Name == "af_purchase");
        Assert.Equal(
            ["gems_1 99 board pickone from_board 5", "gems_1 99 click_meta pickone from_click_meta 6"],
            reports.Select(report => string.Join(' ', fields.Select(field => report[field])))
        );

        void BuyGemsForReason(string reason, int level)
        {
            _game.User.Level = level;
            // The reason has to be saved before the purchase finishes, because the report looks it
            // up at that moment. Both purchases share a product and have no transaction ID, so the
            // second must get the newer reason.
            AdsAndAnalyticsController.Instance!.AttributionController.SavePurchaseReason(
                NoTransactionId,
                "gems_1",
                reason,
                new(Type: "pickone", Coating: $"from_{reason}")
            );
            BuyProduct(priceCents: 99);
        }
    }

    [Theory]
    [InlineData("triple_treat", "purchase_triple_treat")]
    [InlineData("endless_2", "purchase_endless_2")]
    [InlineData("season_gold_pass", "purchase_season_gold_pass")]
    [InlineData("gems_1", null)]
    public void AProductHasAReportOfItsOwnOnlyIfTheShopCatalogueNamesOne(string productId, string? expectedReport)
    {
        // The price is too low for the report about each ten dollars.
        BuyProduct(priceCents: 99, productId);
        // SingleOrDefault gives null if there is no report, which is the expected value for
        // "gems_1", and throws if there are several.
        Assert.Equal(expectedReport, GetSentReportNames("purchase_").SingleOrDefault());
    }

    [Theory]
    [InlineData(true, new[] { "af_purchase", "purchase_triple_treat", "purchase_10" })]
    [InlineData(false, new string[0])]
    public void OnlySuccessfulPurchasesAreReported(bool isSuccess, string[] expectedReports)
    {
        // Ten dollars cause the report "purchase_10".
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("triple_treat", IsSuccess: isSuccess, PriceInCents: "1000"));
        // The two lists are joined here, so "af_purchase" comes first whatever the sending order
        // was. Within the second list, the order is that of the journal.
        Assert.Equal(expectedReports, GetSentReportNames("af_purchase").Concat(GetSentReportNames("purchase_")));
    }

    [Theory]
    [InlineData(AdKind.Interstitial)]
    [InlineData(AdKind.Rewarded)]
    public void EachAdIsReportedWithItsRevenueAndItsNetwork(AdKind kind)
    {
        RestartAndShowAds(kind, revenuePerAd: [0.1, 0.4]);
        var reports = _game.AnalyticsReportJournal!.Reports.Where(report => report.Name == "af_ad_revenue").ToList();
        Assert.Equal(["0.1", "0.4"], reports.Select(report => report["revenue"]));
        Assert.All(reports, report => Assert.Equal("AppLovin", report["mediation_network"]));
    }

    /// <summary>The revenue of all ads together is reported at 10, 25, 50 and 100 cents.</summary>
    [Theory]
    [InlineData(AdKind.Interstitial)]
    [InlineData(AdKind.Rewarded)]
    public void EachAdRevenueThresholdIsReportedOnceAndMarkedIfItWasReachedOnTheFirstDay(AdKind kind)
    {
        _game.ShiftClock(SecondsUntilMiddleOfFirstDay);
        // The first ad reaches 10 cents exactly. The second raises the total to 50 cents, so 25
        // and 50 are passed together and both must be reported.
        RestartAndShowAds(kind, revenuePerAd: [0.1, 0.4]);
        Assert.Equal(["ad_rev_10", "ad_rev_25", "ad_rev_50"], GetSentReportNames("ad_rev_"));

        // The clock now stands at one and a half days. Another 50 cents bring the saved total to
        // 100, so only the last threshold is new, and it falls on a later day.
        _game.ShiftClock(SecondsPerDay);
        RestartAndShowAds(kind, revenuePerAd: 0.5);
        Assert.Equal(["ad_rev_10", "ad_rev_25", "ad_rev_50", "ad_rev_100"], GetSentReportNames("ad_rev_"));
        var limitReports = _game.AnalyticsReportJournal!.Reports.Where(report => report.Name.StartsWith("ad_rev_"));
        const string FirstDay = "1",
            LaterDay = "0";
        Assert.Equal([FirstDay, FirstDay, FirstDay, LaterDay], limitReports.Select(report => report["is_first_day"]));
    }

    /// <summary>The time limits start with the first session, so none has passed yet.</summary>
    [Fact]
    public void TotalInterstitialRevenueAbove35CentsIsReportedForEachTimeLimitThatHasNotPassed()
    {
        int[] timeLimitsInHours = [18, 24, 30, 36, 48];
        _game.ShiftClock(SecondsUntilMiddleOfFirstDay);
        // The ads earn 36 cents together, just above the limit, while neither is enough alone.
        // Only 12 hours have passed, which is less than the shortest limit of 18, so all five
        // limits must be reported.
        RestartAndShowAds(AdKind.Interstitial, revenuePerAd: [0.1, 0.26]);
        Assert.Equal(timeLimitsInHours.Length, GetSentReportNames("segment_").Count());
    }

    [Fact]
    public void RewardedAdsDoNotCountForReportsOfInterstitialRevenue()
    {
        _game.ShiftClock(SecondsUntilMiddleOfFirstDay);
        // The 50 cents would be more than enough if they came from interstitials, so only the kind
        // of ad can keep the reports away.
        RestartAndShowAds(AdKind.Rewarded, revenuePerAd: [0.1, 0.4]);
        Assert.Empty(GetSentReportNames("segment_"));
    }

    /// <summary>Each ad is also reported under a name without its number.</summary>
    [Theory]
    [InlineData(AdKind.Interstitial)]
    [InlineData(AdKind.Rewarded)]
    public void TheFirstTenAdsOfEachDayAreReportedWithTheirNumber(AdKind kind)
    {
        const int AdsOfFirstDay = 2,
            AdsOfSecondDay = 12;
        string reportName = $"{kind}_shown".ToLowerInvariant();
        _game.ShiftClock(SecondsUntilMiddleOfFirstDay);
        // The new arrays contain only zeros: the number of ads matters here, not what they earn.
        RestartAndShowAds(kind, new double[AdsOfFirstDay]);
        _game.ShiftClock(SecondsPerDay);
        RestartAndShowAds(kind, new double[AdsOfSecondDay]);

        var reportedNumbers = GetSentReportNames($"{reportName}_").Select(report => int.Parse(report.Split('_')[^1]));
        // The numbering starts again on the second day and stops at 10, so ads 11 and 12 have no
        // numbered report. The name without a number is still sent for all 14 ads.
        Assert.Equal([1, 2, .. Enumerable.Range(1, 10)], reportedNumbers);
        Assert.Equal(AdsOfFirstDay + AdsOfSecondDay, _game.AnalyticsReportJournal!.Reports.Count(report => report.Name == reportName));
    }

    /// <summary>In the report names, "isrev" is the revenue of interstitials in dollars, and "rvrev" that of rewarded ads.</summary>
    [Fact]
    public void EachRevenueGoalOfTheFirstDayIsReportedOnceWhenItIsReached()
    {
        // The game works with this same object, so the tests can set revenue and session figures
        // directly instead of showing ads or playing for hours.
        var today = Installation.SavedData!;

        // The first goal is level 6 and 30 dollars from rewarded ads.
        const int CompletedLevel = 6;
        // The player's level is one above the last completed one. Level 7 causes no report by
        // itself, as the test of the level goals shows, so the revenue decides here.
        _game.User.Level = CompletedLevel + 1;
        AssertActionSendsNoFirstDayReport(() => today.RewardedRevenueUsd = 29);
        AssertActionSendsFirstDayReports(() => today.RewardedRevenueUsd = 30, "d0_lvl_completed_6_and_rvrev_30");

        // The next goal is 30 dollars from interstitials and 40 from rewarded ads.
        AssertActionSendsNoFirstDayReport(() => (today.IntersitialRevenueUsd, today.RewardedRevenueUsd) = (30, 39));
        AssertActionSendsFirstDayReports(() => today.RewardedRevenueUsd = 40, "d0_isrev_30_and_rvrev_40");

        // The last two goals are 50 dollars from either kind of ads.
        AssertActionSendsFirstDayReports(() => (today.IntersitialRevenueUsd, today.RewardedRevenueUsd) = (49, 50), "d0_rvrev_50");
        AssertActionSendsFirstDayReports(() => today.IntersitialRevenueUsd = 50, "d0_isrev_50");
    }

    /// <summary>Level 10 and 80 dollars of ad revenue cause the same report.</summary>
    [Fact]
    public void EachLevelGoalOfTheFirstDayIsReportedOnceWhenItIsReached()
    {
        AssertActionSendsNoFirstDayReport(() => _game.User.Level = 7);
        AssertActionSendsFirstDayReports(() => _game.User.Level = 8, "d0_level_completed_8");
        AssertActionSendsFirstDayReports(() => _game.User.Level = 10, "d0_isrev_80_rvrev_80_lvl_completed_10");
    }

    /// <summary>The report names contain minutes, except for "150", which means seconds.</summary>
    [Fact]
    public void EachPlayTimeGoalOfTheFirstDayIsReportedOnceWhenItIsReached()
    {
        var today = Installation.SavedData!;
        // Two sessions of 60 seconds make 120, which leaves 30 seconds for the current session
        // before the goal of 150 is reached. Two of 75 seconds reach it exactly.
        AssertActionSendsNoFirstDayReport(() => SetEarlierSessions(count: 2, secondsEach: 60));
        AssertActionSendsFirstDayReports(() => SetEarlierSessions(count: 2, secondsEach: 75), "d0_playtime_150_purchase");
        // Three sessions of 1800 seconds are 90 minutes, and the current one is the fourth. In the
        // next step, four such sessions are 120 minutes, and the count of five is a separate goal.
        AssertActionSendsFirstDayReports(() => SetEarlierSessions(count: 3, secondsEach: 1800), "d0_playtime_90_and_sessioncount_4");
        AssertActionSendsFirstDayReports(() => SetEarlierSessions(count: 4, secondsEach: 1800), "d0_sessioncount_5", "d0_playtime_120");

        void SetEarlierSessions(int count, int secondsEach)
        {
            // The session count includes the running session, but the average length is meant for
            // the earlier ones. With a count of 3 and an average of 75, the earlier play time is 2
            // * 75 = 150 seconds.
            const int CurrentSession = 1;
            today.SessionCount = count + CurrentSession;
            today.AvgSessionLength = secondsEach;
        }
    }

    [Fact]
    public void ADeeplinkForTestersChangesTheMediaSourceWithoutSavingIt()
    {
        using var game = StartWithMediaSourceInDeeplink("qr_tester_rew");
        // The deeplink affects only the attribute used by feature rules. The saved entity keeps
        // the real response, so the override does not outlast the deeplink.
        Assert.Equal("qr_tester_rew", $"{UserAttributes.Current.GetAttribute("media_source")}");
        Assert.Equal("Organic", game.GameRoot.PlayerSave.AttributionEntity?.media_source);
    }

    [Fact]
    public void AnUnknownMediaSourceInADeeplinkIsIgnored()
    {
        using var game = StartWithMediaSourceInDeeplink("anybody");
        Assert.Equal("Organic", $"{UserAttributes.Current.GetAttribute("media_source")}");
        Assert.Equal("Organic", game.GameRoot.PlayerSave.AttributionEntity?.media_source);
    }

    [Fact]
    public void ReportsAreSentOnlyAfterTheAttributionServiceHasResponded()
    {
        using var game = StartWithSlowAttributionService();
        // The event is raised while the service has not yet responded. Its report must be held
        // back and sent later, not dropped.
        EventBus<AnalyticsEvents.ABTestGroupAssigned>.Raise(new() { TestName = "shelf" });
        Assert.DoesNotContain(game.AnalyticsReportJournal!.Reports, entry => entry.WasSentToAttributionService);
        game.RunUntil(HasAttributionServiceResponded);
        // The journal can also contain reports that did not go to this service, so the flag is
        // part of the condition. Single also fails if the waiting report is sent twice.
        var test = game.AnalyticsReportJournal.Reports.Single(entry => entry.Name == "ab_test" && entry.WasSentToAttributionService);
        Assert.Equal("shelf", test["name"]);
        Assert.Equal("1", test["is_new_user"]);

        static bool HasAttributionServiceResponded() => CurrentGame.Player?.AttributionEntity != null;
    }

    [Fact]
    public void APlayTimeOf150SecondsIsReportedEvenDuringATutorial()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        game.StartAnalyticsReportJournal();
        game.Start();
        // The time is counted only once a tutorial step is active. The 160 frames of one second
        // each then pass 150 seconds within the current session alone.
        game.RunUntil(() => Tutorials.ActiveStep != null);
        game.RunFrames(160, secondsPerFrame: 1);
        Assert.Single(game.AnalyticsReportJournal!.Reports, entry => entry.Name == "d0_playtime_150_purchase");
    }

    /// <summary>Level 5 is reported once for each limit (18 to 48 hours) that has not passed.</summary>
    [Theory]
    [InlineData(FakeOnlineServiceState.Well, 0, new[] { 18, 24, 30, 36, 48 })]
    // These reports do not need the attribution service.
    [InlineData(FakeOnlineServiceState.Failing, 0, new[] { 18, 24, 30, 36, 48 })]
    [InlineData(FakeOnlineServiceState.Well, 25, new[] { 30, 36, 48 })]
    [InlineData(FakeOnlineServiceState.Well, 49, new int[0])]
    public void ReachingLevel5IsReportedForEachTimeLimitThatHasNotPassed(
        FakeOnlineServiceState serviceState,
        int hoursSinceFirstSession,
        int[] expectedLimits
    )
    {
        using var game = new HeadlessGame();
        game.StartFakeOnlineServices().AttributionServiceState = serviceState;
        game.Start();
        // With a shift of 25 hours, the limits of 18 and 24 have passed, and 30, 36 and 48 remain.
        // With 49 hours, none remains.
        game.ShiftClock(hoursSinceFirstSession * 3600);
        // The recorder has to exist before the level event is raised, because it can only collect
        // events from then on.
        var reports = new RecordedBusEvents<AnalyticsEvents.PlayerSegmentReached>();
        game.User.Level = 5;
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(game.User, IsOnEventBoard: false));
        game.RunFor(2);
        Assert.Equal(expectedLimits, reports.Select(report => report.MaxHoursSinceFirstSession));
    }

    [Theory]
    [InlineData(FakeOnlineServiceState.Failing)]
    [InlineData(FakeOnlineServiceState.Silent)]
    public void ARequestToTheAttributionServiceIsRepeatedHoursLaterIfItGotNoResponse(FakeOnlineServiceState serviceState)
    {
        using var game = new HeadlessGame();
        var services = game.StartFakeOnlineServices();
        // The state is set before the start, so the first request already goes without a response.
        // The assertion after the start confirms that nothing was saved.
        services.AttributionServiceState = serviceState;
        services.AttributionData["media_source"] = services.AttributionData["af_status"] = "billboard";
        game.Start();
        Assert.Null(game.GameRoot.PlayerSave.AttributionEntity);
        services.AttributionServiceState = FakeOnlineServiceState.Well;
        // The service works again, but the game must ask once more by itself. Five hours in the
        // background are enough for the repeated request when the player returns.
        game.MinimizeWindowFor(5 * 3600);
        game.RunFor(1);
        Assert.Equal("billboard", game.GameRoot.PlayerSave.AttributionEntity?.media_source);
    }

    /// <summary>
    /// Restarts the game once on each given day, counted from the first session on day 0. The days
    /// must be in ascending order, and a repeated day means a second start on it.
    /// </summary>
    private void RestartOnDays(params int[] days)
    {
        var today = 0;
        foreach (var day in days)
        {
            // The extra minute puts each start safely after the day boundary. For a repeated day
            // the difference is zero, so the game restarts only 60 seconds later.
            _game.Restart((day - today) * SecondsPerDay + 60);
            today = day;
        }
    }

    /// <summary>
    /// Sets the level and raises the event that normally follows a level-up, since setting the
    /// level alone does not announce it. It also checks that the general report was sent exactly
    /// once, so it can be called only once per test.
    /// </summary>
    private void ReachLevelAfterDays(int playerLevel, double days)
    {
        _game.ShiftClock(days * SecondsPerDay);
        _game.User.Level = playerLevel;
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(_game.User, IsOnEventBoard: false));
        var report = Assert.Single(_game.AnalyticsReportJournal!.Reports, entry => entry.Name == "af_level_achieved");
        Assert.Equal($"{playerLevel}", report["af_level"]);
    }

    private void AssertActionSendsFirstDayReports(Action action, params string[] expectedReports)
    {
        // The journal only grows at its end, so skipping the earlier number of entries leaves the
        // reports caused by the action. A goal that was already reported would show up here if it
        // were repeated.
        var reportsBefore = GetSentReportNames("d0_").Count();
        action();
        // The game gets just over a second to notice the changed values. Both lists are then
        // sorted, so goals reached together may be reported in any order.
        _game.RunFor(1.1f);
        Assert.Equal(expectedReports.Order(), GetSentReportNames("d0_").Skip(reportsBefore).Order());
    }

    private void AssertActionSendsNoFirstDayReport(Action action) => AssertActionSendsFirstDayReports(action, expectedReports: []);

    private static HeadlessGame StartWithMediaSourceInDeeplink(string mediaSource)
    {
        var game = new HeadlessGame();
        // The address has to be set before the start, when the game evaluates the deeplink.
        AppSettings.SettingOverridesByName["LaunchAddress"] = "ribbonroom://open?qr_tester_media=" + mediaSource;
        return game.Start();
    }

    private static HeadlessGame StartWithSlowAttributionService()
    {
        var game = new HeadlessGame(hasTutorials: true);
        game.StartAnalyticsReportJournal();
        game.StartFakeOnlineServices().AttributionServiceState = FakeOnlineServiceState.Slow;
        // The game is booted directly and runs only until its services have started. The caller
        // therefore gets it while the response is still pending.
        GameBoot.StartGame();
        game.RunUntil(() => AdsAndAnalyticsController.Instance is { AreServicesStarted: true });
        return game;
    }

    /// <summary>Restarts the game after a crash, and reports the revenue of each ad in dollars.</summary>
    private void RestartAndShowAds(AdKind kind, params double[] revenuePerAd)
    {
        // The values so far are written to storage before the crash. Otherwise the revenue and ad
        // counts of earlier calls could be lost, and the tests that add up several calls would
        // fail.
        _game.RunFrames(2);
        KeyValueStore.Flush();
        _game.SimulateCrash();
        var network = new FakeAdNetwork();
        // The factory must be replaced before the start, so that the new session uses this
        // network.
        PlatformServices.Current.AdNetworkFactory = () => network;
        _game.Start();
        // One shown ad is enough: each revenue event below counts as a separate ad, so twelve
        // amounts mean twelve ads.
        network.ShowAd(new(kind, "test"));
        foreach (double revenue in revenuePerAd)
            network.RaiseAdEvent(AdEventType.RevenuePaid, revenue);
        _game.RunFor(2);
    }

    /// <summary>
    /// Raises the event of a finished purchase directly, without going through the shop. The event
    /// carries the price as text in cents.
    /// </summary>
    private static void BuyProduct(int priceCents, string productId = "gems_1") =>
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(productId, IsSuccess: true, PriceInCents: $"{priceCents}"));

    /// <summary>
    /// Returns the names in the order of the journal, including those from before a crash or
    /// restart. Reports that did not go to the attribution service are left out.
    /// </summary>
    private IEnumerable<string> GetSentReportNames(string prefix) =>
        _game
            .AnalyticsReportJournal!.Reports.Where(entry => entry.WasSentToAttributionService && entry.Name.StartsWith(prefix))
            .Select(entry => entry.Name);
}

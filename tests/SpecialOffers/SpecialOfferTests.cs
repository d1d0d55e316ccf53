/*
 * Tests a special offer from its schedule to its last gift: when it starts, ends or is hidden,
 * when its popup opens, and what purchases and unclaimed gifts add to the player's account. A test
 * starts its headless game through a helper that enables the feature first and then begins at
 * level 9, at a chosen distance from the weekend. It then moves virtual time, edits the loaded
 * config or the save, or taps through popups, and reads the outcome from SpecialOfferHandler and
 * the user. Changes take effect only while frames run, so most steps are followed by RunFor or
 * RunUntil.
 */
using Newtonsoft.Json.Linq;
using Tests.StartupTests;

namespace Tests.SpecialOfferTests;

/// <summary>The weekend's offer runs for two days. A new game starts 2 days and 22 hours before it.</summary>
public sealed class SpecialOfferTests : IDisposable
{
    /// <summary>
    /// In hours after the start of a new game: the offer starts at 70, "shortly before" is 69.5 and
    /// "has started" is 70.5. With its two days, the offer ends at 118.
    /// </summary>
    private const double SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour,
        SecondsPerWeek = 7 * SecondsPerDay,
        SecondsUntilOfferStarts = 2 * SecondsPerDay + 22 * SecondsPerHour,
        SecondsUntilShortlyBeforeWeekend = SecondsUntilOfferStarts - SecondsPerHour / 2,
        SecondsUntilWeekendHasStarted = SecondsUntilShortlyBeforeWeekend + SecondsPerHour;

    /// <summary>One package and a gift of two boosters.</summary>
    private const string DoubleTreatOfferId = "double_treat";

    /// <summary>One package and two gifts.</summary>
    private const string TripleTreatOfferId = "triple_treat";

    /// <summary>
    /// Must match the configured contents of the double treat, because the tests compare exact
    /// totals.
    /// </summary>
    private const int GemsInDoubleTreat = 130,
        BoostersInGift = 2;

    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so no two cases share a game.
    /// </summary>
    private readonly HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// Looks up the current handler on each use, so that a test does not keep the one from before a
    /// restart.
    /// </summary>
    private static SpecialOfferHandler OfferHandler => SpecialOfferHandler.Current!;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The checks happen at about 0, 69.5, 70.5 and 118.5 hours, which is half an hour on either
    /// side of the start and half an hour after the end at 118.
    /// </summary>
    [Fact]
    public void TheWeekendOfferStartsAndEndsWhileTheGameRuns()
    {
        StartOnWednesday();
        Assert.Null(OfferHandler.ActiveScheduledOffer);
        AdvanceTime(SecondsUntilShortlyBeforeWeekend);
        Assert.Null(OfferHandler.ActiveScheduledOffer);
        AdvanceTime(SecondsPerHour);
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
        AdvanceTime(2 * SecondsPerDay);
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void AnOfferThatBeginsWithTheSecondPartOfTheWeekStartsAtOnce()
    {
        const int SecondsLeft = 10,
            StartDayOfSecondPart = 4;
        StartOnWednesday();
        foreach (var part in RemoteFeatures.FeatureCalendar.Value.OfferCalendar!.Weeks.SelectMany(week => week.Parts))
            part.StartDay = StartDayOfSecondPart;
        // Moving the start day brings the start forward by one day, to 70 - 24 = 46 hours. This
        // jump stops 10 seconds before that, and the short runs in the helpers use up some of
        // them, so the last RunFor crosses the start.
        AdvanceTime(SecondsUntilOfferStarts - SecondsPerDay - SecondsLeft);
        Assert.Null(OfferHandler.ActiveScheduledOffer);
        _game.RunFor(SecondsLeft);
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void APauseBetweenOffersIsIgnoredIfAWrongClockCausedIt()
    {
        StartOnWednesday();
        // This pause was saved while the system clock was two months ahead.
        var endOfPause = DateUtils.GetCurrentUnixMilliseconds() + 60 * DateUtils.MsPerDay;
        // The pause would end 60 days from now, long after the weekend that starts in under three
        // days. If the game respected it, no offer would start.
        _game.GameRoot.PlayerSave.PopupOffersEntity!.SpecialOfferIntervals.Add(new() { FeatureID = "weekend", RefreshTime = endOfPause });
        AdvanceTime(SecondsUntilWeekendHasStarted);
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
    }

    /// <summary>
    /// The next weekend starts 7 days after the previous start and 5 days after the previous end,
    /// both less than 8, so it is skipped. The one after that is 14 and 12 days away and gets an
    /// offer again.
    /// </summary>
    [Fact]
    public void AConfiguredPauseOfEightDaysSkipsEverySecondWeekend()
    {
        StartOnWeekend();
        OfferHandler.Schedule.Offers.FeatureOfferIntervalSeconds = (int)(8 * SecondsPerDay);
        const double SecondsOfWeekend = 2 * SecondsPerDay,
            SecondsFromWeekendToNext = SecondsPerWeek - SecondsOfWeekend;
        List<bool> hasOfferByWeekend = [];
        // The body moves 2 days and the loop step 5, so each check falls on the same time of the
        // week. The extra seconds that AdvanceTime runs add up to only a few per round.
        for (int week = 0; week < 4; week++, AdvanceTime(SecondsFromWeekendToNext))
        {
            hasOfferByWeekend.Add(OfferHandler.ActiveScheduledOffer != null);
            AdvanceTime(SecondsOfWeekend);
        }
        Assert.Equal([true, false, true, false], hasOfferByWeekend);
    }

    [Fact]
    public void TheTimesOfTheCalendarAreSavedWithTheOffer()
    {
        StartOnWeekend();
        var savedOffer = OfferHandler.ActiveScheduledOffer!.Value.SavedOffer;
        // Asks the calendar directly for the offer at this moment, so the expected times do not
        // come from the handler under test.
        var planned = FeatureCalendar
            .FindScheduledOffer(RemoteFeatures.FeatureCalendar.Value, DateUtils.GetCurrentUnixMilliseconds())!
            .Value;
        // The save holds the start and end as text but the non-weekly end as a number, hence the
        // two comparisons.
        Assert.Equal(($"{planned.StartMs}", $"{planned.EndMs}"), (savedOffer.TimeStart, savedOffer.TimeEnd));
        Assert.Equal((planned.EndMs, true), (savedOffer.TimeEndNonWeekly, savedOffer.UsesNonWeeklySchedule));
    }

    [Fact]
    public void TheScheduleAdjustsACopyOfTheSharedOffers()
    {
        StartOnWeekend();
        // If the active config were an entry of the shared list, adjusting it for the schedule
        // would change the remote config for its other readers too.
        Assert.DoesNotContain(OfferHandler.ActiveScheduledOffer!.Value.Config, SpecialOffersFeature.RemoteConfig.Value.SpecialOffers);
    }

    [Fact]
    public void AnOfferWithUnknownContentIsHidden()
    {
        StartOnWeekend();
        // No frame runs between this change and the check, so the property has to validate the
        // offer on each read and cannot rely on a stored result. The next two tests depend on this
        // as well.
        OfferHandler.ActiveScheduledOffer!.Value.Config.ContentLabel = "unknown label";
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void AnOfferWithAMissingPackageIsHidden()
    {
        StartOnWeekend();
        var offer = OfferHandler.ActiveScheduledOffer!.Value.Config;
        offer.Packages = offer.Packages[1..];
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void AnOfferIsHiddenBelowTheLevelFromWhichOffersAreDownloaded()
    {
        StartOnWeekend();
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
        // One level above the player's is the smallest value that must hide the offer.
        OfferHandler.Schedule.Offers.DownloadLevel = _game.User.Level + 1;
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    /// <summary>
    /// The check comes only after the time is known again. It therefore fails if the offer was
    /// ended for good during the second without a time, not if it was merely hidden.
    /// </summary>
    [Fact]
    public void AnOfferDoesNotEndWhileTheServerTimeIsUnknown()
    {
        StartOnWeekend();
        const long UnknownTime = 0;
        Installation.SavedData!.LastServerTime = UnknownTime;
        _game.RunFor(1);
        // The server time is known again.
        Installation.SavedData.LastServerTime = DateUtils.GetCurrentUnixMilliseconds();
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void AConfigChangeDoesNotMoveTheEndOfAnOfferThatThePlayerHasSeen()
    {
        StartOnWeekend();
        var (offer, savedOffer) = OfferHandler.ActiveScheduledOffer!.Value;
        // When the player sees the offer, it gets an earlier end than the config has.
        const int OneMinuteInMs = 60_000;
        // The offer has about 47.5 hours left, so an end in one minute is earlier and replaces the
        // configured one.
        savedOffer.StartOfferCountdown(savedOffer.GetCurrentTimeMsForOffer() + OneMinuteInMs);
        long endBefore = savedOffer.CalculatedEndTimeMillis;

        // The new cap makes the game read the schedule again, which contains the configured end.
        const int NewCap = 5;
        offer.OfferSchedule!.ActiveDates[0].Cap = NewCap;
        _game.RunFor(2);

        Assert.Equal(endBefore, savedOffer.CalculatedEndTimeMillis);
        // Proves that the schedule was read again. Without this check, the unchanged end could
        // also mean that nothing had happened.
        Assert.Equal(NewCap, savedOffer.Cap);
    }

    /// <summary>An unseen offer opens before the starter pack during its last 36 hours.</summary>
    private const double HoursLeftAfterStart = 47.5,
        HoursLeftNearEnd = 25;

    /// <summary>
    /// With 47.5 hours left, the offer is not yet in its last 36 hours, so the starter pack comes
    /// first.
    /// </summary>
    [Fact]
    public void TheOfferOpensAtTheNextHomeVisitAfterTheStarterPack()
    {
        StartWithStarterPackAndOffer(HoursLeftAfterStart);
        Assert.Equal(nameof(StarterPackPopup), GoHomeAndGetOfferPopupName());
        // Leaves the home screen, so that the following call makes a new visit.
        _game.Tap("PlayButton");
        Assert.Equal(nameof(SpecialOfferPopup), GoHomeAndGetOfferPopupName());
    }

    /// <summary>
    /// After one day, 23.5 of the 47.5 hours are left, so the offer is still running when the game
    /// returns.
    /// </summary>
    [Fact]
    public void TheOfferOpensOnTheDayAfterTheStarterPack()
    {
        StartWithStarterPackAndOffer(HoursLeftAfterStart);
        Assert.Equal(nameof(StarterPackPopup), GoHomeAndGetOfferPopupName());
        _game.Restart(SecondsPerDay);
        Assert.Equal(nameof(SpecialOfferPopup), GoHomeAndGetOfferPopupName());
    }

    /// <summary>
    /// 25 hours are within the last 36, so the unseen offer comes first. A day later it has an hour
    /// left but has been seen, and the starter pack gets its turn.
    /// </summary>
    [Fact]
    public void AnOfferThatEndsSoonOpensBeforeTheStarterPack()
    {
        StartWithStarterPackAndOffer(HoursLeftNearEnd);
        Assert.Equal(nameof(SpecialOfferPopup), GoHomeAndGetOfferPopupName());
        _game.Restart(SecondsPerDay);
        Assert.Equal(nameof(StarterPackPopup), GoHomeAndGetOfferPopupName());
    }

    /// <summary>
    /// Counts back from the end of the offer at 118 hours: 47.5 hours left means a start at 70.5,
    /// and 25 hours left a start at 93.
    /// </summary>
    private void StartWithStarterPackAndOffer(double hoursUntilOfferEnds)
    {
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        const double SecondsUntilOfferEnds = SecondsUntilOfferStarts + 2 * SecondsPerDay;
        _game.StartAtLevel(9, SecondsUntilOfferEnds - hoursUntilOfferEnds * SecondsPerHour, isStarterPackOffered: true);
    }

    /// <summary>
    /// Reads the name before closing the popups, because PopupName changes with them. Fails if
    /// neither of the two popups appears.
    /// </summary>
    private string GoHomeAndGetOfferPopupName()
    {
        Assert.True(_game.GoHomeAndClosePopupsUntil(() => _game.PopupName is nameof(StarterPackPopup) or nameof(SpecialOfferPopup)));
        var offer = _game.PopupName;
        _game.CloseAllPopups();
        return offer;
    }

    /// <summary>
    /// The home visit that shows the popup is the only difference from the setup of the next test.
    /// The offer then lasts until its own end, which the two-day jump passes.
    /// </summary>
    [Fact]
    public void AnOfferSeenByThePlayerStaysWhenTheCalendarDropsIt()
    {
        StartOnWeekend();
        Assert.True(_game.GoHomeAndClosePopupsUntil<SpecialOfferPopup>());
        ReplaceScheduledOfferAndRestart();
        Assert.NotNull(OfferHandler.ActiveScheduledOffer);
        AdvanceTime(2 * SecondsPerDay);
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    [Fact]
    public void AnOfferNotYetSeenByThePlayerEndsWhenTheCalendarDropsIt()
    {
        StartOnWeekend();
        ReplaceScheduledOfferAndRestart();
        Assert.Null(OfferHandler.ActiveScheduledOffer);
        AdvanceTime(2 * SecondsPerDay);
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    /// <summary>
    /// Publishes an edited calendar through the fake online services and restarts, so that the game
    /// loads it. The edit is made on a deep clone, since the built-in JSON would otherwise stay
    /// changed for later readers.
    /// </summary>
    private void ReplaceScheduledOfferAndRestart()
    {
        // The other offer runs on all seven days of each week.
        var calendar = RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
        foreach (var part in calendar.SelectTokens("OfferCalendar.Weeks[*].Parts[*]"))
            (part["StartDay"], part["DurationDays"], part["DefaultOfferIDs"]) = (0, 7, new JArray("another"));
        _game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        _game.Restart(60);
        _game.RunFor(2);
    }

    [Fact]
    public void AnOfferOpensAutomaticallyNoMoreOftenThanItsCap()
    {
        StartOnWeekend();
        Assert.True(OpensWithCapOfTwo());
        _game.Restart(60);
        Assert.True(OpensWithCapOfTwo());
        _game.Restart(60);
        Assert.False(OpensWithCapOfTwo());

        // Sets the cap again on each call, because it is changed only in the loaded config, and
        // runs a second so that the game can take it over. The result is stored before Escape
        // closes the popup.
        bool OpensWithCapOfTwo()
        {
            OfferHandler.ActiveScheduledOffer!.Value.Config.OfferSchedule!.ActiveDates.ForEach(window => window.Cap = 2);
            _game.RunFor(1);
            var isOpen = _game.GoHomeAndClosePopupsUntil<SpecialOfferPopup>();
            _game.PressKey(Key.Escape);
            _game.RunFor(2);
            return isOpen;
        }
    }

    [Fact]
    public void AnUnclaimedGiftIsGrantedWhenAnotherOfferReplacesItsOffer()
    {
        StartOnWeekend();
        WaitForOfferWithGift();
        int boostersBefore = CountBoosters();
        ReplaceOfferWhoseGiftIsUnclaimed();
        Assert.Equal(boostersBefore + BoostersInGift, CountBoosters());
    }

    [Fact]
    public void AGiftThatCannotBeGrantedDoesNotKeepTheNextOfferFromStarting()
    {
        StartOnWeekend();
        WaitForOfferWithGift();
        _game.ExpectedErrorText = nameof(NullReferenceException);
        // Granting this gift hits the null booster and throws. The helper below then checks that
        // the next offer has started all the same.
        OfferHandler.ActiveScheduledOffer!.Value.SavedOffer.Gifts = [new() { Boosters = [null!] }];
        ReplaceOfferWhoseGiftIsUnclaimed();
    }

    /// <summary>
    /// Makes the running offer end with a bought package and an open gift, and fails unless the
    /// next offer is active one second later. The callers check what became of the gift.
    /// </summary>
    private void ReplaceOfferWhoseGiftIsUnclaimed()
    {
        var (firstOffer, savedOffer) = OfferHandler.ActiveScheduledOffer!.Value;
        BuyPackageWithoutClaimingItsGift();
        EndFirstOffer();
        var nextOffer = ScheduleNextOfferAtTheSameTime();
        _game.RunFor(1);
        Assert.Equal(nextOffer, OfferHandler.ActiveScheduledOffer?.Config);

        // Marks the package as bought directly in the save, without a payment. The flag of the
        // gift at index 1 stays false.
        void BuyPackageWithoutClaimingItsGift() => savedOffer.PackageClaimed[0] = true;

        // One millisecond before the offer's own current time is already over, so the next frames
        // end the offer.
        void EndFirstOffer() => savedOffer.CalculatedEndTimeMillis = savedOffer.GetCurrentTimeMsForOffer() - 1;

        // Plans the first offer in the list that is not the running one, and moves it to index 0,
        // ahead of the offer that has just ended.
        SpecialOfferConfig ScheduleNextOfferAtTheSameTime()
        {
            var allOffers = OfferHandler.Schedule.Offers.SpecialOffers;
            var next = allOffers.First(offer => offer != firstOffer);
            PlanOfferForThisWeekend(next);
            allOffers.Remove(next);
            allOffers.Insert(0, next);
            return next;
        }
    }

    /// <summary>
    /// Covers three of the four combinations. The remaining one, where only the second opens
    /// automatically, is the next test, since there both offers run.
    /// </summary>
    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, false)]
    public void ASecondOfferWaitsForTheFirstUnlessOnlyTheSecondOpensAutomatically(
        bool isFirstOpenedAutomatically,
        bool isSecondOpenedAutomatically
    )
    {
        var (firstOffer, startedOffers) = ScheduleSimultaneousOffers(isFirstOpenedAutomatically, isSecondOpenedAutomatically);
        Assert.Equal([firstOffer], startedOffers);
    }

    [Fact]
    public void ASecondOfferRunsBesideTheFirstIfOnlyTheSecondOpensAutomatically()
    {
        var (firstOffer, startedOffers) = ScheduleSimultaneousOffers(isFirstOpenedAutomatically: false, isSecondOpenedAutomatically: true);
        Assert.Equal(2, startedOffers.Count);
        Assert.Contains(firstOffer, startedOffers);
    }

    [Fact]
    public void SeeingAnOfferLateDoesNotExtendIt()
    {
        StartOnWeekend();
        var savedOffer = OfferHandler.ActiveScheduledOffer!.Value.SavedOffer;
        var end = savedOffer.CalculatedEndTimeMillis;
        const int OneMinuteInMs = 60_000;
        // The earlier end wins: the requested one is a minute after the current end, so the
        // current end has to stay.
        savedOffer.StartOfferCountdown(end + OneMinuteInMs);
        Assert.Equal(end, savedOffer.CalculatedEndTimeMillis);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ALatePurchaseCountsOnlyForTheOfferRunThatSoldIt(bool isFromCurrentOfferRun)
    {
        StartOnWeekend();
        var (offer, savedOffer) = OfferHandler.ActiveScheduledOffer!.Value;
        // Marks the offer as seen, which the run check below needs, and makes it end now, so the
        // purchase arrives late.
        savedOffer.StartOfferCountdown(savedOffer.GetCurrentTimeMsForOffer());
        var product = offer.Packages[0].FindShopPackage()!;
        // The time at which the player first saw an offer identifies its run.
        var offerRun = isFromCurrentOfferRun ? savedOffer.FirstSeenTime : savedOffer.FirstSeenTime - 1;
        PendingPurchase purchase = new() { OfferID = offer.OfferID, OfferRunId = offerRun };
        PurchaseGranter.GrantPackage(product, purchase, _game.GameRoot.PlayerSave);
        // Looks at both places where a purchase can leave a trace, the claim counter and the flags
        // of the packages.
        var isCounted = savedOffer.OfferClaimCount > 0 || savedOffer.PackageClaimed.Contains(true);
        Assert.Equal(isFromCurrentOfferRun, isCounted);
    }

    [Fact]
    public void APurchaseBeforeACrashIsGrantedOnceAndItsGiftStaysClaimable()
    {
        StartOnWeekend();
        WaitForOfferWithGift();

        int gemsBefore = _game.User.Gem;
        BuyDoubleTreatAndCrash();
        Assert.Equal(gemsBefore + GemsInDoubleTreat, _game.User.Gem);
        var (isPackageBought, isGiftClaimed) = (true, false);
        // Compares the whole list, so it also checks that the offer has exactly one package and
        // one gift.
        Assert.Equal([isPackageBought, isGiftClaimed], OfferHandler.ActiveScheduledOffer!.Value.SavedOffer.PackageClaimed);

        int boostersBefore = CountBoosters();
        OpenOfferAgain();
        ClaimGift();
        Assert.Equal(boostersBefore + BoostersInGift, CountBoosters());
        Assert.Null(OfferHandler.ActiveScheduledOffer);

        // Makes sure that the completed offer does not return from the save after a restart.
        _game.Restart(60);
        _game.RunFor(2);
        Assert.Null(OfferHandler.ActiveScheduledOffer);

        // Crashes a tenth of a second after the payment is confirmed, before the player could have
        // closed any popup. The purchase has to be completed after the new start.
        void BuyDoubleTreatAndCrash()
        {
            PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(DoubleTreatOfferId)!);
            _game.ConfirmPurchase();
            _game.RunFor(0.1f);
            _game.SimulateCrash();
            _game.Start().RunFor(3);
        }

        // Closes whatever popup is open, or else switches between board and home to cause another
        // visit. It gives up without an error after 40 rounds, which leaves the failure to the
        // steps that follow.
        void OpenOfferAgain()
        {
            for (int tries = 0; tries < 40 && _game.PopupName != nameof(SpecialOfferPopup); tries++)
            {
                if (_game.PopupName != "none")
                    _game.PressKey(Key.Escape);
                else
                    // Only two popups open automatically on each visit.
                    _game.Tap(_game.ScreenName == "board" ? "HomeButton" : "PlayButton");
                _game.RunFor(3);
            }
        }

        void ClaimGift()
        {
            _game.Tap("PackageViews/PurchaseButton");
            _game.RunFor(4);
        }
    }

    [Fact]
    public void AnUnclaimedGiftIsGrantedWhenItsOfferEnds()
    {
        BuyDoubleTreatWithoutClaimingItsGift();
        const double LongerThanTheOffer = 4 * SecondsPerDay;
        // Four days exceed the two that an offer lasts. The clock only jumps here; the assertion
        // helper runs the frames in which the game notices.
        AssertUnclaimedGiftIsGranted(() => Device.AdvanceVirtualTime(LongerThanTheOffer));
    }

    [Fact]
    public void AnUnclaimedGiftIsGrantedWhenItsOfferIsSwitchedOff()
    {
        BuyDoubleTreatWithoutClaimingItsGift();
        AssertUnclaimedGiftIsGranted(() => OfferHandler.FindOfferConfig(DoubleTreatOfferId)!.Active = false);
    }

    [Fact]
    public void AnUnclaimedGiftIsGrantedWhenItsOfferHasNoGiftAnyMore()
    {
        // The number after the plus sign counts the gifts, so this type has none and the gift
        // already earned is no longer part of the offer.
        const string OnePackageWithoutGift = "1+0";
        BuyDoubleTreatWithoutClaimingItsGift();
        AssertUnclaimedGiftIsGranted(() => OfferHandler.FindOfferConfig(DoubleTreatOfferId)!.Type = OnePackageWithoutGift);
    }

    /// <summary>
    /// Goes through the popups as a player would: buy, continue from the purchase popup back to the
    /// offer, then leave with Escape while the gift is still open.
    /// </summary>
    private void BuyDoubleTreatWithoutClaimingItsGift()
    {
        RestartOnHomeScreen();
        _game.CallCheat("ShowOffer", $"offer={DoubleTreatOfferId}");
        _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
        _game.Tap("PackageViews/PurchaseButton");
        _game.ConfirmPurchase();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.Tap("ContinueButton");
        _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
    }

    /// <summary>
    /// Counts the boosters first, then makes the offer unavailable and waits for the reward popup.
    /// The gift must arrive although the offer can no longer be found by its ID.
    /// </summary>
    private void AssertUnclaimedGiftIsGranted(Action makeOfferUnavailable)
    {
        int boosters = CountBoosters();
        makeOfferUnavailable();
        _game.RunUntil(() => _game.PopupName == nameof(RewardPresentationPopup));
        Assert.Equal(boosters + BoostersInGift, CountBoosters());
        Assert.Null(OfferHandler.FindOfferById(DoubleTreatOfferId));
        // A second start must not grant the gift again, so the total has to stay the same.
        _game.Restart(60);
        _game.RunFor(2);
        Assert.Equal(boosters + BoostersInGift, CountBoosters());
    }

    /// <summary>
    /// Positions in the package list of the triple treat after the test has given the first gift a
    /// price.
    /// </summary>
    private const int IndexOfPackageWithoutGift = 0,
        IndexOfPackageWithGift = 1,
        IndexOfGiftPackage = 2;

    /// <summary>The gift belongs to the second package.</summary>
    [Theory]
    [InlineData(IndexOfPackageWithoutGift)]
    [InlineData(IndexOfPackageWithGift, IndexOfGiftPackage)]
    public void AnEndingOfferGrantsOnlyTheGiftsOfPurchasedPackages(int boughtPackage, params int[] grantedGifts)
    {
        RestartOnHomeScreen();
        var packages = OfferHandler.FindOfferConfig(TripleTreatOfferId)!.Packages;
        // Turns the first gift into a package with a price.
        (packages[IndexOfPackageWithGift].IsFree, packages[IndexOfPackageWithGift].SerializedPackageID) = (false, "weekend_energy");
        // The configured gift is only an item, without gems or energy.
        packages[IndexOfGiftPackage].Rewards.GemAmount = 7;
        _game.CallCheat("ShowOffer", $"offer={TripleTreatOfferId}");
        // Taken before the purchase, so the difference at the end covers the bought package and
        // the gifts together.
        var before = GetGemsAndEnergy();
        BuyPackage(boughtPackage);
        const double LongerThanTheOffer = 4 * SecondsPerDay;
        Device.AdvanceVirtualTime(LongerThanTheOffer);
        _game.CloseAllPopups();
        // Appending the bought package also keeps the list from being empty, which Aggregate
        // without a start value would reject.
        var expected = grantedGifts
            .Append(boughtPackage)
            .Select(package => packages[package].Rewards.ConfiguredContents)
            .Aggregate((all, more) => all.CombineWith(more));
        Assert.Equal((before.Gems + expected.Gems, before.Energy + expected.Energy), GetGemsAndEnergy());

        (int Gems, int Energy) GetGemsAndEnergy() => (_game.User.Gem, _game.User.Energy);
    }

    /// <summary>
    /// The last argument is the number of claim flags after the change: 1 + 2 = 3 for "1+2" and 1 +
    /// 1 = 2 for "1+1". The saved list has to grow or shrink to that length.
    /// </summary>
    [Theory]
    // "1+2" is one package with two gifts.
    [InlineData("1+1", "1+2", 3)]
    [InlineData("1+2", "1+1", 2)]
    [InlineData("1+0", "1+2", 3)]
    public void AnOfferWhoseTypeChangesCanStillBeBought(string type, string newType, int packagesOfNewType)
    {
        RestartOnHomeScreen();
        var offer = OfferHandler.FindOfferConfig(TripleTreatOfferId)!;
        offer.Type = type;
        OpenAndCloseOffer();
        offer.Type = newType;
        _game.RunFor(2);
        OpenOfferFromItsIcon();
        const int FirstPackage = 0;
        BuyPackage(FirstPackage);
        // Yields true, false, false for three packages, so neither missing nor surplus flags pass.
        var isOnlyFirstClaimed = Enumerable.Range(0, packagesOfNewType).Select(package => package == FirstPackage);
        Assert.Equal(isOnlyFirstClaimed, OfferHandler.ActiveScheduledOffer!.Value.SavedOffer.PackageClaimed);

        // Shows the offer once under its first type, so the offer is already running when the type
        // changes.
        void OpenAndCloseOffer()
        {
            _game.CallCheat("ShowOffer", $"offer={TripleTreatOfferId}");
            _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
            _game.RunFor(1);
            _game.PressKey(Key.Escape);
            _game.RunFor(2);
        }

        void OpenOfferFromItsIcon() =>
            _game.Tap(Camera.WorldToScreen(Node.Root.GetComponentInChildren<SpecialOfferHomeIcon>()!.Button!.Node.WorldRect.Center));
    }

    /// <summary>Older versions saved only the package that the player clicked last.</summary>
    [Fact]
    public void APurchaseOfAnOlderVersionIsGrantedOnlyIfItsPackageWasClickedLast()
    {
        RestartOnHomeScreen();
        var gemsBefore = _game.User.Gem;
        var savedOffers = _game.GameRoot.PlayerSave.GetPopupOffersEntity();
        var boughtPackage = OfferHandler.FindOfferConfig(DoubleTreatOfferId)!.Packages[0];
        var otherPackage = OfferHandler.FindOfferConfig(TripleTreatOfferId)!.Packages[0];
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(DoubleTreatOfferId)!);
        _game.RunFor(2);
        // StartPurchase has to come first, as it begins the payment that is confirmed later.
        // Removing the pending record afterwards leaves the last clicked package as the only hint
        // to what was bought.
        RemovePendingPurchaseAndOffers();

        // The clicked package differs from the paid one, so the confirmed payment must add no gems
        // and show no popup.
        savedOffers.LastClickedOfferPackage = otherPackage;
        _game.ConfirmPurchase();
        _game.RunFor(3);
        Assert.Equal("none", _game.PopupName);
        Assert.Equal(gemsBefore, _game.User.Gem);

        savedOffers.LastClickedOfferPackage = boughtPackage;
        // The restart reads the save again, so the new value has to be saved first.
        EventRaiser.RequestPlayerDataSave();
        // The store reports the purchase again, because the game has not confirmed it.
        _game.Restart();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(gemsBefore + GemsInDoubleTreat, _game.User.Gem);
        // Fetches the offers anew, because savedOffers still refers to the data from before the
        // restart. The hint must be gone once it has been used.
        Assert.Null(_game.GameRoot.PlayerSave.GetPopupOffersEntity().LastClickedOfferPackage);

        void RemovePendingPurchaseAndOffers()
        {
            savedOffers.PendingPurchases.Clear();
            OfferHandler.Schedule.Offers.SpecialOffers.ForEach(offer => offer.Active = false);
        }
    }

    [Fact]
    public void BothGiftsOfAnOfferCanBeClaimedOneAfterTheOther()
    {
        RestartOnHomeScreen();
        _game.CallCheat("ShowOffer", $"offer={TripleTreatOfferId}");
        int energyBefore = _game.User.Energy;

        const int Package = 0,
            FirstGift = 1,
            SecondGift = 2;
        BuyPackage(Package);
        _game.RunUntil(() => _game.AcceptsInput);
        _game.RunFor(1);
        // Closes the purchase popup. The gift buttons can be tapped only when the offer popup is
        // in front again, which TapButtonOfPackage waits for.
        _game.Tap("ContinueButton");
        TapButtonOfPackage(FirstGift);
        TapButtonOfPackage(SecondGift);

        _game.RunFor(4);
        const int EnergyInFirstGift = 250;
        // The whole change in energy equals the first gift, so the package and the second gift
        // must add none.
        Assert.Equal(energyBefore + EnergyInFirstGift, _game.User.Energy);
        // The offer ends when its last gift is claimed.
        Assert.Null(OfferHandler.ActiveScheduledOffer);
    }

    /// <summary>
    /// Sums over all kinds of boosters, so the tests need not know which kind a gift contains.
    /// </summary>
    private int CountBoosters() => _game.User.Boosters.Sum(booster => booster.BoosterCount);

    /// <summary>
    /// Restarts a week later at a time, which keeps the time of the week, until an offer with one
    /// package and one gift is active. A week without an offer counts as a miss, since null differs
    /// from "1+1". Fails after four restarts.
    /// </summary>
    private void WaitForOfferWithGift()
    {
        for (int weeks = 0; OfferHandler.ActiveScheduledOffer?.Config.Type != "1+1"; weeks++)
        {
            Assert.True(weeks < 4);
            _game.Restart(SecondsPerWeek);
            _game.RunFor(2);
        }
    }

    /// <summary>
    /// Leaves the PurchaseCompletePopup open, so a caller that goes on in the offer has to close
    /// it.
    /// </summary>
    private void BuyPackage(int packageIndex)
    {
        TapButtonOfPackage(packageIndex);
        _game.ConfirmPurchase();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup));
    }

    /// <summary>
    /// Taps by position, because the buttons of the packages share one path and only the index
    /// tells them apart. The index must exist in PackageViews.
    /// </summary>
    private void TapButtonOfPackage(int packageIndex)
    {
        _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
        _game.RunFor(1);
        var button = PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[packageIndex].PurchaseButton;
        _game.Tap(Camera.WorldToScreen(button.Node.WorldPosition));
    }

    /// <summary>
    /// Starts while no weekend offer is scheduled, so a test can choose its own offer by cheat.
    /// Leaves the board if the game begins there.
    /// </summary>
    private void RestartOnHomeScreen()
    {
        StartOnWednesday();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
    }

    private void StartOnWednesday() => StartGameLater(0);

    /// <summary>
    /// Lands half an hour after the start of the offer, with 47.5 hours left.
    /// </summary>
    private void StartOnWeekend() => StartGameLater(SecondsUntilWeekendHasStarted);

    /// <summary>
    /// The feature has to be enabled before the game starts. The two seconds afterwards give the
    /// schedule time to start an offer.
    /// </summary>
    private void StartGameLater(double secondsLater)
    {
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        _game.StartAtLevel(9, secondsLater);
        _game.RunFor(2);
    }

    /// <summary>Returns the first offer and all that have started.</summary>
    private (SpecialOfferEntity FirstOffer, List<SpecialOfferEntity> StartedOffers) ScheduleSimultaneousOffers(
        bool isFirstOpenedAutomatically,
        bool isSecondOpenedAutomatically
    )
    {
        StartOnWeekend();
        var (first, savedOffer) = OfferHandler.ActiveScheduledOffer!.Value;
        // The running offer gets its flag on the saved entity, the other one on its config,
        // because only the first has started so far.
        var next = OfferHandler.Schedule.Offers.SpecialOffers.First(offer => offer != first);
        (savedOffer.IsSpecialOffer, next.IsSpecial) = (isFirstOpenedAutomatically, isSecondOpenedAutomatically);
        PlanOfferForThisWeekend(next);
        _game.RunFor(1);
        // Returns the list of the save itself, which after the second above contains the other
        // offer only if it was allowed to start.
        return (savedOffer, _game.GameRoot.PlayerSave.GetPopupOffersEntity().Offers);
    }

    /// <summary>
    /// The window opens an hour ago and closes in a day, so it contains the current time and the
    /// offer may start at once.
    /// </summary>
    private static void PlanOfferForThisWeekend(SpecialOfferConfig offer)
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        OfferHandler.Schedule.PlanOffer(offer, startMs: now - DateUtils.MsPerHour, endMs: now + DateUtils.MsPerDay);
    }

    /// <summary>
    /// The jump alone runs no frames, so two seconds follow in which the game can start or end
    /// offers. Each call therefore moves time slightly further than asked.
    /// </summary>
    private void AdvanceTime(double seconds)
    {
        Device.AdvanceVirtualTime(seconds);
        _game.RunFor(2);
    }
}

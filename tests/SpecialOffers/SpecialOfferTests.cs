using Newtonsoft.Json.Linq;

namespace Tests.SpecialOfferTests;

/// <summary>The weekend's offer. Time begins on a Wednesday.</summary>
public sealed class SpecialOfferTests : IDisposable
{
    private const double Hour = 3600,
        Day = 24 * Hour,
        Week = 7 * Day,
        ToSaturday = 2 * Day + 21.5 * Hour;

    private readonly HeadlessGame _game = new(isDeveloper: true);

    private static SpecialOfferHandler Offers => SpecialOfferHandler.Current!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void It_comes_while_the_game_runs_and_goes_when_its_days_are_over()
    {
        Begin(0);
        Assert.Null(Offers.ActiveCalendarOffer);
        Wait(ToSaturday);
        Assert.Null(Offers.ActiveCalendarOffer);
        Wait(Hour);
        Assert.NotNull(Offers.ActiveCalendarOffer);
        Wait(2 * Day);
        Assert.Null(Offers.ActiveCalendarOffer);
    }

    [Fact]
    public void A_rest_that_began_under_a_wrong_clock_keeps_no_offer_away()
    {
        Begin(0);
        _game.Master.BoardEntity.PopupOffersEntity!.SpecialOfferIntervals.Add(
            new() { FeatureID = "weekend", RefreshTime = DateUtils.GetCurrentMilliseconds() + 60L * 24 * 3_600_000 }
        );
        Wait(ToSaturday + Hour);
        Assert.NotNull(Offers.ActiveCalendarOffer);
    }

    [Fact]
    public void After_an_offer_there_is_a_rest_if_the_makers_want_one()
    {
        Begin(ToSaturday + Hour);
        _game.Master.SpecialOffersConfig!.FeatureOfferIntervalSeconds = (int)(8 * Day);
        List<bool> weekends = [];
        for (int week = 0; week < 4; week++, Wait(5 * Day))
        {
            weekends.Add(Offers.ActiveCalendarOffer != null);
            Wait(2 * Day);
        }
        Assert.Equal([true, false, true, false], weekends);
    }

    [Fact]
    public void The_configuration_that_all_read_keeps_its_own_days()
    {
        Begin(ToSaturday + Hour);
        var offer = Offers.ActiveCalendarOffer!.Value.Config;
        var delivered = SpecialOffersFeature.Config.Value.SpecialOffers.Single(each => each.OfferID == offer.OfferID);
        Assert.NotEqual(offer.OfferSchedule!.ActiveDates[0].TimeEnd, delivered.OfferSchedule!.ActiveDates[0].TimeEnd);
    }

    /// <summary>A newer plan may speak of what this game does not know.</summary>
    [Fact]
    public void WhatCannotBeShownOrGivenIsNotOffered()
    {
        Begin(ToSaturday + Hour);
        var (offer, plan) = (Offers.ActiveCalendarOffer!.Value.Config, _game.Master.SpecialOffersConfig!);
        var (label, packages, level) = (offer.ContentLabel, offer.Packages, plan.DownloadLevel);
        offer.ContentLabel = "Tomorrow";
        Assert.Null(Offers.ActiveCalendarOffer);
        (offer.ContentLabel, offer.Packages) = (label, packages[1..]);
        Assert.Null(Offers.ActiveCalendarOffer);
        (offer.Packages, plan.DownloadLevel) = (packages, _game.User.Level + 1);
        Assert.Null(Offers.ActiveCalendarOffer);
        plan.DownloadLevel = level;
        Assert.NotNull(Offers.ActiveCalendarOffer);
        // Until the service has told the time, nobody knows whether it still runs.
        SDKController.Instance!.AnalyticsEntity!.LastServerTime = 0;
        _game.RunFor(1);
        SDKController.Instance.AnalyticsEntity.LastServerTime = DateUtils.GetCurrentMilliseconds();
        Assert.NotNull(Offers.ActiveCalendarOffer);
    }

    [Fact]
    public void A_changed_plan_leaves_the_promised_time_alone()
    {
        Begin(ToSaturday + Hour);
        var (offer, record) = Offers.ActiveCalendarOffer!.Value;
        record.SaveFirstSeenTime(record.GetOfferClockTime() + 60_000);
        long end = record.CalculatedEndTimeMillis;
        offer.OfferSchedule!.ActiveDates[0].Cap = 5;
        _game.RunFor(2);
        Assert.Equal((5, end), (record.Cap, record.CalculatedEndTimeMillis));
    }

    /// <summary>Each comes in a visit of its own, and the weekend is over before a third day.</summary>
    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(1, Day, false)]
    [InlineData(23.5, Day, true)]
    public void TheStarterPackComesFirstAndKeepsNobodyFromTheOffer(double hoursIntoTheOffer, double secondsBetweenVisits, bool isNearItsEnd)
    {
        HeadlessEngine.EnableFeatures("SpecialOffers");
        _game.ReturnAt(9, ToSaturday + hoursIntoTheOffer * Hour, starterPack: true);
        List<string> met = [];
        for (var visit = 0; visit < 2; visit++)
        {
            Assert.True(_game.ComeHomeTo(() => _game.PopupName is nameof(StarterPackPopup) or nameof(SpecialOfferPopup)));
            met.Add(_game.PopupName);
            _game.ListenFor(() => false);
            if (secondsBetweenVisits > 0)
                _game.Restart(secondsBetweenVisits);
            else
                _game.Tap("PlayButton");
        }
        string[] order = [nameof(StarterPackPopup), nameof(SpecialOfferPopup)];
        Assert.Equal(isNearItsEnd ? order.Reverse() : order, met);
    }

    /// <summary>As long as she hasn't seen it, it has promised nothing.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatSheWasShownStaysThoughThePlanHasDroppedIt(bool isSeen)
    {
        Begin(ToSaturday + Hour);
        if (isSeen)
            Assert.True(_game.ComeHomeTo<SpecialOfferPopup>());
        var calendar = RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
        foreach (var part in calendar.SelectTokens("OfferCalendar.Weeks[*].Parts[*]"))
            (part["StartDay"], part["DurationDays"], part["DefaultOfferIDs"]) = (0, 7, new JArray("another"));
        _game.StartFakeServices().PublishFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        _game.Restart(60);
        _game.RunFor(2);
        Assert.Equal(isSeen, Offers.ActiveCalendarOffer != null);
        Wait(2 * Day);
        Assert.Null(Offers.ActiveCalendarOffer);
    }

    [Fact]
    public void ItComesByItselfNoMoreOftenThanPlanned()
    {
        Begin(ToSaturday + Hour);
        var times = 0;
        for (var starts = 0; starts < 3; starts++, _game.Restart(60))
        {
            Offers.ActiveCalendarOffer!.Value.Config.OfferSchedule!.ActiveDates.ForEach(window => window.Cap = 2);
            _game.RunFor(1);
            if (!_game.ComeHomeTo<SpecialOfferPopup>())
                continue;
            times++;
            _game.PressKey(Key.Escape);
            _game.RunFor(2);
        }
        Assert.Equal(2, times);
    }

    [Fact]
    public void AGiftThatWaitsArrivesAsAnotherOfferTakesItsPlace()
    {
        Begin(ToSaturday + Hour);
        for (int weeks = 0; Offers.ActiveCalendarOffer?.Config.Type != "1+1"; weeks++)
        {
            Assert.True(weeks < 4);
            _game.Restart(Week);
            _game.RunFor(2);
        }
        var ((first, record), plan) = (Offers.ActiveCalendarOffer!.Value, _game.Master.SpecialOffersConfig!.SpecialOffers);
        int boosters = Boosters();
        record.PackageClaimed[0] = true;
        record.CalculatedEndTimeMillis = record.GetOfferClockTime() - 1;
        var next = plan.First(offer => offer != first);
        next.OfferSchedule = first.OfferSchedule;
        plan.Remove(next);
        plan.Insert(0, next);
        _game.RunFor(1);
        Assert.Equal((next, boosters + 2), (Offers.ActiveCalendarOffer?.Config, Boosters()));

        int Boosters() => _game.User.Boosters.Sum(booster => booster.BoosterCount);
    }

    /// <summary>Only what comes by itself finds room beside an offer that doesn't.</summary>
    [Theory]
    [InlineData(true, true, 1)]
    [InlineData(true, false, 1)]
    [InlineData(false, false, 1)]
    [InlineData(false, true, 2)]
    public void AnOfferThatCanStillBeTakenKeepsItsPlace(bool comesByItself, bool nextComesByItself, int offers)
    {
        Begin(ToSaturday + Hour);
        var (first, record) = Offers.ActiveCalendarOffer!.Value;
        var next = _game.Master.SpecialOffersConfig!.SpecialOffers.First(offer => offer != first);
        (record.IsSpecialOffer, next.IsSpecial, next.OfferSchedule) = (comesByItself, nextComesByItself, first.OfferSchedule);
        _game.RunFor(1);
        Assert.Equal(offers, _game.Master.BoardEntity.GetOffers().Offers.Count);
        Assert.Contains(record, _game.Master.BoardEntity.GetOffers().Offers);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(-1, false)]
    public void A_late_order_counts_only_for_the_turn_that_sold_it(long earlier, bool isCounted)
    {
        Begin(ToSaturday + Hour);
        var (offer, record) = Offers.ActiveCalendarOffer!.Value;
        // Whoever sees it late has no more of it than its days.
        var end = record.CalculatedEndTimeMillis;
        record.SaveFirstSeenTime(end + 60_000);
        Assert.Equal(end, record.CalculatedEndTimeMillis);
        var product = offer.Packages[0].GetShopPackage()!;
        PendingPurchase slip = new() { OfferID = offer.OfferID, Turn = record.FirstSeenTime + earlier };
        PurchaseGranter.GrantPackage(product, slip, _game.Master.BoardEntity);
        Assert.Equal(isCounted, record.OfferClaimCount > 0 || record.PackageClaimed.Contains(true));
    }

    [Fact]
    public void What_was_paid_before_a_crash_arrives_once_and_its_gift_can_be_taken()
    {
        Begin(ToSaturday + Hour);
        for (int weeks = 0; Offers.ActiveCalendarOffer?.Config.Type != "1+1"; weeks++)
        {
            Assert.True(weeks < 4);
            _game.Restart(Week);
            _game.RunFor(2);
        }

        int gems = _game.User.Gem;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("double_treat")!);
        _game.ConfirmPurchase();
        _game.RunFor(0.1f);
        _game.SimulateCrash();
        _game.Start().RunFor(3);
        Assert.Equal(gems + 130, _game.User.Gem);
        Assert.Equal([true, false], Offers.ActiveCalendarOffer!.Value.SavedOffer.PackageClaimed);

        int boosters = _game.User.Boosters.Sum(booster => booster.BoosterCount);
        for (int tries = 0; tries < 40 && _game.PopupName != nameof(SpecialOfferPopup); tries++)
        {
            if (_game.PopupName != "none")
                _game.PressKey(Key.Escape);
            else
                // Only two popups open by themselves on each visit home.
                _game.Tap(_game.ScreenName == "board" ? "HomeButton" : "PlayButton");
            _game.RunFor(3);
        }

        _game.Tap("PackageViews/PurchaseButton");
        _game.RunFor(4);
        Assert.Equal(boosters + 2, _game.User.Boosters.Sum(booster => booster.BoosterCount));
        Assert.Null(Offers.ActiveCalendarOffer);
        _game.Restart(60);
        _game.RunFor(2);
        Assert.Null(Offers.ActiveCalendarOffer);
    }

    [Theory]
    [InlineData("is over")]
    [InlineData("has left the plan")]
    [InlineData("is of another kind")]
    public void A_gift_that_was_left_comes_by_itself_when_the_offer(string change)
    {
        BeginAtHome();
        _game.CallCheat("ShowOffer", "offer=double_treat");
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
        int boosters = Boosters();
        var offer = SpecialOfferHandler.FindOfferConfig("double_treat")!;
        if (change == "is over")
            Device.AdvanceVirtualTime(4 * Day);
        else if (change == "has left the plan")
            offer.Active = false;
        else
            offer.Type = "1+0";
        _game.RunUntil(() => _game.PopupName == nameof(RewardsShowPopup));
        Assert.Equal(boosters + 2, Boosters());
        Assert.Null(Offers.FindOfferById("double_treat"));
        _game.Restart(60);
        _game.RunFor(2);
        Assert.Equal(boosters + 2, Boosters());

        int Boosters() => _game.User.Boosters.Sum(booster => booster.BoosterCount);
    }

    /// <summary>Of three packages the second has a price as well. Nobody is given what she has not paid for, nor what comes free with it.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1, 2)]
    public void AsAnOfferEndsOnlyTheGiftsBehindWhatWasBoughtCome(int bought, params int[] gifts)
    {
        BeginAtHome();
        var packages = SpecialOfferHandler.FindOfferConfig("triple_treat")!.Packages;
        (packages[1].IsFree, packages[1].SerializedPackageID) = (false, "weekend_energy");
        _game.CallCheat("ShowOffer", "offer=triple_treat");
        var before = Count();
        Buy(bought);
        Device.AdvanceVirtualTime(4 * Day);
        _game.ListenFor(() => false);
        var paid = gifts
            .Append(bought)
            .Select(package => packages[package].Rewards.OwnContents)
            .Aggregate((all, more) => all.CombineWith(more));
        Assert.Equal((before.Gems + paid.Gems, before.Energy + paid.Energy), Count());

        (int Gems, int Energy) Count() => (_game.User.Gem, _game.User.Energy);
    }

    [Theory]
    [InlineData("1+1", "1+2", 3)]
    [InlineData("1+2", "1+1", 2)]
    [InlineData("1+0", "1+2", 3)]
    public void AnOfferThatBecomesOneOfAnotherKindCanBeOpenedAndBought(string kind, string next, int packages)
    {
        BeginAtHome();
        var offer = SpecialOfferHandler.FindOfferConfig("triple_treat")!;
        offer.Type = kind;
        _game.CallCheat("ShowOffer", "offer=triple_treat");
        _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
        _game.RunFor(1);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        offer.Type = next;
        _game.RunFor(2);
        _game.Tap(Camera.WorldToScreen(Node.Root.GetComponentInChildren<SpecialOfferIcon>()!.Button!.Node.WorldRect.Center));
        Buy(0);
        Assert.Equal(
            Enumerable.Range(0, packages).Select(package => package == 0),
            Offers.ActiveCalendarOffer!.Value.SavedOffer.PackageClaimed
        );
    }

    /// <summary>Older versions only noted down what was pressed last, and the makers may take an offer back.</summary>
    [Fact]
    public void AnOrderWithoutASlipBringsWhatWasPressedAlsoWhenTheOfferIsGone()
    {
        BeginAtHome();
        var (plan, notes, gems) = (_game.Master.SpecialOffersConfig!.SpecialOffers, _game.Master.BoardEntity.GetOffers(), _game.User.Gem);
        var pressed = SpecialOfferHandler.FindOfferConfig("double_treat")!.Packages[0];
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("double_treat")!);
        _game.RunFor(2);
        notes.OrderSlips.Clear();
        notes.LastClickedOfferPackage = SpecialOfferHandler.FindOfferConfig("triple_treat")!.Packages[0];
        plan.ForEach(offer => offer.Active = false);
        _game.ConfirmPurchase();
        _game.RunFor(3);
        Assert.Equal(("none", gems), (_game.PopupName, _game.User.Gem));

        notes.LastClickedOfferPackage = pressed;
        EventBusRaiser.SaveBoard();
        _game.Restart();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal((gems + 130, null), (_game.User.Gem, _game.Master.BoardEntity.GetOffers().LastClickedOfferPackage));
    }

    [Fact]
    public void The_gifts_follow_one_by_one_as_soon_as_the_purchase_has_landed()
    {
        BeginAtHome();
        _game.CallCheat("ShowOffer", "offer=triple_treat");
        int energy = _game.User.Energy;
        for (int package = 0; package < 3; package++)
        {
            _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
            _game.RunFor(1);
            var button = PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[package].PurchaseButton;
            _game.Tap(Camera.WorldToScreen(button.Node.WorldPosition));
            if (package > 0)
                continue;
            _game.ConfirmPurchase();
            _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
            _game.RunFor(1);
            _game.Tap("ContinueButton");
        }

        _game.RunFor(4);
        Assert.Equal(energy + 250, _game.User.Energy);
        Assert.Null(Offers.ActiveCalendarOffer);
    }

    private void Buy(int package)
    {
        _game.RunUntil(() => _game.PopupName == nameof(SpecialOfferPopup) && _game.AcceptsInput);
        _game.RunFor(1);
        var button = PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[package].PurchaseButton;
        _game.Tap(Camera.WorldToScreen(button.Node.WorldPosition));
        _game.ConfirmPurchase();
        _game.RunUntil(() => _game.PopupName == nameof(PurchaseCompletePopup) && _game.AcceptsInput);
    }

    private void BeginAtHome()
    {
        Begin(0);
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        _game.RunUntil(() => _game.ScreenName == "home" && _game.AcceptsInput);
    }

    private void Begin(double secondsLater)
    {
        HeadlessEngine.EnableFeatures("SpecialOffers");
        _game.ReturnAt(9, secondsLater);
        _game.RunFor(2);
    }

    private void Wait(double seconds)
    {
        Device.AdvanceVirtualTime(seconds);
        _game.RunFor(2);
    }
}

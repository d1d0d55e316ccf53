using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>A season ends, pays what it owes, and makes room for the next.</summary>
public sealed class SeasonEndTests
{
    // Three phases full: 10 + 10 energy, 20 coins and 3 gems on the free side; 50 energy, 15 gems and a wand on the other.
    private const int ThreePhases = 161;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoLetsTheLastChancePassKeepsTheFreePresents(bool byKey)
    {
        using var season = AtTheEnd(PassType.None, ThreePhases);
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        season.Tap("ContinueButton");
        Assert.Equal((energy + 20, gems + 3, false), (season.User.Energy, season.User.Gem, season.Record.Removed));
        if (byKey)
        {
            // The question is a warning: the key leads back to the offer, however often it is pressed.
            foreach (var next in new[] { nameof(LastChancePopup), nameof(SeasonPassLastChancePopup), nameof(LastChancePopup) })
            {
                season.Close();
                Assert.Equal((next, false), (season.Game.PopupName, season.Record.Removed));
            }
        }
        else
            season.Tap("SeasonPassLastChancePopup/CloseButton");
        season.Tap("LastChancePopup/QuitButton");
        Assert.Equal((true, energy + 20, gems + 3), (season.Record.Removed, season.User.Energy, season.User.Gem));
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassIcon"));
        season.Crash();
        season.Return(60);
        Assert.True(season.Record.Removed);
    }

    [Fact]
    public void WhatTheLastChanceOffersIsWhatThePassThenPaysOnce()
    {
        using var game = new SeasonGame().OpenSeason();
        foreach (var points in (int[])[99, 100, 300, 450])
        {
            var season = game.Play(new(15) { Point = points, ClaimedRegularPhases = [0, 1, 2, 3] });
            var offered = season.MissedPassRewards.GetValidEntries().MergeEqualEntries().Select(prize => (prize.Id, prize.Amount)).ToList();
            season.SavedProgress.SetPass(PassType.GoldPass);
            Assert.Equal(offered, season.GrantRemainingRewards().Rewards.Select(prize => (prize.Id, prize.Amount)));
            Assert.Equal((true, 0), (season.SavedProgress.Removed, season.GrantRemainingRewards().Rewards.Count));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALastChanceBringsItsPresentsAlsoAfterACrash(bool crashes)
    {
        using var season = AtTheEnd(PassType.None, ThreePhases);
        season.Tap("ContinueButton");
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        // The pass's own energy with that of the first phase, gems, and a wand.
        Assert.Equal(3, PopupManager.FindActivePopup<SeasonPassLastChancePopup>()!.RewardsParent.Children.Count);
        season.Game.Tap("PurchaseButton");
        season.Game.ConfirmPurchase();
        if (crashes)
        {
            season.Game.RunFor(0.1f);
            season.Crash();
            season.Return(90_000);
            Assert.Equal((15, true), (season.Season.Config.ID, season.Record.IsPaid));
            season.Tap("ContinueButton");
        }
        else
            season.Game.RunUntil(() => season.Record.Removed);
        Assert.Equal((energy + 150, gems + 15, true), (season.User.Energy, season.User.Gem, season.Record.Removed));
    }

    [Fact]
    public void TheLastChanceShowsEveryGemThatItBringsAlsoThoseOfTheBank()
    {
        using var season = AtTheEnd(PassType.None, 100, isTrackFull: true);
        season.Tap("ContinueButton");
        var gem = PopupManager
            .FindActivePopup<SeasonPassLastChancePopup>()!
            .RewardsParent.GetComponentsInChildren<RewardView>()
            .First(prize => $"{prize.RewardImage.Sprite}" == "gem");
        var (gems, shown) = (season.User.Gem, int.Parse(gem.AmountText.Text));
        season.Game.Tap("PurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Record.Removed);
        Assert.Equal(gems + shown, season.User.Gem);
    }

    /// <summary>Whoever leaves the game there has had it.</summary>
    [Fact]
    public void ALastChanceIsOfferedOnce()
    {
        using var season = AtTheEnd(PassType.None, ThreePhases);
        season.Tap("ContinueButton");
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassLastChancePopup>());
        season.Crash();
        season.Return(60);
        season.Tap("ContinueButton");
        Assert.Null(PopupManager.FindActivePopup<SeasonPassLastChancePopup>());
        Assert.True(season.Record.Removed);
    }

    /// <summary>The store was slow, and the pass arrives when the player has been offered its presents once more.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APassThatArrivesAtTheLastChanceStillBringsItsPresents(bool isAsked)
    {
        using var season = AtTheEnd(PassType.None, ThreePhases);
        season.Tap("ContinueButton");
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        if (isAsked)
            season.Tap("SeasonPassLastChancePopup/CloseButton");
        PurchaseButton.StartPurchase(season.Season.GetPackage(PassType.GoldPass)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Record.IsPaid);
        season.Settle();
        season.Tap("SeasonPassPurchaseSuccessPopup/ContinueButton");
        season.Tap("SeasonPassFinishPopup/ContinueButton");
        Assert.Equal((true, energy + 250, gems + 15), (season.Record.Removed, season.User.Energy, season.User.Gem));
    }

    [Fact]
    public void APassThatArrivesWhenItsSeasonHasBeenGivenUpComesWithTheNext()
    {
        var store = new ShopTests.ScriptedStore();
        using var season = AtTheEnd(PassType.None, ThreePhases, store);
        foreach (string tap in (string[])["ContinueButton", "SeasonPassLastChancePopup/CloseButton", "LastChancePopup/QuitButton"])
            season.Tap(tap);
        store.Report("season_gold_pass", "t1");
        season.Settle();
        Assert.Equal((nameof(PurchaseFailPopup), 1), (season.Game.PopupName, store.Confirmed.Count));
        season.Return(86400, store);
        Assert.Equal(nameof(SeasonPassPurchaseSuccessPopup), season.Game.PopupName);
        Assert.True(season.User.SeasonPassEntity.GetSeason(16)!.IsPaid);
    }

    /// <summary>It was paid while seasons were switched off, and the one that she was in has ended since.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APassThatWaitsForTheNextSeasonIsNotSpentOnOneThatIsOver(bool takesLastChance)
    {
        var store = new ShopTests.ScriptedStore();
        using var season = new SeasonGame().OpenSeason();
        if (takesLastChance)
            SeasonPassCheats.AddSeasonPoints(ThreePhases);
        var features = Settings.Overrides[FeatureList.OnlyFeaturesSetting];
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "Safe";
        season.Return(0, store);
        store.Report("season_super_pass", "t1");
        season.Game.RunUntil(() => store.Confirmed.Count == 1);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = features;
        season.Return(SeasonGame.UntilTheEnd + 100, store);
        if (takesLastChance)
        {
            season.Tap("ContinueButton");
            season.Game.Tap("PurchaseButton");
            store.Report("season_last_chance", "t2");
            season.Game.RunUntil(() => season.Record.Removed);
        }
        season.Game.ListenFor(() => false);
        season.Return(86400, store);
        Assert.Equal((takesLastChance, true), (season.Record.IsPaid, season.User.SeasonPassEntity.GetSeason(16)!.IsPaidSuper));
    }

    [Fact]
    public void APassHolderTakesTheBankHomeAndTheNextSeasonComesByItselfAtEight()
    {
        using var season = AtTheEnd(PassType.GoldPass, 400, isTrackFull: true);
        int gems = season.User.Gem;
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
        season.Tap("ContinueButton");
        Assert.Equal("100", PopupManager.FindActivePopup<SeasonPassBankPopup>()!.BankGemsText.Text);
        Assert.Equal(gems, season.ShownGems);
        season.Tap("ContinueButton");
        Assert.True(season.Record.Removed && season.User.Gem >= gems + 100);
        Assert.Equal(season.User.Gem, season.ShownGems);

        double untilEight = (new DateTime(2026, 3, 11, 8, 0, 0) - Device.UtcNow).TotalSeconds;
        season.Game.MinimizeFor(untilEight - 15);
        season.Settle();
        season.PassTheGarden();
        Assert.Equal((null, "none"), (CurrentGame.Season, season.Game.PopupName));
        season.Game.RunUntil(() => CurrentGame.Season != null);
        season.Settle();
        Assert.Equal((16, nameof(SeasonPassStartPopup)), (season.Season.Config.ID, season.Game.PopupName));
        season.Tap("ContinueButton");
        Assert.Equal(
            LocalizedTexts.Get("SeasonTea/season_pass_season_title"),
            PopupManager.FindTopLayerPopup<SeasonPassTrackPopup>()!.SeasonPassNameText.Text
        );
    }

    [Fact]
    public void WhoHasClaimedAllFindsOnlyHerBank()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Record.SetPass(PassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack + 400);
        var rules = season.Season.TrackConfig;
        foreach (var phase in Enumerable.Range(0, rules.Phases.Count + 1))
            Assert.True(season.Record.TryMarkAsClaimed(phase, isPaid: false) | season.Record.TryMarkAsClaimed(phase, isPaid: true));
        var (gems, bank) = (season.User.Gem, season.Season.UnclaimedBankGems);
        season.Return(SeasonGame.UntilTheEnd + 100);
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassBankPopup>());
        season.Tap("ContinueButton");
        Assert.Equal((gems + bank, true), (season.User.Gem, season.Record.Removed));
    }

    /// <summary>Who reads an offer as the season ends is not sold a pass for it, but told how it ended.</summary>
    [Fact]
    public void AnOfferGoesWithItsSeason()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(ThreePhases);
        season.Tap("OfferButton");
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GoldPassPurchaseButton"));
        season.Game.ShiftClock(SeasonGame.UntilTheEnd + 1);
        season.Game.RunFor(2);
        season.Settle();
        Assert.Null(HeadlessEngine.FindVisibleNode("GoldPassPurchaseButton"));
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassEndPopup>());
    }

    /// <summary>Its look has to be there for the farewell, but only for who is owed one.</summary>
    [Fact]
    public void AfterItsEndASeasonIsFetchedOnlyForWhoTookPart()
    {
        using var season = new SeasonGame();
        season.Game.RunFor(1);
        var label = season.Season.Config.ContentLabel;
        Assert.Equal([label], SeasonPassHandler.Current!.GetContentLabels());
        season.Game.ShiftClock(SeasonGame.UntilTheEnd + 1);
        Assert.Empty(SeasonPassHandler.Current.GetContentLabels());
        season.Record.IsOpenedBefore = true;
        Assert.Equal([label], SeasonPassHandler.Current.GetContentLabels());
    }

    /// <summary>A wrong clock had ended the season.</summary>
    [Fact]
    public void ABankThatWasPaidTooEarlyPaysOnlyWhatHasJoinedItSince()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Record.SetPass(PassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack + 400);
        int bank = season.Season.UnclaimedBankGems;
        Assert.True(bank > 0);
        season.Record.PaidBankGems = bank - 1;
        Assert.Equal(1, season.Season.UnclaimedBankGems);
    }

    [Fact]
    public void WhoStaysAwayForTwoMonthsStillGetsWhatWasPaidFor()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Record.SetPass(PassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(ThreePhases);
        int gems = season.User.Gem;
        season.Return(60 * 86400);
        var (claims, points) = (new Heard<ReportEvents.SeasonPassRewardClaimed>(), season.Record.Point);
        Assert.Equal((15, true), (season.Season.Config.ID, season.Record.IsFinished));
        while (!season.Record.Removed)
            season.Tap("ContinueButton");
        Assert.Equal(gems + 18, season.User.Gem);
        season.Game.RunUntil(() => CurrentGame.Season?.Config.ID == 17);
        var late = claims.Where(claim => claim.IsAfterSeason).ToList();
        Assert.Equal([false, true], late.Select(claim => claim.IsPaid).Distinct());
        Assert.All(claims, claim => Assert.Equal((points, 15), claim.Season));
    }

    [Fact]
    public void ASeasonThatEndsOverTheBoardIsSettledAtHome()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(ThreePhases);
        season.Close();
        // Its icon there is news only once.
        var shown = new Heard<ReportEvents.ElementShown>();
        season.Tap("PlayButton");
        season.Tap("HomeButton");
        season.Tap("PlayButton");
        Assert.Single(shown, element => $"{element}".Contains("season_pass_scrollable"));
        season.Game.MinimizeFor(SeasonGame.UntilTheEnd + 1);
        season.Game.RunFor(1);
        Assert.Equal(
            (true, LocalizedTexts.Get("key_finished")),
            (season.Record.IsFinished, SeasonPassHandler.FindTaskStripIcon()!.StatusText.Text)
        );
        season.SwipeStrip();
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal(("home", nameof(SeasonPassRemainingRewardsPopup)), (season.Game.ScreenName, season.Game.PopupName));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASeasonThatAWrongClockEndedGoesOn(bool restarts)
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(ThreePhases);
        season.Close();
        season.Tap("PlayButton");
        season.Game.ShiftClock(SeasonGame.UntilTheEnd + 1);
        season.Game.RunFor(1);
        Assert.True(season.Record.IsFinished);

        if (restarts)
            season.Return(-SeasonGame.UntilTheEnd);
        else
            season.Game.ShiftClock(-SeasonGame.UntilTheEnd);
        season.Game.RunFor(1);
        Assert.Equal((15, false), (season.Season.Config.ID, season.Record.IsFinished));
        Assert.True(season.Season.CanGainPoints);
    }

    [Theory]
    [InlineData(30, 6)]
    [InlineData(31, 0)]
    public void RemindersComeOnlyWhileTheEndIsInSight(int days, int count)
    {
        using var season = new SeasonGame().OpenSeason();
        var running = season.Season.Config;
        running.StartTime = DateUtils.GetCurrentMilliseconds();
        running.EndTime = running.StartTime + days * DateUtils.OneDayInMilliSeconds;
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        Assert.Equal(
            count,
            NotificationManager.Instance.Centre.ScheduledNotificationsById.Values.Count(reminder =>
                reminder.Data?.Contains("Season15") == true
            )
        );
        // The nearer the end, the fewer days a text speaks of.
        var reminders = SeasonPassHandler.Current!;
        var spoken = Enumerable
            .Range(0, reminders.GetNotificationCount())
            .OrderByDescending(reminders.GetScheduledUnixSeconds)
            .Select(index => (reminders.GetTitleKey(index), reminders.GetDescriptionKey(index)));
        Assert.Equal(
            new[] { 1, 4, 8, 15, 22, 29 }.Select(left => ($"key_notif_season_{left}day_title", $"key_notif_season_{left}day_desc")),
            spoken
        );
    }

    private static SeasonGame AtTheEnd(PassType pass, int points, IPaymentStore? store = null, bool isTrackFull = false)
    {
        var season = new SeasonGame().OpenSeason();
        if (pass != PassType.None)
            season.Record.SetPass(pass);
        SeasonPassCheats.AddSeasonPoints((isTrackFull ? season.WholeTrack : 0) + points);
        season.Return(SeasonGame.UntilTheEnd + 100, store);
        return season;
    }
}

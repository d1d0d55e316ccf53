/*
 * Drives a headless game past the end of season 15 and checks which rewards the player ends up
 * with, which popups appear and when the saved season counts as removed. Most tests open the
 * season, add points, restart the game after the season's end and tap through the popups, then
 * compare the player's energy and gems with amounts read earlier. When those amounts are read
 * decides which rewards the difference covers, so their place between the taps matters. Popups,
 * the current season and the setting overrides are reached through static classes, so every test
 * starts its own SeasonTestGame and disposes it.
 */
using Tests.StartupTests;

namespace Tests.SeasonPassTests;

public sealed class SeasonEndTests
{
    private const int SecondsPerDay = 86_400;

    /// <summary>
    /// The test calendar has consecutive ids: after two months away, the running season is expected
    /// to be NextSeasonId + 1.
    /// </summary>
    private const int SeasonId = 15,
        NextSeasonId = 16;
    /// <summary>
    /// The reward amounts below are what this number of points unlocks, so they have to change
    /// together with it.
    /// </summary>
    private const int PointsForThreePhases = 161;

    // The paid track also has a wand, and the free track 20 coins.
    private const int EnergyOnFreeTrack = 20,
        GemsOnFreeTrack = 3,
        EnergyOnPaidTrack = 50,
        GemsOnPaidTrack = 15;

    // Each package contains energy besides the rewards of the paid track.
    private const int EnergyInGoldPass = 200,
        EnergyInLastChanceOffer = 100;

    /// <summary>
    /// Covers the usual way out of the offer: its close button only leads to a warning, and the
    /// quit button there declines.
    /// </summary>
    [Fact]
    public void DecliningTheLastChanceOfferKeepsTheFreeRewards()
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        // Read before the first tap because that tap grants the free rewards: 20 energy and 3
        // gems.
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        season.Tap("ContinueButton");
        Assert.Equal(energy + EnergyOnFreeTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnFreeTrack, season.User.Gem);
        // The season must outlive the free rewards, as the offer still needs it until the player
        // decides.
        Assert.False(season.SavedSeason.Removed);

        season.Tap("SeasonPassLastChancePopup/CloseButton");
        season.Tap("DeclineOfferPopup/QuitButton");
        // The same totals again: declining neither takes back the free rewards nor grants them a
        // second time.
        Assert.Equal(energy + EnergyOnFreeTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnFreeTrack, season.User.Gem);
        AssertSeasonStaysRemoved(season);
    }

    [Fact]
    public void EscapeSwitchesBetweenTheLastChanceOfferAndItsWarningWithoutDecliningTheOffer()
    {
        const string Offer = nameof(SeasonPassLastChancePopup),
            Warning = nameof(DeclineOfferPopup);
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        season.Tap("ContinueButton");
        Assert.Equal(Offer, season.Game.PopupName);
        // Three rounds cover the way to the warning, back to the offer and to the warning again,
        // so going round in this circle must not decline anything.
        foreach (var nextPopup in new[] { Warning, Offer, Warning })
        {
            season.CloseTopPopup();
            Assert.Equal(nextPopup, season.Game.PopupName);
            Assert.False(season.SavedSeason.Removed);
        }
    }

    [Fact]
    public void PressingEscapeAndThenQuittingDeclinesTheLastChanceOfferAndKeepsTheFreeRewards()
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        season.Tap("ContinueButton");
        season.Game.PressKey(Key.Escape);
        // The key press does not wait for the free rewards from the tap before it, so the test
        // waits here before it taps again.
        season.WaitUntilRewardsHaveLanded();
        season.Tap("DeclineOfferPopup/QuitButton");
        Assert.Equal(energy + EnergyOnFreeTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnFreeTrack, season.User.Gem);
        AssertSeasonStaysRemoved(season);
    }

    /// <summary>
    /// Checks the removal at once, then after a crash and after an ordinary restart a minute later.
    /// The crash shows that the removal was already saved when the player declined, and the second
    /// restart that nothing brings the season back.
    /// </summary>
    private static void AssertSeasonStaysRemoved(SeasonTestGame season)
    {
        Assert.True(season.SavedSeason.Removed);
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassIcon"));
        season.CrashAndRestart();
        season.RestartLater(60);
        Assert.True(season.SavedSeason.Removed);
    }

    /// <summary>
    /// Works on season objects without popups and compares two separate calculations: what the
    /// offer promises to a player without a pass, and what is granted once the pass is set.
    /// </summary>
    [Fact]
    public void ThePassGrantsTheRewardsOfTheLastChanceOfferExactlyOnce()
    {
        // The point counts sit at the edges: one point short of the first phase, exactly one
        // phase, 50 points into the third phase and exactly three phases.
        const int OneFullPhase = SeasonRulesTests.Phase1Points,
            NoFullPhase = OneFullPhase - 1,
            TwoFullPhases = OneFullPhase + SeasonRulesTests.Phase2Points,
            PartOfThirdPhase = 50,
            ThreeFullPhases = TwoFullPhases + SeasonRulesTests.Phase3Points;
        // Only the rewards of the pass remain.
        int[] phasesWithClaimedFreeReward = [0, 1, 2, 3];
        using var game = new SeasonTestGame().StartSeasonAndOpenTrack();
        foreach (var points in (int[])[NoFullPhase, OneFullPhase, TwoFullPhases + PartOfThirdPhase, ThreeFullPhases])
        {
            // The spread builds a new collection in each round, so claims recorded for one number
            // of points cannot leak into the next round.
            var season = game.CreateSeasonWithThreePhases(
                new(SeasonId) { Point = points, ClaimedRegularPhases = [.. phasesWithClaimedFreeReward] }
            );
            // Has to be read before the pass is set, because it lists what a player misses without
            // one. Equal rewards are merged to match the form in which they are granted.
            var offered = GetAmounts(season.RewardsMissedWithoutPass.GetValidRewards().CombineEqualRewards());
            season.SavedSeasonProgress.SetPassType(SeasonPassType.GoldPass);
            var granted = GetAmounts(season.GrantRemainingRewards().Rewards);
            // Compares ids and amounts in order, so a different order of the same rewards fails
            // too.
            Assert.Equal(offered, granted);
            Assert.True(season.SavedSeasonProgress.Removed);
            // The second call must come back empty; this is the "exactly once" part.
            Assert.Empty(season.GrantRemainingRewards().Rewards);
        }

        static List<(int Id, int Amount)> GetAmounts(IEnumerable<RewardEntry> rewards) =>
            [.. rewards.Select(reward => (reward.Id, reward.Amount))];
    }

    /// <summary>
    /// The expected gain is 100 + 50 = 150 energy and 15 gems. The free rewards are not part of it,
    /// because the helper reads the amounts after they were granted.
    /// </summary>
    [Fact]
    public void BuyingTheLastChanceOfferGrantsItsRewards()
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        var (energy, gems) = BuyLastChanceOfferAndGetPreviousAmounts(season);
        // Confirming the purchase does not grant anything by itself; the game needs to run until
        // it has handled the purchase and removed the season.
        season.Game.RunUntil(() => season.SavedSeason.Removed);
        Assert.Equal(energy + EnergyInLastChanceOffer + EnergyOnPaidTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnPaidTrack, season.User.Gem);
    }

    [Fact]
    public void ABoughtLastChanceOfferGrantsItsRewardsAfterACrash()
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        var (energy, gems) = BuyLastChanceOfferAndGetPreviousAmounts(season);
        // Long enough for the purchase to be under way, but too short for the game to mark the
        // season as paid, which the next check makes sure of.
        season.Game.RunFor(0.1f);
        // The game crashes before it grants the offer.
        Assert.False(season.SavedSeason.IsPaid);
        season.CrashAndRestart();
        // The next season has started, but the offer still belongs to the finished one.
        season.RestartLater(SecondsPerDay);
        Assert.Equal(SeasonId, season.Season.Config.ID);
        // The season was unpaid before the crash, so the restarted game must have picked up the
        // purchase on its own.
        Assert.True(season.SavedSeason.IsPaid);

        season.Tap("ContinueButton");
        // The same gain as without a crash, 150 energy and 15 gems, so the free rewards granted
        // before the crash are not granted again.
        Assert.Equal(energy + EnergyInLastChanceOffer + EnergyOnPaidTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnPaidTrack, season.User.Gem);
        Assert.True(season.SavedSeason.Removed);
    }

    /// <summary>
    /// Accepts the free rewards, which opens the offer, then buys it. The amounts are read between
    /// the two steps, so they include the free rewards but nothing from the offer. It returns
    /// before the offer is granted; the caller has to run the game or restart it.
    /// </summary>
    private static (int Energy, int Gems) BuyLastChanceOfferAndGetPreviousAmounts(SeasonTestGame season)
    {
        season.Tap("ContinueButton");
        var before = (season.User.Energy, season.User.Gem);
        // Energy, gems and a wand.
        Assert.Equal(3, PopupManager.FindActivePopup<SeasonPassLastChancePopup>()!.RewardsParent.Children.Count);
        season.Game.Tap("PurchaseButton");
        season.Game.ConfirmPurchase();
        return before;
    }

    /// <summary>
    /// Compares the number shown in the offer with the gems that arrive, so the test needs no fixed
    /// amount for the full track or the bank.
    /// </summary>
    [Fact]
    public void TheLastChanceOfferShowsAllItsGemsIncludingTheBank()
    {
        using var season = StartAfterSeasonEndWithFullTrack(SeasonPassType.None, bankPoints: 100);
        season.Tap("ContinueButton");
        int gemsBefore = season.User.Gem;
        // Must be read before the purchase, while the offer is still the active popup.
        int shownGems = ReadGemsInOffer();
        season.Game.Tap("PurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.SavedSeason.Removed);
        Assert.Equal(gemsBefore + shownGems, season.User.Gem);

        // Takes the first reward with the gem image, so the offer has to show the gems of the
        // track and the bank as one sum. It throws if there is no such reward or its text is not a
        // plain whole number.
        static int ReadGemsInOffer()
        {
            var rewards = PopupManager.FindActivePopup<SeasonPassLastChancePopup>()!.RewardsParent.GetComponentsInChildren<RewardView>();
            return int.Parse(rewards.First(reward => $"{reward.RewardImage.Sprite}" == "gem").AmountText.Text);
        }
    }

    /// <summary>
    /// The offer counts as seen once it has opened, even if the game crashes before the player
    /// answers it.
    /// </summary>
    [Fact]
    public void TheLastChanceOfferDoesNotReopenAfterARestart()
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        season.Tap("ContinueButton");
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassLastChancePopup>());
        season.CrashAndRestart();
        season.GoHome();
        // The finish popup comes back after the crash, but this time its button removes the season
        // instead of opening the offer.
        season.Tap("SeasonPassFinishPopup/ContinueButton");
        Assert.Null(PopupManager.FindActivePopup<SeasonPassLastChancePopup>());
        Assert.True(season.SavedSeason.Removed);
    }

    /// <summary>The payment store may deliver a pass after the end of its season.</summary>
    /// <param name="isDeclining">True if the player has closed the offer and sees its warning.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APassDeliveredDuringTheLastChanceOfferGrantsItsRewards(bool isDeclining)
    {
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases);
        season.Tap("ContinueButton");
        // Read after the free rewards, so the expected gain is only that of the pass: 200 + 50 =
        // 250 energy and 15 gems.
        var (energy, gems) = (season.User.Energy, season.User.Gem);
        if (isDeclining)
            season.Tap("SeasonPassLastChancePopup/CloseButton");
        // Starts the purchase of the gold pass directly, without a button, since neither the offer
        // nor its warning sells this package.
        PurchaseButton.StartPurchase(season.Season.GetPassPackage(SeasonPassType.GoldPass)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.SavedSeason.IsPaid);
        season.WaitUntilRewardsHaveLanded();
        season.Tap("SeasonPassPurchaseSuccessPopup/ContinueButton");
        // After the popup of the purchase, the finish popup appears again. Only its button closes
        // the season, which is now paid.
        season.Tap("SeasonPassFinishPopup/ContinueButton");
        Assert.True(season.SavedSeason.Removed);
        Assert.Equal(energy + EnergyInGoldPass + EnergyOnPaidTrack, season.User.Energy);
        Assert.Equal(gems + GemsOnPaidTrack, season.User.Gem);
    }

    /// <summary>
    /// With the finished season removed and the next one not yet started, the delivered pass has no
    /// season to unlock.
    /// </summary>
    [Fact]
    public void APassDeliveredAfterItsSeasonClosedUnlocksTheNextSeason()
    {
        var store = new ShopTests.ScriptedPaymentStore();
        using var season = StartAfterSeasonEnd(SeasonPassType.None, PointsForThreePhases, store);
        DeclineLastChanceOffer();

        store.ReportPurchase("season_gold_pass", "t1");
        season.WaitUntilRewardsHaveLanded();
        // The pass is kept for the next season.
        Assert.Equal(nameof(PurchaseFailPopup), season.Game.PopupName);
        // The order is confirmed although the player sees a failure popup, so the game itself has
        // to remember the pass until the next season.
        Assert.Single(store.ConfirmedOrders);

        // One day is enough to reach the next season. The same store object is passed on so that
        // its orders survive the restart.
        season.RestartLater(SecondsPerDay, store);
        Assert.Equal(nameof(SeasonPassPurchaseSuccessPopup), season.Game.PopupName);
        Assert.True(season.User.SeasonPassEntity.FindSavedSeason(NextSeasonId)!.IsPaid);

        void DeclineLastChanceOffer()
        {
            season.Tap("ContinueButton");
            season.Tap("SeasonPassLastChancePopup/CloseButton");
            season.Tap("DeclineOfferPopup/QuitButton");
        }
    }

    /// <summary>
    /// The pass is bought during season 15 but handled while the feature is off. When the feature
    /// returns, that season is over, so the pass must go to season 16 and leave the old one unpaid.
    /// </summary>
    [Fact]
    public void APassBoughtWhileTheSeasonFeatureWasOffUnlocksTheNextSeason()
    {
        var store = new ShopTests.ScriptedPaymentStore();
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        BuySuperPassWhileSeasonFeatureIsOff(season, store);

        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100, store);
        StartNextSeason(season, store);
        // Still the entry of season 15, although the next season has started; the entry of season
        // 16 has to be looked up by its id.
        var finishedSeason = season.SavedSeason;
        Assert.False(finishedSeason.IsPaid);
        Assert.True(season.User.SeasonPassEntity.FindSavedSeason(NextSeasonId)!.IsPaidSuper);
    }

    /// <summary>The last-chance offer unlocks the finished season.</summary>
    [Fact]
    public void APassBoughtWhileTheSeasonFeatureWasOffIsKeptIfThePlayerBuysTheLastChanceOffer()
    {
        var store = new ShopTests.ScriptedPaymentStore();
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The points matter here: they give the finished season paid rewards to sell, so that the
        // last-chance offer appears.
        SeasonPassCheats.AddSeasonPoints(PointsForThreePhases);
        BuySuperPassWhileSeasonFeatureIsOff(season, store);

        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100, store);
        season.Tap("ContinueButton");
        season.Game.Tap("PurchaseButton");
        // The scripted store delivers a purchase only when told to. This is a second transaction
        // beside "t1", which the helper reported for the super pass.
        store.ReportPurchase("season_last_chance", "t2");
        season.Game.RunUntil(() => season.SavedSeason.Removed);
        StartNextSeason(season, store);
        // Both purchases must count: the offer pays for season 15, and the super pass bought
        // earlier is still there for season 16.
        Assert.True(season.SavedSeason.IsPaid);
        Assert.True(season.User.SeasonPassEntity.FindSavedSeason(NextSeasonId)!.IsPaidSuper);
    }

    /// <summary>Switches the feature on again, which takes effect only at the next start.</summary>
    private static void BuySuperPassWhileSeasonFeatureIsOff(SeasonTestGame season, ShopTests.ScriptedPaymentStore store)
    {
        // The overrides are static and outlive a restart, so the old value is kept here and put
        // back at the end.
        var features = AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName];
        const string AnotherFeature = "Safe";
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AnotherFeature;
        season.RestartLater(0, store);
        store.ReportPurchase("season_super_pass", "t1");
        // Expects a store without confirmed orders. If it already had one, the count would go from
        // 1 to 2 and the condition would hold too early, before the new order is handled.
        season.Game.RunUntil(() => store.ConfirmedOrders.Count == 1);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = features;
    }

    /// <summary>
    /// Expects the finished season to be over already. The callers are 100 seconds past its end, so
    /// one more day leads into the next season.
    /// </summary>
    private static void StartNextSeason(SeasonTestGame season, IPaymentStore store)
    {
        season.Game.CloseAllPopups();
        season.RestartLater(SecondsPerDay, store);
    }

    /// <summary>
    /// The bank has its own popup after the remaining rewards. Here 400 points beyond the last
    /// phase are worth 100 gems.
    /// </summary>
    [Fact]
    public void APassHolderReceivesTheGemsOfTheBankAfterTheRemainingRewards()
    {
        const int BankPoints = 400,
            GemsForBankPoints = 100;
        using var season = StartAfterSeasonEndWithFullTrack(SeasonPassType.GoldPass, BankPoints);
        // Read before either popup is accepted, so the later difference covers the remaining
        // rewards as well as the bank.
        int gems = season.User.Gem;
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
        season.Tap("ContinueButton");
        Assert.Equal($"{GemsForBankPoints}", PopupManager.FindActivePopup<SeasonPassBonusBankPopup>()!.BankGemsText.Text);
        // The gem counter on the screen must keep its old value until the bank popup is closed as
        // well, even if the player's balance has already grown.
        Assert.Equal(gems, season.DisplayedGems);

        season.Tap("ContinueButton");
        Assert.True(season.SavedSeason.Removed);
        // The remaining rewards contained gems too.
        Assert.True(season.User.Gem >= gems + GemsForBankPoints);
        Assert.Equal(season.User.Gem, season.DisplayedGems);
    }

    [Fact]
    public void TheNextSeasonOpensAutomaticallyAtItsStartTime()
    {
        using var season = StartAfterSeasonEndWithFullTrack(SeasonPassType.GoldPass, bankPoints: 400);
        season.Tap("SeasonPassRemainingRewardsPopup/ContinueButton");
        season.Tap("SeasonPassBonusBankPopup/ContinueButton");

        // The start of the next season in the built-in calendar.
        var startOfNextSeason = new DateTime(2026, 3, 11, 8, 0, 0);
        const int SecondsBeforeStart = 15;
        // Brings the game back 15 seconds before the start, so that no season is running at first
        // and the next one begins while the game is open, without a restart.
        season.Game.MinimizeWindowFor((startOfNextSeason - Device.UtcNow).TotalSeconds - SecondsBeforeStart);
        season.WaitUntilRewardsHaveLanded();
        season.CloseBoardWeekPopup();
        Assert.Null(CurrentGame.Season);
        Assert.Equal("none", season.Game.PopupName);

        // Only the passing of game time may start the season here; nothing is tapped until its
        // popup has opened.
        season.Game.RunUntil(() => CurrentGame.Season != null);
        season.WaitUntilRewardsHaveLanded();
        Assert.Equal(NextSeasonId, season.Season.Config.ID);
        Assert.Equal(nameof(SeasonPassStartPopup), season.Game.PopupName);
        season.Tap("ContinueButton");
        // The title comes from the texts of the next season, so this also shows that the track
        // popup no longer uses those of the finished one.
        const string TitleKeyOfNextSeason = "SeasonTea/season_pass_season_title";
        Assert.Equal(
            LocalizedTexts.Get(TitleKeyOfNextSeason),
            PopupManager.FindPopupInTopLayer<SeasonPassTrackPopup>()!.SeasonPassNameText.Text
        );
    }

    /// <summary>
    /// With nothing left to claim on either track, the bank popup must come first, without the
    /// popup for remaining rewards.
    /// </summary>
    [Fact]
    public void TheEndOfTheSeasonGrantsOnlyTheBankGemsIfAllRewardsAreClaimed()
    {
        const int BankPoints = 400;
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases + BankPoints);
        MarkAllRewardsAsClaimed();
        // Read after the claims were marked and before the restart, while the bank still holds all
        // its gems.
        var (gems, bankGems) = (season.User.Gem, season.Season.UnclaimedBonusBankGems);
        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100);
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassBonusBankPopup>());
        season.Tap("ContinueButton");
        Assert.Equal(gems + bankGems, season.User.Gem);
        Assert.True(season.SavedSeason.Removed);

        // Phases count from 0 up to and including the number of configured phases, so three
        // configured phases give 0, 1, 2 and 3. Marking only records the claims and leaves the
        // gems to the bank.
        void MarkAllRewardsAsClaimed()
        {
            foreach (var phase in Enumerable.Range(0, season.Season.TrackConfig.Phases.Count + 1))
            {
                // Both results are stored first because || would skip the second call after a
                // success and leave the paid reward unclaimed. A phase may have a reward on just
                // one track, so one success is enough.
                bool hadFreeReward = season.SavedSeason.TryMarkRewardAsClaimed(phase, isPaidPassReward: false);
                bool hadPaidReward = season.SavedSeason.TryMarkRewardAsClaimed(phase, isPaidPassReward: true);
                Assert.True(hadFreeReward || hadPaidReward);
            }
        }
    }

    [Fact]
    public void AnOpenPassOfferClosesWhenItsSeasonEnds()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(PointsForThreePhases);
        season.Tap("OfferButton");
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GoldPassPurchaseButton"));
        // Moves the clock while the offer is open, without a restart, so the running game has to
        // notice the end by itself.
        season.Game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd + 1);
        season.Game.RunFor(2);
        season.WaitUntilRewardsHaveLanded();
        Assert.Null(HeadlessEngine.FindVisibleNode("GoldPassPurchaseButton"));
        // Asks for the base class, so any popup derived from it will do; which one appears does
        // not matter here.
        Assert.NotNull(PopupManager.FindActivePopup<SeasonPassEndPopupBase>());
    }

    /// <summary>The popups at the end of a season need its theme.</summary>
    [Fact]
    public void TheContentOfAFinishedSeasonIsLoadedOnlyIfThePlayerHasOpenedTheSeason()
    {
        // Skips StartSeasonAndOpenTrack on purpose: the season must not count as opened yet.
        using var season = new SeasonTestGame();
        season.Game.RunFor(1);
        var label = season.Season.Config.ContentLabel;
        // The content of a running season is always loaded.
        Assert.Equal([label], SeasonPassHandler.Current!.GetContentPackLabels());
        season.Game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd + 1);
        // The game does not run between the clock change and this call, so the labels must be
        // worked out from the current time on each call.
        Assert.Empty(SeasonPassHandler.Current.GetContentPackLabels());
        season.SavedSeason.IsOpenedBefore = true;
        Assert.Equal([label], SeasonPassHandler.Current.GetContentPackLabels());
    }

    /// <summary>With a wrong clock, the bank can grant its gems before the season ends.</summary>
    [Fact]
    public void GemsThatTheBankHasAlreadyGrantedAreNotGrantedAgain()
    {
        const int BankPoints = 400;
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases + BankPoints);
        int allBankGems = season.Season.UnclaimedBonusBankGems;
        // Without gems in the bank, the amount set below would be -1 and the test would prove
        // nothing.
        Assert.True(allBankGems > 0);
        const int GemsNotYetGranted = 1;
        // The unclaimed gems are the total minus those already paid. With 100 gems in the bank,
        // for example, 99 paid ones leave 1.
        season.SavedSeason.PaidBankGems = allBankGems - GemsNotYetGranted;
        Assert.Equal(GemsNotYetGranted, season.Season.UnclaimedBonusBankGems);
    }

    /// <summary>
    /// Nothing was claimed before leaving, so both tracks are due on return: 3 + 15 = 18 gems. The
    /// finished season stays current until they are claimed, although later ones have started
    /// meanwhile.
    /// </summary>
    [Fact]
    public void APassHolderGetsTheRemainingRewardsAfterTwoMonthsAway()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        int gems = season.User.Gem;
        EarnPaidRewardsAndReturnAfterTwoMonths(season);
        Assert.Equal(SeasonId, season.Season.Config.ID);
        Assert.True(season.SavedSeason.IsFinished);

        ClaimRemainingRewards(season);
        Assert.Equal(gems + GemsOnFreeTrack + GemsOnPaidTrack, season.User.Gem);
        // The next season has also ended after two months.
        season.Game.RunUntil(() => CurrentGame.Season?.Config.ID == NextSeasonId + 1);
    }

    [Fact]
    public void RewardsClaimedAfterTheSeasonAreReportedForThatSeasonWithTheFreeOnesFirst()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        EarnPaidRewardsAndReturnAfterTwoMonths(season);
        var points = season.SavedSeason.Point;
        // Recording starts after the return, so the list holds only the claims made at the end of
        // the season.
        var claims = new RecordedBusEvents<AnalyticsEvents.SeasonPassRewardClaimed>();
        ClaimRemainingRewards(season);

        const bool Free = false,
            Paid = true;
        var lateClaims = claims.Where(claim => claim.IsGrantedAtSeasonEnd).ToList();
        // Distinct keeps the order of first appearance, so the first claim must be a free one and
        // both kinds must occur.
        Assert.Equal([Free, Paid], lateClaims.Select(claim => claim.IsPaidPassReward).Distinct());
        // The claims must carry the id and points of season 15, not those of the season that runs
        // by the calendar.
        Assert.All(claims, claim => Assert.Equal((points, SeasonId), claim.SeasonPointsAndId));
    }

    [Fact]
    public void TheFirstReportOfTheRewardsAfterTheSeasonContainsTheBalanceBeforeThem()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        var journal = season.Game.StartAnalyticsReportJournal();
        EarnPaidRewardsAndReturnAfterTwoMonths(season);
        // Read right before the claims. The first report must show this same balance, so it has to
        // be put together before any of its gems are added.
        var gems = season.User.Gem;
        ClaimRemainingRewards(season);
        Assert.Equal(gems, Convert.ToInt32(journal.GetReportsSinceLastCall("pass_claim")[0]["gem_balance"]));
    }

    [Fact]
    public void ARewardThatCannotBeGrantedDoesNotHoldBackTheOthers()
    {
        using var game = new SeasonTestGame().StartSeasonAndOpenTrack();
        game.Game.ExpectedErrorText = nameof(NullReferenceException);
        var season = game.CreateSeasonWithThreePhases(new(SeasonId) { Point = SeasonRulesTests.PointsForAllPhases });
        // The null item makes granting the free reward of the first phase throw; the expected
        // error above belongs to it.
        season.TrackConfig.Phases[0].GetReward(isPaidPassReward: false)!.Items = [null!];
        // Leaves out the first claimable reward, which is the broken one. Has to be read before
        // the grant, which claims everything.
        var otherRewards = season.ClaimableRewards[1..].GetValidRewards().CombineEqualRewards();
        var claims = new RecordedBusEvents<AnalyticsEvents.SeasonPassRewardClaimed>();

        Assert.Equal(otherRewards, season.GrantRemainingRewards().Rewards);
        // The broken reward counts as claimed too, so it is not tried again and cannot keep the
        // season open.
        Assert.True(season.SavedSeasonProgress.AllRewardsClaimed);
        game.Game.RunFor(1);
        // Equal to its own distinct list means that no claim was reported twice. The second of
        // game time before it lets late events arrive.
        Assert.Equal(claims.Distinct(), claims);
    }

    /// <summary>
    /// Sets the gold pass and the points while the season still runs and claims nothing. After 60
    /// days, season 15 is finished and season 16 has ended too.
    /// </summary>
    private static void EarnPaidRewardsAndReturnAfterTwoMonths(SeasonTestGame season)
    {
        const int TwoMonths = 60 * SecondsPerDay;
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(PointsForThreePhases);
        season.RestartLater(TwoMonths);
    }

    /// <summary>
    /// Loops because the number of popups depends on what is left to claim; each tap on the button
    /// leads one popup further until the season is removed.
    /// </summary>
    private static void ClaimRemainingRewards(SeasonTestGame season)
    {
        while (!season.SavedSeason.Removed)
            season.Tap("ContinueButton");
    }

    /// <summary>
    /// Enters the board twice, with a visit home in between; only the first entry may report the
    /// icon.
    /// </summary>
    [Fact]
    public void TheSeasonIconOnTheBoardIsReportedOnlyTheFirstTimeItAppears()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        var shown = new RecordedBusEvents<AnalyticsEvents.ScreenElementShown>();
        season.Tap("PlayButton");
        season.Tap("HomeButton");
        season.Tap("PlayButton");
        Assert.Single(shown, element => $"{element}".Contains("season_pass_scrollable"));
    }

    [Fact]
    public void TheIconOfAFinishedSeasonLeadsFromTheBoardToTheRemainingRewardsAtHome()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(PointsForThreePhases);
        season.CloseTopPopup();
        season.Tap("PlayButton");
        // The season ends while the window is minimized and the player is on the board, so the
        // finished season must wait there until the icon is tapped.
        season.Game.MinimizeWindowFor(SeasonTestGame.SecondsUntilSeasonEnd + 1);
        season.Game.RunFor(1);
        Assert.True(season.SavedSeason.IsFinished);
        Assert.Equal(LocalizedTexts.Get("key_finished"), SeasonPassHandler.FindTaskStripIcon()!.ClaimOrCountdownText.Text);
        season.ScrollTaskStripToFeatureIcons();
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal("home", season.Game.ScreenName);
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
    }

    [Fact]
    public void ASeasonThatAWrongClockEndedContinuesWhenTheClockIsCorrected()
    {
        using var season = EndSeasonByWrongClock();
        // The clock was moved ahead by one second more than this, so it ends up one second past
        // where it began, well before the season's end.
        season.Game.ShiftClock(-SeasonTestGame.SecondsUntilSeasonEnd);
        season.Game.RunFor(1);
        AssertSeasonContinues(season);
    }

    [Fact]
    public void ASeasonThatAWrongClockEndedContinuesAfterARestartWithTheCorrectedClock()
    {
        using var season = EndSeasonByWrongClock();
        season.RestartLater(-SeasonTestGame.SecondsUntilSeasonEnd);
        season.Game.RunFor(1);
        AssertSeasonContinues(season);
    }

    /// <summary>
    /// Ends the season while the player is on the board. It is then only marked as finished, with
    /// nothing claimed or removed, which is why it can still continue. The caller has to dispose
    /// the returned game.
    /// </summary>
    private static SeasonTestGame EndSeasonByWrongClock()
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(PointsForThreePhases);
        season.CloseTopPopup();
        season.Tap("PlayButton");
        season.Game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd + 1);
        season.Game.RunFor(1);
        Assert.True(season.SavedSeason.IsFinished);
        return season;
    }

    /// <summary>
    /// The finished mark must be taken back as well, not just the season kept, and the player must
    /// be able to earn points again.
    /// </summary>
    private static void AssertSeasonContinues(SeasonTestGame season)
    {
        Assert.Equal(SeasonId, season.Season.Config.ID);
        Assert.False(season.SavedSeason.IsFinished);
        Assert.True(season.Season.CanGainPoints);
    }

    /// <summary>
    /// Has to match the number of day counts listed in
    /// LaterSeasonRemindersMentionFewerRemainingDays.
    /// </summary>
    private const int SeasonReminderCount = 6;

    [Theory]
    [InlineData(30, SeasonReminderCount)]
    [InlineData(31, 0)]
    public void SeasonRemindersAreScheduledOnlyInTheLastThirtyDays(int daysLeft, int expectedReminders)
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        var seasonConfig = season.Season.Config;
        // The season is changed in place to start now and end exactly daysLeft days later, which
        // puts the two cases on either side of the limit: 30 days give all reminders, 31 give
        // none.
        seasonConfig.StartTime = DateUtils.GetCurrentUnixMilliseconds();
        seasonConfig.EndTime = seasonConfig.StartTime + daysLeft * DateUtils.MsPerDay;
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        var reminders = PlatformServices.Current.NotificationManager.Center.ScheduledNotificationsById.Values;
        // Reminders of other features are scheduled as well, so only those that name this season
        // count. One without JSON compares null with true and is left out.
        Assert.Equal(expectedReminders, reminders.Count(reminder => reminder.JsonWithReminderName?.Contains("Season15") == true));
    }

    [Fact]
    public void LaterSeasonRemindersMentionFewerRemainingDays()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The reminder that fires last speaks of 1 day, the one that fires first of 29. The list
        // runs backwards to match the descending order by time below.
        int[] daysInTextsFromLastToFirst = [1, 4, 8, 15, 22, 29];
        var remindersFromLastToFirst = SeasonPassHandler
            .Current!.GetNotifications()
            .OrderByDescending(reminder => reminder.TimeMs)
            .ToList();
        // Has to come before the pairs are compared: Zip stops at the shorter list, so a missing
        // reminder would otherwise go unnoticed.
        Assert.Equal(daysInTextsFromLastToFirst.Length, remindersFromLastToFirst.Count);
        Assert.All(daysInTextsFromLastToFirst.Zip(remindersFromLastToFirst), pair =>
        {
            var (days, reminder) = pair;
            // An emoji may come first.
            Assert.EndsWith(CurrentGame.Season!.GetSeasonText($"key_notif_season_{days}day_title"), reminder.Title);
            Assert.EndsWith(CurrentGame.Season.GetSeasonText($"key_notif_season_{days}day_desc"), reminder.Text);
        });
    }

    /// <summary>
    /// The pass and the points must be set before the restart, while the season still runs. The
    /// game returns 100 seconds after the end, when the season is finished and the next one has not
    /// started. The caller disposes the result.
    /// </summary>
    private static SeasonTestGame StartAfterSeasonEnd(SeasonPassType pass, int points, IPaymentStore? store = null)
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        if (pass != SeasonPassType.None)
            season.SavedSeason.SetPassType(pass);
        SeasonPassCheats.AddSeasonPoints(points);
        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100, store);
        return season;
    }

    /// <summary>
    /// Adds the points of all phases first, so that bankPoints is exactly the surplus that goes to
    /// the bank. The sum depends on the season's configuration, so it can only be formed once the
    /// season has started.
    /// </summary>
    private static SeasonTestGame StartAfterSeasonEndWithFullTrack(SeasonPassType pass, int bankPoints)
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        if (pass != SeasonPassType.None)
            season.SavedSeason.SetPassType(pass);
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases + bankPoints);
        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100);
        return season;
    }
}

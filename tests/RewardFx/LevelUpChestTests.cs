/*
 * Follows the level-up chest from the last customer of a player level until its rewards are
 * counted. Tests with a full chest put it into User.BegunChest before they serve that customer,
 * wait for the presentation and tap it, which sends the rewards flying. The currency balances in
 * User already change when the chest opens, but the displayed counters only follow when rewards
 * land, so the tests compare both sides. Two of the tests also crash and restart the game to see
 * what was saved.
 */
namespace Tests.RewardFxTests;

public sealed class LevelUpChestTests : RewardTestBase
{
    private const int BoosterId = 2,
        BoosterCountInChest = 2;

    /// <summary>The config gives the duration of unlimited energy as a level.</summary>
    private const int DurationLevelForFiveMinutesOfUnlimitedEnergy = 1;

    /// <summary>
    /// Booster IDs start at 1 and list positions at 0, so booster 2 is at position 1.
    /// </summary>
    private int OwnedBoosterCount => User.Boosters[BoosterId - 1].BoosterCount;

    /// <summary>
    /// Gives one text per plate, such as "items/12_5 x3". Trimming removes the space that an empty
    /// quantity would leave.
    /// </summary>
    private static List<string> RewardsShownInChest =>
        DisplayedRewards.ConvertAll(plate => $"{plate.Image.Sprite} {plate.QuantityText.Text}".Trim());

    /// <summary>The level's chest holds a reward of each kind.</summary>
    private void CompletePlayerLevelWithFullChest(int unlimitedEnergyDurationLevel = DurationLevelForFiveMinutesOfUnlimitedEnergy)
    {
        // The chest must be in place before the level ends. Its coins, gems and energy are ranges,
        // so tests derive the paid amounts from the balances instead of expecting fixed numbers.
        User.BegunChest = new()
        {
            MinCoinCount = 20,
            MaxCoinCount = 90,
            MinGemCount = 2,
            MaxGemCount = 9,
            MinEnergyCount = 10,
            MaxEnergyCount = 50,
            UnlimitedEnergyLevel = unlimitedEnergyDurationLevel,
            Boosters = [new() { ID = BoosterId, Amount = BoosterCountInChest }],
            Rewards =
            [
                new()
                {
                    ItemSet = 12,
                    ItemLevel = 5,
                    Amount = 3,
                },
            ],
        };
        ServeLastCustomerOfPlayerLevel();
        WaitForRewardPresentation();
    }

    private void CloseLevelUpChest()
    {
        TapRewardPresentation();
        // Without this wait, the wait for the landing could end before a reward has taken off.
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        WaitUntilRewardsHaveLanded();
    }

    [Fact]
    public void TheStarEffectsOfTheCountersAreDrawnBelowTheRewardPresentation()
    {
        ServeLastCustomerOfPlayerLevel();
        Game.RunUntil(PopupManager.IsPopupActive<RewardPresentationPopup>);
        // Makes sure that there are effects to check, since the loop below would also end at once
        // without any.
        Assert.NotEmpty(FindStarEffects());
        Game.RunUntil(() =>
        {
            // The condition is evaluated again and again until the effects are gone, so their
            // layer is checked for as long as they exist.
            var starEffects = FindStarEffects();
            Assert.All(starEffects, effect => Assert.True(effect.Layer < SortingLayer.Popup));
            return starEffects.Count == 0;
        });

        static List<Sorting> FindStarEffects() =>
            Node.Root.GetComponentsInChildren<Sorting>().FindAll(sorting => sorting.Node.Name == "CounterStars");
    }

    [Fact]
    public void TheRewardsShownInALevelUpChestAreGrantedReportedAndSaved()
    {
        var (gems, energy, boosters) = (User.Gem, User.Energy, OwnedBoosterCount);
        var (gemReports, energyReports) = (
            new RecordedBusEvents<AnalyticsEvents.GemsReceived>(),
            new RecordedBusEvents<AnalyticsEvents.EnergyReceived>()
        );
        CompletePlayerLevelWithFullChest();
        // The coins of the chest are the gap between the balance and the counter, which has not
        // counted them yet. Gems and energy are compared with the balances from before.
        var (coinsPaid, gemsPaid, energyPaid) = (User.Coin - CurrencyCounters.DisplayedCoins, User.Gem - gems, User.Energy - energy);
        var (shownRewards, promised) = (RewardsShownInChest, User.BegunChest!);
        Assert.Equal(
            [("level_up_1", (float)gemsPaid)],
            gemReports.Where(report => report.Reason.StartsWith("level")).Select(report => (report.Reason, report.Amount))
        );
        Assert.Equal([("level_up_1", (float)energyPaid)], energyReports.Select(report => (report.Reason, report.Amount)));

        var show = PopupManager.FindActivePopup<RewardPresentationPopup>()!;
        Assert.Equal(
            ("2", LocalizedTexts.Get("key_level_up"), LocalizedTexts.Get("key_rewards")),
            (show.LevelText.Text, show.LevelUpText.Text, show.RewardsText.Text)
        );
        // The player is still on level 1 while the popup announces level 2, and the gems and
        // energy are paid but not yet on the counters.
        Assert.Equal((1, gems, energy), (User.Level, CurrencyCounters.DisplayedGems, CurrencyCounters.DisplayedEnergy));
        // The second set must be contained in the first, so the chest may show further plates
        // beyond these six.
        Assert.Subset(
            shownRewards.ToHashSet(),
            new HashSet<string>
            {
                $"coin {coinsPaid}",
                $"gem {gemsPaid}",
                $"energy {energyPaid}",
                $"{RewardExtensions.GetBoosterSprite(BoosterId)} x2",
                "items/12_5 x3",
                "energy-unlimited 5m",
            }
        );

        int shownCoins = CurrencyCounters.DisplayedCoins;
        int waitingItems = User.ActiveRewards.Count;
        CloseLevelUpChest();
        Assert.Equal(shownCoins + coinsPaid, CurrencyCounters.DisplayedCoins);
        AssertCurrencyCountersMatchSave();
        // Each item plate stands for one waiting item, except the plate with "x3", which stands
        // for three and so adds two more.
        Assert.Equal(shownRewards.Count(slot => slot.StartsWith("items/")) + 2, User.ActiveRewards.Count - waitingItems);
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyWaitingForBoard);
        Assert.Equal(90, promised.MaxCoinCount);

        Game.RunFor(4);
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal((2, 2, gems + gemsPaid, boosters + 2), (User.Level, User.LevelXP, User.Gem, OwnedBoosterCount));
        Assert.Equal(3, User.ActiveRewards.Count(reward => reward is { SetID: 12, Level: 5 }));
    }

    [Fact]
    public void UnlimitedEnergyIsPausedWhileMoreFliesAndUntilThePlayerReachesTheBoard()
    {
        StartUnlimitedEnergyAndFlyChestRewards(DurationLevelForFiveMinutesOfUnlimitedEnergy);
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        WaitUntilRewardsHaveLanded();
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyWaitingForBoard);
    }

    [Fact]
    public void UnlimitedEnergyIsNotPausedWhileOnlyOtherRewardsFly()
    {
        // Without a known duration, the chest contains no unlimited energy.
        const int UnknownDurationLevel = 99;
        StartUnlimitedEnergyAndFlyChestRewards(UnknownDurationLevel);
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        WaitUntilRewardsHaveLanded();
        Assert.False(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
    }

    private void StartUnlimitedEnergyAndFlyChestRewards(int unlimitedEnergyDurationLevelInChest)
    {
        const int TenMinutesMs = 600_000;
        // Unlimited energy must already run before the chest opens, as the tests check whether the
        // flight pauses it.
        Game.GameRoot.PlayerSave.ExtendUnlimitedEnergy(TenMinutesMs);
        Game.GameRoot.EnergyRefill.ResumeUnlimitedEnergy();
        CompletePlayerLevelWithFullChest(unlimitedEnergyDurationLevelInChest);
        TapRewardPresentation();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
    }

    [Fact]
    public void TheSameLevelUpChestOpensAgainAfterACrashAndIsGrantedOnce()
    {
        int boostersBeforeChest = OwnedBoosterCount;
        CompletePlayerLevelWithFullChest();
        Game.RunFor(4);
        var shownRewards = RewardsShownInChest;
        // The rewards were already granted when the chest opened.
        var (coinsBeforeCrash, gemsBeforeCrash) = (User.Coin, User.Gem);

        Game.SimulateCrash();
        Game.Start();
        TapRewardPresentation();
        WaitForRewardPresentation();
        Assert.Equal(shownRewards, RewardsShownInChest);

        AssertShownCurrenciesFlyWhenChestIsClosed();
        AssertLevelIsCompletedOnce();
        AssertRewardsAreGrantedOnce();
        AssertCurrencyCountersMatchSave();

        void AssertShownCurrenciesFlyWhenChestIsClosed()
        {
            var flyingAmounts = CloseChestAndGetFlyingRewardAmounts();
            // The first three rewards are currencies.
            var shownAmounts = shownRewards.Take(3).Select(reward => "+" + reward.Split(' ')[1]).ToHashSet();
            // A shown "coin 45" must appear as "+45" in flight. Further amounts may fly as well.
            Assert.Superset(shownAmounts, flyingAmounts);
        }

        void AssertLevelIsCompletedOnce()
        {
            // The last customer gives 3 points: 1 completes the level and 2 remain. Counting the
            // customer twice would change this.
            const int ExperienceFromLastCustomer = 3,
                ExperienceMissingForLevel = 1;
            Assert.Equal(2, User.Level);
            Assert.Equal(ExperienceFromLastCustomer - ExperienceMissingForLevel, User.LevelXP);
        }

        void AssertRewardsAreGrantedOnce()
        {
            // Coins and gems are compared with the balances after the first opening, boosters with
            // the count before it. A second grant would leave four more boosters instead of two.
            Assert.Equal(coinsBeforeCrash, User.Coin);
            Assert.Equal(gemsBeforeCrash, User.Gem);
            Assert.Equal(boostersBeforeChest + BoosterCountInChest, OwnedBoosterCount);
            const int UnlimitedEnergyMsInChest = 5 * 60 * 1000;
            Assert.Equal(UnlimitedEnergyMsInChest, User.UnlimitedEnergyEntity.Duration);
        }
    }

    /// <summary>Also checks that no counter ever shows more than the player has.</summary>
    private HashSet<string> CloseChestAndGetFlyingRewardAmounts()
    {
        HashSet<string> flyingAmounts = [];
        // The texts exist only during the flight, so each frame adds those it finds, and the set
        // drops repetitions. The callback stays in place after this method returns.
        Game.FrameCompleted = () =>
        {
            flyingAmounts.UnionWith(Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
            Assert.True(
                CurrencyCounters.DisplayedEnergy <= User.Energy
                    && CurrencyCounters.DisplayedGems <= User.Gem
                    && CurrencyCounters.DisplayedCoins <= User.Coin
            );
        };
        CloseLevelUpChest();
        return flyingAmounts;
    }
}

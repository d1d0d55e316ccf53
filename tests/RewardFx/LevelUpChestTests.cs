namespace Tests.RewardFxTests;

public sealed class LevelUpChestTests : RewardTestBase
{
    private const int BoosterId = 2;

    private int BoosterCount => User.Boosters[BoosterId - 1].BoosterCount;

    private static List<string> ShownRewards =>
        RewardPictures.ConvertAll(plate => $"{plate.Image.Sprite} {plate.QuantityText.Text}".Trim());

    /// <summary>Serves the customer who completes the level. The level's chest holds a reward of each kind.</summary>
    private void CompleteLevelWithFullChest(int unlimitedEnergy = 1)
    {
        User.BegunChest = new()
        {
            MinCoinCount = 20,
            MaxCoinCount = 90,
            MinGemCount = 2,
            MaxGemCount = 9,
            MinEnergyCount = 10,
            MaxEnergyCount = 50,
            UnlimitedEnergyLevel = unlimitedEnergy,
            Boosters = [new() { ID = BoosterId, Amount = 2 }],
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
        ServeLastCustomerOfLevel();
        WaitForRewardsShow();
    }

    private void DismissChest()
    {
        TapRewardsShow();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        WaitUntilRewardsHaveLanded();
    }

    [Fact]
    public void TheStarEffectsOfTheCountersStayBelowTheLevelUpPopup()
    {
        ServeLastCustomerOfLevel();
        var stars = 0;
        Game.RunUntil(() =>
        {
            if (!PopupManager.IsPopupActive<RewardsShowPopup>())
                return false;
            var starEffects = Node.Root.GetComponentsInChildren<Sorting>().FindAll(sorting => sorting.Node.Name == "CounterStars");
            Assert.All(starEffects, sorting => Assert.True(Sorting.Layers.IndexOf(sorting.Layer!) < Sorting.Layers.IndexOf("Popup")));
            stars += starEffects.Count;
            return starEffects.Count == 0;
        });
        Assert.NotEqual(0, stars);
    }

    [Fact]
    public void TheRewardsThatALevelUpChestShowsAreGrantedAndReportedAndSaved()
    {
        var (gems, energy, boosters) = (User.Gem, User.Energy, BoosterCount);
        var (gemReports, energyReports) = (
            new RecordedEvents<ReportEvents.GemsReceived>(),
            new RecordedEvents<ReportEvents.EnergyReceived>()
        );
        CompleteLevelWithFullChest();
        var (coinsPaid, gemsPaid, energyPaid) = (User.Coin - CurrencyCounters.DisplayedCoins, User.Gem - gems, User.Energy - energy);
        var (shownRewards, promised) = (ShownRewards, User.BegunChest!);
        Assert.Equal(
            [("level_up_1", (float)gemsPaid)],
            gemReports.Where(report => report.Reason.StartsWith("level")).Select(report => (report.Reason, report.Amount))
        );
        Assert.Equal([("level_up_1", (float)energyPaid)], energyReports.Select(report => (report.Reason, report.Amount)));

        var show = PopupManager.FindActivePopup<RewardsShowPopup>()!;
        Assert.Equal(
            ("2", LocalizedTexts.Get("key_level_up"), LocalizedTexts.Get("key_rewards")),
            (show.LevelText.Text, show.LevelUpText.Text, show.RewardsText.Text)
        );
        Assert.Equal((1, gems, energy), (User.Level, CurrencyCounters.DisplayedGems, CurrencyCounters.DisplayedEnergy));
        Assert.Subset(
            shownRewards.ToHashSet(),
            new HashSet<string>
            {
                $"coin {coinsPaid}",
                $"gem {gemsPaid}",
                $"energy {energyPaid}",
                $"{Game.Master.GetBoosterSprite(BoosterId)} x2",
                "items/12_5 x3",
                "energy-unlimited 5m",
            }
        );

        int shownCoins = CurrencyCounters.DisplayedCoins;
        int waitingItems = User.ActiveRewards.Count;
        DismissChest();
        Assert.Equal(shownCoins + coinsPaid, CurrencyCounters.DisplayedCoins);
        AssertCountersMatchSave();
        Assert.Equal(shownRewards.Count(slot => slot.StartsWith("items/")) + 2, User.ActiveRewards.Count - waitingItems);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Equal(90, promised.MaxCoinCount);

        Game.RunFor(4);
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal((2, 2, gems + gemsPaid, boosters + 2), (User.Level, User.LevelXP, User.Gem, BoosterCount));
        Assert.Equal(3, User.ActiveRewards.Count(reward => reward is { SetID: 12, Level: 5 }));
    }

    /// <param name="level">The level of the unlimited energy in the chest. The config has no level 99, so the chest then gives none.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(99)]
    public void UnlimitedEnergyIsPausedWhileMoreOfItFlies(int level)
    {
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(600_000);
        Game.Master.ResumeUnlimitedEnergy();
        CompleteLevelWithFullChest(level);
        TapRewardsShow();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        Assert.Equal(level == 1, Game.Master.IsUnlimitedEnergyPaused);
        WaitUntilRewardsHaveLanded();
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
    }

    [Fact]
    public void AfterACrashTheSameLevelUpChestOpensAgainAndIsGrantedOnce()
    {
        int boosters = BoosterCount;
        CompleteLevelWithFullChest();
        Game.RunFor(4);
        var (shownRewards, coins, gems) = (ShownRewards, User.Coin, User.Gem);

        Game.SimulateCrash();
        Game.Start();
        TapRewardsShow();
        WaitForRewardsShow();
        Assert.Equal(shownRewards, ShownRewards);

        HashSet<string> flown = [];
        Game.FrameCompleted = () =>
        {
            flown.UnionWith(Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
            Assert.True(
                CurrencyCounters.DisplayedEnergy <= User.Energy
                    && CurrencyCounters.DisplayedGems <= User.Gem
                    && CurrencyCounters.DisplayedCoins <= User.Coin
            );
        };
        DismissChest();
        Assert.Superset(shownRewards.Take(3).Select(slot => "+" + slot.Split(' ')[1]).ToHashSet(), flown);
        Assert.Equal((2, 2, coins, gems, boosters + 2), (User.Level, User.LevelXP, User.Coin, User.Gem, BoosterCount));
        Assert.Equal(300_000, User.UnlimitedEnergyEntity.Duration);
        AssertCountersMatchSave();
    }
}

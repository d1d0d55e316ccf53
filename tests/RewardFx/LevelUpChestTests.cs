namespace Tests.RewardFxTests;

public sealed class LevelUpTests : RewardGame
{
    private const int Booster = 2;

    private int Boosters => User.Boosters[Booster - 1].BoosterCount;

    private static List<string> Chest => Plates.ConvertAll(plate => $"{plate.Image.Sprite} {plate.QuantityText.Text}".Trim());

    /// <summary>Serves the first customer with an experience bar that this fills, and a chest that holds something of everything.</summary>
    private void CompleteLevel(int unlimitedEnergy = 1)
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
            Boosters = [new() { ID = Booster, Amount = 2 }],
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
        WaitForShow();
    }

    private void DismissChest()
    {
        TapShow();
        Game.RunUntil(() => Flights.IsAnimating);
        WaitUntilAllHasLanded();
    }

    [Fact]
    public void The_stars_of_the_last_pieces_stay_beneath_the_chest()
    {
        ServeLastCustomerOfLevel();
        var stars = 0;
        Game.RunUntil(() =>
        {
            if (!PopupManager.IsPopupActive<RewardsShowPopup>())
                return false;
            var burning = Node.Root.GetComponentsInChildren<Sorting>().FindAll(sorting => sorting.Node.Name == "CounterStars");
            Assert.All(burning, sorting => Assert.True(Sorting.Layers.IndexOf(sorting.Layer!) < Sorting.Layers.IndexOf("Popup")));
            stars += burning.Count;
            return burning.Count == 0;
        });
        Assert.NotEqual(0, stars);
    }

    [Fact]
    public void What_the_chest_shows_is_paid_and_flown_and_saved()
    {
        var (gems, energy, boosters) = (User.Gem, User.Energy, Boosters);
        var (gemReports, energyReports) = (new Heard<ReportEvents.GemsReceived>(), new Heard<ReportEvents.EnergyReceived>());
        CompleteLevel();
        var (coinsPaid, gemsPaid, energyPaid) = (User.Coin - Counters.Coin, User.Gem - gems, User.Energy - energy);
        var (chest, promised) = (Chest, User.BegunChest!);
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
        Assert.Equal((1, gems, energy), (User.Level, Counters.Gem, Counters.Energy));
        Assert.Subset(
            chest.ToHashSet(),
            new HashSet<string>
            {
                $"coin {coinsPaid}",
                $"gem {gemsPaid}",
                $"energy {energyPaid}",
                $"{Game.Master.GetBoosterSprite(Booster)} x2",
                "items/12_5 x3",
                "energy-unlimited 5m",
            }
        );

        int shownCoins = Counters.Coin;
        int waitingItems = User.ActiveRewards.Count;
        DismissChest();
        Assert.Equal(shownCoins + coinsPaid, Counters.Coin);
        AssertCountersShowTheRecord();
        Assert.Equal(chest.Count(slot => slot.StartsWith("items/")) + 2, User.ActiveRewards.Count - waitingItems);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Equal(90, promised.MaxCoinCount);

        Game.RunFor(4);
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal((2, 2, gems + gemsPaid, boosters + 2), (User.Level, User.LevelXP, User.Gem, Boosters));
        Assert.Equal(3, User.ActiveRewards.Count(reward => reward is { SetID: 12, Level: 5 }));
    }

    /// <param name="level">Of the energy in the chest. The last one is none of the table.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(99)]
    public void UnlimitedEnergyStandsStillWhileMoreOfItFlies(int level)
    {
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(600_000);
        Game.Master.ResumeUnlimitedEnergy();
        CompleteLevel(level);
        TapShow();
        Game.RunUntil(() => Flights.IsAnimating);
        Assert.Equal(level == 1, Game.Master.IsUnlimitedEnergyPaused);
        WaitUntilAllHasLanded();
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
    }

    [Fact]
    public void A_game_killed_at_the_open_chest_shows_the_same_chest_again_and_pays_it_once()
    {
        int boosters = Boosters;
        CompleteLevel();
        Game.RunFor(4);
        var (chest, coins, gems) = (Chest, User.Coin, User.Gem);

        Game.SimulateCrash();
        Game.Start();
        TapShow();
        WaitForShow();
        Assert.Equal(chest, Chest);

        HashSet<string> flown = [];
        Game.FrameCompleted = () =>
        {
            flown.UnionWith(Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
            Assert.True(Counters.Energy <= User.Energy && Counters.Gem <= User.Gem && Counters.Coin <= User.Coin);
        };
        DismissChest();
        Assert.Superset(chest.Take(3).Select(slot => "+" + slot.Split(' ')[1]).ToHashSet(), flown);
        Assert.Equal((2, 2, coins, gems, boosters + 2), (User.Level, User.LevelXP, User.Coin, User.Gem, Boosters));
        Assert.Equal(300_000, User.UnlimitedEnergyEntity.Duration);
        AssertCountersShowTheRecord();
    }
}

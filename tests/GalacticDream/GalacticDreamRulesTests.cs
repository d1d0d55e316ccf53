using Tests.RecurringEventsTests;

namespace Tests.GalacticDreamTests;

/// <summary>Which tap brings a star, what stars are worth, and what each station pays, without a view.</summary>
public sealed class GalacticDreamRulesTests : ModelTests.ModelBench
{
    private readonly GalacticDreamExtraConfig _extra = new() { SpawnerList = [10], GalacticDreamCurrencySpawnProbabilityConfigList = [] };

    public GalacticDreamRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private GalacticDreamExtraEntity Extra => Player.FeatureEntity!.GalacticDreamExtraEntity!;

    [Theory]
    [InlineData("3:0 4:0 5:1", 1, 5, 1)]
    [InlineData("3:0 4:1", 2, 4, 2)]
    [InlineData("2:1", 4, 2, 3)]
    [InlineData("2:1", 3, 2, 3)]
    [InlineData("2:1", 5, 2, 3)]
    public void TheTableTellsWhichTapBringsAStarAndTheEnergyHowFineItIs(string table, int energyPerTap, int taps, int level)
    {
        var dream = Begin(table);
        for (var i = 1; i <= taps; i++)
        {
            Assert.False(dream.IsCurrencyReadyForSpawn());
            Tap(dream, energyPerTap);
            Tap(dream, energyPerTap, isFree: true);
        }
        Assert.Equal(
            (true, level, 0, 0),
            (dream.IsCurrencyReadyForSpawn(), dream.GetCurrencySpawnLevel(), Extra.SpawnerTapCount, Extra.SpawnerEnergyConsumeAmount)
        );

        // After the end no tap counts.
        dream.FinishEvent(FeatureEndType.TimeOut);
        Tap(dream);
        Assert.Equal((false, 0), (dream.IsCurrencyReadyForSpawn(), Extra.SpawnerTapCount));
    }

    /// <summary>Three energy a tap lie between a star of the second level and the closer third.</summary>
    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(0.5f, 30, 70)]
    [InlineData(1, 100, 100)]
    [InlineData(100, 100, 100)]
    public void WithAMultiplierTheCloserStarComesAsOftenAsTheServiceSays(float share, int least, int most)
    {
        var multiplier = FeatureHandlers.EnergyMultiplierHandler;
        multiplier.Initialize(Player);
        multiplier.ActivateFeature();
        var levels = new int[4];
        // It is the built-in record, which other tests read, too.
        var config = multiplier.Config!;
        var builtIn = (config.IsActive, config.CurrencyClosestLevelProbability);
        try
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = (true, share);
            var dream = Begin("1:1");
            for (var i = 0; i < 100; i++)
            {
                Tap(dream, 3);
                levels[dream.GetCurrencySpawnLevel()]++;
            }
        }
        finally
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = builtIn;
        }
        Assert.InRange(levels[3], least, most);
        Assert.Equal(100, levels[2] + levels[3]);
    }

    [Fact]
    public void ACountThatTheTableLacksBeginsAnew()
    {
        var dream = Begin("2:0");
        foreach (var count in (int[])[1, 2, 0, 1])
        {
            Tap(dream);
            Assert.Equal((count, false), (Extra.SpawnerTapCount, dream.IsCurrencyReadyForSpawn()));
        }
    }

    [Fact]
    public void InARecordThatDoesNotTellTheHeroineSleepsAlready()
    {
        var dream = Begin("5:1");
        Assert.True(dream.ShouldPlayIntroduction);
        Player.FeatureEntity!.GalacticDreamExtraEntity = JsonUtils.Deserialize<GalacticDreamExtraEntity>("{\"SpawnerTapCount\":2}");
        Assert.Equal((false, 1), (dream.ShouldPlayIntroduction, dream.GetCurrencySpawnLevel()));
    }

    [Fact]
    public void AFlightPaysEachStationOnceAndKeepsWhatIsLeftOver()
    {
        var dream = Begin("5:1");
        Assert.True(dream.ShouldPlayIntroduction);
        dream.AddProgress(8);
        Assert.False(dream.ShouldPlayIntroduction);

        var flight = dream.FlyAndGrantRewards();
        Assert.Equal((new TravelPosition(1, 0), new TravelPosition(3, 3)), (flight.From, flight.To));
        Assert.Equal((3, 3, 3), (User.Coin, dream.Progress, Extra.LastSeenProgress));
        // Who has flown is asleep already.
        Assert.False(dream.ShouldPlayIntroduction);
        Assert.False(dream.FlyAndGrantRewards().ChangesPosition);
        Assert.Equal(3, User.Coin);

        // Far past the last one: its present comes once.
        dream.AddProgress(100);
        Assert.Equal(4, dream.FlyAndGrantRewards().To.Step);
        Assert.Equal((7, EventState.Finished), (User.Coin, dream.EventState));
        Assert.False(dream.CollectRemainingStarsAndFly().ChangesPosition);
        Assert.Equal(7, User.Coin);
    }

    [Fact]
    public void EveryStarLeftAtTheEndCarriesHerOn()
    {
        var dream = Begin("5:1");
        dream.AddProgress(1);
        dream.FlyAndGrantRewards();
        User.AddWonItem(4501, 2, "test", featureID: dream.ID);
        Player.Inventory.InventoryItems.Add(new() { SetID = 4501, Level = 1 });
        dream.FinishEvent(FeatureEndType.TimeOut);
        Assert.Equal(EventState.Finished, dream.GetPopupState());

        var flight = dream.CollectRemainingStarsAndFly();
        Assert.Equal((new TravelPosition(1, 1), new TravelPosition(3, 0)), (flight.From, flight.To));
        Assert.Equal(3, User.Coin);
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.DoesNotContain(User.ActiveRewards, reward => reward.SetID == 4501);
    }

    private static void Tap(GalacticDreamHandler dream, int energy = 1, bool isFree = false) =>
        dream.OnSpawnerTapped(new(null!, !isFree, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    /// <summary>Stations for 2, 3 and 4 points, which pay 1, 2 and 4 coins. A star is worth a point, or three.</summary>
    private GalacticDreamHandler Begin(string table)
    {
        _extra.GalacticDreamCurrencySpawnProbabilityConfigList =
        [
            .. table
                .Split(' ')
                .Select(row => row.Split(':'))
                .Select(row => new EnergyDropChance { EnergyConsumeAmount = int.Parse(row[0]), Probability = int.Parse(row[1]) }),
        ];
        var turn = Turns.ThisWeek(FeatureIDs.GalacticDream, Station(1), Station(2), Station(3));
        turn.CurrencyRewardEconomy = [1, 3];
        var dream = new GalacticDreamHandler(Player, turn, _extra);
        FeatureHandlers.StartHandler(dream);
        dream.StartEvent();
        return dream;

        static RecurringRewardData Station(int id) =>
            new()
            {
                Id = id,
                NeededPoint = id + 1,
                Collectables = [new() { Id = 63, Quantity = 1 << (id - 1) }],
            };
    }
}

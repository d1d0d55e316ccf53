using Tests.RecurringEventsTests;

namespace Tests.GalacticDreamTests;

/// <summary>The rules of Galactic Dream without its popup: which tap makes a star ready, its level and points, and the rewards of the stations.</summary>
public sealed class GalacticDreamRulesTests : ModelTests.ModelTestBase
{
    private const int StarSetId = 4501;
    private readonly GalacticDreamExtraConfig _extra = new()
    {
        SpawnerList = [ItemSetIDs.MakeUpBag],
        GalacticDreamCurrencySpawnProbabilityConfigList = [],
    };

    public GalacticDreamRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private GalacticDreamExtraEntity Extra => Player.FeatureEntity!.GalacticDreamExtraEntity!;

    /// <summary>
    /// In the table, all taps before the one that certainly makes a star ready have a chance of 0. Free taps do not count.
    /// </summary>
    [Theory]
    [InlineData(5, 1, 1)]
    [InlineData(4, 2, 2)]
    [InlineData(2, 3, 3)]
    [InlineData(2, 4, 3)]
    [InlineData(2, 5, 3)]
    public void TheFirstCertainTapMakesAStarReadyAndTheEnergyPerTapDecidesItsLevel(int certainTap, int energyPerTap, int level)
    {
        var dream = CreateEvent([.. Enumerable.Range(2, certainTap - 2).Select(tap => (tap, 0)), (certainTap, 1)]);
        for (var tap = 1; tap <= certainTap; tap++)
        {
            Assert.False(dream.IsCurrencyReadyForSpawn());
            Tap(dream, energyPerTap);
            Tap(dream, energyPerTap, isFree: true);
        }
        Assert.True(dream.IsCurrencyReadyForSpawn());
        Assert.Equal(level, dream.GetLevelOfSpawnedCurrencyItem());
        Assert.Equal((0, 0), (Extra.SpawnerTapCount, Extra.SpawnerEnergyConsumeAmount));
    }

    [Fact]
    public void TapsAfterTheEndOfTheEventDoNotCount()
    {
        // The second tap would make a star ready.
        var dream = CreateEvent((2, 1));
        Tap(dream);
        dream.FinishEvent(FeatureEndType.TimeOut);
        Tap(dream);
        Assert.False(dream.IsCurrencyReadyForSpawn());
        Assert.Equal(1, Extra.SpawnerTapCount);
    }

    /// <summary>Three energy for a tap lie between the second and the third level of a star, and closer to the third.</summary>
    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(0.5f, 30, 70)]
    [InlineData(1, 100, 100)]
    [InlineData(100, 100, 100)]
    public void WithAnEnergyMultiplierTheCloserStarLevelHasTheConfiguredChance(float chance, int min, int max)
    {
        var multiplier = FeatureHandlers.EnergyMultiplierHandler;
        multiplier.Initialize(Player);
        multiplier.ActivateFeature();
        var starsByLevel = new int[4];
        // Other tests read the same built-in config, so it is restored below.
        var config = multiplier.Config!;
        var builtIn = (config.IsActive, config.CurrencyClosestLevelProbability);
        try
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = (true, chance);
            var dream = CreateEvent((1, 1));
            for (var i = 0; i < 100; i++)
            {
                Tap(dream, 3);
                starsByLevel[dream.GetLevelOfSpawnedCurrencyItem()]++;
            }
        }
        finally
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = builtIn;
        }
        Assert.InRange(starsByLevel[3], min, max);
        Assert.Equal(100, starsByLevel[2] + starsByLevel[3]);
    }

    [Fact]
    public void TheTapCountStartsOverAfterTheLastRowOfTheTable()
    {
        var dream = CreateEvent((2, 0));
        foreach (var count in (int[])[1, 2, 0, 1])
        {
            Tap(dream);
            Assert.Equal((count, false), (Extra.SpawnerTapCount, dream.IsCurrencyReadyForSpawn()));
        }
    }

    [Fact]
    public void ASaveWithoutIntroductionStateDoesNotPlayTheIntroduction()
    {
        var dream = CreateEvent((5, 1));
        Assert.True(dream.ShouldPlayIntroduction);
        Player.FeatureEntity!.GalacticDreamExtraEntity = JsonUtils.Deserialize<GalacticDreamExtraEntity>("{\"SpawnerTapCount\":2}");
        Assert.Equal((false, 1), (dream.ShouldPlayIntroduction, dream.GetLevelOfSpawnedCurrencyItem()));
    }

    [Fact]
    public void AFlightGrantsTheRewardOfEachStationOnceAndKeepsTheRemainingPoints()
    {
        var dream = CreateEvent((5, 1));
        dream.AddProgress(2 + 3 + 3);

        var flight = dream.FlyAndGrantRewards();
        Assert.Equal(new TravelPosition(1, 0), flight.From);
        Assert.Equal(new TravelPosition(3, 3), flight.To);
        Assert.Equal(1 + 2, User.Coin);
        Assert.Equal((3, 3), (dream.Progress, Extra.LastSeenProgress));
        Assert.False(dream.FlyAndGrantRewards().ChangesPosition);
        Assert.Equal(1 + 2, User.Coin);

        // Many more points than the last station needs still grant its reward once.
        dream.AddProgress(100);
        Assert.Equal(4, dream.FlyAndGrantRewards().To.Step);
        Assert.Equal(1 + 2 + 4, User.Coin);
        Assert.Equal(EventState.Finished, dream.EventState);
        Assert.False(dream.CollectRemainingStarsAndFly().ChangesPosition);
        Assert.Equal(1 + 2 + 4, User.Coin);
    }

    [Fact]
    public void TheIntroductionPlaysUntilTheFirstPoints()
    {
        var dream = CreateEvent((5, 1));
        Assert.True(dream.ShouldPlayIntroduction);
        dream.AddProgress(8);
        Assert.False(dream.ShouldPlayIntroduction);
        dream.FlyAndGrantRewards();
        Assert.False(dream.ShouldPlayIntroduction);
    }

    [Fact]
    public void StarsInTheInventoryAndAmongTheRewardsCountWhenTheEventEnds()
    {
        var dream = CreateEvent((5, 1));
        dream.AddProgress(1);
        dream.FlyAndGrantRewards();
        User.AddWonItem(StarSetId, 2, "test", featureID: dream.ID);
        Player.Inventory.InventoryItems.Add(new() { SetID = StarSetId, Level = 1 });
        dream.FinishEvent(FeatureEndType.TimeOut);
        Assert.Equal(EventState.Finished, dream.GetPopupState());

        var flight = dream.CollectRemainingStarsAndFly();
        // One point from before, and one and three for the stars. The first two stations need 2 and 3 points.
        Assert.Equal(new TravelPosition(1, 1), flight.From);
        Assert.Equal(new TravelPosition(3, 0), flight.To);
        Assert.Equal(1 + 2, User.Coin);
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.DoesNotContain(User.ActiveRewards, reward => reward.SetID == StarSetId);
    }

    private static void Tap(GalacticDreamHandler dream, int energy = 1, bool isFree = false) =>
        dream.OnSpawnerTapped(new(null!, !isFree, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    /// <summary>Starts an event with stations for 2, 3 and 4 points, which grant 1, 2 and 4 coins. Stars of the levels 1 and 2 are worth 1 and 3 points.</summary>
    /// <param name="table">The chance of a star after each number of taps.</param>
    private GalacticDreamHandler CreateEvent(params (int Taps, int Chance)[] table)
    {
        _extra.GalacticDreamCurrencySpawnProbabilityConfigList =
        [
            .. table.Select(row => new EnergyDropChance { EnergyConsumeAmount = row.Taps, Probability = row.Chance }),
        ];
        var eventRun = EventRunConfigs.CreateRunOfThisWeek(FeatureIDs.GalacticDream, Station(1), Station(2), Station(3));
        eventRun.CurrencyRewardEconomy = [1, 3];
        var dream = new GalacticDreamHandler(Player, eventRun, _extra);
        FeatureHandlers.StartHandler(dream);
        dream.StartEvent();
        return dream;

        static RecurringRewardData Station(int id) =>
            new()
            {
                Id = id,
                NeededPoint = id + 1,
                Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = 1 << (id - 1) }],
            };
    }
}

using Tests.RecurringEventsTests;

namespace Tests.GalacticDreamTests;

/// <summary>The rules of Galactic Dream without its popup.</summary>
public sealed class GalacticDreamRulesTests : ModelTests.GameModelTestBase
{
    private const int StarSetId = 4501;
    private readonly GalacticDreamExtraConfig _galacticDreamConfig = new()
    {
        SpawnerList = [ItemSetIDs.MakeUpBag],
        GalacticDreamCurrencySpawnProbabilityConfigList = [],
    };

    public GalacticDreamRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private GalacticDreamExtraEntity GalacticDreamSave => Player.FeatureEntity!.GalacticDreamExtraEntity!;

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    [InlineData(5)]
    public void AStarIsReadyAfterTheFirstTapWhoseChanceIs100Percent(int certainTap)
    {
        // The first tap never makes a star ready.
        const int FirstConfiguredTap = 2;
        var tapsWithoutChance = Enumerable.Range(FirstConfiguredTap, certainTap - FirstConfiguredTap).Select(tap => (tap, Chance: 0));
        var dream = StartEventWithStarChances([.. tapsWithoutChance, (certainTap, Chance: 1)]);
        for (var tap = 1; tap <= certainTap; tap++)
        {
            Assert.False(dream.IsCurrencyReadyToSpawn());
            TapSpawner(dream);
            TapSpawner(dream, costsNoEnergy: true);
        }
        Assert.True(dream.IsCurrencyReadyToSpawn());
        Assert.Equal(0, GalacticDreamSave.SpawnerTapCount);
        Assert.Equal(0, GalacticDreamSave.SpawnerEnergyConsumeAmount);
    }

    /// <summary>Level 1 needs one energy per tap, level 2 two, and level 3 four. Other amounts are rounded.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 2)]
    [InlineData(3, 3)]
    [InlineData(4, 3)]
    [InlineData(5, 3)]
    public void EachStarLevelNeedsTwiceAsMuchEnergyPerTap(int energyPerTap, int expectedLevel)
    {
        var dream = StartEventWithStarAfterSecondSpawnerTap();
        for (var tap = 1; tap <= 2; tap++)
        {
            TapSpawner(dream, energyPerTap);
            TapSpawner(dream, energyPerTap, costsNoEnergy: true);
        }
        Assert.True(dream.IsCurrencyReadyToSpawn());
        Assert.Equal(expectedLevel, dream.GetLevelOfNextCurrencyItem());
    }

    private GalacticDreamHandler StartEventWithStarAfterSecondSpawnerTap() => StartEventWithStarChances((Taps: 2, Chance: 1));

    /// <summary>The star chances do not matter if no spawner is tapped.</summary>
    private GalacticDreamHandler CreateAndStartEvent() => StartEventWithStarChances((Taps: 5, Chance: 1));

    [Fact]
    public void TapsAfterTheEndOfTheEventDoNotCount()
    {
        const int TapsBeforeEnd = 1;
        var dream = StartEventWithStarAfterSecondSpawnerTap();
        TapSpawner(dream);
        dream.FinishEvent(EventEndReason.TimeOut);
        TapSpawner(dream);
        Assert.False(dream.IsCurrencyReadyToSpawn());
        Assert.Equal(TapsBeforeEnd, GalacticDreamSave.SpawnerTapCount);
    }

    private const int CreatedStarCount = 100,
        MaxRandomDeviationOfStarCount = 20;

    /// <summary>
    /// Three energy per tap are between level 2 (two energy) and level 3 (four). Level 3 counts as closer and has the configured chance,
    /// limited to the range from 0 to 1.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(0.5f, CreatedStarCount / 2 - MaxRandomDeviationOfStarCount, CreatedStarCount / 2 + MaxRandomDeviationOfStarCount)]
    [InlineData(1, CreatedStarCount, CreatedStarCount)]
    [InlineData(100, CreatedStarCount, CreatedStarCount)]
    public void IfTheEnergyIsBetweenTwoStarLevelsTheCloserLevelHasTheConfiguredChance(
        float chanceOfCloserLevel,
        int minStarsOfThirdLevel,
        int maxStarsOfThirdLevel
    )
    {
        var starsByLevel = CreateStarsAndCountByLevel(energyPerTap: 3, chanceOfCloserLevel);
        Assert.InRange(starsByLevel[3], minStarsOfThirdLevel, maxStarsOfThirdLevel);
        Assert.Equal(CreatedStarCount, starsByLevel[2] + starsByLevel[3]);
    }

    private int[] CreateStarsAndCountByLevel(int energyPerTap, float chanceOfCloserLevel)
    {
        var multiplier = CurrentGame.EnergyMultiplier;
        multiplier.Initialize(Player);
        multiplier.ActivateFeature();
        var starsByLevel = new int[4];
        // Other tests read the same config.
        var config = multiplier.Config!;
        var builtIn = (config.IsActive, config.CurrencyClosestLevelProbability);
        try
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = (true, chanceOfCloserLevel);
            var dream = StartEventWithStarChances((1, 1));
            for (var i = 0; i < CreatedStarCount; i++)
            {
                TapSpawner(dream, energyPerTap);
                starsByLevel[dream.GetLevelOfNextCurrencyItem()]++;
            }
        }
        finally
        {
            (config.IsActive, config.CurrencyClosestLevelProbability) = builtIn;
        }
        return starsByLevel;
    }

    [Fact]
    public void TheTapCountStartsOverAfterTheLastTapWithAConfiguredStarChance()
    {
        // No tap makes a star ready. The third tap comes after the last row of the config and resets the count.
        var dream = StartEventWithStarChances((Taps: 2, Chance: 0));
        foreach (var expectedCount in (int[])[1, 2, 0, 1])
        {
            TapSpawner(dream);
            Assert.Equal(expectedCount, GalacticDreamSave.SpawnerTapCount);
            Assert.False(dream.IsCurrencyReadyToSpawn());
        }
    }

    [Fact]
    public void WithoutSavedValuesTheIntroductionCountsAsPlayedAndTheNextStarHasLevel1()
    {
        var dream = CreateAndStartEvent();
        Assert.True(dream.ShouldPlayIntroduction);
        const string SaveWithOnlyOneValue = "{\"SpawnerTapCount\":2}";
        Player.FeatureEntity!.GalacticDreamExtraEntity = JsonUtils.Deserialize<GalacticDreamExtraEntity>(SaveWithOnlyOneValue);
        Assert.False(dream.ShouldPlayIntroduction);
        const int DefaultStarLevel = 1;
        Assert.Equal(DefaultStarLevel, dream.GetLevelOfNextCurrencyItem());
    }

    private const int PointsToReachFirstStation = 2,
        PointsToReachSecondStation = 3,
        FirstStationRewardCoins = 1,
        SecondStationRewardCoins = 2,
        LastStationRewardCoins = 4;

    [Fact]
    public void AFlightGrantsTheRewardOfEachStationAndKeepsTheRemainingPoints()
    {
        var dream = CreateAndStartEvent();
        const int RemainingPoints = 3;
        dream.AddEventPoints(PointsToReachFirstStation + PointsToReachSecondStation + RemainingPoints);
        var flight = dream.FlyHeroineAndGrantRewards();
        Assert.Equal(new TravelingFigurePosition(Step: 1, PointsInStep: 0), flight.From);
        Assert.Equal(new TravelingFigurePosition(Step: 3, RemainingPoints), flight.To);
        Assert.Equal(FirstStationRewardCoins + SecondStationRewardCoins, User.Coin);
        Assert.Equal(RemainingPoints, dream.Progress.PointsInCurrentStep);
        Assert.Equal(RemainingPoints, GalacticDreamSave.LastSeenProgress);
    }

    [Fact]
    public void AFlightWithoutNewPointsGrantsNothing()
    {
        var dream = CreateAndStartEvent();
        dream.AddEventPoints(PointsToReachFirstStation + PointsToReachSecondStation);
        dream.FlyHeroineAndGrantRewards();
        Assert.False(dream.FlyHeroineAndGrantRewards().HasChangedPosition);
        Assert.Equal(FirstStationRewardCoins + SecondStationRewardCoins, User.Coin);
    }

    [Fact]
    public void TooManyPointsEndTheEventAndGrantTheRewardOfEachStationOnce()
    {
        const int CoinsForAllStations = FirstStationRewardCoins + SecondStationRewardCoins + LastStationRewardCoins,
            StepAfterLastStation = 4,
            TooManyPoints = 100;
        var dream = CreateAndStartEvent();
        dream.AddEventPoints(TooManyPoints);
        Assert.Equal(StepAfterLastStation, dream.FlyHeroineAndGrantRewards().To.Step);
        Assert.Equal(CoinsForAllStations, User.Coin);
        Assert.Equal(RecurringEventState.Finished, dream.EventState);

        Assert.False(dream.CollectStarsAndFlyHeroine().HasChangedPosition);
        Assert.Equal(CoinsForAllStations, User.Coin);
    }

    [Fact]
    public void TheIntroductionPlaysUntilTheFirstPoints()
    {
        var dream = CreateAndStartEvent();
        Assert.True(dream.ShouldPlayIntroduction);
        dream.AddEventPoints(PointsToReachFirstStation);
        Assert.False(dream.ShouldPlayIntroduction);
        dream.FlyHeroineAndGrantRewards();
        Assert.False(dream.ShouldPlayIntroduction);
    }

    [Fact]
    public void StarsInTheInventoryAndAmongTheRewardsGivePointsWhenTheEventEnds()
    {
        var dream = CreateAndStartEvent();
        const int PointsBefore = 1,
            PointsOfLevel1Star = 1,
            PointsOfLevel2Star = 3;
        dream.AddEventPoints(PointsBefore);
        dream.FlyHeroineAndGrantRewards();
        User.AddWonItem(StarSetId, level: 2, "test", featureID: dream.ID);
        Player.Inventory.InventoryItems.Add(new() { SetID = StarSetId, Level = 1 });
        dream.FinishEvent(EventEndReason.TimeOut);
        Assert.Equal(RecurringEventState.Finished, dream.GetEventStateForPopup());

        var flight = dream.CollectStarsAndFlyHeroine();
        const int RemainingPoints =
            PointsBefore + PointsOfLevel1Star + PointsOfLevel2Star - PointsToReachFirstStation - PointsToReachSecondStation;
        Assert.Equal(new TravelingFigurePosition(Step: 1, PointsBefore), flight.From);
        Assert.Equal(new TravelingFigurePosition(Step: 3, RemainingPoints), flight.To);
        Assert.Equal(FirstStationRewardCoins + SecondStationRewardCoins, User.Coin);
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.DoesNotContain(User.ActiveRewards, reward => reward.SetID == StarSetId);
    }

    private static void TapSpawner(GalacticDreamHandler dream, int energyCost = 1, bool costsNoEnergy = false) =>
        dream.OnSpawnerTapped(new(!costsNoEnergy, energyCost, SpawnerInfo: default, SpawnerCoordinate: default));

    /// <summary>
    /// The stations need 2, 3 and 4 points, and grant 1, 2 and 4 coins. Stars of the levels 1 and 2 are worth 1 and 3 points.
    /// </summary>
    /// <param name="starChances">The chance of a star after each number of taps.</param>
    private GalacticDreamHandler StartEventWithStarChances(params (int Taps, int Chance)[] starChances)
    {
        _galacticDreamConfig.GalacticDreamCurrencySpawnProbabilityConfigList =
        [
            .. starChances.Select(row => new EventItemDropChance { EnergyConsumeAmount = row.Taps, Probability = row.Chance }),
        ];
        var eventRun = EventRunConfigFactory.CreateConfigForThisWeek(FeatureIDs.GalacticDream, Station(1), Station(2), Station(3));
        eventRun.CurrencyRewardEconomy = [1, 3];
        var dream = new GalacticDreamHandler(Player, eventRun, _galacticDreamConfig);
        FeatureManager.StartHandler(dream);
        dream.StartEvent();
        return dream;

        static RecurringEventStepData Station(int id) =>
            new()
            {
                Id = id,
                NeededPoint = id + 1,
                Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = 1 << (id - 1) }],
            };
    }
}

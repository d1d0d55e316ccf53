using Tests.RecurringEventsTests;
using static Tests.HatTrickTests.TwoLevelHatTrick;

namespace Tests.HatTrickTests;

/// <summary>The rules of Hat Trick without its popup: energy gives wands, wands open hats, and the bunny in a hat ends the level.</summary>
public sealed class HatTrickRulesTests : ModelTests.ModelTestBase
{
    private const long MsPerWeek = FeatureCalendarResolver.MsPerWeek;
    private const int WandsOfGrandReward = 4,
        CoinsOfGrandReward = 100,
        NoCurrency = 0;
    private const float CoinsPerWand = 1.5f;

    private readonly HatTrickExtraConfig _extra = new()
    {
        MaxCycle = 2,
        SpawnerList = [ItemSetIDs.MakeUpBag],
        EnergyStickConfigList = [new() { EnergyConsume = 10, StickAmount = 2 }, new() { EnergyConsume = 20, StickAmount = 3 }],
        GrandRewardData = new()
        {
            Collectables = [CreateCoinReward(CoinsOfGrandReward)],
            EventCurrencyReward = new() { Quantity = WandsOfGrandReward },
        },
        ConversionData = new() { CollectableType = (int)CollectableType.Coin, Multiplier = CoinsPerWand },
    };

    /// <summary>What a hat contains: the chance of the bunny, and the chance of a side reward.</summary>
    private static readonly (float, float) Bunny = (1, 0),
        SideReward = (0, 1),
        Nothing = (0, 0);

    private readonly RecurringEventConfigItem _week;

    public HatTrickRulesTests()
    {
        _week = CreateConfigWithTwoLevels();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventEntity Save => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    /// <summary>The bar needs 10 energy for the first 2 wands, and then 20 energy for each further 3 wands.</summary>
    [Fact]
    public void ATapFillsTheEnergyBarAtMostOnceAndTheRestCountsForTheNextTap()
    {
        var trick = StartEvent();
        Assert.Equal(WandsAtStart, trick.GetEventCurrencyAmount());
        SpendEnergyAndCheck(energy: 8, addedWands: 0, energyInBar: 8);
        SpendEnergyAndCheck(energy: 4, addedWands: 2, energyInBar: 8 + 4 - 10);
        SpendEnergyAndCheck(energy: 40, addedWands: 3, energyInBar: 2 + 40 - 20);
        SpendEnergyAndCheck(energy: 1, addedWands: 3, energyInBar: 22 + 1 - 20);
        SpendEnergyAndCheck(energy: 17, addedWands: 3, energyInBar: 3 + 17 - 20);
        SpendEnergyAndCheck(energy: 3, addedWands: 0, energyInBar: 3);

        void SpendEnergyAndCheck(int energy, int addedWands, int energyInBar)
        {
            var wandsBefore = trick.GetEventCurrencyAmount();
            SpendEnergy(trick, energy);
            Assert.Equal(wandsBefore + addedWands, trick.GetEventCurrencyAmount());
            Assert.Equal(energyInBar, trick.Progress);
        }
    }

    [Fact]
    public void ATapThatCostsNoEnergyBringsNoWands()
    {
        var trick = StartEvent();
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: false, 50, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal(WandsAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, trick.Progress);
    }

    [Fact]
    public void EnergySpentAfterTheEndOfTheEventBringsNoWands()
    {
        var trick = StartEvent();
        trick.FinishEvent(FeatureEndType.TimeOut);
        SpendEnergy(trick, 50);
        Assert.Equal(WandsAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, trick.Progress);
    }

    [Fact]
    public void WithoutConfiguredChancesTheBunnyIsInTheLastHat()
    {
        var trick = StartEvent();
        Assert.Equal(
            [HatTrickRewardType.Empty, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).RewardType)
        );
    }

    [Fact]
    public void TheBunnyGrantsTheCoinsOfItsLevelAndTheNextLevelStartsWithClosedHats()
    {
        var trick = StartEvent();
        for (var hat = 0; hat < 3; hat++)
            trick.OpenHat(hat);
        Assert.Equal(CoinsOfFirstLevel, User.Coin);
        Assert.Equal(2, trick.GetCurrentLevel());
        Assert.False(trick.IsHatOpened(0));
    }

    [Fact]
    public void EachSideRewardComesOnceBeforeOneRepeats()
    {
        int[] coinsOfSideRewards = [1000, 2000, 4000, 8000];
        var found = OpenFiveHatsWithSideRewards(coinsOfSideRewards, out _);
        Assert.Equal(coinsOfSideRewards, found.Take(4).Order());
        Assert.Contains(found[4], coinsOfSideRewards);
    }

    [Fact]
    public void TheCoinsOfAllSideRewardsAreGrantedAndListedAsOneSum()
    {
        var found = OpenFiveHatsWithSideRewards([1000, 2000, 4000, 8000], out var trick);
        Assert.Equal(found.Sum(), User.Coin);
        Assert.Equal(found.Sum(), Assert.Single(trick.WonRewards).Amount);
    }

    /// <summary>Opens five of the six hats of the second level, and returns the coins in each.</summary>
    private List<int> OpenFiveHatsWithSideRewards(int[] coinsOfSideRewards, out HatTrickHandler trick)
    {
        _week.Rewards[1].SupRewards = [.. coinsOfSideRewards.Select(CreateSideReward)];
        _extra.RewardProbabilityConfigList = [CreateChances(2, SideReward, SideReward, SideReward, SideReward, SideReward, Bunny)];
        var handler = trick = StartEvent();
        trick.AdvanceSteps(1);
        return [.. Enumerable.Range(0, 5).Select(hat => Assert.Single(handler.OpenHat(hat).Rewards).Amount)];
    }

    /// <summary>If the config lists fewer hats than the level has, the bunny is in the last listed one.</summary>
    [Fact]
    public void TheChancesOfAHatDependOnHowManyWereOpenedBefore()
    {
        _week.Rewards[1].SupRewards = [CreateSideReward(1)];
        _extra.RewardProbabilityConfigList = [CreateChances(2, SideReward, Nothing, SideReward, Nothing)];
        var trick = StartEvent();
        trick.AdvanceSteps(1);
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.SideReward, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 4).Select(hat => trick.OpenHat(hat).RewardType)
        );
    }

    /// <summary>A round in progress keeps its number of levels, though the config may have fewer chances by now.</summary>
    [Fact]
    public void ALevelWithoutChancesUsesThoseOfTheNearestLevel()
    {
        const int CoinsOfSideReward = 1;
        _week.Rewards[1].SupRewards = [CreateSideReward(CoinsOfSideReward)];
        _extra.RewardProbabilityConfigList = [CreateChances(1, SideReward, Nothing, Bunny)];
        var trick = StartEvent();
        trick.AdvanceSteps(1);
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).RewardType)
        );
        // The bunny of the second level completes the round.
        Assert.Equal(1, trick.GetCompletedCycleCount());
        Assert.Equal(CoinsOfSideReward + CoinsOfSecondLevel + CoinsOfGrandReward, User.Coin);
    }

    [Fact]
    public void AHatIsEmptyIfItsLevelHasNoSideRewards()
    {
        _extra.RewardProbabilityConfigList = [CreateChances(1, SideReward, SideReward, Bunny)];
        Assert.Equal(HatTrickRewardType.Empty, StartEvent().OpenHat(0).RewardType);
    }

    [Fact]
    public void ARoundGrantsTheRewardsOfBothLevelsAndTheGrandReward()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        Assert.Equal([GameRewardType.Collectable, GameRewardType.RecurringEventCurrency], trick.GrandRewards.Select(prize => prize.Kind));
        Assert.Equal(CoinsOfFirstLevel, Assert.Single(trick.OpenHat(0).Rewards).Amount);
        trick.OpenHat(5);
        Assert.Equal(CoinsOfFirstLevel + CoinsOfSecondLevel + CoinsOfGrandReward, User.Coin);
    }

    [Fact]
    public void TheNextRoundKeepsTheWandsAndStartsWithAnEmptyEnergyBar()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        SpendEnergy(trick, 15);
        var wandsBefore = trick.GetEventCurrencyAmount();
        trick.OpenHat(0);
        trick.OpenHat(5);
        const int WandsForTwoHats = 2;
        Assert.Equal(wandsBefore - WandsForTwoHats + WandsOfGrandReward, trick.GetEventCurrencyAmount());
        Assert.Equal(EventState.StartTime, trick.EventState);
        Assert.Equal(1, trick.Step);
        Assert.Equal(0, trick.Progress);
        Assert.Equal(0, trick.HatTrickExtraEntity.RewardIndex);
    }

    [Fact]
    public void TheEventIsFinishedAfterTwoRounds()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        trick.OpenHat(0);
        trick.OpenHat(0);
        trick.StartEvent();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.Equal(EventState.Finished, trick.EventState);
        Assert.Equal(2, trick.GetCompletedCycleCount());
        Assert.True(trick.AreAllRewardsClaimed());
    }

    [Fact]
    public void ReportsContainTheWandsTheHatsAndTheLevel()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        trick.OpenHat(0);
        const int OpenedHats = 0,
            ClosedHats = 6,
            Level = 2;
        Assert.Equal($"hattrick_{WandsAtStart - 1}_{OpenedHats}_{ClosedHats}_{Level}", trick.GetReportedProgress(0));
    }

    [Fact]
    public void ReportsNumberTheLevelsThroughAllRoundsAndCountSixForEachRound()
    {
        var coinReports = new RecordedEvents<ReportEvents.CoinsReceived>();
        var trick = StartEventWithBunnyInFirstOpenedHat();
        trick.OpenHat(0);
        trick.OpenHat(5);
        // The grand reward counts as the third level of the round.
        Assert.Equal(["hattrick_1_bigreward", "hattrick_2_bigreward", "hattrick_3_bigreward"], coinReports.Select(coins => coins.Reason));
        const int FirstLevelOfSecondRound = 6 + 1;
        Assert.Equal($"hattrick_{FirstLevelOfSecondRound}_bigreward", trick.GetStepRewardReason());
    }

    [Fact]
    public void RemainingWandsAreExchangedForCoinsOnce()
    {
        var trick = StartEvent();
        Save.EventCurrency = 7;
        Assert.NotNull(trick.ConvertEventCurrency());
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal((int)MathF.Ceiling(7 * CoinsPerWand), User.Coin);
        Assert.Equal(0, Save.EventCurrency);
    }

    [Fact]
    public void WandsAreNotExchangedIfThePlayerHasNotStartedTheEvent()
    {
        var trick = CreateEvent(_week);
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal(WandsAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, User.Coin);
    }

    [Theory]
    [InlineData((int)CollectableType.Coin, 0)]
    [InlineData(NoCurrency, 1.5f)]
    public void WandsAreNotExchangedIfTheConfigGivesNothingForThem(int currency, float amountPerWand)
    {
        _extra.ConversionData = new() { CollectableType = currency, Multiplier = amountPerWand };
        var trick = StartEvent();
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal(WandsAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, User.Coin);
    }

    [Fact]
    public void TheEndPopupIsAlsoDueForAPlayerWhoLeftBetweenTwoRounds()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.False(trick.IsStarted);
        var wands = trick.GetEventCurrencyAmount();
        CloseGame();

        ReturnAfterTheEndOfTheEvent();
        Assert.Equal(EventState.Finished, trick.EventState);
        Assert.True(trick.EventRun.IsEndPopupDue);
        // The remaining wands can still be exchanged.
        Assert.Equal(wands, trick.GetEventCurrencyAmount());
        Assert.NotNull(trick.ConvertEventCurrency());

        void ReturnAfterTheEndOfTheEvent()
        {
            Engine.ShiftClock(4 * MsPerWeek / 1000);
            trick = CreateEvent(_week);
        }
    }

    private static void SpendEnergy(HatTrickHandler trick, int energy) =>
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private HatTrickHandler CreateEvent(RecurringEventConfigItem week)
    {
        var handler = new TwoLevelHatTrick(Player, SaveSnapshot.Create(week), SaveSnapshot.Create(_extra));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    /// <summary>The first hat that the player opens in a level completes the level. A round has two levels.</summary>
    private HatTrickHandler StartEventWithBunnyInFirstOpenedHat()
    {
        _extra.RewardProbabilityConfigList = [CreateChances(1, Bunny), CreateChances(2, Bunny)];
        return StartEvent();
    }

    private HatTrickHandler StartEvent()
    {
        var handler = CreateEvent(_week);
        handler.StartEvent();
        return handler;
    }
}

/// <summary>An event with two small levels of three and six hats.</summary>
public sealed class TwoLevelHatTrick(BoardEntity player, RecurringEventConfigItem week, HatTrickExtraConfig extra)
    : HatTrickHandler(player, week, extra)
{
    public const int WandsAtStart = 3,
        CoinsOfFirstLevel = 10,
        CoinsOfSecondLevel = 20;

    public static RecurringEventConfigItem CreateConfigWithTwoLevels()
    {
        var eventRun = EventRunConfigs.CreateRunOfThisWeek(
            FeatureIDs.HatTrick,
            new() { Id = 1, Collectables = [CreateCoinReward(CoinsOfFirstLevel)] },
            new() { Id = 2, Collectables = [CreateCoinReward(CoinsOfSecondLevel)] }
        );
        eventRun.InitialEventCurrency = WandsAtStart;
        return eventRun;
    }

    public static CollectableReward CreateCoinReward(int amount) => new() { Id = (int)CollectableType.Coin, Quantity = amount };

    public static SupReward CreateSideReward(int coins) => new() { Collectables = [CreateCoinReward(coins)] };

    public static HatTrickRewardProbabilityConfig CreateChances(int level, params (float Bunny, float Side)[] hats) =>
        new()
        {
            Level = level,
            RewardProbabilities =
            [
                .. hats.Select(
                    (hat, i) =>
                        new HatTrickHatRewardProbability
                        {
                            TapNumber = i + 1,
                            BigReward = hat.Bunny,
                            SideReward = hat.Side,
                        }
                ),
            ],
        };

    protected override HatTrickContent ReadContent(string label) =>
        new()
        {
            CodeName = "hattrick",
            MainTutorialIndex = (int)TutorialStepId.HatTrick,
            Levels =
            [
                ["RIBBON_RED HEART_BLUE", "WITCH_PINK"],
                ["RIBBON_RED RIBBON_BLUE HEART_BLUE", "WITCH_PINK WITCH_RED FLOWER_BLUE"],
            ],
        };
}

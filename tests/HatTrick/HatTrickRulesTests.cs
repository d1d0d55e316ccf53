using Tests.RecurringEventsTests;
using static Tests.HatTrickTests.TwoLevelHatTrick;

namespace Tests.HatTrickTests;

/// <summary>The rules of Hat Trick without its popup: energy gives wands, wands open hats, and the bunny in a hat ends the level.</summary>
public sealed class HatTrickRulesTests : ModelTests.ModelTestBase
{
    private const long MsPerWeek = FeatureCalendarResolver.MsPerWeek;
    private const int WandsOfGrandReward = 4,
        CoinsOfGrandReward = 100;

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
        ConversionData = new() { CollectableType = (int)CollectableType.Coin, Multiplier = 1.5f },
    };
    private readonly RecurringEventConfigItem _week;

    public HatTrickRulesTests()
    {
        _week = CreateConfigWithTwoLevels();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventEntity Save => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    [Fact]
    public void EachTapFillsTheBarOnceAtMostAndTheLastRowOfTheTableRepeats()
    {
        var trick = StartEvent();
        var sticks = trick.GetEventCurrencyAmount();
        foreach (var energy in (int[])[4, 4, 4, 40, 1, 17, 3])
            SpendEnergy(trick, energy);
        // The table gives 2 wands for the first 10 energy, and 3 wands for each 20 after that.
        Assert.Equal(WandsAtStart, sticks);
        Assert.Equal(sticks + 2 + 3 + 3 + 3, trick.GetEventCurrencyAmount());
        Assert.Equal(3, trick.Progress);
    }

    [Fact]
    public void FreeTapsAndTapsAfterTheEndBringNoWands()
    {
        var trick = StartEvent();
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: false, 50, SpawnerInfo: default, SpawnerCoordinate: default));
        trick.FinishEvent(FeatureEndType.TimeOut);
        SpendEnergy(trick, 50);
        Assert.Equal((WandsAtStart, 0), (trick.GetEventCurrencyAmount(), trick.Progress));
    }

    [Fact]
    public void WithoutConfiguredChancesTheBunnyIsInTheLastHat()
    {
        var trick = StartEvent();
        Assert.Equal(
            [HatTrickRewardType.Empty, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).RewardType)
        );
        Assert.Equal((2, CoinsOfFirstLevel), (trick.GetCurrentLevel(), User.Coin));
        Assert.False(trick.IsHatOpened(0));
    }

    [Fact]
    public void EachSideRewardComesOnceBeforeOneRepeats()
    {
        int[] coins = [1000, 2000, 4000, 8000];
        _week.Rewards[1].SupRewards = [.. coins.Select(CreateSideReward)];
        _extra.RewardProbabilityConfigList = [CreateChances(2, [.. Enumerable.Repeat((0f, 1f), 5), (1, 0)])];
        var trick = StartEvent();
        trick.AdvanceSteps(1);
        var found = Enumerable.Range(0, 5).Select(hat => Assert.Single(trick.OpenHat(hat).Rewards).Amount).ToList();
        Assert.Equal(coins, found.Take(4).Order());
        Assert.Contains(found[4], coins);
        Assert.Equal(found.Sum(), User.Coin);
        Assert.Equal(found.Sum(), Assert.Single(trick.WonRewards).Amount);
    }

    /// <summary>If the config lists fewer hats than the level has, the bunny is in the last listed one.</summary>
    [Fact]
    public void TheChancesOfAHatDependOnHowManyWereOpenedBefore()
    {
        _week.Rewards[1].SupRewards = [CreateSideReward(1)];
        _extra.RewardProbabilityConfigList = [CreateChances(2, (0, 1), (0, 0), (0, 1), (0, 0))];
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
        _week.Rewards[1].SupRewards = [CreateSideReward(1)];
        _extra.RewardProbabilityConfigList = [CreateChances(1, (0, 1), (0, 0), (1, 0))];
        var trick = StartEvent();
        trick.AdvanceSteps(1);
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).RewardType)
        );
        Assert.Equal(1, trick.GetCompletedCycleCount());
        Assert.Equal(1 + CoinsOfSecondLevel + CoinsOfGrandReward, User.Coin);
    }

    [Fact]
    public void AHatIsEmptyIfItsLevelHasNoSideRewards()
    {
        _extra.RewardProbabilityConfigList = [CreateChances(1, (0, 1), (0, 1), (1, 0))];
        Assert.Equal(HatTrickRewardType.Empty, StartEvent().OpenHat(0).RewardType);
    }

    [Fact]
    public void ARoundGrantsTheGrandRewardAndTheNextRoundKeepsTheWands()
    {
        _extra.RewardProbabilityConfigList = [CreateChances(1, (1, 0)), CreateChances(2, (1, 0))];
        var trick = StartEvent();
        SpendEnergy(trick, 15);
        var (sticks, paid) = (trick.GetEventCurrencyAmount(), new RecordedEvents<ReportEvents.CoinsReceived>());

        Assert.Equal([GameRewardType.Collectable, GameRewardType.RecurringEventCurrency], trick.GrandRewards.Select(prize => prize.Kind));
        Assert.Equal(CoinsOfFirstLevel, Assert.Single(trick.OpenHat(0).Rewards).Amount);
        Assert.Equal($"hattrick_{sticks - 1}_0_6_2", trick.GetReportedProgress(0));
        trick.OpenHat(5);
        // Reports number the levels through all rounds, and count six levels for each round.
        Assert.Equal("hattrick_7_bigreward", trick.GetStepRewardReason());
        Assert.Equal(["hattrick_1_bigreward", "hattrick_2_bigreward", "hattrick_3_bigreward"], paid.Select(coins => coins.Reason));
        Assert.Equal(CoinsOfFirstLevel + CoinsOfSecondLevel + CoinsOfGrandReward, User.Coin);
        Assert.Equal(sticks - 2 + WandsOfGrandReward, trick.GetEventCurrencyAmount());
        Assert.Equal((EventState.StartTime, 1), (trick.EventState, trick.Step));
        Assert.Equal((0, 0), (trick.Progress, trick.HatTrickExtraEntity.RewardIndex));

        trick.StartEvent();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.Equal((EventState.Finished, 2), (trick.EventState, trick.GetCompletedCycleCount()));
        Assert.True(trick.AreAllRewardsClaimed());
    }

    [Fact]
    public void RemainingWandsAreExchangedForCoinsOnce()
    {
        var trick = StartEvent();
        Save.EventCurrency = 7;
        Assert.NotNull(trick.ConvertEventCurrency());
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal((int)MathF.Ceiling(7 * 1.5f), User.Coin);
        Assert.Equal(0, Save.EventCurrency);
    }

    [Theory]
    [InlineData(false, (int)CollectableType.Coin, 1.5f)]
    [InlineData(true, (int)CollectableType.Coin, 0)]
    [InlineData(true, 0, 1.5f)]
    public void WandsAreNotExchangedIfTheEventWasNotStartedOrTheConfigGivesNothingForThem(bool isStarted, int currency, float coinsPerWand)
    {
        _extra.ConversionData = new() { CollectableType = currency, Multiplier = coinsPerWand };
        var trick = isStarted ? StartEvent() : CreateEvent(_week);
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal((WandsAtStart, 0), (trick.GetEventCurrencyAmount(), User.Coin));
    }

    [Fact]
    public void TheEndPopupIsAlsoDueForAPlayerWhoLeftBetweenTwoRounds()
    {
        _extra.RewardProbabilityConfigList = [CreateChances(1, (1, 0)), CreateChances(2, (1, 0))];
        var trick = StartEvent();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.False(trick.IsStarted);
        var sticks = trick.GetEventCurrencyAmount();
        CloseGame();

        Engine.ShiftClock(4 * MsPerWeek / 1000);
        trick = CreateEvent(_week);
        Assert.Equal(EventState.Finished, trick.EventState);
        Assert.True(trick.EventRun.IsEndPopupDue);
        Assert.Equal(sticks, trick.GetEventCurrencyAmount());
        Assert.NotNull(trick.ConvertEventCurrency());
    }

    private static void SpendEnergy(HatTrickHandler trick, int energy) =>
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private HatTrickHandler CreateEvent(RecurringEventConfigItem week)
    {
        var handler = new TwoLevelHatTrick(Player, SaveSnapshot.Create(week), SaveSnapshot.Create(_extra));
        FeatureHandlers.StartHandler(handler);
        return handler;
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

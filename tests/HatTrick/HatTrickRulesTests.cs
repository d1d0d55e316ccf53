using Tests.RecurringEventsTests;
using static Tests.HatTrickTests.Show;

namespace Tests.HatTrickTests;

/// <summary>Sticks for energy, hats for sticks, bunnies, rounds and the farewell, without a view.</summary>
public sealed class HatTrickRulesTests : ModelTests.ModelBench
{
    private const long Week = FeatureCalendarResolver.MsPerWeek;

    private readonly HatTrickExtraConfig _extra = new()
    {
        MaxCycle = 2,
        SpawnerList = [10],
        EnergyStickConfigList = [new() { EnergyConsume = 10, StickAmount = 2 }, new() { EnergyConsume = 20, StickAmount = 3 }],
        GrandRewardData = new()
        {
            Collectables = [Coins(100)],
            EventCurrencyReward = new() { Quantity = 4 },
        },
        ConversionData = new() { CollectableType = 63, Multiplier = 1.5f },
    };
    private readonly RecurringEventConfigItem _week;

    public HatTrickRulesTests()
    {
        _week = TwoLevels();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventEntity Record => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    [Fact]
    public void EachTapPaysOneFillAtMostAndTheLastRowRepeats()
    {
        var trick = Started();
        var sticks = trick.GetEventCurrencyAmount();
        foreach (var energy in (int[])[4, 4, 4, 40, 1, 17, 3])
            trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal((3, sticks + 11, 3), (sticks, trick.GetEventCurrencyAmount(), trick.Progress));

        // A free tap, and one after the end.
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: false, 50, SpawnerInfo: default, SpawnerCoordinate: default));
        trick.FinishEvent(FeatureEndType.TimeOut);
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 50, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal((sticks + 11, 3), (trick.GetEventCurrencyAmount(), trick.Progress));
    }

    [Fact]
    public void TheBunnyIsInTheLastHatAtTheLatestAlsoWithoutChances()
    {
        var trick = Started();
        Assert.Equal(
            [HatTrickRewardType.Empty, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).Type)
        );
        Assert.Equal((2, 10), (trick.GetCurrentLevel(), User.Coin));
        Assert.False(trick.IsHatOpened(0));
    }

    [Fact]
    public void EverySidePrizeComesOnceBeforeOneComesAgain()
    {
        int[] coins = [1000, 2000, 4000, 8000];
        _week.Rewards[1].SupRewards = [.. coins.Select(Side)];
        _extra.RewardProbabilityConfigList = [Chances(2, [.. Enumerable.Repeat((0f, 1f), 5), (1, 0)])];
        var trick = Started();
        trick.IncrementStep(1);
        var found = Enumerable.Range(0, 5).Select(hat => Assert.Single(trick.OpenHat(hat).Rewards).Amount).ToList();
        Assert.Equal(coins, found.Take(4).Order());
        Assert.Contains(found[4], coins);
        Assert.Equal((found.Sum(), found.Sum()), (User.Coin, Assert.Single(trick.WonRewards).Amount));
    }

    /// <summary>Also where fewer are listed than there are hats: then the last one listed is the bunny's.</summary>
    [Fact]
    public void EachHatHasTheChancesOfItsTurn()
    {
        _week.Rewards[1].SupRewards = [Side(1)];
        _extra.RewardProbabilityConfigList = [Chances(2, (0, 1), (0, 0), (0, 1), (0, 0))];
        var trick = Started();
        trick.IncrementStep(1);
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.SideReward, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 4).Select(hat => trick.OpenHat(hat).Type)
        );
    }

    /// <summary>Her round has as many levels as when it began, though the next ones may have fewer.</summary>
    [Fact]
    public void ALevelWithoutChancesHasThoseOfTheNearest()
    {
        _week.Rewards[1].SupRewards = [Side(1)];
        _extra.RewardProbabilityConfigList = [Chances(1, (0, 1), (0, 0), (1, 0))];
        var trick = Started();
        trick.IncrementStep(1);
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).Type)
        );
        Assert.Equal((1, 1 + 20 + 100), (trick.GetCycleCount(), User.Coin));
    }

    [Fact]
    public void ASidePrizeThatDoesNotExistIsNone()
    {
        _extra.RewardProbabilityConfigList = [Chances(1, (0, 1), (0, 1), (1, 0))];
        Assert.Equal(HatTrickRewardType.Empty, Started().OpenHat(0).Type);
    }

    [Fact]
    public void ARoundPaysTheGrandPrizeAndTheNextKeepsTheSticks()
    {
        _extra.RewardProbabilityConfigList = [Chances(1, (1, 0)), Chances(2, (1, 0))];
        var trick = Started();
        trick.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 15, SpawnerInfo: default, SpawnerCoordinate: default));
        var (sticks, paid) = (trick.GetEventCurrencyAmount(), new Heard<ReportEvents.CoinsReceived>());

        Assert.Equal([GameRewardType.Collectable, GameRewardType.RecurringEventCurrency], trick.GrandRewards.Select(prize => prize.Kind));
        Assert.Equal(10, Assert.Single(trick.OpenHat(0).Rewards).Amount);
        Assert.Equal($"hattrick_{sticks - 1}_0_6_2", trick.GetReportedProgress(0));
        trick.OpenHat(5);
        // Levels are counted on through all rounds, as if each had six.
        Assert.Equal("hattrick_7_bigreward", trick.GetStepRewardReason());
        Assert.Equal(["hattrick_1_bigreward", "hattrick_2_bigreward", "hattrick_3_bigreward"], paid.Select(coins => coins.Reason));
        Assert.Equal((10 + 20 + 100, sticks - 2 + 4), (User.Coin, trick.GetEventCurrencyAmount()));
        Assert.Equal(
            (EventState.StartTime, 1, 0, 0),
            (trick.EventState, trick.Step, trick.Progress, trick.HatTrickExtraEntity.RewardIndex)
        );

        trick.StartEvent();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.Equal((EventState.Finished, 2), (trick.EventState, trick.GetCycleCount()));
        Assert.True(trick.AreAllRewardsClaimed());
    }

    [Fact]
    public void LeftoverSticksAreExchangedOnce()
    {
        var trick = Started();
        Record.EventCurrency = 7;
        Assert.NotNull(trick.ConvertEventCurrency());
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal((11, 0), (User.Coin, Record.EventCurrency));
    }

    [Theory]
    [InlineData(false, 63, 1.5f)]
    [InlineData(true, 63, 0)]
    [InlineData(true, 0, 1.5f)]
    public void SticksThatNobodyPlayedForOrThatAreWorthNothingAreNotExchanged(bool isStarted, int currency, float worth)
    {
        _extra.ConversionData = new() { CollectableType = currency, Multiplier = worth };
        var trick = isStarted ? Started() : Begin(_week);
        Assert.Null(trick.ConvertEventCurrency());
        Assert.Equal((3, 0), (trick.GetEventCurrencyAmount(), User.Coin));
    }

    [Fact]
    public void WhoLeavesBetweenTwoRoundsIsStillOwedTheFarewell()
    {
        _extra.RewardProbabilityConfigList = [Chances(1, (1, 0)), Chances(2, (1, 0))];
        var trick = Started();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.False(trick.IsStarted);
        var sticks = trick.GetEventCurrencyAmount();
        Close();

        Bench.ShiftClock(4 * Week / 1000);
        trick = Begin(_week);
        Assert.Equal(EventState.Finished, trick.EventState);
        Assert.True(trick.EventRun.IsEndPopupDue);
        Assert.Equal(sticks, trick.GetEventCurrencyAmount());
        Assert.NotNull(trick.ConvertEventCurrency());
    }

    private HatTrickHandler Begin(RecurringEventConfigItem week)
    {
        var handler = new Show(Player, SaveSnapshot.Create(week), SaveSnapshot.Create(_extra));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    private HatTrickHandler Started()
    {
        var handler = Begin(_week);
        handler.StartEvent();
        return handler;
    }
}

/// <summary>Two small levels: three hats, and six.</summary>
public sealed class Show(BoardEntity player, RecurringEventConfigItem week, HatTrickExtraConfig extra)
    : HatTrickHandler(player, week, extra)
{
    public static RecurringEventConfigItem TwoLevels()
    {
        var turn = Turns.ThisWeek(
            FeatureIDs.HatTrick,
            new() { Id = 1, Collectables = [Coins(10)] },
            new() { Id = 2, Collectables = [Coins(20)] }
        );
        turn.InitialEventCurrency = 3;
        return turn;
    }

    public static CollectableReward Coins(int amount) => new() { Id = 63, Quantity = amount };

    public static SupReward Side(int coins) => new() { Collectables = [Coins(coins)] };

    public static HatTrickRewardProbabilityConfig Chances(int level, params (float Bunny, float Side)[] hats) =>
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
            MainTutorialIndex = 136,
            Levels =
            [
                ["RIBBON_RED HEART_BLUE", "WITCH_PINK"],
                ["RIBBON_RED RIBBON_BLUE HEART_BLUE", "WITCH_PINK WITCH_RED FLOWER_BLUE"],
            ],
        };
}

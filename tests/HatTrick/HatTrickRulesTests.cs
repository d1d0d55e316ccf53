using Tests.RecurringEventsTests;
using VevazAzovaz.RecurringEvents;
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
    private readonly VeskRecurringEventConfigItem _week;

    public HatTrickRulesTests()
    {
        _week = Turn();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.GetFeatureEntity();
    }

    private RecurringEventEntity Record => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    [Fact]
    public void EachTapPaysOneFillAtMostAndTheLastRowRepeats()
    {
        var trick = Started();
        var sticks = trick.GetEventCurrencyAmount();
        foreach (var energy in (int[])[4, 4, 4, 40, 1])
            trick.OnEnergyConsumed(new(null!, true, energy, default, default));
        Assert.Equal((sticks + 8, 3), (trick.GetEventCurrencyAmount(), trick.Progress));

        // A free tap, and one after the end.
        trick.OnEnergyConsumed(new(null!, false, 50, default, default));
        trick.FinishEvent(FeatureEndType.TimeOut);
        trick.OnEnergyConsumed(new(null!, true, 50, default, default));
        Assert.Equal((sticks + 8, 3), (trick.GetEventCurrencyAmount(), trick.Progress));
    }

    [Fact]
    public void TheBunnyIsInTheLastHatAtTheLatestAlsoWithoutChances()
    {
        var trick = Started();
        Assert.Equal(
            [HatTrickRewardType.Empty, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).Type)
        );
        Assert.Equal((2, 10), (trick.GetHatLevel(), User.Coin));
        Assert.False(trick.IsHatSelected(0));
    }

    [Fact]
    public void EverySidePrizeComesOnceBeforeOneComesAgain()
    {
        _week.Rewards[0].SupRewards = [Side(1000), Side(2000)];
        _extra.RewardProbabilityConfigList = [Chances(1, (0, 1), (0, 1), (1, 0))];
        var trick = Started();
        Assert.Equal([HatTrickRewardType.SideReward, HatTrickRewardType.SideReward], [trick.OpenHat(2).Type, trick.OpenHat(0).Type]);
        Assert.Equal(3000, User.Coin);
        Assert.Equal(3000, Assert.Single(trick.WonPrizes).Amount);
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
        trick.OnEnergyConsumed(new(null!, true, 15, default, default));
        var sticks = trick.GetEventCurrencyAmount();

        trick.OpenHat(0);
        trick.OpenHat(5);
        Assert.Equal((10 + 20 + 100, sticks - 2 + 4), (User.Coin, trick.GetEventCurrencyAmount()));
        Assert.Equal(
            (EventState.StartTime, 1, 0, 0),
            (trick.EventState, trick.Step, trick.Progress, trick.HatTrickExtraEntity.RewardIndex)
        );

        trick.StartEvent();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.Equal((EventState.Finished, 2), (trick.EventState, trick.GetCycleCount()));
        Assert.True(trick.IsAllRewardsClaimed());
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

    [Fact]
    public void WhoLeavesBetweenTwoRoundsIsStillOwedTheFarewell()
    {
        _extra.RewardProbabilityConfigList = [Chances(1, (1, 0)), Chances(2, (1, 0))];
        var trick = Started();
        trick.OpenHat(0);
        trick.OpenHat(0);
        Assert.False(trick.IsStarted);
        var sticks = trick.GetEventCurrencyAmount();
        FeatureHandlers.RemoveHandlers();

        Bench.MoveClock(4 * Week / 1000);
        trick = Begin(_week);
        Assert.Equal(EventState.Finished, trick.EventState);
        Assert.True(trick.Turn.IsGoodbyeDue);
        Assert.Equal(sticks, trick.GetEventCurrencyAmount());
        Assert.NotNull(trick.ConvertEventCurrency());
    }

    private HatTrickHandler Begin(VeskRecurringEventConfigItem week)
    {
        var handler = new HatTrickHandler(Player, new Show(week), _extra);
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
public sealed class Show(VeskRecurringEventConfigItem remote) : RecurringEventConfig<HatTrickAddressable>(remote)
{
    public static VeskRecurringEventConfigItem Turn()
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

    protected override HatTrickAddressable Load(string label) =>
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

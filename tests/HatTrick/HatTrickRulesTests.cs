/*
 * Checks the event through its handler, the coins in User.Coin and the saved event. A test first
 * adjusts `_hatTrickConfig` or `_eventConfig`, then creates the handler, usually through
 * CreateAndStartEvent or a helper built on it, and only then spends energy or opens hats. The
 * handler receives copies of the configs, so a change made after that would not reach it. Chances
 * of 0 and 1 make the content of a hat predictable. TwoLevelHatTrickEvent supplies levels of three
 * and six hats, and the expected numbers depend on those sizes.
 */
using Tests.RecurringEventsTests;
using static Tests.HatTrickTests.TwoLevelHatTrickEvent;

namespace Tests.HatTrickTests;

/// <summary>The rules of Hat Trick without its popup: energy gives sticks, sticks open hats, and the bunny ends the level.</summary>
public sealed class HatTrickRulesTests : ModelTests.GameModelTestBase
{
    private const long MsPerWeek = FeatureCalendar.MsPerWeek;
    /// <summary>
    /// In a new round, 50 energy in one tap still gives only the 2 sticks of the first bar, because
    /// a tap fills at most one bar. The hat count must match the first level in ReadEventContent.
    /// </summary>
    private const int EnergyForSeveralSticks = 50,
        HatCountInFirstLevel = 3;
    private const int StickCountInGrandReward = 4,
        CoinCountInGrandReward = 100,
        CurrencyIdMeaningNone = 0;

    /// <summary>For tests in which it does not matter which hat is opened.</summary>
    private const int IndexOfAnyHatInSecondLevel = 5;

    /// <summary>
    /// The fraction makes rounding visible: 7 sticks are worth 10.5 coins, which are paid as 11.
    /// </summary>
    private const float CoinsPerStick = 1.5f;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so a test can change this object
    /// without affecting others. MaxCycle = 2 is what lets the event finish after two rounds. No
    /// chances are set here, so a test that needs a certain hat content must fill
    /// RewardProbabilityConfigList itself.
    /// </summary>
    private readonly HatTrickExtraConfig _hatTrickConfig = new()
    {
        MaxCycle = 2,
        SpawnerList = [ItemSetIDs.MakeUpBag],
        EnergyStickConfigList = [new() { EnergyConsume = 10, StickAmount = 2 }, new() { EnergyConsume = 20, StickAmount = 3 }],
        GrandRewardData = new()
        {
            Collectables = [CreateCoinReward(CoinCountInGrandReward)],
            EventCurrencyReward = new() { Quantity = StickCountInGrandReward },
        },
        ConversionData = new() { CollectableType = (int)CollectableType.Coin, Multiplier = CoinsPerStick },
    };

    /// <summary>The chances for the bunny and for a side reward.</summary>
    private static readonly (float, float) ChancesForBunnyOnly = (1, 0),
        ChancesForSideRewardOnly = (0, 1),
        ChancesForEmptyHat = (0, 0);

    private readonly RecurringEventMainConfig _eventConfig;

    public HatTrickRulesTests()
    {
        _eventConfig = CreateConfigWithTwoLevels();
        User.Level = 9;
        // Must exist before a handler is created or SavedEvent is read, since SavedEvent accesses
        // it without a null check.
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventStepData FirstLevelConfig => _eventConfig.Rewards[0];

    private RecurringEventStepData SecondLevelConfig => _eventConfig.Rewards[1];

    /// <summary>
    /// Fails unless exactly one event is saved, so it can only be read after the handler has been
    /// created.
    /// </summary>
    private RecurringEventEntity SavedEvent => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    /// <summary>The first energy bar needs 10 energy and gives 2 sticks. Later bars need 20 and give 3.</summary>
    [Fact]
    public void OneTapFillsTheEnergyBarOnlyOnceAndKeepsTheSurplusEnergy()
    {
        const int EnergyForFirstBar = 10,
            EnergyForLaterBar = 20;
        var trick = CreateAndStartEvent();
        Assert.Equal(SticksAtStart, trick.GetEventCurrencyAmount());
        SpendEnergyAndCheck(energy: 8, addedSticks: 0, energyInBar: 8);
        SpendEnergyAndCheck(energy: 4, addedSticks: 2, energyInBar: 8 + 4 - EnergyForFirstBar);
        // Only the next tap uses the surplus to fill another bar.
        SpendEnergyAndCheck(energy: 40, addedSticks: 3, energyInBar: 2 + 40 - EnergyForLaterBar);
        // The 22 energy left in the bar already exceed the 20 needed, so a tap of a single energy
        // is enough to trigger the next sticks.
        SpendEnergyAndCheck(energy: 1, addedSticks: 3, energyInBar: 22 + 1 - EnergyForLaterBar);
        // 3 + 17 is exactly 20: reaching the limit fills the bar, and 0 remains.
        SpendEnergyAndCheck(energy: 17, addedSticks: 3, energyInBar: 3 + 17 - EnergyForLaterBar);
        SpendEnergyAndCheck(energy: 3, addedSticks: 0, energyInBar: 3);

        // Compares with the stick count just before the tap, while the energy in the bar carries
        // over from call to call. The calls above therefore only work in their order.
        void SpendEnergyAndCheck(int energy, int addedSticks, int energyInBar)
        {
            var sticksBefore = trick.GetEventCurrencyAmount();
            SpendEnergy(trick, energy);
            Assert.Equal(sticksBefore + addedSticks, trick.GetEventCurrencyAmount());
            Assert.Equal(energyInBar, trick.Progress.PointsInCurrentStep);
        }
    }

    [Fact]
    public void ATapThatCostsNoEnergyGivesNoSticks()
    {
        var trick = CreateAndStartEvent();
        // The amount would fill the first bar, so only the flag HasSpentEnergy can keep the sticks
        // at 3.
        trick.OnSpawnerTapped(new(HasSpentEnergy: false, EnergyForSeveralSticks, SpawnerInfo: default, SpawnerCoordinate: default));
        Assert.Equal(SticksAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, trick.Progress.PointsInCurrentStep);
    }

    [Fact]
    public void EnergySpentAfterTheEventGivesNoSticks()
    {
        var trick = CreateAndStartEvent();
        // The event is started first, so that the missing sticks result from its end and not from
        // a start that never happened.
        trick.FinishEvent(EventEndReason.TimeOut);
        SpendEnergy(trick, EnergyForSeveralSticks);
        Assert.Equal(SticksAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, trick.Progress.PointsInCurrentStep);
    }

    [Fact]
    public void SpentEnergyClaimsNoLevelEvenIfTheConfigContainsPointsForLevels()
    {
        const int EnergyInBar = 8;
        // With 8 points in the bar and only 1 needed per level, a level would be claimable if
        // energy counted towards levels. The 8 also stay below the 10 of the first bar, so no
        // stick is involved.
        _eventConfig.Rewards.ForEach(level => level.NeededPoint = 1);
        var trick = CreateAndStartEvent();
        SpendEnergy(trick, EnergyInBar);
        Assert.False(trick.Progress.IsCurrentStepClaimable);
        Assert.Empty(trick.ClaimRemainingRewards().Rewards);
        Assert.Equal(1, trick.Progress.CurrentStepNumber);
    }

    [Fact]
    public void TheBunnyIsInTheLastHatIfTheConfigHasNoChances()
    {
        var trick = CreateAndStartEvent();
        // The query is lazy: the hats are opened in the order 0, 1, 2 while Assert.Equal reads it.
        // Reading it a second time would open hats again.
        Assert.Equal(
            [HatTrickRewardType.Empty, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, HatCountInFirstLevel).Select(hat => trick.OpenHat(hat).RewardType)
        );
    }

    [Fact]
    public void TheBunnyGrantsTheCoinsOfItsLevelAndTheNextLevelStartsWithClosedHats()
    {
        var trick = CreateAndStartEvent();
        // Without configured chances, the bunny is in the last hat.
        for (var hat = 0; hat < HatCountInFirstLevel; hat++)
            trick.OpenHat(hat);
        Assert.Equal(FirstLevelRewardCoins, User.Coin);
        Assert.Equal(2, trick.GetCurrentEventLevel());
        // Hat 0 was opened in the first level, so this fails if the opened hats are carried over
        // to the second.
        Assert.False(trick.IsHatOpened(0));
    }

    [Fact]
    public void AllSideRewardsAreGivenBeforeOneRepeats()
    {
        // The amounts differ, so each one identifies its reward. They must be in ascending order,
        // because the found amounts are sorted before the comparison.
        int[] coinsOfSideRewards = [1000, 2000, 4000, 8000];
        var found = OpenFiveHatsAndGetCoins(coinsOfSideRewards, out _);
        Assert.Equal(coinsOfSideRewards, found.Take(coinsOfSideRewards.Length).Order());
        // The fifth hat comes after the four rewards are used up. Which of them repeats is left
        // open, so only membership in the list is checked.
        var repeatedReward = found[^1];
        Assert.Contains(repeatedReward, coinsOfSideRewards);
    }

    [Fact]
    public void CoinsFromSeveralSideRewardsAreListedAsOneSum()
    {
        var found = OpenFiveHatsAndGetCoins([1000, 2000, 4000, 8000], out var trick);
        // The four rewards make 15000, and the fifth hat adds one of them again: if it is 2000,
        // both the coins and the single listed entry are 17000.
        Assert.Equal(found.Sum(), User.Coin);
        Assert.Equal(found.Sum(), Assert.Single(trick.WonRewards).Amount);
    }

    /// <summary>
    /// Gives the first five of the six hats a certain side reward and leaves the bunny for the
    /// sixth, so that the level does not end while the hats are being opened.
    /// </summary>
    private List<int> OpenFiveHatsAndGetCoins(int[] coinsOfSideRewards, out HatTrickHandler trick)
    {
        SecondLevelConfig.SupRewards = [.. coinsOfSideRewards.Select(CreateSideReward)];
        _hatTrickConfig.RewardProbabilityConfigList =
        [
            CreateHatChances(
                level: 2,
                ChancesForSideRewardOnly,
                ChancesForSideRewardOnly,
                ChancesForSideRewardOnly,
                ChancesForSideRewardOnly,
                ChancesForSideRewardOnly,
                ChancesForBunnyOnly
            ),
        ];
        // A lambda cannot capture an out parameter, so the query below needs this local variable.
        var handler = trick = StartEventAtSecondLevel();
        // The collection expression runs the query at once, so the hats are already open when the
        // caller reads User.Coin or WonRewards.
        return [.. Enumerable.Range(0, 5).Select(hat => Assert.Single(handler.OpenHat(hat).Rewards).Amount)];
    }

    [Fact]
    public void TheChancesOfAHatDependOnTheNumberOfOpenedHats()
    {
        SecondLevelConfig.SupRewards = [CreateSideReward(coins: 1)];
        // The last listed hat always contains the bunny, whatever its chances are.
        _hatTrickConfig.RewardProbabilityConfigList =
        [
            CreateHatChances(level: 2, ChancesForSideRewardOnly, ChancesForEmptyHat, ChancesForSideRewardOnly, ChancesForEmptyHat),
        ];
        var trick = StartEventAtSecondLevel();
        // The level has six hats but only four are listed, so the bunny appears in the fourth,
        // although its entry is (0, 0).
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.SideReward, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 4).Select(hat => trick.OpenHat(hat).RewardType)
        );
    }

    /// <summary>The config may change during a round, and then list fewer levels than the round has.</summary>
    [Fact]
    public void ALevelWithoutChancesUsesTheChancesOfTheNearestLevel()
    {
        SecondLevelConfig.SupRewards = [CreateSideReward(coins: 1)];
        _hatTrickConfig.RewardProbabilityConfigList =
        [
            CreateHatChances(level: 1, ChancesForSideRewardOnly, ChancesForEmptyHat, ChancesForBunnyOnly),
        ];
        var trick = StartEventAtSecondLevel();
        // The second level has six hats, but the borrowed list of the first has three entries, so
        // the bunny is found in the third.
        Assert.Equal(
            [HatTrickRewardType.SideReward, HatTrickRewardType.Empty, HatTrickRewardType.BigReward],
            Enumerable.Range(0, 3).Select(hat => trick.OpenHat(hat).RewardType)
        );
    }

    [Fact]
    public void TheBunnyOfTheLastLevelCompletesTheRoundAndGrantsTheGrandReward()
    {
        const int CoinsOfSideReward = 1;
        SecondLevelConfig.SupRewards = [CreateSideReward(CoinsOfSideReward)];
        _hatTrickConfig.RewardProbabilityConfigList = [CreateHatChances(level: 2, ChancesForSideRewardOnly, ChancesForBunnyOnly)];
        var trick = StartEventAtSecondLevel();
        trick.OpenHat(0);
        trick.OpenHat(1);
        Assert.Equal(1, trick.CountCompletedRoundsOfAllLevels());
        // 1 + 20 + 100 = 121. The 10 coins of the first level are missing because
        // StartEventAtSecondLevel skips that level without granting its reward.
        Assert.Equal(CoinsOfSideReward + SecondLevelRewardCoins + CoinCountInGrandReward, User.Coin);
    }

    [Fact]
    public void AHatThatShouldContainASideRewardIsEmptyIfItsLevelHasNone()
    {
        // The chance of 1 for a side reward stays in place below, so the empty hat can only come
        // from the missing rewards.
        FirstLevelConfig.SupRewards = [];
        _hatTrickConfig.RewardProbabilityConfigList =
        [
            CreateHatChances(level: 1, ChancesForSideRewardOnly, ChancesForSideRewardOnly, ChancesForBunnyOnly),
        ];
        Assert.Equal(HatTrickRewardType.Empty, CreateAndStartEvent().OpenHat(0).RewardType);
    }

    [Fact]
    public void TheGrandRewardConsistsOfCoinsAndSticks()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        Assert.Equal([RewardKind.Collectable, RewardKind.RecurringEventCurrency], trick.GrandPrizeRewards.Select(prize => prize.Kind));
    }

    [Fact]
    public void ARoundGrantsTheRewardsOfBothLevelsAndTheGrandReward()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        var rewardsOfFirstLevel = trick.OpenHat(0).Rewards;
        Assert.Equal(FirstLevelRewardCoins, Assert.Single(rewardsOfFirstLevel).Amount);
        trick.OpenHat(IndexOfAnyHatInSecondLevel);
        // 10 + 20 + 100 = 130 coins. The sticks of the grand reward are not part of this sum.
        Assert.Equal(FirstLevelRewardCoins + SecondLevelRewardCoins + CoinCountInGrandReward, User.Coin);
    }

    [Fact]
    public void TheNextRoundKeepsTheSticks()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        SpendEnergy(trick, EnergyForSeveralSticks);
        var sticksBefore = trick.GetEventCurrencyAmount();
        CompleteRound(trick);
        const int SticksForTwoHats = 2;
        // 3 sticks at the start and 2 from the energy make 5. The two hats cost 2 and the grand
        // reward gives 4, which leaves 7.
        Assert.Equal(sticksBefore - SticksForTwoHats + StickCountInGrandReward, trick.GetEventCurrencyAmount());
    }

    [Fact]
    public void TheNextRoundCanBeStartedAtTheFirstLevelWithTheFirstEnergyBarEmpty()
    {
        const int EnergyForFirstBar = 10,
            EnergyInSecondBar = 5;
        var trick = StartEventWithBunnyInFirstOpenedHat();
        // 15 energy fill the first bar and leave 5 in the second, so both the bar count and the
        // points are above zero before the round ends. Otherwise the checks for 0 would prove
        // nothing.
        SpendEnergy(trick, EnergyForFirstBar + EnergyInSecondBar);
        CompleteRound(trick);
        // The next round does not begin by itself: it waits for another call of StartEvent.
        Assert.Equal(RecurringEventState.StartTime, trick.EventState);
        Assert.Equal(1, trick.Progress.CurrentStepNumber);
        Assert.Equal(0, trick.Progress.PointsInCurrentStep);
        var filledBars = trick.SavedHatTrick.RewardIndex;
        Assert.Equal(0, filledBars);
    }

    [Fact]
    public void TheEventIsFinishedAfterTwoRounds()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        CompleteRound(trick);
        // Needed before the hats of the second round can be opened, since completing a round
        // leaves the event waiting for its start.
        trick.StartEvent();
        CompleteRound(trick);
        Assert.Equal(RecurringEventState.Finished, trick.EventState);
        Assert.Equal(2, trick.CountCompletedRoundsOfAllLevels());
        Assert.True(trick.Progress.AreAllStepsCompleted);
    }

    [Fact]
    public void ReportsContainTheStickCountTheHatCountAndTheLevel()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        trick.OpenHat(0);
        const int OpenedHats = 0,
            ClosedHats = 6,
            Level = 2;
        // The bunny in the first hat has already moved the event to the second level, whose six
        // hats are still closed. One of 3 sticks is spent, which gives "hattrick_2_0_6_2".
        Assert.Equal($"hattrick_{SticksAtStart - 1}_{OpenedHats}_{ClosedHats}_{Level}", trick.GetProgressForAnalytics(gainedPoints: 0));
    }

    [Fact]
    public void TheReportedLevelNumberRisesBySixWithEachRound()
    {
        // Created before the round, because the coins are granted while CompleteRound opens the
        // hats.
        var coinReports = new RecordedBusEvents<AnalyticsEvents.CoinsReceived>();
        var trick = StartEventWithBunnyInFirstOpenedHat();
        CompleteRound(trick);
        // The grand reward of the round is reported as a third level.
        Assert.Equal(["hattrick_1_bigreward", "hattrick_2_bigreward", "hattrick_3_bigreward"], coinReports.Select(coins => coins.Reason));
        // Reports count six levels for each round, however many it has.
        const int ReportedLevelsPerRound = 6,
            FirstLevelOfSecondRound = ReportedLevelsPerRound + 1;
        // One completed round counts as 6 levels, so the first level of the next round is reported
        // as 7, although the round had only two levels.
        Assert.Equal($"hattrick_{FirstLevelOfSecondRound}_bigreward", trick.GetRewardReasonForAnalytics());
    }

    [Fact]
    public void RemainingSticksAreExchangedForCoinsOnce()
    {
        var trick = CreateAndStartEvent();
        const int RemainingSticks = 7;
        // Sets the saved amount directly, so that the result does not depend on the sticks given
        // at the start.
        SavedEvent.EventCurrency = RemainingSticks;
        Assert.NotNull(trick.ConvertRemainingEventCurrencyToRewards());
        // The first call has taken the sticks, so nothing is left to exchange and the coins are
        // not paid twice.
        Assert.Null(trick.ConvertRemainingEventCurrencyToRewards());
        Assert.Equal((int)MathF.Ceiling(RemainingSticks * CoinsPerStick), User.Coin);
        Assert.Equal(0, SavedEvent.EventCurrency);
    }

    [Fact]
    public void SticksAreNotExchangedForCoinsIfThePlayerHasNotStartedTheEvent()
    {
        // StartEvent is left out on purpose. The 3 initial sticks are there already, so their
        // absence cannot be the reason for the null.
        var trick = CreateEventHandler(_eventConfig);
        Assert.Null(trick.ConvertRemainingEventCurrencyToRewards());
        Assert.Equal(SticksAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, User.Coin);
    }

    [Theory]
    // A stick is worth no coins.
    [InlineData((int)CollectableType.Coin, 0)]
    // The config names no currency for the exchange.
    [InlineData(CurrencyIdMeaningNone, CoinsPerStick)]
    public void SticksAreNotExchangedForCoinsIfTheConfigHasNoPriceForThem(int currency, float amountPerStick)
    {
        // Each case spoils one of the two values and keeps the other valid, so either one alone
        // must prevent the exchange. The sticks then stay with the player.
        _hatTrickConfig.ConversionData = new() { CollectableType = currency, Multiplier = amountPerStick };
        var trick = CreateAndStartEvent();
        Assert.Null(trick.ConvertRemainingEventCurrencyToRewards());
        Assert.Equal(SticksAtStart, trick.GetEventCurrencyAmount());
        Assert.Equal(0, User.Coin);
    }

    [Fact]
    public void APlayerWhoLeftBetweenTwoRoundsGetsTheEndPopupAndCanExchangeTheSticks()
    {
        var trick = StartEventWithBunnyInFirstOpenedHat();
        CompleteRound(trick);
        var hasNextRoundStarted = trick.CurrentRun.HasPlayerStarted;
        Assert.False(hasNextRoundStarted);
        // 3 sticks at the start, minus 2 for the hats, plus 4 from the grand reward: 5 must still
        // be there after the return.
        var sticks = trick.GetEventCurrencyAmount();
        CloseGame();

        ReturnAfterTheEndOfTheEvent();
        Assert.Equal(RecurringEventState.Finished, trick.EventState);
        Assert.True(trick.EventRun.IsEndPopupDue);
        Assert.Equal(sticks, trick.GetEventCurrencyAmount());
        Assert.NotNull(trick.ConvertRemainingEventCurrencyToRewards());

        // Replaces the captured variable `trick`, so the checks after the call read the new
        // handler. It gets the same Player, which is how the progress survives.
        void ReturnAfterTheEndOfTheEvent()
        {
            // The event lasts one week.
            const long SecondsAway = 4 * MsPerWeek / 1000;
            // The clock is shifted in seconds, while MsPerWeek is in milliseconds. Four weeks lie
            // well past the end of the event.
            Engine.ShiftClock(SecondsAway);
            trick = CreateEventHandler(_eventConfig);
        }
    }

    private static void SpendEnergy(HatTrickHandler trick, int energy) =>
        trick.OnSpawnerTapped(new(HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private HatTrickHandler CreateEventHandler(RecurringEventMainConfig eventConfig)
    {
        var handler = new TwoLevelHatTrickEvent(
            Player,
            InMemorySaveCopier.CreateCopy(eventConfig),
            InMemorySaveCopier.CreateCopy(_hatTrickConfig)
        );
        // The handler must be registered here before CreateAndStartEvent calls StartEvent on it.
        FeatureManager.StartHandler(handler);
        return handler;
    }

    /// <summary>Both opened hats must contain the bunny.</summary>
    private static void CompleteRound(HatTrickHandler trick)
    {
        // Hat 0 completes the first level, so the second call already concerns the second level.
        // Index 5 exists only there, as the first level has three hats.
        trick.OpenHat(0);
        trick.OpenHat(IndexOfAnyHatInSecondLevel);
    }

    /// <summary>The first opened hat completes a level.</summary>
    private HatTrickHandler StartEventWithBunnyInFirstOpenedHat()
    {
        _hatTrickConfig.RewardProbabilityConfigList =
        [
            CreateHatChances(level: 1, ChancesForBunnyOnly),
            CreateHatChances(level: 2, ChancesForBunnyOnly),
        ];
        return CreateAndStartEvent();
    }

    private HatTrickHandler StartEventAtSecondLevel()
    {
        var handler = CreateAndStartEvent();
        // Completes the level without opening a hat, so no stick is spent and the coins of the
        // first level are not granted. Sums in the tests that use this helper must leave out those
        // 10 coins.
        handler.Progress.CompleteCurrentStep();
        return handler;
    }

    private HatTrickHandler CreateAndStartEvent()
    {
        var handler = CreateEventHandler(_eventConfig);
        handler.StartEvent();
        return handler;
    }
}

/// <summary>
/// Runs the real rules of HatTrickHandler and replaces only the reading of the event content. The
/// static methods build matching configs; the number of rewards in CreateConfigWithTwoLevels must
/// agree with the number of levels in ReadEventContent.
/// </summary>
public sealed class TwoLevelHatTrickEvent(PlayerSave player, RecurringEventMainConfig week, HatTrickExtraConfig extra)
    : HatTrickHandler(player, week, extra)
{
    public const int SticksAtStart = 3,
        FirstLevelRewardCoins = 10,
        SecondLevelRewardCoins = 20;

    public static RecurringEventMainConfig CreateConfigWithTwoLevels()
    {
        var eventRun = EventRunConfigFactory.CreateConfigForThisWeek(
            FeatureIDs.HatTrick,
            new() { Id = 1, Collectables = [CreateCoinReward(FirstLevelRewardCoins)] },
            new() { Id = 2, Collectables = [CreateCoinReward(SecondLevelRewardCoins)] }
        );
        eventRun.InitialEventCurrency = SticksAtStart;
        return eventRun;
    }

    public static CollectableReward CreateCoinReward(int amount) => new() { Id = (int)CollectableType.Coin, Quantity = amount };

    public static SmallRewardWithinStep CreateSideReward(int coins) => new() { Collectables = [CreateCoinReward(coins)] };

    /// <summary>
    /// The position in `hats` becomes the TapNumber, counted from 1. For example, (0, 1) followed
    /// by (1, 0) means a side reward on the first tap and the bunny on the second, whichever hats
    /// are tapped.
    /// </summary>
    public static HatTrickRewardProbabilityConfig CreateHatChances(int level, params (float Bunny, float Side)[] hats) =>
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

    /// <summary>
    /// Ignores the label and returns fixed levels. Names separated by spaces are single hats: 2 + 1
    /// = 3 in the first level and 3 + 3 = 6 in the second. Changing them affects
    /// HatCountInFirstLevel, IndexOfAnyHatInSecondLevel and the expected report of closed hats.
    /// </summary>
    protected override HatTrickContent ReadEventContent(string contentLabel) =>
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

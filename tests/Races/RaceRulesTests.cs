/*
 * Tests the rules of a race with four rivals by running a real handler on an in-memory player
 * save. StartRace starts a two-sprint race from _botConfig, so tests that need other rival
 * settings change that config first. They then collect coins, shift Device.VirtualUtcNow and call
 * TryMoveBotsIfDue, or write progress straight into the saved rivals, and check the save, the
 * handler or the recorded events. Random speeds are pinned by ranges whose two ends are equal,
 * which makes exact totals predictable. After a chest is claimed, OnMainPopupOpened has to be
 * called before racers move again.
 */
using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

/// <summary>Coins move the player forward, rivals move automatically, and the first three racers win chests.</summary>
public sealed class RaceRulesTests : ModelTests.GameModelTestBase
{
    private const int CoinRewardForFirstRank = 10,
        CoinRewardForSecondRank = 5;
    /// <summary>
    /// At the default speed of one step per move and one move per minute, a rival without coins
    /// needs 100 moves, and so 100 minutes, to finish a sprint.
    /// </summary>
    private const int MsPerMinute = 60_000,
        PointsToFinishSprint = 100;

    /// <summary>The limit applies even after a long absence.</summary>
    private const int MaxRivalMovesPerUpdate = 100;

    /// <summary>
    /// Ranks with a chest run from 1 to 3, so 0 can stand for a racer that has none.
    /// </summary>
    private const int RankWithoutChest = 0;

    /// <summary>
    /// Enumerable.Repeat puts the same item instance into the list once per rival, so a test that
    /// changes a property of RaceBotConfigItem[0] changes it for all rivals. The equal ends of
    /// Range fix a move at 1 step, and the limit of 5 times the goal is too high to stop a rival
    /// early. xUnit creates a new test class instance for each test, so such changes don't leak
    /// into other tests.
    /// </summary>
    private readonly RaceBotConfig _botConfig = new()
    {
        UpdateIntervalMs = MsPerMinute,
        LinearAddition = 1,
        Amplifier = 1,
        RankedBasedValues = [2, 1, 0.5f],
        RaceBotConfigItem =
        [
            .. Enumerable.Repeat(
                new RaceBotConfigItem
                {
                    Randomizer = new() { Range = [1, 1], ThresholdRange = [0.1f, 10] },
                    BotLimitMultiplierRange = [5, 5],
                },
                Race.BotCount
            ),
        ],
    };

    /// <summary>
    /// Runs before each test. The feature entity has to exist before a race starts, because
    /// SavedRace reads the race from it.
    /// </summary>
    public RaceRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    /// <summary>
    /// Looked up again on each access, so a test sees the current save even if the entity has been
    /// replaced. It can only be used once StartRace has run, since the null checks are suppressed.
    /// </summary>
    private RaceEntity SavedRace => Player.FeatureEntity!.PoolRaceExtraEntity!.RaceEntity;

    /// <summary>
    /// The query is lazy and reads the saved rivals each time it is enumerated, so there is no need
    /// to fetch it again after a move.
    /// </summary>
    private IEnumerable<int> PointsOfEachRival => SavedRace.BotEntity.Bots.Select(bot => bot.Progress);

    [Fact]
    public void RivalsDoNotMoveBeforeAMinuteHasPassed() =>
        AssertRivalsMove(minutesPassed: 0.9, expectedMoves: 0, expectedSecondsToNextMove: 6);

    [Fact]
    public void RivalsMoveOnceForEachMinuteThatHasPassed() =>
        AssertRivalsMove(minutesPassed: 2.5, expectedMoves: 2, expectedSecondsToNextMove: 30);

    [Fact]
    public void RivalsMakeOnlyALimitedNumberOfMovesAfterALongTime() =>
        AssertRivalsMove(minutesPassed: 250, expectedMoves: MaxRivalMovesPerUpdate, expectedSecondsToNextMove: 60);

    /// <summary>
    /// Checks one late update: the number of moves made, the new start of the interval and the time
    /// left until the next move. With 2.5 minutes, two moves give 2 + 10 = 12 points, the interval
    /// start advances by 2 minutes and 30 seconds remain.
    /// </summary>
    private void AssertRivalsMove(double minutesPassed, int expectedMoves, int expectedSecondsToNextMove)
    {
        const int CoinsEarnedByPlayer = 10;
        // Only a rival's first move adds the player's coins, however long the player is away.
        var expectedPointsOfEachRival = expectedMoves == 0 ? 0 : expectedMoves + CoinsEarnedByPlayer;
        // The cast drops the started minute, so 0.9 becomes 0 and 2.5 becomes 2.
        var fullMinutes = (int)minutesPassed;
        var handler = StartRace();
        var start = SavedRace.IntervalStartMs;
        const int GoalThatNoRivalReaches = 1000;
        // After 100 moves a rival has 100 + 10 = 110 points, which is beyond the normal goal of
        // 100. The higher goal keeps the finish from changing the totals.
        handler.Progress.CurrentStep!.NeededPoint = GoalThatNoRivalReaches;
        handler.OnCoinsCollected(CoinsEarnedByPlayer, "task");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(minutesPassed);
        Assert.Equal(expectedMoves > 0, handler.Race!.TryMoveBotsIfDue());
        // The interval start advances by all full minutes, including those beyond the move limit.
        // After 250 minutes it is 250 minutes later although only 100 moves were made, so the
        // other 150 are dropped and not made up in the next update.
        Assert.Equal(start + fullMinutes * MsPerMinute, SavedRace.IntervalStartMs);
        // The unfinished minute still counts towards the next move: after 2.5 minutes, 30,000 ms
        // are left, not 60,000.
        Assert.Equal(expectedSecondsToNextMove * 1000, handler.Race.MsUntilBotsMove);
        Assert.All(PointsOfEachRival, progress => Assert.Equal(expectedPointsOfEachRival, progress));
    }

    /// <summary>With each move, a rival advances by one step and by the coins that the player has earned since its last move.</summary>
    [Fact]
    public void RivalsFollowThePlayersCoinsUpToTheirLimit()
    {
        // 18.75 % of the 100 points of the goal, rounded down.
        const int Limit = 18;
        // The expected totals are 10 + 1 = 11 and then 11 + 5 + 1 = 17. A third move without coins
        // reaches the limit of 18, and a fourth can't pass it.
        const int FirstCoins = 10,
            SecondCoins = 5,
            AfterFirstMove = FirstCoins + 1,
            AfterSecondMove = AfterFirstMove + SecondCoins + 1;
        // 0.1875 is 3/16, which a float holds exactly, so the product of 18.75 has no rounding
        // error that could affect the result.
        _botConfig.RaceBotConfigItem[0].BotLimitMultiplierRange = [0.1875f, 0.1875f];
        var handler = StartRace();
        // Starting half a minute into the interval puts each later check in the middle of a
        // minute, so exactly one move is due each time.
        Device.VirtualUtcNow += TimeSpan.FromSeconds(30);

        handler.OnCoinsCollected(FirstCoins, "task");
        AssertProgressAfterNextMove(AfterFirstMove);
        handler.OnCoinsCollected(SecondCoins, "task");
        AssertProgressAfterNextMove(AfterSecondMove);
        AssertProgressAfterNextMove(Limit);
        AssertProgressAfterNextMove(Limit);

        void AssertProgressAfterNextMove(int expectedProgress)
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            // The update returns true even when the rivals are already at their limit, because the
            // result tells that a move was due and not that someone advanced.
            Assert.True(handler.Race!.TryMoveBotsIfDue());
            Assert.All(PointsOfEachRival, progress => Assert.Equal(expectedProgress, progress));
        }
    }

    /// <summary>
    /// The two cases lie outside the range of 3 to 5 steps: 1 is raised to 3, and 9 is lowered to
    /// 5. No coins are collected, so the progress after one move is just the number of steps.
    /// </summary>
    [Theory]
    [InlineData(MinStepsPerMove - 2, MinStepsPerMove)]
    [InlineData(MaxStepsPerMove + 4, MaxStepsPerMove)]
    public void ARandomMoveOfARivalIsLimitedByTheConfiguredMinimumAndMaximum(float randomSteps, int expectedSteps)
    {
        _botConfig.RaceBotConfigItem[0].Randomizer = new()
        {
            Range = [randomSteps, randomSteps],
            ThresholdRange = [MinStepsPerMove, MaxStepsPerMove],
        };
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBotsIfDue();
        Assert.All(PointsOfEachRival, progress => Assert.Equal(expectedSteps, progress));
    }

    private const int MinStepsPerMove = 3,
        MaxStepsPerMove = 5;

    [Fact]
    public void ARivalWhoseRestProbabilityIsOneDoesNotMove()
    {
        // The range and thresholds alone would give a move of 5 steps, so a progress of 0 can only
        // come from the rest probability.
        _botConfig.RaceBotConfigItem[0].Randomizer = new()
        {
            Range = [MaxStepsPerMove, MaxStepsPerMove],
            ThresholdRange = [MinStepsPerMove, MaxStepsPerMove],
            BecomeZeroPossibility = 1,
        };
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBotsIfDue();
        Assert.All(PointsOfEachRival, progress => Assert.Equal(0, progress));
    }

    [Fact]
    public void RivalsContinueToMoveAfterAFastClockIsCorrected()
    {
        const int CoinsBeforeChangeOfClock = 5;
        var handler = StartRace();
        handler.OnCoinsCollected(CoinsBeforeChangeOfClock, "task");
        // The start of the interval and the time at which the coins were earned now lie two days
        // in the future.
        Device.VirtualUtcNow -= TimeSpan.FromDays(2);
        // This update has to bring the interval start back to the corrected time. Otherwise the
        // rivals would stand still until the clock had caught up two days later.
        handler.Race!.TryMoveBotsIfDue();
        // The total of 5 + 1 = 6 shows two things: the coins still count although they were earned
        // at a later clock time, and the correction itself gave no extra move.
        AssertStepsAfterAnotherMinute(CoinsBeforeChangeOfClock + 1);
        AssertStepsAfterAnotherMinute(CoinsBeforeChangeOfClock + 2);

        void AssertStepsAfterAnotherMinute(int steps)
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            handler.Race!.TryMoveBotsIfDue();
            Assert.All(PointsOfEachRival, progress => Assert.Equal(steps, progress));
        }
    }

    [Fact]
    public void TwoRivalsWinChestsWhileThePlayerIsAwayAndKeepTheirRanks()
    {
        var handler = StartRace();
        AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal();
        // The second round shows that the ranks are final: after another 101 minutes, no further
        // rival gets a chest and the two winners stay at the goal.
        AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal();

        void AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal()
        {
            // All rivals have the same speed, so they reach the goal in the same update: 101
            // minutes are cut to 100 moves of one step, which is exactly 100 points. Only two of
            // them may keep that place.
            Device.VirtualUtcNow += TimeSpan.FromMinutes(PointsToFinishSprint + 1);
            handler.Race!.TryMoveBotsIfDue();
            Assert.Equal([RankWithoutChest, RankWithoutChest, 1, 2], SavedRace.BotEntity.Bots.Select(bot => bot.Rank).Order());
            Assert.Equal([PointsToFinishSprint, PointsToFinishSprint], PointsOfEachRival.OrderDescending().Take(2));
        }
    }

    [Fact]
    public void ARaceWithAMissingRivalGetsNewRivalsWithDifferentAppearances()
    {
        var handler = StartRace();
        // Leaves three saved rivals, which is fewer than a race needs. Building a new Race from
        // the same handler has to repair the save.
        SavedRace.BotEntity.Bots.RemoveAt(1);
        var rivals = new Race(handler, _botConfig).Bots;
        Assert.Equal([1, 2, 3, 4], rivals.Select(rival => rival.ID));
        // The player's appearance is included because no rival may look like the player. Sorted,
        // the five values must be 0 to 4 without a gap or duplicate.
        var appearances = rivals.Select(rival => (int)rival.Appearance).Append((int)RacerAppearance.User);
        Assert.Equal([0, 1, 2, 3, 4], appearances.Order());
    }

    [Fact]
    public void IfThreeRivalsFinishTogetherOneIsMovedBackToAPlaceBeforeTheGoal()
    {
        // The rivals now have 101, 102 and 103 points, while the fourth is still at 0.
        StartRaceAndLetThreeRivalsFinish();
        var rivals = SavedRace.BotEntity.Bots;
        // The third rival is moved back. Of the two others, the second was further ahead.
        Assert.Equal([2, 1, RankWithoutChest, RankWithoutChest], rivals.Select(rival => rival.Rank));
        var movedBackRival = rivals[2];
        // A rival that is moved back gets a random place at 85 % to 95 % of the way.
        Assert.InRange(movedBackRival.Progress, PointsToFinishSprint * 85 / 100, PointsToFinishSprint * 95 / 100);
        // The seen progress was 103 before. It has to be moved back too, or it would lie ahead of
        // the rival's real progress.
        Assert.Equal(movedBackRival.Progress, movedBackRival.LastSeenProgress);
    }

    [Fact]
    public void OnlyThePlayerCanWinTheThirdChest()
    {
        // Both chests that rivals can win are taken at this point, so the fourth rival reaches the
        // goal with only the third chest left.
        var handler = StartRaceAndLetThreeRivalsFinish();
        var lastRival = SavedRace.BotEntity.Bots[3];
        lastRival.Progress = PointsToFinishSprint;
        handler.Race!.AssignChestsToFinishers();
        Assert.Equal(RankWithoutChest, lastRival.Rank);
        // Collecting the coins also gives the player a rank, so no further call of
        // AssignChestsToFinishers is needed.
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        Assert.Equal(3, handler.Race.PlayerRank);
    }

    /// <summary>Each rival is one point ahead of the previous one.</summary>
    private PoolRaceHandler StartRaceAndLetThreeRivalsFinish()
    {
        var handler = StartRace();
        // IDs start at 1, which gives 101, 102 and 103 points. The different values make the order
        // of the finishers unambiguous.
        foreach (var rival in SavedRace.BotEntity.Bots.Take(3))
            rival.Progress = rival.LastSeenProgress = PointsToFinishSprint + rival.ID;
        handler.Race!.AssignChestsToFinishers();
        return handler;
    }

    [Fact]
    public void ThePlayerCanOpenTheChestAtTheGoal()
    {
        var handler = StartRace();
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        Assert.True(handler.CanOpenChest);
    }

    [Fact]
    public void CoinsBeyondTheSprintGoalDoNotMoveThePlayerPastIt()
    {
        var handler = StartRaceAndEarnCoinsBeyondSprintGoal();
        Assert.Equal(PointsToFinishSprint, handler.Progress.PointsInCurrentStep);
        Assert.True(handler.CanOpenChest);
    }

    /// <summary>The speed of the rivals depends on the logged coins.</summary>
    [Fact]
    public void TheCoinLogContainsCoinsBeyondTheSprintGoal()
    {
        StartRaceAndEarnCoinsBeyondSprintGoal();
        Assert.Equal(PointsToFinishSprint + CoinsBeyondSprintGoal, SavedRace.RaceUserEntity.CoinLogs.Sum(log => log.CountAmount));
    }

    private const int CoinsBeyondSprintGoal = 30;

    /// <summary>
    /// Collects 30 and then 100 coins. The progress stops at 100, while the coin log must hold the
    /// full 130.
    /// </summary>
    private PoolRaceHandler StartRaceAndEarnCoinsBeyondSprintGoal()
    {
        var handler = StartRace();
        handler.OnCoinsCollected(CoinsBeyondSprintGoal, "task");
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        return handler;
    }

    [Fact]
    public void ClaimingTheChestGrantsItsCoinsAndMovesAllRacersBackToTheStart()
    {
        var handler = StartRace();
        handler.OnMainPopupOpened();
        EarnFirstCoinsAndWatchMove();
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        // Gives one rival progress in the first sprint, so that the check for 0 after the claim
        // proves a reset.
        SavedRace.BotEntity.Bots[1].Progress = PointsToFinishSprint / 2;
        handler.ClaimChestAndStartNextSprint();

        // The balance holds only the 10 coins of the chest, although 130 coins were reported to
        // the race. OnCoinsCollected moves the player but doesn't pay out coins.
        Assert.Equal(CoinRewardForFirstRank, User.Coin);
        Assert.False(handler.CanOpenChest);
        AssertSecondSprintIsAtItsStart();

        // The next sprint must also reset the progress that the player has seen.
        void EarnFirstCoinsAndWatchMove()
        {
            handler.OnCoinsCollected(30, "task");
            handler.Race!.MarkRacerMovesAsSeen();
        }

        void AssertSecondSprintIsAtItsStart()
        {
            Assert.Equal(2, handler.Progress.CurrentStepNumber);
            Assert.Equal(2, handler.Progress.CurrentStep!.Id);
            Assert.Equal(0, handler.Progress.PointsInCurrentStep);
            Assert.Equal(0, PointsOfEachRival.Max());
            // The first 30 points were marked as seen. If only the real progress were reset, seen
            // and real progress would differ and the racers would appear to have moved.
            Assert.False(handler.Race!.HasUnseenRacerMoves);
            Assert.Empty(SavedRace.RaceUserEntity.CoinLogs);
        }
    }

    [Fact]
    public void UntilThePlayerOpensTheNextSprintNoRacerMoves()
    {
        var handler = WinFirstSprint();
        Assert.True(handler.IsCurrentSprintUnseen);
        Assert.True(handler.Race!.ShouldShowNewSprintPopup);

        EarnCoinsAndWaitFiveMinutes(handler);
        // Five moves would be due by the clock, but an unopened sprint blocks them.
        Assert.False(handler.Race!.TryMoveBotsIfDue());
        Assert.Equal(0, PointsOfEachRival.Max());
        Assert.Equal(0, handler.Progress.PointsInCurrentStep);
    }

    [Fact]
    public void CoinsEarnedBeforeTheNextSprintIsOpenedDoNotMoveTheRivals()
    {
        // Without coins, rivals move one step each minute, or two after the player was first.
        const int StepsPerMoveWithoutCoins = 2;
        var handler = WinFirstSprint();
        EarnCoinsAndWaitFiveMinutes(handler);
        // An update while the sprint is still unopened must not store up moves or coins for later.
        handler.Race!.TryMoveBotsIfDue();

        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race.TryMoveBotsIfDue();
        // Two steps come from one move at double speed. If the 50 earlier coins counted, the
        // rivals would have 52 points, and the five minutes of waiting would add 10 more.
        Assert.All(PointsOfEachRival, progress => Assert.Equal(StepsPerMoveWithoutCoins, progress));
    }

    /// <summary>
    /// The player finishes first because no time passes and the rivals stay at 0. On return, the
    /// second sprint is current but unopened, so tests that need movement in it must call
    /// OnMainPopupOpened first.
    /// </summary>
    private PoolRaceHandler WinFirstSprint()
    {
        var handler = StartRace();
        handler.OnMainPopupOpened();
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        handler.ClaimChestAndStartNextSprint();
        return handler;
    }

    private static void EarnCoinsAndWaitFiveMinutes(PoolRaceHandler handler)
    {
        handler.OnCoinsCollected(50, "task");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(5);
    }

    [Fact]
    public void RivalsGetFasterWithEachSprintAndAfterThePlayerWasFirst()
    {
        // The base speed of 1 becomes 1 * 1.5 * 2 = 3 steps in the second sprint. This is within
        // the threshold of 10, so it isn't cut.
        const float FactorForEachSprint = 1.5f,
            FactorAfterFirstRank = 2,
            StepsPerMove = FactorForEachSprint * FactorAfterFirstRank;
        _botConfig.Amplifier = FactorForEachSprint;
        _botConfig.RankedBasedValues = [FactorAfterFirstRank, 1, 0.5f];
        // Both factors apply because the player was first in the first sprint.
        var handler = WinFirstSprint();
        // The new speed range is already saved with each rival when the chest is claimed, before
        // the sprint is opened.
        Assert.All(SavedRace.BotEntity.Bots, bot => Assert.Equal([StepsPerMove, StepsPerMove], bot.Randomizer));

        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBotsIfDue();
        Assert.All(PointsOfEachRival, progress => Assert.Equal(StepsPerMove, progress));
    }

    [Fact]
    public void TheRaceEndsAfterBothSprintsAndThePlayerHasTheirRewards()
    {
        var handler = WinFirstSprintAndComeSecondInNextSprint();
        // There are only two sprints, so step number 3 means that the race is past its last one.
        Assert.Equal(3, handler.Progress.CurrentStepNumber);
        Assert.Equal(RecurringEventState.Finished, handler.EventState);
        // The first rank pays 10 coins from the sprint's own reward, and the second pays 5 from
        // the first entry of SupRewards, which makes 15.
        Assert.Equal(CoinRewardForFirstRank + CoinRewardForSecondRank, User.Coin);
    }

    [Fact]
    public void TheRanksOfAllSprintsAreSaved()
    {
        WinFirstSprintAndComeSecondInNextSprint();
        // Each claimed sprint adds one entry, in order. A sprint without a chest is saved as 0, so
        // the positions still match the sprint numbers.
        Assert.Equal([1, 2], SavedRace.RaceUserEntity.HistoryRank);
        var winnerOfSecondSprint = SavedRace.BotEntity.Bots[0];
        Assert.Equal([RankWithoutChest, 1], winnerOfSecondSprint.HistoryRank);
    }

    /// <summary>
    /// The rival has to get its chest before the player collects the coins. In the opposite order,
    /// the player would be first again.
    /// </summary>
    private PoolRaceHandler WinFirstSprintAndComeSecondInNextSprint()
    {
        var handler = WinFirstSprint();
        handler.OnMainPopupOpened();
        SavedRace.BotEntity.Bots[0].Progress = PointsToFinishSprint;
        handler.Race!.AssignChestsToFinishers();
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        handler.ClaimChestAndStartNextSprint();
        return handler;
    }

    [Fact]
    public void CoinsAreReportedOnlyUntilTheRaceEnds()
    {
        const int CoinsDuringRace = 5,
            CoinsAfterRace = 7;
        var handler = StartRace();
        // Recording begins after the race has started, so the list holds only gains that follow.
        var gains = new RecordedBusEvents<AnalyticsEvents.RecurringEventPointsReceived>();
        handler.OnCoinsCollected(CoinsDuringRace, "task");
        handler.FinishEvent(EventEndReason.TimeOut);
        handler.OnCoinsCollected(CoinsAfterRace, "task");
        Assert.Equal([CoinsDuringRace], gains.Select(gain => gain.Points));
    }

    /// <summary>The next sprint resets the values that the report needs.</summary>
    [Fact]
    public void TheReportOfASprintContainsNoValuesOfTheNextSprint()
    {
        var handler = StartRace();
        handler.OnCoinsCollected(PointsToFinishSprint, "task");
        // The recorder reads the handler while the report is being sent. Reading it after the
        // claim would show sprint 2 with 0 points.
        var recorder = new SprintReportRecorder(handler);
        handler.ClaimChestAndStartNextSprint();
        Assert.Equal([(ReportedSprint: 1, CurrentSprintOfRace: 1, PlayerPoints: PointsToFinishSprint)], recorder.ValuesDuringEachReport);
    }

    [Fact]
    public void ReportsContainThePointsSinceTheLastCompletedTenthOfTheWay()
    {
        const int PointsPerTenth = PointsToFinishSprint / 10,
            PointsInCurrentTenth = 5;
        AssertReportedRaceProgress(
            playerPoints: 3 * PointsPerTenth + PointsInCurrentTenth,
            PointsToFinishSprint,
            completedTenthsOfGoal: 3,
            PointsInCurrentTenth
        );
    }

    /// <summary>
    /// At the goal the last part isn't the remainder 0 but all 100 points, which gives
    /// poolrace_4_100_0_1_10_100_0.
    /// </summary>
    [Fact]
    public void ReportsAtTheGoalContainAllPointsOfTheSprint() =>
        AssertReportedRaceProgress(
            PointsToFinishSprint,
            PointsToFinishSprint,
            completedTenthsOfGoal: 10,
            pointsInCurrentTenth: PointsToFinishSprint
        );

    /// <summary>
    /// A tenth of 8 points would be less than one point, so the report counts no tenths and gives
    /// all 5 points as the current part: poolrace_4_5_3_1_0_5_3.
    /// </summary>
    [Fact]
    public void AGoalBelowTenPointsIsNotDividedIntoTenthsInReports() =>
        AssertReportedRaceProgress(playerPoints: 5, goalPoints: 8, completedTenthsOfGoal: 0, pointsInCurrentTenth: 5);

    /// <summary>
    /// Compares the whole report text. For 35 of 100 points it is poolrace_4_35_65_1_3_5_65: 65
    /// points are missing, three tenths are complete and 5 points belong to the current one. The
    /// gain of 4 is passed in separately and needn't match the collected coins.
    /// </summary>
    private void AssertReportedRaceProgress(int playerPoints, int goalPoints, int completedTenthsOfGoal, int pointsInCurrentTenth)
    {
        const int GainedPoints = 4,
            Sprint = 1;
        var missingPoints = goalPoints - playerPoints;
        var handler = StartRace();
        handler.Progress.CurrentStep!.NeededPoint = goalPoints;
        handler.OnCoinsCollected(playerPoints, "task");
        Assert.Equal(
            $"poolrace_{GainedPoints}_{playerPoints}_{missingPoints}_{Sprint}_{completedTenthsOfGoal}_{pointsInCurrentTenth}_{missingPoints}",
            handler.GetProgressForAnalytics(GainedPoints)
        );
    }

    [Fact]
    public void EachChangeOfThePlayersRankIsReportedOnce()
    {
        // The leading rival has 11 points. The player first gets 5 and then the missing 6, which
        // ends in a tie at 11.
        const int PointsOfLeadingRival = 11,
            CoinsForSecondRank = 5,
            CoinsToCatchUpWithLeadingRival = PointsOfLeadingRival - CoinsForSecondRank;
        var handler = StartRace();
        var ranks = new RecordedBusEvents<RecurringEvent.PlayerRankChanged>();
        MoveAllRivalsPastThePlayer();
        Assert.Equal([5], ranks.Select(change => change.Rank));
        handler.OnCoinsCollected(CoinsForSecondRank, "task");
        Assert.Equal([5, 2], ranks.Select(change => change.Rank));
        // The player is ranked before a rival with the same points.
        handler.OnCoinsCollected(CoinsToCatchUpWithLeadingRival, "task");
        Assert.Equal([5, 2, 1], ranks.Select(change => change.Rank));

        // One move adds a step to each rival, so the first goes from 10 to 11 and the others from
        // 0 to 1. The player at 0 falls to rank 5, and 5 coins are then enough to pass all but the
        // leader.
        void MoveAllRivalsPastThePlayer()
        {
            SavedRace.BotEntity.Bots[0].Progress = PointsOfLeadingRival - 1;
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            handler.Race!.TryMoveBotsIfDue();
        }
    }

    [Fact]
    public void ARankThatAnErrorHasUndoneIsReportedWhenThePlayerReachesItAgain()
    {
        const int PointsOfRivals = 10;
        var handler = StartRace();
        SavedRace.BotEntity.Bots.ForEach(rival => rival.Progress = PointsOfRivals);
        // Makes rank 5 the last known rank before recording begins, so that only later changes are
        // in the list.
        handler.Race!.NotifyIfPlayerRankChanged();
        var ranks = new RecordedBusEvents<RecurringEvent.PlayerRankChanged>();
        // The coins bring the player level with the rivals and so to rank 1, but the exception
        // restores the save. No event may leave the failed change.
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                handler.OnCoinsCollected(PointsOfRivals, "task");
                throw new InvalidOperationException();
            })
        );
        Assert.Empty(ranks);
        // The same coins lead to rank 1 again. If the last known rank had stayed at 1 after the
        // restore, this change would go unreported.
        handler.OnCoinsCollected(PointsOfRivals, "task");
        Assert.Equal([1], ranks.Select(change => change.Rank));
    }

    /// <summary>The way to the goal has ten platforms. If the goal is below ten points, all racers stay on the first one.</summary>
    [Theory]
    [InlineData(99, 100, 9)]
    [InlineData(35, 100, 3)]
    [InlineData(94, 95, 9)]
    [InlineData(5, 8, 0)]
    public void ARacerStandsOnThePlatformForItsProgress(int progress, int goalPoints, int expectedPlatform) =>
        Assert.Equal(expectedPlatform, RacerPositionsInPopup.GetPlatformIndexOfRacer(progress, RankWithoutChest, goalPoints));

    /// <summary>
    /// Platforms 0 to 9 belong to the way, so winners use 13 minus their rank: 12 for the first and
    /// 10 for the third.
    /// </summary>
    [Theory]
    [InlineData(1, 12)]
    [InlineData(2, 11)]
    [InlineData(3, 10)]
    public void AWinnerStandsOnOneOfTheThreePlatformsBehindTheGoal(int rank, int expectedPlatform) =>
        Assert.Equal(expectedPlatform, RacerPositionsInPopup.GetPlatformIndexOfRacer(PointsToFinishSprint, rank, PointsToFinishSprint));

    [Fact]
    public void ASprintConfigNeedsAGoalAndThreeChests()
    {
        // The first chest is the reward of the sprint, and the others are in SupRewards.
        RecurringEventStepData validSprint = new() { NeededPoint = 1, SupRewards = [new(), new()] },
            withoutGoal = new() { SupRewards = [new(), new()] },
            withTwoChests = new() { NeededPoint = 1, SupRewards = [new()] };
        var race = new PoolRaceConfig { BotConfig = _botConfig };
        Assert.Empty(race.FindConfigErrors([validSprint]));
        // The valid sprint adds no error, so the single one must come from the sprint beside it.
        Assert.Single(race.FindConfigErrors([validSprint, withoutGoal]));
        Assert.Single(race.FindConfigErrors([validSprint, withTwoChests]));
    }

    [Fact]
    public void ARivalConfigNeedsASpeedRangeAndAProgressLimit()
    {
        RaceBotConfigItem withoutSpeedRange = new() { BotLimitMultiplierRange = [1, 1] },
            withoutLimit = new() { Randomizer = _botConfig.RaceBotConfigItem[0].Randomizer };
        var race = new PoolRaceConfig { BotConfig = _botConfig };
        _botConfig.RaceBotConfigItem.Add(withoutSpeedRange);
        Assert.Single(race.FindConfigErrors([]));
        // Replaces the previous faulty item instead of adding another, so that only one error is
        // expected. The empty list of sprints adds none.
        _botConfig.RaceBotConfigItem[^1] = withoutLimit;
        Assert.Single(race.FindConfigErrors([]));
    }

    [Fact]
    public void ARaceConfigNeedsAConfigForItsRivals() => Assert.Single(new PoolRaceConfig { BotConfig = null }.FindConfigErrors([]));

    [Fact]
    public void EachRacerHasItsOwnPlatformSlot()
    {
        const int RacerCount = Race.BotCount + 1;
        // The player and two rivals share the first platform, and the other two rivals have moved
        // to another one.
        var racers = CreateRacersStandingOnTwoPlatforms();
        // Before their first move, all racers are on the same platform.
        Assert.Equal(RacerCount, racers.Select(racer => racer.PlatformSlotBeforeMove).Distinct().Count());
        // Slots may repeat on different platforms, so only the pair of platform and slot has to be
        // unique.
        Assert.Equal(RacerCount, racers.Select(racer => (racer.PlatformIndexAfterMove, racer.PlatformSlotAfterMove)).Distinct().Count());
    }

    [Fact]
    public void ThePlayerStandsInTheFirstSlotOfAPlatform()
    {
        var player = CreateRacersStandingOnTwoPlatforms()[0];
        Assert.Equal(0, player.PlatformSlotAfterMove);
    }

    [Fact]
    public void ARacerThatStaysOnItsPlatformKeepsItsSlot() =>
        Assert.All(CreateRacersStandingOnTwoPlatforms().Where(racer => !racer.HasMovedToAnotherPlatform), racer =>
            Assert.Equal(racer.PlatformSlotAfterMove, racer.PlatformSlotBeforeMove)
        );

    /// <summary>Two rivals are on the player's platform, and two on a later one.</summary>
    private IReadOnlyList<RacerSnapshot> CreateRacersStandingOnTwoPlatforms()
    {
        var handler = StartRace();
        // Only the real progress is set and the seen progress stays at 0. For a goal of 100,
        // points 0 and 5 mean platform 0, and 40 and 45 mean platform 4.
        foreach (var (i, progress) in new[] { 0, 5, 40, 45 }.Index())
            SavedRace.BotEntity.Bots[i].Progress = progress;
        return new RacerPositionsInPopup(handler.Race!, PointsToFinishSprint).Racers;
    }

    [Fact]
    public void EachRacerTakesTheFreeSlotNearestToTheMiddleOfAPlatform()
    {
        // With five racers the middle is index 2, as the integer division cuts 2.5.
        const int RacerCount = Race.BotCount + 1,
            MiddlePosition = RacerCount / 2;
        var platform = ViewFactory.Create<PoolRacePlatform>(nameof(PoolRacePlatform), Node.Root);
        var takenPositions = Enumerable
            .Range(0, RacerCount)
            .Select(racer => platform.RacerPositions.IndexOf(platform.GetPositionNode(racer)))
            .ToList();
        Assert.Equal(RacerCount, takenPositions.Distinct().Count());
        var distancesFromMiddle = takenPositions.ConvertAll(position => Math.Abs(position - MiddlePosition));
        // The distances must never decrease from one racer to the next. Positions 2, 1, 3, 0, 4
        // give 0, 1, 1, 2, 2, which passes whichever side is filled first.
        Assert.Equal(distancesFromMiddle.Order(), distancesFromMiddle);
    }

    /// <summary>
    /// The handler is registered before the event starts. Each call builds a new sprint config, so
    /// a goal that a test changes through CurrentStep affects only its own race.
    /// </summary>
    private PoolRaceHandler StartRace()
    {
        var handler = new TwoSprintRace(Player, _botConfig);
        FeatureManager.StartHandler(handler);
        handler.StartEvent();
        return handler;
    }

    /// <summary>
    /// Stores the state of the race at the moment of each report, so a test can tell whether the
    /// report came before or after the reset.
    /// </summary>
    private sealed class SprintReportRecorder : IEventReceiver<AnalyticsEvents.RaceSprintCompleted>
    {
        private readonly PoolRaceHandler _handler;

        public SprintReportRecorder(PoolRaceHandler handler)
        {
            _handler = handler;
            EventBus<AnalyticsEvents.RaceSprintCompleted>.Register(this);
        }

        /// <summary>
        /// The values have to be read while the claim is still changing the save, because they are
        /// gone once it is complete.
        /// </summary>
        public bool ReceivesEventsDuringSaveChanges => true;

        public List<(int ReportedSprint, int CurrentSprintOfRace, int PlayerPoints)> ValuesDuringEachReport { get; } = [];

        public void OnEvent(AnalyticsEvents.RaceSprintCompleted e) =>
            ValuesDuringEachReport.Add((e.SprintNumber, _handler.Progress.CurrentStepNumber, _handler.Progress.PointsInCurrentStep));
    }

    /// <summary>
    /// Supplies its sprints and content from code, so the tests don't depend on loaded event data.
    /// </summary>
    private sealed class TwoSprintRace(PlayerSave player, RaceBotConfig? bots) : PoolRaceHandler(player, CreateConfigWithTwoSprints(), bots)
    {
        /// <summary>
        /// The label is ignored. The code name is also the first part of the report text that
        /// AssertReportedRaceProgress expects.
        /// </summary>
        protected override RaceContent ReadEventContent(string contentLabel) =>
            new() { CodeName = "poolrace", MainTutorialIndex = (int)TutorialStepId.PoolRace };

        private static RecurringEventMainConfig CreateConfigWithTwoSprints() =>
            EventRunConfigFactory.CreateConfigForThisWeek(FeatureIDs.PoolRace, CreateSprint(1), CreateSprint(2));

        /// <summary>
        /// The sprint's own Collectables are the first chest, and SupRewards holds the second and
        /// third. The third is empty and pays nothing, but it has to be there because a sprint
        /// needs three chests.
        /// </summary>
        private static RecurringEventStepData CreateSprint(int id) =>
            new()
            {
                Id = id,
                NeededPoint = PointsToFinishSprint,
                Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = CoinRewardForFirstRank }],
                SupRewards =
                [
                    new() { Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = CoinRewardForSecondRank }] },
                    new(),
                ],
            };
    }
}

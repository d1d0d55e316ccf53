using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

/// <summary>The rules of a race without its popup: coins move the player, rivals move by themselves, and the first three win chests.</summary>
public sealed class RaceRulesTests : ModelTests.ModelTestBase
{
    private const int CoinsForFirstRank = 10,
        CoinsForSecondRank = 5;
    private const int MsPerMinute = 60_000,
        SprintGoal = 100;

    /// <summary>After a long absence, the rivals make no more moves than this.</summary>
    private const int MaxMovesPerVisit = 100;

    private const int CoinsOfPlayer = 10;

    private readonly RaceBotConfig _bots = new()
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

    public RaceRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RaceEntity Save => Player.FeatureEntity!.PoolRaceExtraEntity!.RaceEntity;

    private IEnumerable<int> BotProgress => Save.BotEntity.Bots.Select(bot => bot.Progress);

    [Fact]
    public void RivalsDoNotMoveBeforeAMinuteHasPassed() =>
        AssertRivalsMove(minutesPassed: 0.9, expectedIntervals: 0, expectedSteps: 0, expectedSecondsToNextMove: 6);

    [Fact]
    public void RivalsMoveOnceForEachMinuteThatHasPassed() =>
        AssertRivalsMove(minutesPassed: 2.5, expectedIntervals: 2, expectedSteps: CoinsOfPlayer + 2, expectedSecondsToNextMove: 30);

    [Fact]
    public void AfterALongTimeRivalsMakeOnlyALimitedNumberOfMoves() =>
        AssertRivalsMove(
            minutesPassed: 250,
            expectedIntervals: 250,
            expectedSteps: CoinsOfPlayer + MaxMovesPerVisit,
            expectedSecondsToNextMove: 60
        );

    /// <summary>
    /// Each move is one step long. The coins of the player make one of the moves longer, however long the player is away.
    /// </summary>
    private void AssertRivalsMove(double minutesPassed, int expectedIntervals, int expectedSteps, int expectedSecondsToNextMove)
    {
        var handler = StartRace();
        var start = Save.IntervalStartMs;
        const int GoalThatNoRivalReaches = 1000;
        handler.CurrentRewardData!.NeededPoint = GoalThatNoRivalReaches;
        handler.OnCurrencyCollected(CoinsOfPlayer, "task");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(minutesPassed);
        Assert.Equal(expectedIntervals > 0, handler.Race!.TryMoveBots());
        Assert.Equal(start + expectedIntervals * MsPerMinute, Save.IntervalStartMs);
        Assert.Equal(expectedSecondsToNextMove * 1000, handler.Race.MsUntilBotsMove);
        Assert.All(BotProgress, progress => Assert.Equal(expectedSteps, progress));
    }

    /// <summary>A rival moves by the coins that the player has earned since its last move, and by one step more, up to its limit.</summary>
    [Fact]
    public void RivalsFollowThePlayersCoinsUpToTheirLimit()
    {
        // The limit is 18.75 % of the 100 points of the goal, rounded down.
        const int Limit = 18;
        _bots.RaceBotConfigItem[0].BotLimitMultiplierRange = [0.1875f, 0.1875f];
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromSeconds(30);
        List<int> progress = [];
        foreach (var coins in (int[])[10, 5, 0, 0])
        {
            if (coins > 0)
                handler.OnCurrencyCollected(coins, "task");
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            Assert.True(handler.Race!.TryMoveBots());
            progress.Add(Assert.Single(BotProgress.Distinct()));
        }
        const int AfterFirstMove = 10 + 1,
            AfterSecondMove = AfterFirstMove + 5 + 1;
        Assert.Equal([AfterFirstMove, AfterSecondMove, Limit, Limit], progress);
    }

    [Theory]
    [InlineData(ShortestMove - 2, ShortestMove)]
    [InlineData(LongestMove + 4, LongestMove)]
    public void ARandomMoveOfARivalIsThreeToFiveStepsLong(float randomSteps, int steps)
    {
        _bots.RaceBotConfigItem[0].Randomizer = new() { Range = [randomSteps, randomSteps], ThresholdRange = [ShortestMove, LongestMove] };
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
    }

    private const int ShortestMove = 3,
        LongestMove = 5;

    [Fact]
    public void ARivalThatIsCertainToRestDoesNotMove()
    {
        _bots.RaceBotConfigItem[0].Randomizer = new()
        {
            Range = [LongestMove, LongestMove],
            ThresholdRange = [ShortestMove, LongestMove],
            BecomeZeroPossibility = 1,
        };
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(0, progress));
    }

    [Fact]
    public void RivalsMoveOnAfterAClockThatWasAheadIsSetBack()
    {
        const int CoinsBeforeChangeOfClock = 5;
        var handler = StartRace();
        handler.OnCurrencyCollected(CoinsBeforeChangeOfClock, "task");
        Device.VirtualUtcNow -= TimeSpan.FromDays(2);
        handler.Race!.TryMoveBots();
        AssertStepsAfterAnotherMinute(CoinsBeforeChangeOfClock + 1);
        AssertStepsAfterAnotherMinute(CoinsBeforeChangeOfClock + 2);

        void AssertStepsAfterAnotherMinute(int steps)
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            handler.Race!.TryMoveBots();
            Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
        }
    }

    [Fact]
    public void TwoRivalsWinChestsWhileThePlayerIsAwayAndKeepTheirRanks()
    {
        const int NoChest = 0;
        var handler = StartRace();
        AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal();
        AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal();

        void AssertTwoRivalsHaveChestsAfterEnoughTimeForTheGoal()
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(SprintGoal + 1);
            handler.Race!.TryMoveBots();
            Assert.Equal([NoChest, NoChest, 1, 2], Save.BotEntity.Bots.Select(bot => bot.Rank).Order());
            Assert.Equal([SprintGoal, SprintGoal], BotProgress.OrderDescending().Take(2));
        }
    }

    [Fact]
    public void ARaceWithAMissingRivalGetsNewRivalsWithDifferentAppearances()
    {
        var handler = StartRace();
        Save.BotEntity.Bots.RemoveAt(1);
        var rivals = new Race(handler, _bots).Bots;
        Assert.Equal([1, 2, 3, 4], rivals.Select(rival => rival.ID));
        // No rival looks like another or like the player.
        var appearances = rivals.Select(rival => (int)rival.Appearance).Append((int)Race.RacerAppearance.User);
        Assert.Equal([0, 1, 2, 3, 4], appearances.Order());
    }

    [Fact]
    public void TheThirdChestIsKeptForThePlayer()
    {
        const int NoChest = 0;
        var handler = StartRace();
        var rivals = Save.BotEntity.Bots;
        // Three rivals pass the goal together. The second is a point ahead of the first.
        foreach (var rival in rivals.Take(3))
            rival.Progress = rival.LastSeenProgress = SprintGoal + rival.ID;
        handler.Race!.GrantChestsToFinishers();
        Assert.Equal([2, 1, NoChest, NoChest], rivals.Select(rival => rival.Rank));
        // The third is moved back to a place shortly before the goal.
        Assert.InRange(rivals[2].Progress, SprintGoal - 15, SprintGoal - 5);
        Assert.Equal(rivals[2].Progress, rivals[2].LastSeenProgress);

        rivals[3].Progress = SprintGoal;
        handler.Race.GrantChestsToFinishers();
        Assert.Equal(NoChest, rivals[3].Rank);
        handler.OnCurrencyCollected(SprintGoal, "task");
        Assert.Equal(3, handler.Race.PlayerRank);
    }

    [Fact]
    public void ThePlayerCanOpenTheChestAtTheGoalAndSurplusCoinsDoNotCount()
    {
        const int SurplusCoins = 30;
        var handler = StartRace();
        handler.OnCurrencyCollected(SurplusCoins, "task");
        handler.OnCurrencyCollected(SprintGoal, "task");
        Assert.Equal(SprintGoal, handler.Progress);
        Assert.Equal(SprintGoal + SurplusCoins, Save.RaceUserEntity.CoinLogs.Sum(log => log.CountAmount));
        Assert.True(handler.CanOpenChest);
    }

    [Fact]
    public void AfterTheChestIsClaimedAllRacersStartAgain()
    {
        var handler = StartRace();
        handler.OnMainPopupOpened();
        handler.OnCurrencyCollected(30, "task");
        handler.Race!.MarkProgressAsSeen();
        handler.OnCurrencyCollected(SprintGoal, "task");
        Save.BotEntity.Bots[1].Progress = SprintGoal / 2;
        handler.ClaimChestAndStartNextSprint();

        Assert.Equal(CoinsForFirstRank, User.Coin);
        Assert.False(handler.CanOpenChest);
        Assert.Equal(2, handler.Step);
        Assert.Equal(2, handler.CurrentRewardData!.Id);
        Assert.Equal(0, handler.Progress);
        Assert.Equal(0, BotProgress.Max());
        Assert.False(handler.Race!.HasUnseenMoves);
        // The player's earlier coins do not make the new rivals faster.
        Assert.Empty(Save.RaceUserEntity.CoinLogs);
    }

    [Fact]
    public void TheNextSprintDoesNotBeginUntilThePlayerHasSeenIt()
    {
        var handler = StartRace();
        handler.OnMainPopupOpened();
        handler.OnCurrencyCollected(SprintGoal, "task");
        handler.ClaimChestAndStartNextSprint();
        Assert.True(handler.IsCurrentSprintUnseen);
        Assert.True(handler.Race!.ShouldAnnounceNewSprint);

        handler.OnCurrencyCollected(50, "before the sprint starts");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(5);
        Assert.False(handler.Race!.TryMoveBots());
        Assert.Equal(0, BotProgress.Max());
        Assert.Equal(0, handler.Progress);

        // The first move of the rivals does not depend on the coins that the player has earned too early.
        const int StepsPerMoveAfterThePlayerWasFirst = 2;
        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(StepsPerMoveAfterThePlayerWasFirst, progress));
    }

    [Fact]
    public void RivalsGetFasterWithEachSprintAndAfterThePlayerWasFirst()
    {
        const float FactorForEachSprint = 1.5f,
            FactorAfterFirstRank = 2,
            StepsPerMove = FactorForEachSprint * FactorAfterFirstRank;
        _bots.Amplifier = FactorForEachSprint;
        _bots.RankedBasedValues = [FactorAfterFirstRank, 1, 0.5f];
        var handler = StartRace();
        handler.OnMainPopupOpened();
        handler.OnCurrencyCollected(SprintGoal, "task");
        handler.ClaimChestAndStartNextSprint();
        Assert.All(Save.BotEntity.Bots, bot => Assert.Equal([StepsPerMove, StepsPerMove], bot.Randomizer));

        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(StepsPerMove, progress));
    }

    [Fact]
    public void AfterTheLastSprintTheRaceIsFinishedAndThePlayerHasTheChestsOfBothSprints()
    {
        const int NoChest = 0;
        var handler = StartRace();
        handler.OnMainPopupOpened();
        handler.OnCurrencyCollected(SprintGoal, "task");
        handler.ClaimChestAndStartNextSprint();

        // In the second sprint, a rival reaches the goal before the player.
        handler.OnMainPopupOpened();
        var rival = Save.BotEntity.Bots[0];
        rival.Progress = SprintGoal;
        handler.Race!.GrantChestsToFinishers();
        handler.OnCurrencyCollected(SprintGoal, "task");
        handler.ClaimChestAndStartNextSprint();

        Assert.Equal(3, handler.Step);
        Assert.Equal(EventState.Finished, handler.EventState);
        Assert.Equal(CoinsForFirstRank + CoinsForSecondRank, User.Coin);
        Assert.Equal([1, 2], Save.RaceUserEntity.HistoryRank);
        Assert.Equal([NoChest, 1], Save.BotEntity.Bots[0].HistoryRank);
    }

    [Fact]
    public void CoinsAreReportedOnlyUntilTheRaceEnds()
    {
        var handler = StartRace();
        var gains = new RecordedEvents<ReportEvents.FeatureCurrencyReceived>();
        handler.OnCurrencyCollected(5, "task");
        handler.FinishEvent(FeatureEndType.TimeOut);
        handler.OnCurrencyCollected(7, "task");
        Assert.Equal([5], gains.Select(gain => gain.ProgressPoints));
    }

    /// <summary>
    /// The report reads its numbers from the race, and soon after the end of a sprint the race contains the numbers of the next one.
    /// </summary>
    [Fact]
    public void TheReportOfASprintContainsItsOwnNumbersAndNotThoseOfTheNext()
    {
        var handler = StartRace();
        handler.OnCurrencyCollected(SprintGoal, "task");
        var reporter = new CompletedSprintRecorder(handler);
        handler.ClaimChestAndStartNextSprint();
        Assert.Equal([(Sprint: 1, Step: 1, Progress: SprintGoal)], reporter.CompletedSprints);
    }

    /// <summary>
    /// Reports contain the player's points twice: for the sprint, and for the last tenth of the way that the player has reached. Only at the
    /// goal are both the same. A goal below ten points has no tenths.
    /// </summary>
    [Theory]
    [InlineData(35, SprintGoal, 3, 35 - 30)]
    [InlineData(SprintGoal, SprintGoal, 10, SprintGoal)]
    [InlineData(5, 8, 0, 5)]
    public void ReportsTellHowFarThePlayerIs(int points, int goal, int reachedTenths, int pointsInTenth)
    {
        const int GainedPoints = 4,
            Sprint = 1;
        var missingPoints = goal - points;
        var handler = StartRace();
        handler.CurrentRewardData!.NeededPoint = goal;
        handler.OnCurrencyCollected(points, "task");
        Assert.Equal(
            $"poolrace_{GainedPoints}_{points}_{missingPoints}_{Sprint}_{reachedTenths}_{pointsInTenth}_{missingPoints}",
            handler.GetReportedProgress(GainedPoints)
        );
    }

    [Fact]
    public void EachChangeOfThePlayersRankIsReportedOnce()
    {
        var handler = StartRace();
        var ranks = new RecordedEvents<RecurringEvent.PlayerRankChanged>();
        // All four rivals move ahead of the player, and one of them is far ahead of the others.
        Save.BotEntity.Bots[0].Progress = 10;
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        Assert.Equal([5], ranks.Select(change => change.Rank));
        handler.OnCurrencyCollected(5, "task");
        Assert.Equal([5, 2], ranks.Select(change => change.Rank));
        handler.OnCurrencyCollected(6, "task");
        Assert.Equal([5, 2, 1], ranks.Select(change => change.Rank));
    }

    /// <summary>The platforms 0 to 9 lead to the goal. A goal below ten points has no tenths, so its racers wait on the first one.</summary>
    [Theory]
    [InlineData(99, 100, 9)]
    [InlineData(35, 100, 3)]
    [InlineData(94, 95, 9)]
    [InlineData(5, 8, 0)]
    public void ARacerStandsOnThePlatformOfItsProgress(int progress, int goal, int platform) =>
        Assert.Equal(platform, RaceSnapshot.GetPlatformIndex(progress, 0, goal));

    [Theory]
    [InlineData(1, 12)]
    [InlineData(2, 11)]
    [InlineData(3, 10)]
    public void AWinnerStandsOnOneOfTheThreePlatformsBehindTheGoal(int rank, int platform) =>
        Assert.Equal(platform, RaceSnapshot.GetPlatformIndex(SprintGoal, rank, SprintGoal));

    [Fact]
    public void ASprintNeedsAGoalAndThreeChests()
    {
        // The reward of the sprint is the first chest, and SupRewards has the others.
        RecurringRewardData validSprint = new() { NeededPoint = 1, SupRewards = [new(), new()] },
            withoutGoal = new() { SupRewards = [new(), new()] },
            withTwoChests = new() { NeededPoint = 1, SupRewards = [new()] };
        var race = new PoolRaceConfigItem { BotConfig = _bots };
        Assert.Empty(race.FindConfigErrors([validSprint]));
        Assert.Single(race.FindConfigErrors([validSprint, withoutGoal]));
        Assert.Single(race.FindConfigErrors([validSprint, withTwoChests]));
    }

    [Fact]
    public void ARivalNeedsARandomizerAndALimit()
    {
        RaceBotConfigItem withoutRandomizer = new() { BotLimitMultiplierRange = [1, 1] },
            withoutLimit = new() { Randomizer = _bots.RaceBotConfigItem[0].Randomizer };
        var race = new PoolRaceConfigItem { BotConfig = _bots };
        _bots.RaceBotConfigItem.Add(withoutRandomizer);
        Assert.Single(race.FindConfigErrors([]));
        _bots.RaceBotConfigItem[^1] = withoutLimit;
        Assert.Single(race.FindConfigErrors([]));
    }

    [Fact]
    public void ARaceNeedsAConfigOfItsRivals() => Assert.Single(new PoolRaceConfigItem { BotConfig = null }.FindConfigErrors([]));

    [Fact]
    public void EachRacerHasAPlaceOfItsOwn()
    {
        const int RacerCount = Race.BotCount + 1;
        var handler = StartRace();
        // Two rivals are on the same platform as the player, and the two others are together on a later one.
        foreach (var (i, progress) in new[] { 0, 5, 40, 45 }.Index())
            Save.BotEntity.Bots[i].Progress = progress;
        var racers = new RaceSnapshot(handler.Race!, SprintGoal).Racers;
        Assert.Equal(RacerCount, racers.Select(racer => racer.InitialSlot).Distinct().Count());
        Assert.Equal(RacerCount, racers.Select(racer => (racer.EndPlatformIndex, racer.EndSlot)).Distinct().Count());
        var player = racers[0];
        Assert.Equal(0, player.EndSlot);
        Assert.All(racers.Where(racer => !racer.HasChangedPlatform), racer => Assert.Equal(racer.EndSlot, racer.InitialSlot));
    }

    [Fact]
    public void RacersTakeTheFreePlaceThatIsNearestToTheMiddleOfASwimRing()
    {
        var bagel = ViewFactory.Create<PoolRaceBagel>(nameof(PoolRaceBagel), Node.Root);
        var places = Enumerable
            .Range(0, Race.BotCount + 1)
            .Select(place => bagel.RacerPositions.IndexOf(bagel.GetRacerPosition(place)))
            .ToList();
        Assert.Equal(places.Count, places.Distinct().Count());
        var fromMiddle = places.ConvertAll(place => Math.Abs(place - Race.BotCount / 2));
        Assert.Equal(fromMiddle.Order(), fromMiddle);
    }

    private PoolRaceHandler StartRace()
    {
        var handler = new TwoSprintRace(Player, _bots);
        FeatureHandlers.StartHandler(handler);
        handler.StartEvent();
        return handler;
    }

    private sealed class CompletedSprintRecorder : IEventReceiver<ReportEvents.RaceSprintCompleted>
    {
        private readonly PoolRaceHandler _handler;

        public CompletedSprintRecorder(PoolRaceHandler handler)
        {
            _handler = handler;
            EventBus<ReportEvents.RaceSprintCompleted>.Register(this);
        }

        public List<(int Sprint, int Step, int Progress)> CompletedSprints { get; } = [];

        public void OnEvent(ReportEvents.RaceSprintCompleted e) => CompletedSprints.Add((e.SprintNumber, _handler.Step, _handler.Progress));
    }

    /// <summary>A race of two sprints.</summary>
    private sealed class TwoSprintRace(BoardEntity player, RaceBotConfig? bots)
        : PoolRaceHandler(player, CreateConfigWithTwoSprints(), bots)
    {
        protected override RaceContent ReadContent(string label) =>
            new() { CodeName = "poolrace", MainTutorialIndex = (int)TutorialStepId.PoolRace };

        private static RecurringEventConfigItem CreateConfigWithTwoSprints() =>
            EventRunConfigs.CreateRunOfThisWeek(FeatureIDs.PoolRace, CreateSprint(1), CreateSprint(2));

        private static RecurringRewardData CreateSprint(int id) =>
            new()
            {
                Id = id,
                NeededPoint = SprintGoal,
                Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = CoinsForFirstRank }],
                SupRewards = [new() { Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = CoinsForSecondRank }] }, new()],
            };
    }
}

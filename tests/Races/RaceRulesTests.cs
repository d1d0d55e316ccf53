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

    /// <param name="minutes">The time since the race began. Rivals move once a minute.</param>
    [Theory]
    [InlineData(0.9, 0, 0, 6)]
    [InlineData(2.5, 2, CoinsOfPlayer + 2, 30)]
    [InlineData(250, 250, CoinsOfPlayer + MaxMovesPerVisit, 60)]
    public void RivalsMoveOnceForEachMinuteThatHasPassed(double minutes, int intervals, int steps, int secondsToNextMove)
    {
        var handler = StartRace();
        var start = Save.IntervalStartMs;
        // The goal needs so many points that no rival reaches it.
        handler.CurrentRewardData!.NeededPoint = 1000;
        // The player's coins make the rivals faster in one move only, however long the player is away.
        handler.OnCurrencyCollected(CoinsOfPlayer, "task");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(minutes);
        Assert.Equal(intervals > 0, handler.Race!.TryMoveBots());
        Assert.Equal(start + intervals * MsPerMinute, Save.IntervalStartMs);
        Assert.Equal(secondsToNextMove * 1000, handler.Race.MsUntilBotsMove);
        Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
    }

    /// <summary>A rival moves by the coins that the player has earned since its last move, and by one step more, up to its limit.</summary>
    [Fact]
    public void RivalsFollowThePlayersCoinsUpToTheirLimit()
    {
        // 18.75 of the 100 points, rounded down.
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
        Assert.Equal([11, 11 + 6, Limit, Limit], progress);
    }

    [Theory]
    [InlineData(9, 5)]
    [InlineData(1, 3)]
    public void ARandomMoveOfARivalIsThreeToFiveStepsLong(float randomFactor, int steps)
    {
        _bots.RaceBotConfigItem[0].Randomizer = new() { Range = [randomFactor, randomFactor], ThresholdRange = [3, 5] };
        var handler = StartRace();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
    }

    [Fact]
    public void ARivalThatIsCertainToRestDoesNotMove()
    {
        _bots.RaceBotConfigItem[0].Randomizer = new()
        {
            Range = [9, 9],
            ThresholdRange = [3, 5],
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
        var handler = StartRace();
        handler.OnCurrencyCollected(5, "task");
        Device.VirtualUtcNow -= TimeSpan.FromDays(2);
        handler.Race!.TryMoveBots();
        foreach (var steps in (int[])[6, 7])
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            handler.Race.TryMoveBots();
            Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
        }
    }

    [Fact]
    public void RivalsWinTheirChestsWhileThePlayerIsAwayAndKeepTheirRanks()
    {
        var handler = StartRace();
        for (var visits = 0; visits < 2; visits++)
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(SprintGoal + 1);
            handler.Race!.TryMoveBots();
            Assert.Equal([1, 2, 0, 0], Save.BotEntity.Bots.Select(bot => bot.Rank).OrderBy(rank => rank == 0).ThenBy(rank => rank));
            Assert.Equal([SprintGoal, SprintGoal], BotProgress.OrderDescending().Take(2));
        }
    }

    [Fact]
    public void ARaceWithAMissingRivalGetsNewRivalsWithDifferentAppearances()
    {
        var handler = StartRace();
        Save.BotEntity.Bots.RemoveAt(1);
        var bots = new Race(handler, _bots).Bots;
        Assert.Equal([1, 2, 3, 4], bots.Select(bot => bot.ID));
        Assert.Equal([0, 1, 2, 3, 4], bots.Select(bot => (int)bot.Appearance).Prepend((int)Race.RacerAppearance.User).Order());
    }

    [Fact]
    public void TheThirdChestIsKeptForThePlayer()
    {
        var handler = StartRace();
        foreach (var bot in Save.BotEntity.Bots.Take(3))
            bot.Progress = bot.LastSeenProgress = SprintGoal + bot.ID;
        handler.Race!.GrantChestsToFinishers();
        Assert.Equal([2, 1, 0, 0], Save.BotEntity.Bots.Select(bot => bot.Rank));
        Assert.InRange(Save.BotEntity.Bots[2].Progress, 85, 95);
        Assert.Equal(Save.BotEntity.Bots[2].Progress, Save.BotEntity.Bots[2].LastSeenProgress);

        Save.BotEntity.Bots[3].Progress = SprintGoal;
        handler.Race.GrantChestsToFinishers();
        Assert.Equal(0, Save.BotEntity.Bots[3].Rank);
        handler.OnCurrencyCollected(SprintGoal, "task");
        Assert.Equal(3, handler.Race.PlayerRank);
    }

    [Fact]
    public void AChestIsGrantedOnceAndTheNextSprintStartsWithFasterRivals()
    {
        _bots.Amplifier = 1.5f;
        var handler = StartRace();
        handler.OnCurrencyCollected(30, "task");
        handler.OnMainPopupOpened();
        handler.Race!.MarkProgressAsSeen();
        handler.OnCurrencyCollected(SprintGoal, "task");
        Assert.Equal(SprintGoal, handler.Progress);
        Assert.Equal(SprintGoal + 30, Save.RaceUserEntity.CoinLogs.Sum(log => log.CountAmount));
        Assert.True(handler.CanOpenChest);
        Save.BotEntity.Bots[1].Progress = 50;

        handler.ClaimChestAndStartNextSprint();
        // Everyone starts again, and the player's earlier coins do not make the new rivals faster.
        Assert.True(handler.IsCurrentSprintUnseen);
        Assert.False(handler.Race.HasUnseenMoves);
        Assert.Empty(Save.RaceUserEntity.CoinLogs);
        handler.OnCurrencyCollected(50, "before the sprint starts");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(5);
        Assert.False(handler.Race!.TryMoveBots());
        Assert.Equal((2, 0), (handler.Step, handler.Progress));
        Assert.Equal(CoinsForFirstRank, User.Coin);
        Assert.False(handler.CanOpenChest);
        Assert.Equal(2, handler.CurrentRewardData!.Id);
        Assert.True(handler.Race.ShouldAnnounceNewSprint);
        Assert.Equal(0, BotProgress.Max());
        // The rivals get faster with each sprint, and also after the player was first.
        Assert.All(Save.BotEntity.Bots, bot => Assert.Equal([3f, 3f], bot.Randomizer));

        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race.TryMoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(3, progress));
        Save.BotEntity.Bots[0].Progress = SprintGoal;
        handler.Race.GrantChestsToFinishers();
        handler.OnCurrencyCollected(SprintGoal, "task");
        handler.ClaimChestAndStartNextSprint();
        Assert.Equal((3, EventState.Finished), (handler.Step, handler.EventState));
        Assert.Equal(CoinsForFirstRank + CoinsForSecondRank, User.Coin);
        Assert.Equal([1, 2], Save.RaceUserEntity.HistoryRank);
        Assert.Equal([0, 1], Save.BotEntity.Bots[0].HistoryRank);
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
        Assert.Equal([(1, 1, SprintGoal)], reporter.CompletedSprints);
    }

    /// <summary>Reports contain the points, the missing points, and the tenth of the way that the player has reached.</summary>
    [Theory]
    [InlineData(35, SprintGoal, "poolrace_5_35_65_1_3_5_65")]
    [InlineData(SprintGoal, SprintGoal, "poolrace_5_100_0_1_10_100_0")]
    [InlineData(5, 8, "poolrace_5_5_3_1_0_5_3")]
    public void ReportsTellHowFarThePlayerIs(int coins, int goal, string reportedProgress)
    {
        var handler = StartRace();
        handler.CurrentRewardData!.NeededPoint = goal;
        handler.OnCurrencyCollected(coins, "task");
        Assert.Equal(reportedProgress, handler.GetReportedProgress(5));
    }

    [Fact]
    public void EachChangeOfThePlayersRankIsReportedOnce()
    {
        var handler = StartRace();
        var ranks = new RecordedEvents<RecurringEvent.PlayerRankChanged>();
        Save.BotEntity.Bots[0].Progress = 10;
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.TryMoveBots();
        handler.OnCurrencyCollected(5, "task");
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
    [InlineData(3, 10)]
    public void AWinnerStandsOnThePlatformOfItsRank(int rank, int platform) =>
        Assert.Equal(platform, RaceSnapshot.GetPlatformIndex(SprintGoal, rank, SprintGoal));

    [Fact]
    public void ASprintWithoutAGoalOrThreeChestsAndAnIncompleteRivalAreConfigErrors()
    {
        RecurringRewardData sprint = new() { NeededPoint = 1, SupRewards = [new(), new()] };
        var race = new PoolRaceConfigItem { BotConfig = _bots };
        Assert.Empty(race.FindConfigErrors([sprint]));
        RecurringRewardData withoutGoal = new() { SupRewards = [new(), new()] },
            withTwoChests = new() { NeededPoint = 1, SupRewards = [new()] };
        Assert.Single(race.FindConfigErrors([sprint, withoutGoal]));
        Assert.Single(race.FindConfigErrors([sprint, withTwoChests]));

        RaceBotConfigItem withoutRandomizer = new() { BotLimitMultiplierRange = [1, 1] },
            withoutLimit = new() { Randomizer = _bots.RaceBotConfigItem[0].Randomizer };
        _bots.RaceBotConfigItem.Add(withoutRandomizer);
        Assert.Single(race.FindConfigErrors([]));
        _bots.RaceBotConfigItem[^1] = withoutLimit;
        Assert.Single(race.FindConfigErrors([]));
        race.BotConfig = null;
        Assert.Single(race.FindConfigErrors([]));
    }

    [Fact]
    public void EachRacerHasAPlaceOfItsOwn()
    {
        var handler = StartRace();
        foreach (var (i, progress) in new[] { 0, 5, 40, 45 }.Index())
            Save.BotEntity.Bots[i].Progress = progress;
        var racers = new RaceSnapshot(handler.Race!, SprintGoal).Racers;
        Assert.Equal(5, racers.Select(pin => pin.InitialSlot).Distinct().Count());
        Assert.Equal(5, racers.Select(pin => (pin.EndPlatformIndex, pin.EndSlot)).Distinct().Count());
        Assert.Equal(0, racers[0].EndSlot);
        Assert.All(racers.Where(pin => !pin.HasChangedPlatform), pin => Assert.Equal(pin.EndSlot, pin.InitialSlot));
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

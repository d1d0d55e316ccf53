using Tests.RecurringEventsTests;

namespace Tests.RacesTests;

/// <summary>The player, her rivals and the chests, without a view.</summary>
public sealed class RaceRulesTests : ModelTests.ModelBench
{
    private const int Minute = 60_000,
        Goal = 100;

    private readonly RaceBotConfig _bots = new()
    {
        UpdateIntervalMs = Minute,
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

    private RaceEntity Record => Player.FeatureEntity!.PoolRaceExtraEntity!.RaceEntity;

    private IEnumerable<int> BotProgress => Record.BotEntity.Bots.Select(bot => bot.Progress);

    [Theory]
    [InlineData(0.9, 0, 0, 6)]
    [InlineData(2.5, 2, 12, 30)]
    [InlineData(250, 250, 110, 60)]
    public void RivalsMakeUpForTheTimeThatPassed(double minutes, int intervals, int steps, int secondsToNext)
    {
        var handler = Started();
        var start = Record.IntervalStartMs;
        // Far from the goal, so that nobody arrives.
        handler.CurrentRewardData!.NeededPoint = 1000;
        // They spur the rivals on once, however long she then stays away.
        handler.OnCurrencyCollected(10, "task");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(minutes);
        Assert.Equal(intervals > 0, handler.Race!.MoveBots());
        Assert.Equal(start + intervals * Minute, Record.IntervalStartMs);
        Assert.Equal(secondsToNext * 1000, handler.Race.MsUntilBotsMove);
        Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
    }

    /// <summary>What she earns in an interval counts once, and each brings one more.</summary>
    [Fact]
    public void RivalsKeepPaceWithWhatSheHasLatelyEarnedUntilTheyTire()
    {
        _bots.RaceBotConfigItem[0].BotLimitMultiplierRange = [0.1875f, 0.1875f];
        var handler = Started();
        Device.VirtualUtcNow += TimeSpan.FromSeconds(30);
        List<int> seen = [];
        foreach (var coins in (int[])[10, 5, 0, 0])
        {
            if (coins > 0)
                handler.OnCurrencyCollected(coins, "task");
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            Assert.True(handler.Race!.MoveBots());
            seen.Add(Assert.Single(BotProgress.Distinct()));
        }
        Assert.Equal([11, 17, 18, 18], seen);
    }

    [Theory]
    [InlineData(9, 0, 5)]
    [InlineData(1, 0, 3)]
    [InlineData(9, 1, 0)]
    public void ARivalsLuckHasItsBounds(float luck, float restsWithChance, int steps)
    {
        _bots.RaceBotConfigItem[0].Randomizer = new()
        {
            Range = [luck, luck],
            ThresholdRange = [3, 5],
            BecomeZeroPossibility = restsWithChance,
        };
        var handler = Started();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.MoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
    }

    [Fact]
    public void AClockThatWasAheadDoesNotFreezeTheRivals()
    {
        var handler = Started();
        handler.OnCurrencyCollected(5, "task");
        Device.VirtualUtcNow -= TimeSpan.FromDays(2);
        handler.Race!.MoveBots();
        foreach (var steps in (int[])[6, 7])
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
            handler.Race.MoveBots();
            Assert.All(BotProgress, progress => Assert.Equal(steps, progress));
        }
    }

    [Fact]
    public void RivalsTakeTheirChestsWhileSheIsAwayAndStayThere()
    {
        var handler = Started();
        for (var visits = 0; visits < 2; visits++)
        {
            Device.VirtualUtcNow += TimeSpan.FromMinutes(Goal + 1);
            handler.Race!.MoveBots();
            Assert.Equal([1, 2, 0, 0], Record.BotEntity.Bots.Select(bot => bot.Rank).OrderBy(rank => rank == 0).ThenBy(rank => rank));
            Assert.Equal([Goal, Goal], BotProgress.OrderDescending().Take(2));
        }
    }

    [Fact]
    public void ARaceThatHasLostARivalGetsNewOnesWhoDifferInLooks()
    {
        var handler = Started();
        Record.BotEntity.Bots.RemoveAt(1);
        var bots = new Race(handler, _bots).Bots;
        Assert.Equal([1, 2, 3, 4], bots.Select(bot => bot.ID));
        Assert.Equal([0, 1, 2, 3, 4], bots.Select(bot => (int)bot.Appearance).Prepend((int)Race.RacerAppearance.User).Order());
    }

    [Fact]
    public void TheLastChestIsLeftForThePlayer()
    {
        var handler = Started();
        foreach (var bot in Record.BotEntity.Bots.Take(3))
            bot.Progress = bot.LastSeenProgress = Goal + bot.ID;
        handler.Race!.GiveChestsToFinishers();
        Assert.Equal([2, 1, 0, 0], Record.BotEntity.Bots.Select(bot => bot.Rank));
        Assert.InRange(Record.BotEntity.Bots[2].Progress, 85, 95);
        Assert.Equal(Record.BotEntity.Bots[2].Progress, Record.BotEntity.Bots[2].LastSeenProgress);

        Record.BotEntity.Bots[3].Progress = Goal;
        handler.Race.GiveChestsToFinishers();
        Assert.Equal(0, Record.BotEntity.Bots[3].Rank);
        handler.OnCurrencyCollected(Goal, "task");
        Assert.Equal(3, handler.Race.PlayerRank);
    }

    [Fact]
    public void AChestIsPaidOnceAndItsCoinsWinNothing()
    {
        _bots.Amplifier = 1.5f;
        var handler = Started();
        handler.OnCurrencyCollected(30, "task");
        handler.OnMainPopupOpened();
        handler.Race!.MarkProgressAsSeen();
        handler.OnCurrencyCollected(Goal, "task");
        Assert.Equal((Goal, Goal + 30), (handler.Progress, Record.RaceUserEntity.CoinLogs.Sum(log => log.CountAmount)));
        Assert.True(handler.CanOpenChest);
        Record.BotEntity.Bots[1].Progress = 50;

        handler.ClaimChestAndStartNextSprint();
        // All begin anew, and what she earned before spurs nobody on.
        Assert.Equal((true, false, 0), (handler.IsSprintUnseen, handler.Race.HasUnseenMoves, Record.RaceUserEntity.CoinLogs.Count));
        handler.OnCurrencyCollected(50, "while it sleeps");
        Device.VirtualUtcNow += TimeSpan.FromMinutes(5);
        Assert.False(handler.Race!.MoveBots());
        Assert.Equal((2, 0, 10, false), (handler.Step, handler.Progress, User.Coin, handler.CanOpenChest));
        Assert.Equal((2, true, 0), (handler.CurrentRewardData!.Id, handler.Race.ShouldAnnounceNewSprint, BotProgress.Max()));
        // Who was first gets faster rivals, and so does who has come one sprint further.
        Assert.All(Record.BotEntity.Bots, bot => Assert.Equal([3f, 3f], bot.Randomizer));

        handler.OnMainPopupOpened();
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race.MoveBots();
        Assert.All(BotProgress, progress => Assert.Equal(3, progress));
        Record.BotEntity.Bots[0].Progress = Goal;
        handler.Race.GiveChestsToFinishers();
        handler.OnCurrencyCollected(Goal, "task");
        handler.ClaimChestAndStartNextSprint();
        Assert.Equal((3, 15, EventState.Finished), (handler.Step, User.Coin, handler.EventState));
        Assert.Equal([1, 2], Record.RaceUserEntity.HistoryRank);
        Assert.Equal([0, 1], Record.BotEntity.Bots[0].HistoryRank);
    }

    [Fact]
    public void CoinsAreReportedWhileSheRacesAndNotAfterTheEnd()
    {
        var handler = Started();
        var gains = new Heard<ReportEvents.FeatureCurrencyReceived>();
        handler.OnCurrencyCollected(5, "task");
        handler.FinishEvent(FeatureEndType.TimeOut);
        handler.OnCurrencyCollected(7, "task");
        Assert.Equal([5], gains.Select(gain => gain.ProgressPoint));
    }

    /// <summary>The report reads the event's figures, and these belong to the next sprint soon after.</summary>
    [Fact]
    public void ASprintIsReportedAsItStood()
    {
        var handler = Started();
        handler.OnCurrencyCollected(Goal, "task");
        var reporter = new Reporter(handler);
        handler.ClaimChestAndStartNextSprint();
        Assert.Equal([(1, 1, Goal)], reporter.Sprints);
    }

    /// <summary>The points and what is missing, the tenth of the way that she is in, and how far into it.</summary>
    [Theory]
    [InlineData(35, Goal, "poolrace_5_35_65_1_3_5_65")]
    [InlineData(Goal, Goal, "poolrace_5_100_0_1_10_100_0")]
    [InlineData(5, 8, "poolrace_5_5_3_1_0_5_3")]
    public void ReportsTellHowFarSheIs(int coins, int goal, string told)
    {
        var handler = Started();
        handler.CurrentRewardData!.NeededPoint = goal;
        handler.OnCurrencyCollected(coins, "task");
        Assert.Equal(told, handler.GetReportedProgress(5));
    }

    [Fact]
    public void AnOvertakingIsToldOnce()
    {
        var handler = Started();
        var ranks = new Heard<RecurringEvent.PlayerRankChanged>();
        Record.BotEntity.Bots[0].Progress = 10;
        Device.VirtualUtcNow += TimeSpan.FromMinutes(1);
        handler.Race!.MoveBots();
        handler.OnCurrencyCollected(5, "task");
        handler.OnCurrencyCollected(6, "task");
        Assert.Equal([5, 2, 1], ranks.Select(told => told.Rank));
    }

    [Theory]
    [InlineData(99, 0, 100, 9)]
    [InlineData(35, 0, 100, 3)]
    [InlineData(94, 0, 95, 9)]
    [InlineData(5, 0, 8, 0)]
    [InlineData(100, 1, 100, 12)]
    [InlineData(100, 3, 100, 10)]
    public void ARacerStandsWhereItsPointsHaveBroughtIt(int progress, int rank, int goal, int platform) =>
        Assert.Equal(platform, RaceSnapshot.GetPlatformIndex(progress, rank, goal));

    [Fact]
    public void ARaceThatComesWithoutItsRivalsOrItsChestsIsNotHeld()
    {
        RecurringRewardData sprint = new() { NeededPoint = 1, SupRewards = [new(), new()] };
        var race = new PoolRaceConfigItem { BotConfig = _bots };
        Assert.Empty(race.FindConfigErrors([sprint]));
        Assert.Single(race.FindConfigErrors([sprint, new() { SupRewards = [new(), new()] }]));
        Assert.Single(race.FindConfigErrors([sprint, new() { NeededPoint = 1, SupRewards = [new()] }]));
        _bots.RaceBotConfigItem.Add(new() { BotLimitMultiplierRange = [1, 1] });
        Assert.Single(race.FindConfigErrors([]));
        _bots.RaceBotConfigItem[^1] = new() { Randomizer = _bots.RaceBotConfigItem[0].Randomizer };
        Assert.Single(race.FindConfigErrors([]));
        race.BotConfig = null;
        Assert.Single(race.FindConfigErrors([]));
    }

    [Fact]
    public void NobodyStandsInAnothersPlace()
    {
        var handler = Started();
        foreach (var (i, progress) in new[] { 0, 5, 40, 45 }.Index())
            Record.BotEntity.Bots[i].Progress = progress;
        var racers = new RaceSnapshot(handler.Race!, Goal).Racers;
        Assert.Equal(5, racers.Select(pin => pin.InitialSlot).Distinct().Count());
        Assert.Equal(5, racers.Select(pin => (pin.EndPlatformIndex, pin.EndSlot)).Distinct().Count());
        Assert.Equal(0, racers[0].EndSlot);
        Assert.All(racers.Where(pin => !pin.HasChangedPlatform), pin => Assert.Equal(pin.EndSlot, pin.InitialSlot));
    }

    [Fact]
    public void WhoComesToABagelTakesTheFreePlaceThatIsNearestToItsMiddle()
    {
        var bagel = Views.Create<PoolRaceBagel>(nameof(PoolRaceBagel), Node.Root);
        var places = Enumerable
            .Range(0, Race.BotCount + 1)
            .Select(place => bagel.RacerPositions.IndexOf(bagel.GetRacerPosition(place)))
            .ToList();
        Assert.Equal(places.Count, places.Distinct().Count());
        var fromMiddle = places.ConvertAll(place => Math.Abs(place - Race.BotCount / 2));
        Assert.Equal(fromMiddle.Order(), fromMiddle);
    }

    private PoolRaceHandler Started()
    {
        var handler = new Pool(Player, _bots);
        FeatureHandlers.StartHandler(handler);
        handler.StartEvent();
        return handler;
    }

    private sealed class Reporter : IEventReceiver<ReportEvents.RaceSprintCompleted>
    {
        private readonly PoolRaceHandler _handler;

        public Reporter(PoolRaceHandler handler)
        {
            _handler = handler;
            EventBus<ReportEvents.RaceSprintCompleted>.Register(this);
        }

        public List<(int Sprint, int Step, int Progress)> Sprints { get; } = [];

        public void OnEvent(ReportEvents.RaceSprintCompleted e) => Sprints.Add((e.SprintNumber, _handler.Step, _handler.Progress));
    }

    /// <summary>Two sprints.</summary>
    private sealed class Pool(BoardEntity player, RaceBotConfig? bots) : PoolRaceHandler(player, TwoSprints(), bots)
    {
        protected override RaceContent ReadContent(string label) => new() { CodeName = "poolrace", MainTutorialIndex = 135 };

        private static RecurringEventConfigItem TwoSprints() => Turns.ThisWeek(FeatureIDs.PoolRace, Sprint(1), Sprint(2));

        private static RecurringRewardData Sprint(int id) =>
            new()
            {
                Id = id,
                NeededPoint = Goal,
                Collectables = [new() { Id = 63, Quantity = 10 }],
                SupRewards = [new() { Collectables = [new() { Id = 63, Quantity = 5 }] }, new()],
            };
    }
}

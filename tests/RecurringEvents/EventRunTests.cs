namespace Tests.RecurringEventsTests;

/// <summary>The course of an event's turns by clock, level and record, without a view.</summary>
public sealed class TurnTests : ModelTests.ModelBench
{
    private const long Week = FeatureCalendarResolver.MsPerWeek;

    private readonly RecurringEventConfigItem _week;

    public TurnTests()
    {
        _week = StandInHandler.TurnOfAWeek();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventEntity Record => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    [Theory]
    [InlineData(3, 0, 0, EventState.NonEligible)]
    [InlineData(4, 0, 0, EventState.EligibleOnlyTeaser)]
    [InlineData(5, 0, 0, EventState.StartTime)]
    [InlineData(5, 0, 1, EventState.Teaser)]
    [InlineData(3, 1, 1, EventState.BeforeTeaser)]
    [InlineData(5, -8, -8, EventState.Finished)]
    public void TheStateFollowsFromClockAndLevel(int level, int teaserInDays, int startInDays, EventState state)
    {
        User.Level = level;
        var now = DateUtils.GetCurrentMilliseconds();
        (_week.TeaserStartTime, _week.StartTime) = (Days(teaserInDays), Days(startInDays));
        _week.EndTime = _week.StartTime + Week;
        Assert.Equal(state, Begin().EventState);

        long Days(int days) => now + days * FeatureCalendarResolver.MsPerDay;
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(5, 1)]
    public void ATurnThatIsYetToComeIsAnnouncedOnce(int level, int startInDays)
    {
        User.Level = level;
        _week.StartTime += startInDays * FeatureCalendarResolver.MsPerDay;
        var handler = Begin();
        Assert.NotNull(handler.GetDuePopup());
        handler.OnPopupShown(handler.EventState);
        Assert.Null(handler.GetDuePopup());
        Close();
        Assert.Null(Begin().GetDuePopup());
    }

    [Fact]
    public void ALevelUpOpensTheEvent()
    {
        User.Level = 3;
        var handler = Begin();
        FeatureHandlers.UpdateFeatures();
        Assert.False(handler.IsInitialized);

        User.Level = 4;
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(EventState.EligibleOnlyTeaser, handler.EventState);
        User.Level = 5;
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(EventState.StartTime, handler.EventState);
    }

    [Fact]
    public void SurplusPointsCountForTheNextStepAndTheLastClaimLeavesThem()
    {
        var handler = Started();
        handler.AddProgress(35);
        Assert.Equal((3, 5), handler.GetProgressAfterClaimingAll());
        Assert.True(handler.CanClaimAllRemainingSteps());

        handler.ClaimCurrentStep();
        Assert.Equal((2, 25, 5), (handler.Step, handler.Progress, User.Coin));
        handler.ClaimCurrentStep();
        Assert.Equal((3, 25, 12), (handler.Step, handler.Progress, User.Coin));
        Assert.Equal(EventState.Finished, handler.EventState);
    }

    /// <summary>Also who has not heard the farewell yet is not called back to win more.</summary>
    [Fact]
    public void ItRemindsOfItselfWhileThereIsSomethingToWin()
    {
        var handler = Started();
        Assert.True(handler.IsNotificationAvailable());
        // As it begins, a day before its end, and in its last hours.
        Assert.Equal(
            [0, 6 * 24, 7 * 24 - 4],
            Enumerable.Range(0, 3).Select(index => (handler.GetScheduledUnixSeconds(index) - _week.StartTime / 1000) / 3600)
        );
        handler.AddProgress(30);
        handler.ClaimCurrentStep();
        Assert.True(handler.IsNotificationAvailable());
        handler.ClaimCurrentStep();
        Assert.False(handler.IsNotificationAvailable());
        handler.OnEndPopupShown();
        Assert.False(handler.IsNotificationAvailable());
    }

    [Fact]
    public void TheSettlementCountsWhatLiesAroundAndPaysEveryStepOnce()
    {
        var handler = Started();
        handler.AddProgress(20);
        User.AddWonItem(StandInHandler.Chain, 1, "test", featureID: StandInHandler.EventID);
        Player.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(StandInHandler.Chain, 3), "DP"));
        Player.Positions[0].Item = ItemEntityFactory.Create(new(StandInHandler.Chain, 3), "DP");

        var told = new Heard<ReportEvents.FeatureCurrencyReceived>();
        for (var times = 0; times < 2; times++)
        {
            Assert.Equal(times == 0 ? 12 : 0, handler.ClaimRemainingRewards().Rewards.Sum(prize => prize.Amount));
            Assert.Equal((3, 5, 12), (handler.Step, handler.Progress, User.Coin));
            Assert.Equal(0, Player.GetTotalItemCount(1, StandInHandler.Chain) + Player.GetTotalItemCount(3, StandInHandler.Chain));
        }
        Assert.Equal([15], told.Select(gain => gain.ProgressPoint));
    }

    /// <summary>The next one has another goal, also for a player whose computer only ever sleeps.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARecordStaysUntilTheNextTurnBegins(bool staysOpen)
    {
        var handler = Started();
        handler.MarkStartPopupAsShown();
        handler.AddProgress(12);
        Bench.ShiftClock(Week / 1000 + 1);
        handler.ClaimRemainingRewards();
        handler.OnEndPopupShown();

        var next = StandInHandler.TurnOfAWeek(Week);
        next.Rewards = [new() { Id = 1, NeededPoint = 99 }];
        if (staysOpen)
        {
            var plan = handler.Config;
            (plan.TeaserStartTime, plan.StartTime, plan.EndTime) = (next.TeaserStartTime, next.StartTime, next.EndTime);
            plan.Rewards = next.Rewards;
            handler.OnCalendarPartEnded();
        }
        else
        {
            Close();
            handler = Begin(next);
        }
        Assert.Equal((EventState.BeforeTeaser, 2, true), (handler.EventState, Record.Step, Record.IsFinishedCompletely));
        Bench.ShiftClock(Week / 1000 + 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal((EventState.StartTime, 1, 0, 5), (handler.EventState, handler.Step, handler.Progress, User.Coin));
        Assert.Equal(99, handler.CurrentRewardData!.NeededPoint);
        Assert.NotNull(handler.GetDuePopup());
    }

    /// <summary>What she was only told of may still change.</summary>
    [Fact]
    public void UntilATurnBeginsItsStepsAreThoseOfTheLatestPlan()
    {
        _week.StartTime += FeatureCalendarResolver.MsPerDay;
        Assert.Equal(EventState.Teaser, Begin().EventState);
        Close();
        _week.Rewards = [new() { Id = 1, NeededPoint = 99 }];
        var handler = Begin();
        Bench.ShiftClock(FeatureCalendarResolver.MsPerDay / 1000 + 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal((EventState.StartTime, 99), (handler.EventState, handler.CurrentRewardData!.NeededPoint));
    }

    /// <summary>A switch, or a clock that was wrong.</summary>
    [Fact]
    public void AnEndThatCameTooEarlyIsTakenBack()
    {
        var handler = Started();
        handler.AddProgress(12);
        // That nothing lay around is reported, too.
        var told = new Heard<ReportEvents.FeatureCurrencyReceived>();
        for (var times = 0; times < 2; times++)
        {
            handler.Config.EndTime = DateUtils.GetCurrentMilliseconds() - 1;
            FeatureHandlers.UpdateFeatures();
            handler.ClaimRemainingRewards();
            handler.ClaimRemainingRewards();
            Assert.Equal(Enumerable.Repeat(0, times + 1), told.Select(gain => gain.ProgressPoint));
            handler.OnEndPopupShown();
            Assert.True(Record.IsFinishedCompletely);
            Close();
            handler = Begin();
            Assert.Equal((EventState.Active, 2, 2, 5), (handler.EventState, handler.Step, handler.Progress, User.Coin));
        }
    }

    /// <summary>The clock ran a month ahead for a while, and showed another turn, in which she did not join.</summary>
    [Fact]
    public void ATurnThatAWrongClockHadLeftGoesOn()
    {
        Started().AddProgress(3);
        Close();
        var later = Begin(StandInHandler.TurnOfAWeek(4 * Week));
        Bench.ShiftClock(4 * Week / 1000 + 60);
        FeatureHandlers.UpdateFeatures();

        // It gives way to the one that she had left, and only to that.
        List<bool> underWay = [later.IsInProgress];
        foreach (var weeks in (int[])[-2, -3, 1])
        {
            Bench.ShiftClock(weeks * Week / 1000);
            underWay.Add(later.IsInProgress);
        }
        Assert.Equal([true, true, true, false], underWay);
        Bench.ShiftClock(-60);
        Close();
        var handler = Begin();
        Assert.Equal((EventState.Active, 3), (handler.EventState, handler.Progress));
    }

    /// <summary>Some events keep more than their record: opened hats, broken tiles, a room of furniture.</summary>
    [Fact]
    public void AllThatAnEventKeepsGoesAndComesWithItsTurn()
    {
        var features = new FeatureEntity
        {
            RecurringEventEntities =
            [
                .. Enumerable
                    .Range(FeatureIDs.PinataParty, FeatureIDs.MiniBoardProgression)
                    .Select(id => new RecurringEventEntity { ID = id, IsStarted = true }),
            ],
            RushExtraEntity = new() { LastSeenProgress = 1 },
            ArtStudioExtraEntity = new() { LastStep = 2 },
            GalacticDreamExtraEntity = new() { SpawnerTapCount = 3 },
            PoolRaceExtraEntity = new() { ShowLastMainPopup = true },
            HatTrickExtraEntity = new() { PickedHats = [4] },
            GuessWhoExtraEntity = new() { SpawnerEnergyConsumeAmount = 5 },
            AirRaceExtraEntity = new() { FirstMainPopupOfSprint = true },
            MiniBoardProgressionExtraEntity = new() { MaxLevelItemSeen = 6 },
        };
        var asLeft = JsonUtils.SerializeWithRetries(features);
        Change(4 * Week);
        Assert.All(typeof(FeatureEntity).GetFields().Where(field => field.Name.EndsWith("ExtraEntity")), field =>
            Assert.Null(field.GetValue(features))
        );
        Change(0);
        Assert.Equal(asLeft, JsonUtils.SerializeWithRetries(features));

        void Change(long start)
        {
            foreach (var record in features.RecurringEventEntities.ToList())
                features.SwitchEventRun(record, start);
        }
    }

    [Fact]
    public void ARaisedLevelIsAskedOnlyOfWhoHasNotJoined()
    {
        Started();
        Close();
        _week.MinimumLevel = _week.MinimumLevelForTeaserShow = 30;
        Assert.True(Begin().IsActive);
    }

    [Theory]
    [InlineData(1000, true)]
    [InlineData(1001, false)]
    [InlineData(-1001, false)]
    public void ATurnIsKnownByItsStart(long later, bool isSame)
    {
        Started().AddProgress(3);
        Close();

        _week.StartTime += later;
        Assert.Equal(isSame ? 3 : 0, Begin().Progress);
    }

    [Fact]
    public void ATurnThatNobodyStartedJustEnds()
    {
        var handler = Begin();
        Close();
        Bench.ShiftClock(Week / 1000 + 1);
        handler = Begin();
        Assert.False(handler.IsInitialized);
        Assert.False(handler.EventRun.IsEndPopupDue);
    }

    [Fact]
    public void TasksCarryPointsWhileTheEventRuns()
    {
        BoardTaskItem small = new() { TaskNo = 1, CoinReward = 40 },
            large = new() { TaskNo = 2, CoinReward = 41 };
        Player.BoardTask.ActiveTasks = [small, large];
        var handler = Started();
        Assert.Equal((1, 2), (PointsOf(small), PointsOf(large)));

        var told = new Heard<ReportEvents.RewardAdded>();
        handler.OnBoardTaskDoneClicked(large);
        Assert.Single(told, reward => reward.Amount == 2);
        Assert.Equal(
            2,
            User.ActiveRewards.Count(reward => reward is { SetID: StandInHandler.Chain, Level: 1, FeatureID: StandInHandler.EventID })
        );

        handler.Config.EndTime = DateUtils.GetCurrentMilliseconds() - 1;
        FeatureHandlers.UpdateFeatures();
        Assert.Equal((0, 0), (PointsOf(small), PointsOf(large)));
        handler.OnBoardTaskDoneClicked(large);
        Assert.Equal((0, 2), (User.ActiveRewards.Count, handler.Progress));
    }

    private static int PointsOf(BoardTaskItem task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature() ?? 0;

    private StandInHandler Begin(RecurringEventConfigItem? week = null)
    {
        var handler = new StandInHandler(Player, SaveSnapshot.Create(week ?? _week));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    private StandInHandler Started()
    {
        var handler = Begin();
        handler.StartEvent();
        return handler;
    }
}

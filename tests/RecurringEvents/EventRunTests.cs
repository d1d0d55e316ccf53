namespace Tests.RecurringEventsTests;

/// <summary>How event runs begin, progress and end. The steps of the test event take 10 and 20 points, and give 5 and 7 coins.</summary>
public sealed class EventRunTests : ModelTests.ModelTestBase
{
    private const long MsPerWeek = FeatureCalendarResolver.MsPerWeek;
    private const int MsPerSecond = 1000,
        CoinsOfStep1 = 5,
        CoinsOfBothSteps = 5 + 7;

    private readonly RecurringEventConfigItem _week;

    public EventRunTests()
    {
        _week = TestEventHandler.CreateEventRunConfig();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private RecurringEventEntity SavedEvent => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    [Theory]
    [InlineData(3, 0, 0, EventState.NonEligible)]
    [InlineData(4, 0, 0, EventState.EligibleOnlyTeaser)]
    [InlineData(5, 0, 0, EventState.StartTime)]
    [InlineData(5, 0, 1, EventState.Teaser)]
    [InlineData(3, 1, 1, EventState.BeforeTeaser)]
    [InlineData(5, -8, -8, EventState.Finished)]
    public void TheStateOfAnEventDependsOnTheTimeAndThePlayerLevel(int level, int teaserInDays, int startInDays, EventState state)
    {
        User.Level = level;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        (_week.TeaserStartTime, _week.StartTime) = (Days(teaserInDays), Days(startInDays));
        _week.EndTime = _week.StartTime + MsPerWeek;
        Assert.Equal(state, StartHandler().EventState);

        long Days(int days) => now + days * FeatureCalendarResolver.MsPerDay;
    }

    [Fact]
    public void AnEventIsAnnouncedOnceToAPlayerOneLevelBelowItsMinimum()
    {
        User.Level = _week.MinimumLevel - 1;
        AssertEventIsAnnouncedOnce();
    }

    [Fact]
    public void AnEventThatStartsTomorrowIsAnnouncedOnce()
    {
        User.Level = _week.MinimumLevel;
        _week.StartTime += FeatureCalendarResolver.MsPerDay;
        AssertEventIsAnnouncedOnce();
    }

    private void AssertEventIsAnnouncedOnce()
    {
        var handler = StartHandler();
        Assert.NotNull(handler.GetDuePopupRequest());
        handler.OnPopupShown(handler.EventState);
        Assert.Null(handler.GetDuePopupRequest());
        CloseGame();
        Assert.Null(StartHandler().GetDuePopupRequest());
    }

    [Fact]
    public void TheEventBecomesAvailableWhenThePlayerReachesItsLevel()
    {
        User.Level = 3;
        var handler = StartHandler();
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
    public void SurplusPointsCountForTheNextStep()
    {
        var handler = StartEvent();
        handler.AddProgress(10 + 20 + 5);
        Assert.Equal((3, 5), handler.GetProgressAfterClaimingAll());
        Assert.True(handler.CanClaimAllRemainingSteps());

        handler.ClaimCurrentRewardImmediately();
        Assert.Equal((2, 20 + 5), (handler.Step, handler.Progress));
        Assert.Equal(CoinsOfStep1, User.Coin);

        // The last claim leaves the points as they are.
        handler.ClaimCurrentRewardImmediately();
        Assert.Equal((3, 20 + 5), (handler.Step, handler.Progress));
        Assert.Equal(CoinsOfBothSteps, User.Coin);
        Assert.Equal(EventState.Finished, handler.EventState);
    }

    /// <summary>The reminders stop with the last claim, even before the end popup was shown.</summary>
    [Fact]
    public void NotificationsRemindOfAnEventOnlyWhileThereAreRewardsToWin()
    {
        var handler = StartEvent();
        Assert.True(handler.IsNotificationAvailable());
        // Reminders come at the start, a day before the end, and four hours before the end.
        Assert.Equal(
            [0, 6 * 24, 7 * 24 - 4],
            Enumerable.Range(0, 3).Select(index => (handler.GetNotificationUnixSeconds(index) - _week.StartTime / 1000) / 3600)
        );
        handler.AddProgress(30);
        handler.ClaimCurrentRewardImmediately();
        Assert.True(handler.IsNotificationAvailable());
        handler.ClaimCurrentRewardImmediately();
        Assert.False(handler.IsNotificationAvailable());
        handler.OnEndPopupShown();
        Assert.False(handler.IsNotificationAvailable());
    }

    [Fact]
    public void AtTheEndOfAnEventItsItemsCountAsPointsAndAllCompletedStepsAreGrantedOnce()
    {
        var handler = StartEvent();
        handler.AddProgress(20);
        // Items of level 1, 3 and 3, which count 1, 7 and 7 points.
        User.AddWonItem(TestEventHandler.ItemSetId, 1, "test", featureID: TestEventHandler.EventID);
        Player.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(TestEventHandler.ItemSetId, 3), "DP"));
        Player.Positions[0].Item = ItemEntityFactory.Create(new(TestEventHandler.ItemSetId, 3), "DP");

        var reports = new RecordedEvents<ReportEvents.FeatureCurrencyReceived>();
        ClaimAndCheck(expectedCoins: CoinsOfBothSteps);
        ClaimAndCheck(expectedCoins: 0);
        Assert.Equal([1 + 7 + 7], reports.Select(gain => gain.ProgressPoints));

        void ClaimAndCheck(int expectedCoins)
        {
            Assert.Equal(expectedCoins, handler.ClaimRemainingRewards().Rewards.Sum(prize => prize.Amount));
            Assert.Equal((3, 20 + 1 + 7 + 7 - 10 - 20), (handler.Step, handler.Progress));
            Assert.Equal(CoinsOfBothSteps, User.Coin);
            Assert.Equal(
                0,
                Player.GetOwnedItemCount(1, TestEventHandler.ItemSetId) + Player.GetOwnedItemCount(3, TestEventHandler.ItemSetId)
            );
        }
    }

    /// <param name="staysOpen">True if the game is not closed between the two event runs, and so gets the new config while it is open.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheProgressOfAnEndedEventRunIsKeptUntilTheNextOneBegins(bool staysOpen)
    {
        var handler = StartEvent();
        handler.MarkStartPopupAsShown();
        handler.AddProgress(12);
        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        handler.ClaimRemainingRewards();
        handler.OnEndPopupShown();

        var next = TestEventHandler.CreateEventRunConfig(MsPerWeek);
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
            CloseGame();
            handler = StartHandler(next);
        }
        Assert.Equal(EventState.BeforeTeaser, handler.EventState);
        Assert.Equal(2, SavedEvent.Step);
        Assert.True(SavedEvent.IsFinishedCompletely);
        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(EventState.StartTime, handler.EventState);
        Assert.Equal((1, 0), (handler.Step, handler.Progress));
        Assert.Equal(CoinsOfStep1, User.Coin);
        Assert.Equal(99, handler.CurrentRewardData!.NeededPoint);
        Assert.NotNull(handler.GetDuePopupRequest());
    }

    [Fact]
    public void TheStepsOfAnAnnouncedEventCanChangeUntilItBegins()
    {
        _week.StartTime += FeatureCalendarResolver.MsPerDay;
        Assert.Equal(EventState.Teaser, StartHandler().EventState);
        CloseGame();
        _week.Rewards = [new() { Id = 1, NeededPoint = 99 }];
        var handler = StartHandler();
        Engine.ShiftClock(FeatureCalendarResolver.MsPerDay / 1000 + 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal((EventState.StartTime, 99), (handler.EventState, handler.CurrentRewardData!.NeededPoint));
    }

    /// <summary>An event may end too early because it was switched off for a while, or because the clock was wrong.</summary>
    [Fact]
    public void AnEventThatEndedTooEarlyGoesOnWithItsProgress()
    {
        var handler = StartEvent();
        handler.AddProgress(12);
        // At each end the points from items are reported, also if there are none.
        var reports = new RecordedEvents<ReportEvents.FeatureCurrencyReceived>();
        for (var times = 0; times < 2; times++)
        {
            handler.Config.EndTime = DateUtils.GetCurrentUnixMilliseconds() - 1;
            FeatureHandlers.UpdateFeatures();
            handler.ClaimRemainingRewards();
            handler.ClaimRemainingRewards();
            Assert.Equal(Enumerable.Repeat(0, times + 1), reports.Select(gain => gain.ProgressPoints));
            handler.OnEndPopupShown();
            Assert.True(SavedEvent.IsFinishedCompletely);
            CloseGame();
            handler = StartHandler();
            Assert.Equal(EventState.Active, handler.EventState);
            Assert.Equal((2, 12 - 10), (handler.Step, handler.Progress));
            Assert.Equal(CoinsOfStep1, User.Coin);
        }
    }

    /// <summary>The clock was a month ahead for a while, and showed a later event run, which the player did not join.</summary>
    [Fact]
    public void AnEventRunThatAWrongClockInterruptedGoesOn()
    {
        StartEvent().AddProgress(3);
        CloseGame();
        var laterRun = StartHandler(TestEventHandler.CreateEventRunConfig(4 * MsPerWeek));
        Engine.ShiftClock(4 * MsPerWeek / 1000 + 60);
        FeatureHandlers.UpdateFeatures();

        // The later event run stays in progress until the clock is back in the time of the interrupted one.
        List<bool> wasInProgress = [laterRun.IsInProgress];
        foreach (var weeks in (int[])[-2, -3, 1])
        {
            Engine.ShiftClock(weeks * MsPerWeek / 1000);
            wasInProgress.Add(laterRun.IsInProgress);
        }
        Assert.Equal([true, true, true, false], wasInProgress);
        Engine.ShiftClock(-60);
        CloseGame();
        var handler = StartHandler();
        Assert.Equal((EventState.Active, 3), (handler.EventState, handler.Progress));
    }

    /// <summary>Some events save more than their progress: opened hats, broken tiles or a room with furniture.</summary>
    [Fact]
    public void AllSavedDataOfAnEventBelongsToOneEventRun()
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
        var dataBefore = JsonUtils.SerializeWithRetries(features);
        SwitchEventRuns(4 * MsPerWeek);
        Assert.All(typeof(FeatureEntity).GetFields().Where(field => field.Name.EndsWith("ExtraEntity")), field =>
            Assert.Null(field.GetValue(features))
        );
        SwitchEventRuns(0);
        Assert.Equal(dataBefore, JsonUtils.SerializeWithRetries(features));

        void SwitchEventRuns(long start)
        {
            foreach (var record in features.RecurringEventEntities.ToList())
                features.SwitchEventRun(record, start);
        }
    }

    [Fact]
    public void ARaisedMinimumLevelDoesNotEndAnEventThatThePlayerHasJoined()
    {
        StartEvent();
        CloseGame();
        _week.MinimumLevel = _week.MinimumLevelForTeaserShow = 30;
        Assert.True(StartHandler().IsActive);
    }

    [Theory]
    [InlineData(MsPerSecond, true)]
    [InlineData(MsPerSecond + 1, false)]
    [InlineData(-MsPerSecond - 1, false)]
    public void AnEventRunWhoseStartMovesByMoreThanASecondIsANewOne(long shiftMs, bool isSame)
    {
        StartEvent().AddProgress(3);
        CloseGame();

        _week.StartTime += shiftMs;
        Assert.Equal(isSame ? 3 : 0, StartHandler().Progress);
    }

    [Fact]
    public void AnEventThatThePlayerDidNotJoinHasNoEndPopup()
    {
        var handler = StartHandler();
        CloseGame();
        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        handler = StartHandler();
        Assert.False(handler.IsInitialized);
        Assert.False(handler.EventRun.IsEndPopupDue);
    }

    [Fact]
    public void TasksGiveEventPointsOnlyDuringTheEvent()
    {
        // Tasks of up to 40 coins give one point, more expensive ones two.
        BoardTaskItem small = new() { TaskNo = 1, CoinReward = 40 },
            large = new() { TaskNo = 2, CoinReward = 41 };
        Player.BoardTask.ActiveTasks = [small, large];
        var handler = StartEvent();
        Assert.Equal((1, 2), (GetEventPoints(small), GetEventPoints(large)));

        var reports = new RecordedEvents<ReportEvents.RewardAdded>();
        handler.OnBoardTaskDoneClicked(large);
        Assert.Single(reports, reward => reward.Amount == 2);
        Assert.Equal(
            2,
            User.ActiveRewards.Count(reward =>
                reward is { SetID: TestEventHandler.ItemSetId, Level: 1, FeatureID: TestEventHandler.EventID }
            )
        );

        handler.Config.EndTime = DateUtils.GetCurrentUnixMilliseconds() - 1;
        FeatureHandlers.UpdateFeatures();
        Assert.Equal((0, 0), (GetEventPoints(small), GetEventPoints(large)));
        handler.OnBoardTaskDoneClicked(large);
        // The two items that were won have become points.
        Assert.Equal((0, 2), (User.ActiveRewards.Count, handler.Progress));
    }

    private static int GetEventPoints(BoardTaskItem task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature() ?? 0;

    private TestEventHandler StartHandler(RecurringEventConfigItem? week = null)
    {
        var handler = new TestEventHandler(Player, SaveSnapshot.Create(week ?? _week));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    private TestEventHandler StartEvent()
    {
        var handler = StartHandler();
        handler.StartEvent();
        return handler;
    }
}

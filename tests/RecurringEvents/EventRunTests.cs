/*
 * Tests the state, progress, rewards and saved data of event runs directly on a TestEventHandler,
 * without playing through popups. Most tests adjust _eventConfig, start a handler on a copy of it,
 * earn points and then claim or end the event. CloseGame followed by another StartEventHandler
 * stands for a restart: the handler is new, but Player keeps the saved progress. Config times are
 * in milliseconds while Engine.ShiftClock takes seconds, and after a change of clock, level or end
 * time a running handler is brought up to date with FeatureManager.UpdateFeatures.
 */
namespace Tests.RecurringEventsTests;

/// <summary>The steps of the test event take 10 and 20 points, and give 5 and 7 coins.</summary>
public sealed class EventRunTests : ModelTests.GameModelTestBase
{
    private const long MsPerWeek = FeatureCalendar.MsPerWeek;
    private const int MsPerSecond = 1000,
        CoinRewardForFirstStep = 5,
        CoinRewardForBothSteps = 5 + 7;

    private readonly RecurringEventMainConfig _eventConfig;

    /// <summary>
    /// Level 9 lies above both level limits, so tests that do not set a level get a player who may
    /// join. xUnit creates a new instance for each test, so changes to _eventConfig stay within one
    /// test.
    /// </summary>
    public EventRunTests()
    {
        _eventConfig = TestEventHandler.CreateEventRunConfig();
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    /// <summary>
    /// Assert.Single makes each read also a check that the save holds exactly one event entity, so
    /// a later run must not have added a second one.
    /// </summary>
    private RecurringEventEntity SavedEvent => Assert.Single(Player.FeatureEntity!.RecurringEventEntities);

    /// <summary>
    /// Steps count from 1 and the test event has two, so claiming the last one moves the number to
    /// 3.
    /// </summary>
    private const int StepNumberOfFinishedEvent = 3;

    private const int MinPlayerLevelForTeaser = 4,
        MinPlayerLevelForEvent = 5;

    /// <summary>
    /// The three rows sit on the limits: level 3 sees nothing, level 4 gets only the teaser, and
    /// level 5 can join.
    /// </summary>
    [Theory]
    [InlineData(MinPlayerLevelForTeaser - 1, RecurringEventState.NonEligible)]
    [InlineData(MinPlayerLevelForTeaser, RecurringEventState.EligibleOnlyTeaser)]
    [InlineData(MinPlayerLevelForEvent, RecurringEventState.StartTime)]
    public void TheStateOfARunningEventDependsOnThePlayerLevel(int playerLevel, RecurringEventState expectedState) =>
        Assert.Equal(expectedState, GetEventState(playerLevel, daysUntilTeaser: 0, daysUntilStart: 0));

    [Fact]
    public void AnEventIsInItsTeaserStateUntilItStarts() =>
        Assert.Equal(RecurringEventState.Teaser, GetEventState(MinPlayerLevelForEvent, daysUntilTeaser: 0, daysUntilStart: 1));

    /// <summary>
    /// Level 3 would be NonEligible once the teaser runs. Before that, the date decides first.
    /// </summary>
    [Fact]
    public void TheStateOfAnEventBeforeItsTeaserDoesNotDependOnThePlayerLevel() =>
        Assert.Equal(RecurringEventState.BeforeTeaser, GetEventState(MinPlayerLevelForTeaser - 1, daysUntilTeaser: 1, daysUntilStart: 1));

    /// <summary>
    /// A start eight days ago plus seven days of duration puts the end one day in the past.
    /// </summary>
    [Fact]
    public void AnEventThatTakesAWeekIsFinishedAfterEightDays() =>
        Assert.Equal(RecurringEventState.Finished, GetEventState(MinPlayerLevelForEvent, daysUntilTeaser: -8, daysUntilStart: -8));

    /// <summary>
    /// Day offsets are relative to now, and negative ones lie in the past. The config must be
    /// complete before StartEventHandler, because the handler works on a copy made at that point.
    /// </summary>
    private RecurringEventState GetEventState(int playerLevel, int daysUntilTeaser, int daysUntilStart)
    {
        User.Level = playerLevel;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        _eventConfig.TeaserStartTime = now + daysUntilTeaser * DateUtils.MsPerDay;
        _eventConfig.StartTime = now + daysUntilStart * DateUtils.MsPerDay;
        _eventConfig.EndTime = _eventConfig.StartTime + MsPerWeek;
        return StartEventHandler().EventState;
    }

    [Fact]
    public void AnEventIsAnnouncedOnceToAPlayerOneLevelBelowItsMinimum()
    {
        User.Level = _eventConfig.MinimumLevel - 1;
        AssertEventIsAnnouncedOnce();
    }

    [Fact]
    public void AnEventThatStartsTomorrowIsAnnouncedOnce()
    {
        User.Level = _eventConfig.MinimumLevel;
        // Only the start moves. The teaser time stays where it was, so the event is already in its
        // teaser state.
        _eventConfig.StartTime += DateUtils.MsPerDay;
        AssertEventIsAnnouncedOnce();
    }

    /// <summary>
    /// Checks the mark twice: first on the same handler, then on a new one after a restart. The
    /// second check fails if the mark is kept only in the handler and not in the player's save.
    /// </summary>
    private void AssertEventIsAnnouncedOnce()
    {
        var handler = StartEventHandler();
        Assert.NotNull(handler.GetDuePopupRequest());
        handler.Invitation.MarkTeaserAsShown();
        Assert.Null(handler.GetDuePopupRequest());
        CloseGame();
        Assert.Null(StartEventHandler().GetDuePopupRequest());
    }

    /// <summary>
    /// One handler lives through all three levels, 3, 4 and 5, so this covers a player who levels
    /// up during a session. UpdateFeatures follows each change of level before the result is
    /// checked.
    /// </summary>
    [Fact]
    public void TheEventBecomesAvailableWhenThePlayerReachesItsLevel()
    {
        User.Level = MinPlayerLevelForTeaser - 1;
        var handler = StartEventHandler();
        FeatureManager.UpdateFeatures();
        Assert.False(handler.IsAvailable);

        User.Level = MinPlayerLevelForTeaser;
        FeatureManager.UpdateFeatures();
        Assert.Equal(RecurringEventState.EligibleOnlyTeaser, handler.EventState);
        User.Level = MinPlayerLevelForEvent;
        FeatureManager.UpdateFeatures();
        Assert.Equal(RecurringEventState.StartTime, handler.EventState);
    }

    /// <summary>
    /// Together these make 35 points: 10 and 20 complete both steps, and 5 are left over.
    /// </summary>
    private const int PointsForFirstStep = 10,
        PointsForSecondStep = 20,
        PointsBeyondLastStep = 5;

    [Fact]
    public void PointsThatAStepDoesNotNeedCountForTheNextStep()
    {
        var handler = StartEventAndEarnPointsForBothSteps();
        handler.ClaimCurrentStep();
        Assert.Equal(2, handler.Progress.CurrentStepNumber);
        // Of the 35 points the claim uses up 10, so 25 remain: the 20 that step 2 needs and 5
        // more.
        Assert.Equal(PointsForSecondStep + PointsBeyondLastStep, handler.Progress.PointsInCurrentStep);
        Assert.Equal(CoinRewardForFirstStep, User.Coin);
    }

    /// <summary>
    /// The first claim takes 10 of the 35 points. The second moves the step number to 3 but
    /// subtracts nothing, so 25 points remain instead of 5.
    /// </summary>
    [Fact]
    public void ClaimingTheLastStepFinishesTheEventAndKeepsItsPoints()
    {
        var handler = StartEventAndEarnPointsForBothSteps();
        handler.ClaimCurrentStep();
        handler.ClaimCurrentStep();
        Assert.Equal(StepNumberOfFinishedEvent, handler.Progress.CurrentStepNumber);
        // The points of the last step keep its progress bar full.
        Assert.Equal(PointsForSecondStep + PointsBeyondLastStep, handler.Progress.PointsInCurrentStep);
        Assert.Equal(CoinRewardForBothSteps, User.Coin);
        Assert.Equal(RecurringEventState.Finished, handler.EventState);
    }

    /// <summary>Reports and animations need the progress after a claim in advance.</summary>
    [Fact]
    public void TheProgressAfterAClaimOfAllCompletedStepsCanBeCalculatedBeforeTheClaim()
    {
        var handler = StartEventAndEarnPointsForBothSteps();
        Assert.True(handler.Progress.AreAllRemainingStepsClaimable);
        // Calculated as 35 - 10 - 20 = 5 points at step 3, while the handler itself is still at
        // step 1 with nothing claimed.
        var (step, points) = handler.Progress.GetProgressAfterClaims();
        Assert.Equal(StepNumberOfFinishedEvent, step);
        // Unlike the saved progress, this result does not include the points of the last step.
        Assert.Equal(PointsBeyondLastStep, points);
    }

    /// <summary>
    /// Listing IReward here lets the class supply GetAllRewards itself, so a call through the
    /// interface throws at once and not only when the result is enumerated.
    /// </summary>
    private sealed class FailingReward : CollectableReward, IReward
    {
        IEnumerable<RewardEntry> IReward.GetAllRewards() => throw new InvalidOperationException(nameof(FailingReward));
    }

    [Fact]
    public void AnEventWithARewardThatCannotBeGrantedEndsAndGrantsTheOthers()
    {
        var handler = StartEventAndEarnPointsForBothSteps();
        // The reward is replaced in the handler's own config, since a change to _eventConfig would
        // no longer reach the running handler.
        handler.Config.Rewards[0].Collectables = [new FailingReward()];
        handler.ClaimRemainingRewards();
        // The first step's 5 coins are lost and the second step's 7 are paid. The step number
        // still reaches 3, so one failing reward does not hold up the event.
        Assert.Equal(CoinRewardForBothSteps - CoinRewardForFirstStep, User.Coin);
        Assert.Equal(StepNumberOfFinishedEvent, handler.Progress.CurrentStepNumber);
    }

    /// <summary>
    /// Leaves both steps completed but unclaimed, so the caller decides how they are claimed.
    /// </summary>
    private TestEventHandler StartEventAndEarnPointsForBothSteps()
    {
        var handler = CreateAndStartEvent();
        handler.AddEventPoints(PointsForFirstStep + PointsForSecondStep + PointsBeyondLastStep);
        return handler;
    }

    [Fact]
    public void AnEventHasNotificationsAtItsStartAndADayAndFourHoursBeforeItsEnd()
    {
        const int HoursOfEvent = 7 * 24;
        var handler = CreateAndStartEvent();
        var hoursAfterStart = handler
            .GetNotifications()
            .Select(notification => (notification.TimeMs - _eventConfig.StartTime) / DateUtils.MsPerHour);
        // A week has 168 hours, so the notifications are expected 0, 144 and 164 hours after the
        // start.
        Assert.Equal([0, HoursOfEvent - 24, HoursOfEvent - 4], hoursAfterStart);
    }

    /// <summary>
    /// The 30 points complete both steps exactly. After the first claim a reward is still open and
    /// notifications remain; the second claim alone silences them, and showing the end popup must
    /// not bring them back.
    /// </summary>
    [Fact]
    public void NotificationsOfAnEventStopWhenThePlayerHasClaimedTheLastStep()
    {
        var handler = CreateAndStartEvent();
        Assert.NotEmpty(handler.GetNotifications());
        handler.AddEventPoints(PointsForFirstStep + PointsForSecondStep);
        handler.ClaimCurrentStep();
        Assert.NotEmpty(handler.GetNotifications());
        handler.ClaimCurrentStep();
        Assert.Empty(handler.GetNotifications());
        handler.OnEndPopupShown();
        Assert.Empty(handler.GetNotifications());
    }

    /// <summary>
    /// The 20 earned points complete only step 1 and leave 10 of the 20 for step 2. The items add 1
    /// + 7 + 7 = 15, which makes 35 in total, enough for both steps with 5 left over.
    /// </summary>
    [Fact]
    public void AtTheEndOfAnEventRemainingItemsBecomePointsThatHelpToCompleteSteps()
    {
        var handler = CreateAndStartEvent();
        const int EarnedPoints = 20,
            PointsOfItemOfLevel1 = 1,
            PointsOfItemOfLevel3 = 7,
            PointsOfItems = PointsOfItemOfLevel1 + 2 * PointsOfItemOfLevel3;
        handler.AddEventPoints(EarnedPoints);
        PutItemsInRewardsAndInventoryAndOnBoard();

        // Recording begins after AddEventPoints, so the 20 earned points are not in the list and
        // only the points from items are expected.
        var reports = new RecordedBusEvents<AnalyticsEvents.RecurringEventPointsReceived>();
        Assert.Equal(CoinRewardForBothSteps, ClaimRemainingCoins());
        AssertItemsWereUsedAndBothStepsGranted();
        // A second claim must find nothing: no coins, no further points from items and no second
        // report.
        Assert.Equal(0, ClaimRemainingCoins());
        AssertItemsWereUsedAndBothStepsGranted();
        Assert.Equal([PointsOfItems], reports.Select(gain => gain.Points));

        // Uses three different places where a player can own event items, so the conversion has to
        // search all three.
        void PutItemsInRewardsAndInventoryAndOnBoard()
        {
            User.AddWonItem(TestEventHandler.EventCurrencyItemSetId, 1, "test", featureID: TestEventHandler.EventID);
            Player.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new(TestEventHandler.EventCurrencyItemSetId, 3), "DP"));
            Player.Positions[0].Item = ItemEntityFactory.Create(new(TestEventHandler.EventCurrencyItemSetId, 3), "DP");
        }

        // Adding up the amounts of all returned rewards gives coins only because the steps of the
        // test event grant nothing else.
        int ClaimRemainingCoins() => handler.ClaimRemainingRewards().Rewards.Sum(reward => reward.Amount);

        void AssertItemsWereUsedAndBothStepsGranted()
        {
            Assert.Equal(StepNumberOfFinishedEvent, handler.Progress.CurrentStepNumber);
            Assert.Equal(EarnedPoints + PointsOfItems - PointsForFirstStep - PointsForSecondStep, handler.Progress.PointsInCurrentStep);
            Assert.Equal(CoinRewardForBothSteps, User.Coin);
            Assert.Equal(0, Player.GetOwnedItemCount(1, TestEventHandler.EventCurrencyItemSetId));
            Assert.Equal(0, Player.GetOwnedItemCount(3, TestEventHandler.EventCurrencyItemSetId));
        }
    }

    [Fact]
    public void TheProgressOfAnEndedEventRunIsKeptUntilTheNextOneBegins()
    {
        PlayFirstEventRun();
        CloseGame();
        var handler = StartEventHandler(CreateNextEventRunConfig());
        AssertProgressIsKeptUntilNextEventRunBegins(handler);
    }

    /// <summary>
    /// Here the same handler goes on and its config object is changed in place, whereas the test
    /// above starts a new handler with the next run's config.
    /// </summary>
    [Fact]
    public void AnEndedEventRunKeepsItsProgressWhenTheConfigOfTheNextRunArrivesWithoutARestart()
    {
        var handler = PlayFirstEventRun();
        ReplaceConfigByThatOfNextEventRun();
        // Makes the handler read its config again.
        handler.OnCalendarWeekPartEnded();
        AssertProgressIsKeptUntilNextEventRunBegins(handler);

        void ReplaceConfigByThatOfNextEventRun()
        {
            var (config, next) = (handler.Config, CreateNextEventRunConfig());
            config.TeaserStartTime = next.TeaserStartTime;
            config.StartTime = next.StartTime;
            config.EndTime = next.EndTime;
            config.Rewards = next.Rewards;
        }
    }

    /// <summary>A task that gives more coins than this gives two event points.</summary>
    private const int MaxCoinRewardForOneEventPoint = 40,
        EventPointsOfExpensiveTask = 2;

    /// <summary>
    /// Differs from the 10 points of the first run, so a test can tell which run's steps are in
    /// force.
    /// </summary>
    private const int PointsForFirstStepOfNextEventRun = 99;

    /// <summary>
    /// Of the 12 points, 10 complete step 1 and 2 go to step 2. The clock then passes the end of
    /// the week, the claim pays the 5 coins, and showing the end popup completes the run. The save
    /// is left at step 2.
    /// </summary>
    private TestEventHandler PlayFirstEventRun()
    {
        var handler = StartEventHandler();
        handler.Invitation.Accept();
        handler.AddEventPoints(12);
        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        handler.ClaimRemainingRewards();
        handler.OnEndPopupShown();
        return handler;
    }

    /// <summary>
    /// The start counts from the moment of the call, so call this after the first run has ended to
    /// get a run that begins a week later.
    /// </summary>
    private static RecurringEventMainConfig CreateNextEventRunConfig()
    {
        var next = TestEventHandler.CreateEventRunConfig(msUntilStart: MsPerWeek);
        next.Rewards = [new() { Id = 1, NeededPoint = PointsForFirstStepOfNextEventRun }];
        return next;
    }

    /// <summary>
    /// Expects a handler that already knows the next run's config, with the clock still before its
    /// teaser. Until then the save must show step 2 of the old run.
    /// </summary>
    private void AssertProgressIsKeptUntilNextEventRunBegins(TestEventHandler handler)
    {
        Assert.Equal(RecurringEventState.BeforeTeaser, handler.EventState);
        Assert.Equal(2, SavedEvent.Step);
        Assert.True(SavedEvent.IsFinishedCompletely);

        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        FeatureManager.UpdateFeatures();
        Assert.Equal(RecurringEventState.StartTime, handler.EventState);
        // With the new run, progress restarts at step 1 with 0 points, but the 5 coins from the
        // first run are neither lost nor paid again.
        Assert.Equal(1, handler.Progress.CurrentStepNumber);
        Assert.Equal(0, handler.Progress.PointsInCurrentStep);
        Assert.Equal(CoinRewardForFirstStep, User.Coin);
        Assert.Equal(PointsForFirstStepOfNextEventRun, handler.Progress.CurrentStep!.NeededPoint);
        // The player has to be invited again, although the invitation to the first run was
        // accepted.
        Assert.NotNull(handler.GetDuePopupRequest());
    }

    /// <summary>
    /// The first handler sees the event only as a teaser. The changed steps reach the second
    /// handler after the restart, and they must win over anything saved during the teaser.
    /// </summary>
    [Fact]
    public void TheStepsOfAnAnnouncedEventCanChangeUntilItBegins()
    {
        _eventConfig.StartTime += DateUtils.MsPerDay;
        Assert.Equal(RecurringEventState.Teaser, StartEventHandler().EventState);
        CloseGame();
        const int ChangedPoints = 99;
        _eventConfig.Rewards = [new() { Id = 1, NeededPoint = ChangedPoints }];
        var handler = StartEventHandler();
        Engine.ShiftClock(DateUtils.MsPerDay / 1000 + 1);
        FeatureManager.UpdateFeatures();
        Assert.Equal(RecurringEventState.StartTime, handler.EventState);
        Assert.Equal(ChangedPoints, handler.Progress.CurrentStep!.NeededPoint);
    }

    /// <summary>An event may end too early because it was switched off or the clock was wrong.</summary>
    [Fact]
    public void AnEventThatEndedTooEarlyContinuesWithItsProgress()
    {
        var handler = CreateAndStartEvent();
        // 12 points complete step 1 and leave 2 for step 2. The claim at the early end pays 5
        // coins, and these numbers must be the same after the second early end, so step 1 is not
        // paid twice.
        const int EarnedPoints = PointsForFirstStep + 2;
        handler.AddEventPoints(EarnedPoints);
        handler = EndEventTooEarlyAndRestart(handler);
        AssertEventGoesOn();
        handler = EndEventTooEarlyAndRestart(handler);
        AssertEventGoesOn();

        void AssertEventGoesOn()
        {
            Assert.Equal(RecurringEventState.Active, handler.EventState);
            Assert.Equal(2, handler.Progress.CurrentStepNumber);
            Assert.Equal(EarnedPoints - PointsForFirstStep, handler.Progress.PointsInCurrentStep);
            Assert.Equal(CoinRewardForFirstStep, User.Coin);
        }
    }

    [Fact]
    public void AnEndWithoutRemainingItemsIsReportedOnceWithZeroPoints()
    {
        const int PointsWithoutRemainingItems = 0;
        var handler = CreateAndStartEvent();
        // The reports at the end contain only points from remaining items.
        handler.AddEventPoints(PointsForFirstStep + 2);
        // An event that ended too early continues, so it can end twice.
        for (var end = 1; end <= 2; end++)
        {
            // A new recorder for each round starts after the points were earned, so it sees only
            // the reports of that one end.
            var reports = new RecordedBusEvents<AnalyticsEvents.RecurringEventPointsReceived>();
            handler = EndEventTooEarlyAndRestart(handler);
            Assert.Equal([PointsWithoutRemainingItems], reports.Select(gain => gain.Points));
        }
    }

    /// <summary>
    /// Ends the event by moving the end in the handler's own config to a millisecond ago.
    /// _eventConfig keeps the real end, so the handler returned after the restart finds the event
    /// still running. The claim is repeated on purpose: callers check that the second one pays and
    /// reports nothing.
    /// </summary>
    private TestEventHandler EndEventTooEarlyAndRestart(TestEventHandler handler)
    {
        handler.Config.EndTime = DateUtils.GetCurrentUnixMilliseconds() - 1;
        FeatureManager.UpdateFeatures();
        handler.ClaimRemainingRewards();
        handler.ClaimRemainingRewards();
        handler.OnEndPopupShown();
        Assert.True(SavedEvent.IsFinishedCompletely);
        CloseGame();
        return StartEventHandler();
    }

    /// <summary>The clock was a month ahead for a while, so the calendar showed a later event run.</summary>
    [Fact]
    public void AnEventRunInterruptedByAWrongClockContinues()
    {
        const int EarnedPoints = 3;
        CreateAndStartEvent().AddEventPoints(EarnedPoints);
        CloseGame();
        StartLaterEventRun();
        ShiftClockByWeeks(-WeekOfLaterRun);
        CloseGame();
        var interruptedRun = StartEventHandler();
        Assert.Equal(RecurringEventState.Active, interruptedRun.EventState);
        Assert.Equal(EarnedPoints, interruptedRun.Progress.PointsInCurrentStep);
    }

    /// <summary>While an event run is in progress, the calendar does not replace it.</summary>
    [Fact]
    public void ALaterEventRunContinuesUntilTheClockIsSetBackToTheWeekOfAnEarlierRun()
    {
        CreateAndStartEvent();
        CloseGame();
        var laterRun = StartLaterEventRun();
        Assert.True(laterRun.IsInProgress);

        // Weeks are counted from the first run. The clock goes from week 4 to 2, then to -1, then
        // to 0, by shifts of -2, -3 and +1. Only week 0 belongs to the interrupted run, so only
        // there does the later run give way.
        const int WeekBetweenBothRuns = 2,
            WeekBeforeInterruptedRun = -1,
            WeekOfInterruptedRun = 0;
        ShiftClockByWeeks(WeekBetweenBothRuns - WeekOfLaterRun);
        Assert.True(laterRun.IsInProgress);
        ShiftClockByWeeks(WeekBeforeInterruptedRun - WeekBetweenBothRuns);
        Assert.True(laterRun.IsInProgress);
        ShiftClockByWeeks(WeekOfInterruptedRun - WeekBeforeInterruptedRun);
        Assert.False(laterRun.IsInProgress);
    }

    private const int WeekOfLaterRun = 4;

    /// <summary>
    /// The handler starts while its run is still four weeks away. The clock then moves to that week
    /// and a minute further, well inside the run, and UpdateFeatures lets the run begin. Callers
    /// must close the previous game first.
    /// </summary>
    private TestEventHandler StartLaterEventRun()
    {
        var laterRun = StartEventHandler(TestEventHandler.CreateEventRunConfig(msUntilStart: WeekOfLaterRun * MsPerWeek));
        ShiftClockByWeeks(WeekOfLaterRun);
        const int SecondsInWhichLaterRunBegins = 60;
        Engine.ShiftClock(SecondsInWhichLaterRunBegins);
        FeatureManager.UpdateFeatures();
        return laterRun;
    }

    /// <summary>
    /// The product is a long because MsPerWeek is one, and it is divided by 1000 since the clock
    /// takes seconds. Negative weeks set the clock back.
    /// </summary>
    private void ShiftClockByWeeks(int weeks) => Engine.ShiftClock(weeks * MsPerWeek / 1000);

    /// <summary>Extra data are, for example, opened hats or broken tiles.</summary>
    [Fact]
    public void ExtraDataOfAnEventRunIsRemovedDuringAnotherRunAndRestoredAfterwards()
    {
        const long StartOfSavedRun = 0,
            StartOfOtherRun = 4 * MsPerWeek;
        var features = CreateSaveWithExtraDataOfAllEvents();
        // The fields are found by the end of their names, so a new public field of this kind is
        // included automatically. It then fails the not-null check until
        // CreateSaveWithExtraDataOfAllEvents fills it.
        var extraDataFields = typeof(FeatureEntity).GetFields().Where(field => field.Name.EndsWith("ExtraEntity")).ToList();
        Assert.All(extraDataFields, field => Assert.NotNull(field.GetValue(features)));
        // Comparing the serialized save before and after covers the content of the extra data as
        // well as the list of events.
        var dataBefore = JsonUtils.SerializeWithRetries(features);
        SwitchAllEventsToRunStartingAt(StartOfOtherRun);
        Assert.All(extraDataFields, field => Assert.Null(field.GetValue(features)));
        SwitchAllEventsToRunStartingAt(StartOfSavedRun);
        Assert.Equal(dataBefore, JsonUtils.SerializeWithRetries(features));

        void SwitchAllEventsToRunStartingAt(long start)
        {
            // ToList loops over a snapshot, so a switch may change the list of entities without
            // breaking the loop.
            foreach (var savedEvent in features.RecurringEventEntities.ToList())
                features.SwitchToEventRunStartingAt(savedEvent, start);
        }

        static FeatureEntity CreateSaveWithExtraDataOfAllEvents() =>
            new()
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
    }

    [Fact]
    public void ARaisedMinimumLevelDoesNotEndAnEventThatThePlayerHasJoined()
    {
        CreateAndStartEvent();
        CloseGame();
        const int LevelThatPlayerHasNotReached = 30;
        // Both limits rise far above the player's level 9. The change is made between the two
        // handlers, because only a new handler picks it up.
        _eventConfig.MinimumLevel = _eventConfig.MinimumLevelForTeaserShow = LevelThatPlayerHasNotReached;
        Assert.True(StartEventHandler().IsActive);
    }

    [Fact]
    public void AnEventRunContinuesIfItsStartChangesByOneSecond() =>
        Assert.Equal(PointsBeforeEventStartWasMoved, MoveEventStartAndGetKeptPoints(MsPerSecond));

    /// <summary>
    /// 1001 ms in either direction counts as another run and drops the 3 points, while exactly 1000
    /// ms still keeps them.
    /// </summary>
    [Theory]
    [InlineData(MsPerSecond + 1)]
    [InlineData(-MsPerSecond - 1)]
    public void ANewEventRunBeginsIfTheStartChangesByMoreThanASecond(long changeMs) =>
        Assert.Equal(0, MoveEventStartAndGetKeptPoints(changeMs));

    private const int PointsBeforeEventStartWasMoved = 3;

    /// <summary>
    /// Earns 3 points, then moves the start between two game sessions. The result is 3 if the saved
    /// run was recognised and 0 if a new one began.
    /// </summary>
    private int MoveEventStartAndGetKeptPoints(long startChangeMs)
    {
        CreateAndStartEvent().AddEventPoints(PointsBeforeEventStartWasMoved);
        CloseGame();

        _eventConfig.StartTime += startChangeMs;
        return StartEventHandler().Progress.PointsInCurrentStep;
    }

    /// <summary>
    /// The handler is started but the invitation is not accepted. After the week has passed, a
    /// restarted game must treat the event as gone and say no goodbye.
    /// </summary>
    [Fact]
    public void AnEventThatThePlayerDidNotJoinHasNoEndPopup()
    {
        StartEventHandler();
        CloseGame();
        Engine.ShiftClock(MsPerWeek / 1000 + 1);
        var handler = StartEventHandler();
        Assert.False(handler.IsAvailable);
        Assert.False(handler.EventRun.IsEndPopupDue);
    }

    [Fact]
    public void TasksThatPayMoreThanFortyCoinsGiveTwoEventPointsAndOthersGiveOne()
    {
        var (_, cheapTask, expensiveTask) = StartEventWithCheapAndExpensiveTask();
        Assert.Equal(1, GetEventPoints(cheapTask));
        Assert.Equal(2, GetEventPoints(expensiveTask));
    }

    [Fact]
    public void ACompletedTaskGivesAndReportsOneEventItemPerEventPoint()
    {
        // With 41 coins the task lies just above the limit and is worth two points.
        CustomerTask expensiveTask = new() { TaskNo = 1, CoinReward = MaxCoinRewardForOneEventPoint + 1 };
        Player.BoardTask.ActiveTasks = [expensiveTask];
        var handler = CreateAndStartEvent();
        var reports = new RecordedBusEvents<AnalyticsEvents.RewardAddedToRewardsArea>();
        ((IPlayerActionHandler)handler).OnTaskCompleted(new(expensiveTask, IsOnEventBoard: false));
        // One report carries the amount 2, whereas the rewards area receives two separate items of
        // level 1.
        Assert.Single(reports, reward => reward.Amount == EventPointsOfExpensiveTask);
        var eventItems = User.ActiveRewards.Where(reward =>
            reward is { SetID: TestEventHandler.EventCurrencyItemSetId, Level: 1, FeatureID: TestEventHandler.EventID }
        );
        Assert.Equal(EventPointsOfExpensiveTask, eventItems.Count());
    }

    /// <summary>
    /// The active rewards are already empty when the task is completed again, because the end
    /// turned the earlier items into points. Any item found afterwards would come from this
    /// completion.
    /// </summary>
    [Fact]
    public void AfterTheEndOfAnEventTasksGiveNoEventPoints()
    {
        var (handler, cheapTask, expensiveTask) = CompleteExpensiveTaskAndEndEvent();
        Assert.Equal(0, GetEventPoints(cheapTask));
        Assert.Equal(0, GetEventPoints(expensiveTask));
        ((IPlayerActionHandler)handler).OnTaskCompleted(new(expensiveTask, IsOnEventBoard: false));
        Assert.Empty(User.ActiveRewards);
    }

    [Fact]
    public void AtTheEndOfAnEventItemsFromTasksBecomePoints()
    {
        var (handler, _, _) = CompleteExpensiveTaskAndEndEvent();
        Assert.Empty(User.ActiveRewards);
        // The two items give 2 points, too few for the 10 of step 1, so they remain visible as
        // progress.
        Assert.Equal(EventPointsOfExpensiveTask, handler.Progress.PointsInCurrentStep);
    }

    /// <summary>
    /// The order matters: the task must be completed while the event runs so that it leaves two
    /// items, and only then does the end time move into the past.
    /// </summary>
    private (TestEventHandler Handler, CustomerTask CheapTask, CustomerTask ExpensiveTask) CompleteExpensiveTaskAndEndEvent()
    {
        var (handler, cheapTask, expensiveTask) = StartEventWithCheapAndExpensiveTask();
        ((IPlayerActionHandler)handler).OnTaskCompleted(new(expensiveTask, IsOnEventBoard: false));

        handler.Config.EndTime = DateUtils.GetCurrentUnixMilliseconds() - 1;
        FeatureManager.UpdateFeatures();
        // The event grants its remaining rewards when its end popup is due.
        PopupManager.TryOpenDuePopup();
        return (handler, cheapTask, expensiveTask);
    }

    private (TestEventHandler Handler, CustomerTask CheapTask, CustomerTask ExpensiveTask) StartEventWithCheapAndExpensiveTask()
    {
        CustomerTask cheapTask = new() { TaskNo = 1, CoinReward = MaxCoinRewardForOneEventPoint },
            expensiveTask = new() { TaskNo = 2, CoinReward = MaxCoinRewardForOneEventPoint + 1 };
        // The tasks must be active before the event starts, so that the handler finds them on the
        // board.
        Player.BoardTask.ActiveTasks = [cheapTask, expensiveTask];
        return (CreateAndStartEvent(), cheapTask, expensiveTask);
    }

    /// <summary>
    /// A task without feature info counts as giving 0 points.
    /// </summary>
    private static int GetEventPoints(CustomerTask task) => task.FeatureExtraTaskInfo?.GetPointsOfFirstFeatureWithPoints() ?? 0;

    /// <summary>
    /// The handler gets a copy, so changing handler.Config leaves _eventConfig intact for the next
    /// restart, and changing _eventConfig affects only handlers started later. Without an argument
    /// the shared config is used.
    /// </summary>
    private TestEventHandler StartEventHandler(RecurringEventMainConfig? eventConfig = null)
    {
        var handler = new TestEventHandler(Player, InMemorySaveCopier.CreateCopy(eventConfig ?? _eventConfig));
        FeatureManager.StartHandler(handler);
        return handler;
    }

    /// <summary>
    /// Joins the event directly, without going through the invitation, so the handler is ready to
    /// receive points.
    /// </summary>
    private TestEventHandler CreateAndStartEvent()
    {
        var handler = StartEventHandler();
        handler.StartEvent();
        return handler;
    }
}

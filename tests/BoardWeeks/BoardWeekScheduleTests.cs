/*
 * Checks which weekly event runs at a given time, when it can be played, which notifications and
 * end popup it brings, and what happens to its progress and rewards. Most tests build events
 * relative to the current clock with CreateEvent, pass them to StartBoardWeekHandler, move the
 * clock and then read the handler or the player's save. xUnit creates a new instance for each
 * test, so every test has its own running game, which Dispose ends.
 */
using Tests.ModelTests;
using static Tests.ItemCodes;

namespace Tests.BoardWeeksTests;

public sealed class BoardWeekScheduleTests : IDisposable
{
    private const long MsPerHour = 3_600_000;

    private const int IdOfBoardWeekWithoutContent = 5;

    /// <summary>
    /// Field initializers run in the order in which they are written, so the game is running before
    /// the first handler is created.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();
    /// <summary>
    /// Replaced on each call of StartBoardWeekHandler. This first handler has not been given any
    /// events.
    /// </summary>
    private BoardWeekHandler _boardWeekHandler = new();

    private PlayerSave Player => _game.GameRoot.PlayerSave;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheEventThatStartedFirstRunsIfSeveralEventsArePossible()
    {
        var ended = CreateEvent(boardWeekId: 1, startsInHours: -10, durationHours: 5);
        var startedLater = CreateEvent(boardWeekId: 2, startsInHours: -1, durationHours: 9);
        var startedFirst = CreateEvent(boardWeekId: 3, startsInHours: -2, durationHours: 9);
        // It began even earlier than startedFirst, so it would win if the level were ignored.
        var forHigherLevel = CreateEvent(boardWeekId: 4, startsInHours: -3, durationHours: 9, unlockLevel: 2);
        var future = CreateEvent(boardWeekId: 5, startsInHours: 4, durationHours: 9);
        StartBoardWeekHandler(ended, startedLater, startedFirst, forHigherLevel, future);
        // Of the two events that are possible, the one that began two hours ago wins over the one
        // that began an hour ago, although it comes later in the list.
        Assert.Equal(startedFirst.Index, _boardWeekHandler.ShownOrRunningWeekConfig?.Index);
    }

    [Fact]
    public void AnEventThatEndedBeforeThePlayerSawItIsNotSaved()
    {
        var ended = CreateEvent(boardWeekId: 1, startsInHours: -10, durationHours: 5);
        var running = CreateEvent(boardWeekId: 2, startsInHours: -1, durationHours: 9);
        StartBoardWeekHandler(ended, running);
        // The event was over five hours before the handler started, so the save must hold no entry
        // for it.
        Assert.Null(Player.FindBoardWeekEntity(ended.Index));
    }

    [Fact]
    public void NoEventRunsBeforeTheFirstOneStarts()
    {
        // CreateEvent lets the teaser begin together with the event, so nothing is to be shown
        // during the four hours before.
        StartBoardWeekHandler(CreateEvent(boardWeekId: 5, startsInHours: 4, durationHours: 9));
        Assert.Null(_boardWeekHandler.ShownOrRunningWeekConfig);
    }

    [Fact]
    public void AnotherEventRunsWhileAnEventIsClosedForADay()
    {
        // With 40 hours each, both events are still running after the shift of a day. This one
        // then has 14 hours left and, having started first, takes its place back.
        var closedEvent = CreateEvent(boardWeekId: 1, startsInHours: -2, durationHours: 40);
        var otherEvent = CreateEvent(boardWeekId: 2, startsInHours: -1, durationHours: 40);
        StartBoardWeekHandler(closedEvent, otherEvent);
        BoardWeekHandler.CloseEventForOneDay(closedEvent.Index);
        Assert.Equal(otherEvent.Index, _boardWeekHandler.ShownOrRunningWeekConfig?.Index);
        _game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        Assert.Equal(closedEvent.Index, _boardWeekHandler.ShownOrRunningWeekConfig?.Index);
    }

    [Fact]
    public void AnEventIsPlayableOnlyUntilItsEnd()
    {
        var runningEvent = CreateEventWithStartedTeaser(startsInHours: -1, durationHours: 9, unlockLevel: 1);
        StartBoardWeekHandler(runningEvent);
        Assert.True(_boardWeekHandler.IsEventPlayable());
        ShiftClockToEndOf(runningEvent);
        Assert.False(_boardWeekHandler.IsEventPlayable());
    }

    [Fact]
    public void AnEventIsPlayableNeitherDuringItsTeaserNorAfterItsEnd()
    {
        // The teaser began an hour ago and the event begins in an hour, so the event is announced
        // at this moment but has not started.
        var announcedEvent = CreateEventWithStartedTeaser(startsInHours: 1, durationHours: 9, unlockLevel: 1);
        StartBoardWeekHandler(announcedEvent);
        Assert.False(_boardWeekHandler.IsEventPlayable());
        ShiftClockToEndOf(announcedEvent);
        Assert.False(_boardWeekHandler.IsEventPlayable());
    }

    [Fact]
    public void AnEventIsNeverPlayableForAPlayerBelowItsUnlockLevel()
    {
        // Only the level for playing is raised. The teaser level stays at 1, so the event may be
        // shown while it can't be played.
        var runningEvent = CreateEventWithStartedTeaser(startsInHours: -1, durationHours: 9, unlockLevel: 2);
        StartBoardWeekHandler(runningEvent);
        Assert.False(_boardWeekHandler.IsEventPlayable());
        ShiftClockToEndOf(runningEvent);
        Assert.False(_boardWeekHandler.IsEventPlayable());
    }

    /// <summary>
    /// Separates the teaser from the event, which CreateEvent starts at the same moment. The unlock
    /// level goes to EventLevel here, whereas the parameter of the same name in CreateEvent sets
    /// TeaserShowLevel.
    /// </summary>
    private static BoardWeekConfig CreateEventWithStartedTeaser(int startsInHours, int durationHours, int unlockLevel)
    {
        var week = CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours, durationHours);
        (week.EventLevel, week.TeaserStartUnix) = (unlockLevel, DateUtils.GetCurrentUnixMilliseconds() - MsPerHour);
        return week;
    }

    /// <summary>
    /// The extra second makes up for the part lost in the whole-number division and leads past the
    /// end: 8,999,500 ms left give 8,999 + 1 = 9,000 seconds.
    /// </summary>
    private void ShiftClockToEndOf(BoardWeekConfig week) =>
        _game.ShiftClock((week.GetEventEndUnixMs() - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + 1);

    [Fact]
    public void TheChestOfALevelShowsTheHighestPossibleGemAmount()
    {
        const int HighestGemCount = 9;
        var week = CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours: -1, durationHours: 9);
        week.Levels.LevelItems =
        [
            new()
            {
                LevelUpReward = new() { MinGemCount = 2, MaxGemCount = HighestGemCount },
            },
        ];
        StartBoardWeekHandler(week);
        var chest = _boardWeekHandler.ShownOrRunningWeekConfig!.Levels.LevelItems[^1].LevelUpReward;
        // The range from 2 to 9 gems must appear as one reward with the text "9", not as two
        // rewards or as a range.
        var gems = Assert.Single(chest.GetValidRewards());
        Assert.Equal($"{HighestGemCount}", gems.AmountText);
    }

    /// <summary>The notification texts are part of the event's content.</summary>
    [Theory]
    [InlineData(BoardWeekTestGame.DefaultBoardWeekId, true)]
    [InlineData(IdOfBoardWeekWithoutContent, false)]
    public void OnlyAnEventWithContentSendsNotifications(int eventIndex, bool isNotificationAvailable)
    {
        // Both cases use the same times and differ only in the id, so the times can't be the
        // reason for a different result.
        StartBoardWeekHandler(CreateEvent(eventIndex, startsInHours: -1, durationHours: 7 * 24));
        Assert.Equal(isNotificationAvailable, _boardWeekHandler.GetNotifications().Any());
    }

    [Fact]
    public void NotificationsAfterTheFirstComeOnTheSecondDayOnTheLastDayAndInTheLastHours()
    {
        const int EventHours = 7 * 24;
        var week = CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours: -1, EventHours);
        StartBoardWeekHandler(week);
        // Turns each time into hours before the end of the event. Earlier notifications have
        // larger numbers, so a descending list means that they are in order of time.
        var hoursBeforeEnd = _boardWeekHandler
            .GetNotifications()
            .Select(notification => (week.GetEventEndUnixMs() - notification.TimeMs) / DateUtils.MsPerHour)
            .ToList();
        Assert.Equal(hoursBeforeEnd.OrderDescending(), hoursBeforeEnd);
        const int FirstHourOfSecondDay = 24,
            LastHourOfSecondDay = 47;
        // Converts back to hours since the start: a notification 130 hours before the end of the
        // 168 comes after 38 hours, which is on the second day.
        var secondNotificationHoursAfterStart = EventHours - hoursBeforeEnd[1];
        Assert.InRange(secondNotificationHoursAfterStart, FirstHourOfSecondDay, LastHourOfSecondDay);
        var (thirdNotificationHoursBeforeEnd, lastNotificationHoursBeforeEnd) = (hoursBeforeEnd[2], hoursBeforeEnd[3]);
        // Less than a day is left, but still more than the last twelve hours.
        Assert.InRange(thirdNotificationHoursBeforeEnd, 13, 23);
        // At least an hour is left to play.
        Assert.InRange(lastNotificationHoursBeforeEnd, 1, 3);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheEndPopupIsDueOnlyIfThePlayerHasSeenTheEvent(bool isSeen)
    {
        StartEventThatEndsInAnHourAndNextEvent(isSeen);
        // The event still has an hour to run, so the popup is not due even if the player has seen
        // the event.
        Assert.False(_boardWeekHandler.EventRun.IsEndPopupDue);
        _game.ShiftClock(2 * 3600);
        Assert.Equal(isSeen, _boardWeekHandler.EventRun.IsEndPopupDue);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheNextEventRunsWhetherOrNotTheEndPopupOfThePreviousEventIsStillDue(bool isEndPopupDue)
    {
        var nextEvent = StartEventThatEndsInAnHourAndNextEvent(isSeen: isEndPopupDue);
        // The first event has then been over for an hour, while the next one still has six hours
        // left.
        _game.ShiftClock(2 * 3600);
        Assert.Equal(nextEvent.Index, _boardWeekHandler.ShownOrRunningWeekConfig?.Index);
    }

    /// <param name="isSeen">Whether the player has seen the event that ends in an hour.</param>
    private BoardWeekConfig StartEventThatEndsInAnHourAndNextEvent(bool isSeen)
    {
        var endsInAnHour = CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours: -2, durationHours: 3);
        var nextEvent = CreateEvent(boardWeekId: 5, startsInHours: -1, durationHours: 9);
        StartBoardWeekHandler(endsInAnHour, nextEvent);
        // The handler must be started first, because this relies on the entry that the save then
        // holds for the running event. An event counts as seen once its start popup was shown.
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!.GetOrAddDayEntityOfToday().StartPopupShown = isSeen;
        return nextEvent;
    }

    [Fact]
    public void TheEndPopupBelongsToThePlayedEventEvenIfAnotherEventEndedLater()
    {
        // Ends two hours from now and so an hour after the played event. Choosing simply the event
        // that ended last would pick this one.
        var unseen = CreateEvent(boardWeekId: 5, startsInHours: -1, durationHours: 3);
        StartBoardWeekHandler(CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours: -2, durationHours: 3), unseen);
        var played = Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!;
        (played.IsInitialized, played.GetOrAddDayEntityOfToday().StartPopupShown) = (true, true);
        const int SecondsUntilBothEventsHaveEnded = 3 * 3600;
        _game.ShiftClock(SecondsUntilBothEventsHaveEnded);
        // The config no longer contains the played event.
        StartBoardWeekHandler(unseen);
        // The event can only be known from the player's save at this point, so the save must be
        // enough to bring up the popup.
        Assert.Equal(BoardWeekTestGame.DefaultBoardWeekId, _boardWeekHandler.FinishedRunAwaitingEndPopup?.Index);
    }

    [Fact]
    public void TheProgressOfAnEventIsKeptOnlyUntilTheEventStartsAgain()
    {
        const int ReachedLevel = 4;
        var week = CreateEvent(boardWeekId: 5, startsInHours: -2, durationHours: 9);
        StartBoardWeekHandler(week);
        Player.FindBoardWeekEntity(week.Index)!.Step = ReachedLevel;
        // The same event with the same start time is the same run, so the level reached has to
        // survive a new handler.
        StartBoardWeekHandler(week);
        Assert.Equal(ReachedLevel, Player.FindBoardWeekEntity(week.Index)!.Step);

        // Same id, but the start is an hour later. That makes it a new run, and the progress goes
        // back to the first level.
        var laterRunOfSameEvent = CreateEvent(boardWeekId: 5, startsInHours: -1, durationHours: 9);
        StartBoardWeekHandler(laterRunOfSameEvent);
        const int FirstLevel = 1;
        Assert.Equal(FirstLevel, Player.FindBoardWeekEntity(week.Index)!.Step);
    }

    [Fact]
    public void TheEndPopupOfAWonEventIsStillDueAfterACrash()
    {
        var week = CreateEvent(BoardWeekTestGame.DefaultBoardWeekId, startsInHours: -2, durationHours: 9);
        StartBoardWeekHandler(week);
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!.GetOrAddDayEntityOfToday().StartPopupShown = true;
        // The event has seven more hours to run, so the popup is due because all levels are
        // complete and not because time is up.
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!.CompleteAllLevels();
        // A new handler takes the place of the one that was lost before the popup could be shown;
        // what it knows of the win has to come from the save.
        StartBoardWeekHandler(week);
        Assert.True(_boardWeekHandler.EventRun.IsEndPopupDue);
    }

    /// <summary>Won items of the event are put in front of spawners that were won earlier.</summary>
    [Fact]
    public void ACompletedTaskGivesEachEventRewardForWhichItsPointsSuffice()
    {
        const int GardenSpawnerSet = 10101,
            FlowerSet = 10102,
            LanternSet = 10103,
            ChestOfMainBoard = 124;
        const int PointsBefore = 2,
            PointsOfTask = 5;
        var board = BoardDataLoader.ReadBoardOfBoardWeek(BoardWeekTestGame.DefaultBoardWeekId);
        // This entity stands apart from the save of the running game. Only rewards for the main
        // board reach that game's user.
        var player = new BoardWeekEntity(CreateEvent(boardWeekId: 5, startsInHours: -1, durationHours: 9))
        {
            Progress = PointsBefore,
            ActiveRewards = [new(FlowerSet, 1), new(GardenSpawnerSet, 3), new(LanternSet, 1)],
        };
        // Going from 2 to 7 points gives the rewards at 3 and 7. The one at 2 had been reached
        // before, and the one at 8 is still out of reach.
        List<LevelUpItemReward> rewards =
        [
            CreateReward(neededPoints: 2, LanternSet, itemLevel: 7, amount: 1),
            CreateReward(neededPoints: 3, FlowerSet, itemLevel: 5, amount: 2),
            CreateReward(neededPoints: 7, ChestOfMainBoard, itemLevel: 1, amount: 0),
            CreateReward(neededPoints: 8, LanternSet, itemLevel: 6, amount: 1),
        ];
        var levels = new LevelData
        {
            LevelItems =
            [
                new()
                {
                    Level = 1,
                    TotalXP = 10,
                    RegularRewards = rewards,
                },
            ],
        };

        // The player rises from 2 to 7 points.
        player.GrantTaskRewards(board, new() { XP = PointsOfTask }, levels);
        // 7 of the 10 points of the level are reached, so the rewards come from the points alone
        // and not from completing the level.
        Assert.False(player.IsCurrentLevelCompleted());
        // An amount of 2 gives two separate entries. They go right before the garden spawner,
        // behind the flower that was already waiting, and the rest keeps its order.
        Assert.Equal(
            [FlowerLevel1, FlowerLevel5, FlowerLevel5, GardenSpawnerLevel3, LanternLevel1],
            player.ActiveRewards.Select(won => $"{won.SetID}_{won.Level}")
        );
        // The chest goes to the user's own rewards and not to those of the event, and its amount
        // of 0 still gives one chest.
        Assert.Single(_game.User.ActiveRewards, won => won.SetID == ChestOfMainBoard);

        static LevelUpItemReward CreateReward(int neededPoints, int itemSet, int itemLevel, int amount) =>
            new()
            {
                RequiredXP = neededPoints,
                ItemSet = itemSet,
                ItemLevel = itemLevel,
                Amount = amount,
            };
    }

    /// <summary>
    /// Times are relative to the current clock, and negative hours lie in the past: a start of -2
    /// with a duration of 3 ends in an hour. Events that should be compared must therefore be
    /// created before the clock is shifted.
    /// </summary>
    private static BoardWeekConfig CreateEvent(int boardWeekId, int startsInHours, int durationHours, int unlockLevel = 1)
    {
        var start = DateUtils.GetCurrentUnixMilliseconds() + startsInHours * MsPerHour;
        return new()
        {
            Index = boardWeekId,
            TeaserStartUnix = start,
            EventStartUnix = start,
            EventDurationUnix = durationHours * MsPerHour,
            TeaserShowLevel = unlockLevel,
        };
    }

    /// <summary>
    /// Can be called repeatedly within a test to act as a new start: the handler is replaced, while
    /// the player's progress stays in the save.
    /// </summary>
    private void StartBoardWeekHandler(params List<BoardWeekConfig> events)
    {
        GameModelTestBase.CloseGame();
        _boardWeekHandler = new();
        // The handler gets copies, so a test can pass the same event again without changes that an
        // earlier handler may have made to it.
        _boardWeekHandler.ScheduleWeeks(featureCalendar: null, new() { Events = InMemorySaveCopier.CreateCopy(events) });
    }
}

using Tests.ModelTests;
using static Tests.ItemCodes;

namespace Tests.BoardWeeksTests;

public sealed class BoardWeekScheduleTests : IDisposable
{
    private const long HourMs = 3_600_000;

    private const int EventIndexWithoutContent = 5;

    private readonly HeadlessGame _game = new HeadlessGame().Start();
    private BoardWeekHandler _handler = new();

    private BoardEntity Player => _game.Master.BoardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheEventThatStartedFirstRunsIfSeveralEventsArePossible()
    {
        var ended = CreateEvent(1, startsInHours: -10, hours: 5);
        var running = CreateEvent(2, startsInHours: -1, hours: 9);
        var runningForLonger = CreateEvent(3, startsInHours: -2, hours: 9);
        var forHigherLevel = CreateEvent(4, startsInHours: -3, hours: 9, level: 2);
        var future = CreateEvent(5, startsInHours: 4, hours: 9);
        StartBoardWeekHandler(ended, running, runningForLonger, forHigherLevel, future);
        Assert.Equal(runningForLonger.Index, _handler.ShownOrRunningWeekConfig?.Index);
    }

    [Fact]
    public void AnEventThatEndedBeforeThePlayerSawItIsNotSaved()
    {
        var ended = CreateEvent(1, startsInHours: -10, hours: 5);
        var running = CreateEvent(2, startsInHours: -1, hours: 9);
        StartBoardWeekHandler(ended, running);
        Assert.Null(Player.FindBoardWeekEntity(ended.Index));
    }

    [Fact]
    public void NoEventRunsBeforeTheFirstOneStarts()
    {
        StartBoardWeekHandler(CreateEvent(5, startsInHours: 4, hours: 9));
        Assert.Null(_handler.ShownOrRunningWeekConfig);
    }

    [Fact]
    public void AnotherEventReplacesAnEventThatIsClosedForADay()
    {
        StartBoardWeekHandler(CreateEvent(1, startsInHours: -2, hours: 40), CreateEvent(2, startsInHours: -1, hours: 40));
        BoardWeekHandler.CloseEventForOneDay(1);
        Assert.Equal(2, _handler.ShownOrRunningWeekConfig?.Index);
        _game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        Assert.Equal(1, _handler.ShownOrRunningWeekConfig?.Index);
    }

    [Fact]
    public void AnEventIsPlayableOnlyUntilItsEnd()
    {
        StartBoardWeekHandler(CreateEventWithStartedTeaser(startsInHours: -1, hours: 9, level: 1));
        Assert.True(_handler.IsEventPlayable());
        AssertEventIsNotPlayableAfterItsEnd(hoursToEnd: 9 - 1);
    }

    [Fact]
    public void AnEventIsPlayableNeitherDuringItsTeaserNorAfterItsEnd()
    {
        StartBoardWeekHandler(CreateEventWithStartedTeaser(startsInHours: 1, hours: 9, level: 1));
        Assert.False(_handler.IsEventPlayable());
        AssertEventIsNotPlayableAfterItsEnd(hoursToEnd: 1 + 9);
    }

    [Fact]
    public void AnEventIsNotPlayableForAPlayerBelowItsUnlockLevel()
    {
        StartBoardWeekHandler(CreateEventWithStartedTeaser(startsInHours: -1, hours: 9, level: 2));
        Assert.False(_handler.IsEventPlayable());
        AssertEventIsNotPlayableAfterItsEnd(hoursToEnd: 9 - 1);
    }

    private static BoardWeekConfig CreateEventWithStartedTeaser(int startsInHours, int hours, int level)
    {
        var week = CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours, hours);
        (week.EventLevel, week.TeaserStartUnix) = (level, DateUtils.GetCurrentUnixMilliseconds() - HourMs);
        return week;
    }

    private void AssertEventIsNotPlayableAfterItsEnd(int hoursToEnd)
    {
        _game.ShiftClock(hoursToEnd * 3600 + 1);
        Assert.False(_handler.IsEventPlayable());
    }

    [Fact]
    public void AChestWithARandomGemAmountShowsTheHighestPossibleOne()
    {
        var week = CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours: -1, hours: 9);
        week.Levels.LevelItems =
        [
            new()
            {
                LevelUpReward = new() { MinGemCount = 2, MaxGemCount = 9 },
            },
        ];
        StartBoardWeekHandler(week);
        var reward = Assert.Single(_handler.ShownOrRunningWeekConfig!.Levels.GetHighestLevelRow().LevelUpReward.GetValidRewards());
        Assert.Equal("9", reward.AmountText);
    }

    /// <summary>The texts of the notifications come with the event's content.</summary>
    [Theory]
    [InlineData(BoardWeekTestGame.DefaultEventIndex, true)]
    [InlineData(EventIndexWithoutContent, false)]
    public void OnlyAnEventWithContentSendsNotifications(int index, bool isNotificationAvailable)
    {
        StartBoardWeekHandler(CreateEvent(index, startsInHours: -1, hours: 7 * 24));
        Assert.Equal(isNotificationAvailable, _handler.IsNotificationAvailable());
    }

    [Fact]
    public void NotificationsComeOnTheSecondDayOnTheLastDayAndInTheLastHours()
    {
        const int EventHours = 7 * 24;
        var week = CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours: -1, EventHours);
        StartBoardWeekHandler(week);
        var hoursBeforeEnd = Enumerable
            .Range(0, 4)
            .Select(i => (week.GetEventEndUnixMs() / 1000 - _handler.GetNotificationUnixSeconds(i)) / 3600)
            .ToList();
        Assert.Equal(hoursBeforeEnd.OrderDescending(), hoursBeforeEnd);
        var hoursFromStartToSecondDay = EventHours - hoursBeforeEnd[1];
        Assert.InRange(hoursFromStartToSecondDay, 19, 47);
        var (lastDay, lastHours) = (hoursBeforeEnd[2], hoursBeforeEnd[3]);
        Assert.InRange(lastDay, 13, 23);
        Assert.InRange(lastHours, 1, 3);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheEndPopupIsDueOnlyIfThePlayerHasSeenTheEvent(bool isSeen)
    {
        var endsInAnHour = CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours: -2, hours: 3);
        var nextEvent = CreateEvent(5, startsInHours: -1, hours: 9);
        StartBoardWeekHandler(endsInAnHour, nextEvent);
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultEventIndex)!.GetOrAddTodaysEntity().StartPopupShown = isSeen;
        Assert.False(_handler.EventRun.IsEndPopupDue);
        _game.ShiftClock(2 * 3600);
        Assert.Equal(isSeen, _handler.EventRun.IsEndPopupDue);
        Assert.Equal(nextEvent.Index, _handler.ShownOrRunningWeekConfig?.Index);
    }

    [Fact]
    public void TheEndPopupBelongsToThePlayedEventEvenIfAnotherEventEndedLater()
    {
        var unseen = CreateEvent(5, startsInHours: -1, hours: 2);
        StartBoardWeekHandler(CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours: -2, hours: 3), unseen);
        var played = Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultEventIndex)!;
        (played.IsInitialized, played.GetOrAddTodaysEntity().StartPopupShown) = (true, true);
        _game.ShiftClock(2 * 3600);
        StartBoardWeekHandler(unseen);
        Assert.Equal(BoardWeekTestGame.DefaultEventIndex, _handler.FinishedRunAwaitingEndPopup?.Index);
    }

    [Fact]
    public void TheProgressOfAnEventIsKeptOnlyUntilTheEventStartsAgain()
    {
        var week = CreateEvent(5, startsInHours: -2, hours: 9);
        StartBoardWeekHandler(week);
        Player.FindBoardWeekEntity(5)!.Step = 4;
        StartBoardWeekHandler(week);
        Assert.Equal(4, Player.FindBoardWeekEntity(5)!.Step);

        var laterRunOfSameEvent = CreateEvent(5, startsInHours: -1, hours: 9);
        StartBoardWeekHandler(laterRunOfSameEvent);
        const int FirstLevel = 1;
        Assert.Equal(FirstLevel, Player.FindBoardWeekEntity(5)!.Step);
    }

    [Fact]
    public void TheEndPopupOfAWonEventIsStillDueAfterACrash()
    {
        var week = CreateEvent(BoardWeekTestGame.DefaultEventIndex, startsInHours: -2, hours: 9);
        StartBoardWeekHandler(week);
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultEventIndex)!.GetOrAddTodaysEntity().StartPopupShown = true;
        Player.FindBoardWeekEntity(BoardWeekTestGame.DefaultEventIndex)!.CompleteAllLevels();
        // The game starts again before it has shown the popup.
        StartBoardWeekHandler(week);
        Assert.True(_handler.EventRun.IsEndPopupDue);
    }

    /// <summary>Items of the event come before spawners that were won earlier. Other items go to the main board.</summary>
    [Fact]
    public void ACompletedTaskGivesTheEventRewardsThatItsPointsReach()
    {
        const int GardenSpawnerSet = 10101,
            FlowerSet = 10102,
            LanternSet = 10103,
            ChestOfMainBoard = 124;
        var board = BoardDataLoader.ReadBoardWeekBoard(BoardWeekTestGame.DefaultEventIndex);
        var player = new BoardWeekEntity(CreateEvent(5, startsInHours: -1, hours: 9))
        {
            Progress = 2,
            ActiveRewards = [new(FlowerSet, 1), new(GardenSpawnerSet, 3), new(LanternSet, 1)],
        };
        List<LevelItemReward> rewards =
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

        // The player rises from 2 to 7 points, and so gets the second and the third reward.
        Assert.False(player.GrantTaskRewards(board, new() { XP = 5 }, levels));
        Assert.Equal([Flower1, Flower5, Flower5, GardenSpawner3, Lantern1], player.ActiveRewards.Select(won => $"{won.SetID}_{won.Level}"));
        Assert.Single(_game.User.ActiveRewards, won => won.SetID == ChestOfMainBoard);

        static LevelItemReward CreateReward(int neededPoints, int itemSet, int itemLevel, int amount) =>
            new()
            {
                RequiredXP = neededPoints,
                ItemSet = itemSet,
                ItemLevel = itemLevel,
                Amount = amount,
            };
    }

    private static BoardWeekConfig CreateEvent(int index, int startsInHours, int hours, int level = 1)
    {
        var start = DateUtils.GetCurrentUnixMilliseconds() + startsInHours * HourMs;
        return new()
        {
            Index = index,
            TeaserStartUnix = start,
            EventStartUnix = start,
            EventDurationUnix = hours * HourMs,
            TeaserShowLevel = level,
        };
    }

    private void StartBoardWeekHandler(params List<BoardWeekConfig> events)
    {
        ModelTestBase.CloseGame();
        _handler = new();
        _handler.ScheduleWeeks(calendar: null, new() { Events = SaveSnapshot.CreateSnapshot(events) });
    }
}

/*
 * Checks which of several timed board events runs for a player, and what happens to an event's
 * record, popups and rewards when it ends or the game starts again. Event builds a config relative
 * to the current game clock, and Start hands a list of them to a new BoardWeekHandler, as at a
 * start of the game. The tests then move the clock with ShiftClock and read the handler again. The
 * player's event records live in the shared headless game and outlast the handler.
 */
using Tests.ModelTests;

namespace Tests.BoardWeeksTests;

public sealed class ScheduleTests : IDisposable
{
    private const long Hour = 3_600_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();
    private BoardWeekHandler _handler = new();

    /// <summary>
    /// Read from the running game at each use, so it is the record that the handler has last worked
    /// on.
    /// </summary>
    private BoardEntity Player => _game.Master.BoardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_earliest_of_the_events_that_could_run_does()
    {
        // Event 1 ended five hours ago, event 4 needs level 2 and event 5 is still to come. Of
        // events 2 and 3, the one that began two hours ago wins over the one that began an hour
        // ago.
        Start(Event(1, -10, 5), Event(2, -1, 9), Event(3, -2, 9), Event(4, -3, 9, level: 2), Event(5, 4, 9));
        Assert.Equal(3, _handler.CurrentWeek?.Index);
        // An event that was over before the player saw it leaves no record.
        Assert.Null(Player.GetEventEntity(1));
        // Nobody hears of one before its time.
        Start(Event(5, 4, 9));
        Assert.Null(_handler.CurrentWeek);
    }

    [Fact]
    public void AWeekWhoseBoardCannotBeLaidOutKeepsNoOtherAwayAndIsTriedAgainTheDayAfter()
    {
        // Event 1 would win, as it began first. Both last 40 hours, so they still run after the
        // clock moves by a day.
        Start(Event(1, -2, 40), Event(2, -1, 40));
        // The closing takes effect on a handler that has already made its choice, without another
        // Start.
        BoardWeekHandler.CloseForADay(1);
        Assert.Equal(2, _handler.CurrentWeek?.Index);
        _game.ShiftClock(EventPlay.Day);
        Assert.Equal(1, _handler.CurrentWeek?.Index);
    }

    [Theory]
    [InlineData(-1, 9, 1, true)]
    [InlineData(1, 9, 1, false)]
    [InlineData(-1, 9, 2, false)]
    public void OnlyAnEventThatHasBegunLetsInAPlayerOfItsLevel(int startsInHours, int hours, int level, bool isPlayable)
    {
        // The teaser began an hour ago in each row, so only the start time or the level can keep
        // the player out.
        var turn = Event(EventPlay.Index, startsInHours, hours);
        (turn.EventLevel, turn.TeaserStartUnix) = (level, DateUtils.GetCurrentMilliseconds() - Hour);
        Start(turn);
        Assert.Equal(isPlayable, _handler.IsEventPlayable());
        // Moves to one second after the end. In the first row that is 8 hours and a second from
        // now.
        _game.ShiftClock((startsInHours + hours) * 3600 + 1);
        Assert.False(_handler.IsEventPlayable());
    }

    [Fact]
    public void AChestWithARangeShowsWhatItPays()
    {
        var week = Event(EventPlay.Index, -1, 9);
        week.Levels.LevelItems =
        [
            new()
            {
                LevelUpReward = new() { MinGemCount = 2, MaxGemCount = 9 },
            },
        ];
        Start(week);
        // The range from 2 to 9 gems must appear as one entry that shows the upper bound.
        Assert.Equal("9", Assert.Single(_handler.CurrentWeek!.Levels.GetLastLevelData().LevelUpReward.GetValidEntries()).Caption);
    }

    /// <summary>Their words come with the event's content.</summary>
    [Theory]
    [InlineData(10100, true)]
    [InlineData(5, false)]
    public void Only_an_event_that_is_here_reminds_of_itself(int index, bool reminds)
    {
        var week = Event(index, -1, 7 * 24);
        Start(week);
        Assert.Equal(reminds, _handler.IsNotificationAvailable());

        // The day after it has begun, on its last day, and in its last hours.
        var hours = Enumerable
            .Range(0, 4)
            .Select(i => (week.GetEventEndUnixMs() / 1000 - _handler.GetScheduledUnixSeconds(i)) / 3600)
            .ToList();
        // The values are hours left until the end, so falling numbers mean that the reminders are
        // in order of time.
        Assert.Equal(hours.OrderDescending(), hours);
        // The event lasts 168 hours and began an hour ago. The first reminder is checked only for
        // its order.
        Assert.Equal((true, true, true), (hours[1] is > 120 and < 150, hours[2] is > 12 and < 24, hours[3] is > 0 and < 4));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_ended_event_says_farewell_only_if_it_was_seen(bool seen)
    {
        // The first event ends in one hour and event 5 in eight, so two hours later only event 5
        // still runs.
        Start(Event(EventPlay.Index, -2, 3), Event(5, -1, 9));
        // This mark in the record is what counts as having seen the event.
        Player.GetEventEntity(EventPlay.Index)!.GetTodaysEventDayInfo().StartPopupShown = seen;
        Assert.False(_handler.EventRun.IsEndPopupDue);
        _game.ShiftClock(2 * 3600);
        Assert.Equal((seen, 5), (_handler.EventRun.IsEndPopupDue, _handler.CurrentWeek?.Index));
    }

    [Fact]
    public void TheEventThatShePlayedSaysFarewellThoughAnotherEndedUnseenSince()
    {
        // Both events end in one hour. The config is kept in a variable because a second call of
        // Event would take its times from the shifted clock.
        var unseen = Event(5, -1, 2);
        Start(Event(EventPlay.Index, -2, 3), unseen);
        var played = Player.GetEventEntity(EventPlay.Index)!;
        (played.IsInitialized, played.GetTodaysEventDayInfo().StartPopupShown) = (true, true);
        _game.ShiftClock(2 * 3600);
        // The new handler is told only of the unseen event, so the played one can come only from
        // the player's record.
        Start(unseen);
        Assert.Equal(EventPlay.Index, _handler.FinishedEventRun?.Index);
    }

    [Fact]
    public void A_record_is_kept_for_its_own_turn_and_replaced_for_a_later_one()
    {
        var turn = Event(5, -2, 9);
        // Passing the same config again means the same start time, hence the same turn, and the
        // record keeps its step.
        Start(turn);
        Player.GetEventEntity(5)!.Step = 4;
        Start(turn);
        Assert.Equal(4, Player.GetEventEntity(5)!.Step);
        // The index is the same but the start is an hour later, so this is another turn and its
        // record begins at step 1.
        Start(Event(5, -1, 9));
        Assert.Equal(1, Player.GetEventEntity(5)!.Step);
    }

    [Fact]
    public void An_event_won_just_before_a_crash_still_says_goodbye()
    {
        var turn = Event(EventPlay.Index, -2, 9);
        Start(turn);
        Player.GetEventEntity(EventPlay.Index)!.GetTodaysEventDayInfo().StartPopupShown = true;
        // Nothing runs between the win and the next Start, as in a crash. The popup must be due
        // although the event has seven hours left.
        Player.GetEventEntity(EventPlay.Index)!.CompleteAllLevels();
        Start(turn);
        Assert.True(_handler.EventRun.IsEndPopupDue);
    }

    [Fact]
    public void A_task_pays_the_rewards_it_passes_in_front_of_won_spawners_and_foreign_items_to_the_main_board()
    {
        var board = BoardDataLoader.ReadEventBoard(EventPlay.Index);
        // Progress goes from 2 to 7, which passes the rewards at 3 and 7. The one at 2 was reached
        // before, and the one at 8 is still ahead.
        var record = new EventEntity(Event(5, -1, 9)) { Progress = 2, ActiveRewards = [new(10102, 1), new(10101, 3), new(10103, 1)] };
        List<RegularReward> rewards = [At(2, 10103, 7, 1), At(3, 10102, 5, 2), At(7, 124, 1, 0), At(8, 10103, 6, 1)];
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

        // The level needs 10 and is only at 7, and the call returns false.
        Assert.False(record.GrantTaskRewards(board, new() { XP = 5 }, levels));
        Assert.Equal(
            ["10102_1", "10102_5", "10102_5", "10101_3", "10103_1"],
            record.ActiveRewards.Select(won => $"{won.SetID}_{won.Level}")
        );
        // Set 124 goes to the player's own rewards and not to the event's. Its amount is 0, yet
        // one item is paid.
        Assert.Single(_game.User.ActiveRewards, won => won.SetID == 124);

        static RegularReward At(int xp, int set, int level, int amount) =>
            new()
            {
                RequiredXP = xp,
                ItemSet = set,
                ItemLevel = level,
                Amount = amount,
            };
    }

    /// <summary>
    /// Negative hours mean that the event has already begun. The teaser starts together with the
    /// event unless a test changes it.
    /// </summary>
    private static EventBoardConfigItem Event(int index, int startsInHours, int hours, int level = 1)
    {
        var start = DateUtils.GetCurrentMilliseconds() + startsInHours * Hour;
        return new()
        {
            Index = index,
            TeaserStartUnix = start,
            EventStartUnix = start,
            EventDurationUnix = hours * Hour,
            TeaserShowLevel = level,
        };
    }

    /// <summary>
    /// The new handler knows nothing from the one before, so whatever carries over between two
    /// calls comes from the player's saved state.
    /// </summary>
    private void Start(params List<EventBoardConfigItem> events)
    {
        ModelBench.Close();
        _handler = new();
        _handler.ScheduleWeeks(calendar: null, new() { Events = SaveSnapshot.Create(events) });
    }
}

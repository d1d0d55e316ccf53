using System.Globalization;

namespace RibbonRoom;

// A wrong clock costs the player a moment: what she waits for moves with it, and a day that she has had does not come again.
public sealed partial class MasterController
{
    private const string KeyClock = "clock_set_back";

    private readonly ClockChangeDetector _clock = new();
    private long _runOutNotedAt;

    private void WatchClock()
    {
        var setBySeconds = _clock.Look();
        KeepEnds();
        if (_lastPauseMilliSecondTime > 0)
            _lastPauseMilliSecondTime += (long)((setBySeconds + _clock.SetAheadBy) * 1000);
        FollowClock(setBySeconds);
        if (_runOutNotedAt != DateUtils.CurrentSecond())
            NoteRunOut();
    }

    private void NoteRunOut()
    {
        _runOutNotedAt = DateUtils.CurrentSecond();
        _boardEntity?.NoteRunOut();
    }

    /// <summary>What a clock that is set ahead brings is hers, but what it would end goes on.</summary>
    private void KeepEnds()
    {
        if (_clock.SetAheadBy <= 0)
            return;
        _boardEntity?.MoveEnds((long)(_clock.SetAheadBy * 1000));
        EventBusRaiser.SaveBoard();
    }

    /// <param name="setBySeconds">What <see cref="ClockChangeDetector"/> has noticed.</param>
    private void FollowClock(double setBySeconds)
    {
        if (setBySeconds == 0 || _boardEntity is not { } record)
            return;
        LogManager.LogToAll($"The clock was set by {setBySeconds:0} s");
        Store.SetString(KeyClock, _clock.Memory);
        var milliseconds = (long)(setBySeconds * 1000);
        record.MoveWaits(milliseconds);
        record.BringBackRunOut();
        foreach (var label in BoardLabels(record))
            Store.SetInt(AbsenceTimes.GetBoardTimeKey(label), AbsenceTimes.GetLastKnownBoardTime(label) + milliseconds);
        Store.SetInt(AbsenceTimes.KeyLastKnownGameTime, DateUtils.CurrentMillisecond());
        FollowDays(record.User, record.BoardTask.TimeLimitedTaskEntity);
        MasterFeatureHandler.AskCalendarAgain();
        SaveBoardEntity(record);
        EventBus<BoardEvent.RunOutBroughtBack>.Raise(new());
    }

    private void FollowDays(UserEntity user, TimeLimitedTaskEntity? timedTask)
    {
        var (daily, had) = (user.DailyReward, user.DaysHad ?? new());
        (had.Midnight, had.CheckInSecond, had.TimedTask) = (
            Math.Max(had.Midnight, user.MidnightLocal),
            Math.Max(had.CheckInSecond, daily?.CurrentStartTimeSecond ?? 0),
            Math.Max(had.TimedTask, timedTask?.TaskStartTime ?? 0)
        );
        // Who has had tomorrow waits until it is over. Later days count as today, or as the day that they have been counted as before.
        var endOfTomorrow = ComingLocalMidnight + DateUtils.OneDayInMilliSeconds;
        user.MidnightLocal = had.Midnight <= endOfTomorrow ? had.Midnight : Math.Min(user.MidnightLocal, ComingLocalMidnight);
        user.MidnightUtc = EndOfUtcDay;
        if (daily != null)
            daily.CurrentStartTimeSecond =
                had.CheckInSecond * 1000 < endOfTomorrow
                    ? had.CheckInSecond
                    : Math.Min(daily.CurrentStartTimeSecond, DateUtils.TotalMilliseconds(DateUtils.GetDateTimeNow()) / 1000);
        timedTask?.TaskStartTime =
            had.TimedTask <= EndOfUtcDay + DateUtils.OneDayInMilliSeconds
                ? had.TimedTask
                : Math.Min(timedTask.TaskStartTime, DateUtils.CurrentMillisecond());
        user.DaysHad = _clock.IsSetBack ? had : null;
    }

    /// <summary>The clock may have been set back while the game was closed, or run ahead on the device that the record comes from.</summary>
    private void PutClocksRight()
    {
        if (_boardEntity is not { User: var user } record)
            return;
        // The next energy is never further off than one step.
        var lastEnergyAt = user.NextEnergyUpdatesAt - MainBoardData.GetEnergyUpdateNextMs();
        var lastPlayedAt = Math.Max(Math.Max(AbsenceTimes.GetLastKnownGameTime(), LastSaveOf(record)), lastEnergyAt);
        var setBySeconds = _clock.Recall(Store.GetString(KeyClock));
        KeepEnds();
        FollowClock(setBySeconds);
        lastPlayedAt += (long)(setBySeconds * 1000);
        FollowClock(_clock.CompareWith(lastPlayedAt));
        // A clock that was put right while the computer was off, too, can't be told from time that has passed.
        if (user.DaysHad != null && !_clock.IsSetBack)
            FollowDays(user, record.BoardTask.TimeLimitedTaskEntity);
        record.DoubtTimeSince(lastPlayedAt, _clock.DoubtfulTimeSince(lastPlayedAt), (long)(_clock.AheadBy * 1000));
        record.BringBackRunOut();
        NoteRunOut();
        Store.SetString(KeyClock, _clock.Memory);
    }

    private static long LastSaveOf(BoardEntity record) =>
        long.TryParse(record.LastSaveTimestamp, CultureInfo.InvariantCulture, out var time) ? time : 0;

    /// <summary>The times that this machine has kept are another record's. This one was last played when it was last saved.</summary>
    private void TakeTimesOf(BoardEntity record)
    {
        if (LastSaveOf(record) is not (> 0 and var lastPlayedAt))
            return;
        Store.Delete(KeyClock);
        Store.SetInt(AbsenceTimes.KeyLastKnownGameTime, lastPlayedAt);
        foreach (var label in BoardLabels(record))
            Store.SetInt(AbsenceTimes.GetBoardTimeKey(label), lastPlayedAt);
    }

    private IEnumerable<string> BoardLabels(BoardEntity record) =>
        (record.BoardEventEntities ?? []).Select(turn => BoardWeekHandler.TagOf(turn.Index)).Append(KeyDefaultBoardLabel).Distinct();
}

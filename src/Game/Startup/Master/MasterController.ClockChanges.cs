using System.Globalization;

namespace RibbonRoom;

// Adapts the save when the system clock is set: timers move with the clock, and a day that was already played does not start again.
public sealed partial class MasterController
{
    private const string ClockStateKey = "clock_set_back";

    private readonly ClockChangeDetector _clockChangeDetector = new();
    private long _expiryCheckedAtSecond;

    private void CheckClock()
    {
        var setBySeconds = _clockChangeDetector.DetectClockChange();
        ExtendExpiryTimes();
        if (_lastPausedAtMs > 0)
            _lastPausedAtMs += (long)((setBySeconds + _clockChangeDetector.SetAheadSecondsAtLastCheck) * 1000);
        AdjustSaveToClockChange(setBySeconds);
        if (_expiryCheckedAtSecond != DateUtils.GetCurrentSeconds())
            BackUpExpiringEntities();
    }

    private void BackUpExpiringEntities()
    {
        _expiryCheckedAtSecond = DateUtils.GetCurrentSeconds();
        _boardEntity?.BackUpExpiringEntities();
    }

    /// <summary>Lets nothing expire because the clock was set ahead. Timers that the player waits for do run out.</summary>
    private void ExtendExpiryTimes()
    {
        if (_clockChangeDetector.SetAheadSecondsAtLastCheck <= 0)
            return;
        _boardEntity?.ShiftExpiryTimes((long)(_clockChangeDetector.SetAheadSecondsAtLastCheck * 1000));
        EventBusRaiser.SaveBoard();
    }

    /// <param name="setBySeconds">The seconds that <see cref="ClockChangeDetector"/> has detected.</param>
    private void AdjustSaveToClockChange(double setBySeconds)
    {
        if (setBySeconds == 0 || _boardEntity is not { } record)
            return;
        LogManager.LogAlways($"The clock was set by {setBySeconds:0} s");
        Store.SetString(ClockStateKey, _clockChangeDetector.SavedState);
        var milliseconds = (long)(setBySeconds * 1000);
        record.ShiftAllTimers(milliseconds);
        record.RestoreExpiredEntities();
        foreach (var label in GetBoardLabels(record))
            Store.SetInt(AbsenceTimes.GetBoardTimeKey(label), AbsenceTimes.GetLastKnownBoardTime(label) + milliseconds);
        Store.SetInt(AbsenceTimes.KeyLastKnownGameTime, DateUtils.GetCurrentMilliseconds());
        AdjustDailyTimes(record.User, record.BoardTask.TimeLimitedTaskEntity);
        MasterFeatureHandler.RequestCalendarUpdate();
        SaveBoardEntity(record);
        EventBus<BoardEvents.ExpiredItemsRestored>.Raise(new());
    }

    private void AdjustDailyTimes(UserEntity user, TimeLimitedTaskEntity? timedTask)
    {
        var daily = user.DailyReward;
        var latest = user.DaysHad ?? new();
        latest.Midnight = Math.Max(latest.Midnight, user.MidnightLocal);
        latest.CheckInSecond = Math.Max(latest.CheckInSecond, daily?.CurrentStartTimeSecond ?? 0);
        latest.TimedTask = Math.Max(latest.TimedTask, timedTask?.TaskStartTime ?? 0);

        // If tomorrow was already played, the player waits until it is over. Later days count as today, or as the day that they were
        // counted as before.
        var endOfTomorrow = NextLocalMidnightMs + DateUtils.OneDayInMilliSeconds;
        if (latest.Midnight <= endOfTomorrow)
            user.MidnightLocal = latest.Midnight;
        else
            user.MidnightLocal = Math.Min(user.MidnightLocal, NextLocalMidnightMs);
        user.MidnightUtc = NextUtcMidnightMs;

        if (daily != null)
        {
            var localNowSecond = DateUtils.ToUnixMilliseconds(DateUtils.GetLocalNow()) / 1000;
            if (latest.CheckInSecond * 1000 < endOfTomorrow)
                daily.CurrentStartTimeSecond = latest.CheckInSecond;
            else
                daily.CurrentStartTimeSecond = Math.Min(daily.CurrentStartTimeSecond, localNowSecond);
        }

        if (timedTask != null)
        {
            var endOfTomorrowUtc = NextUtcMidnightMs + DateUtils.OneDayInMilliSeconds;
            if (latest.TimedTask <= endOfTomorrowUtc)
                timedTask.TaskStartTime = latest.TimedTask;
            else
                timedTask.TaskStartTime = Math.Min(timedTask.TaskStartTime, DateUtils.GetCurrentMilliseconds());
        }
        user.DaysHad = _clockChangeDetector.IsClockSetBack ? latest : null;
    }

    /// <summary>
    /// Adapts a loaded save to the clock, which may have been set back while the game was closed, or may have run ahead on the device that
    /// the save comes from.
    /// </summary>
    private void AdjustLoadedSaveToClock()
    {
        if (_boardEntity is not { User: var user } save)
            return;
        // The next unit of energy is never due later than one interval after the game was last played.
        var lastEnergyAt = user.NextEnergyUpdatesAt - MainBoardData.GetEnergyRefillIntervalMs();
        var lastPlayedAt = Math.Max(AbsenceTimes.GetLastKnownGameTime(), GetLastSaveTime(save));
        lastPlayedAt = Math.Max(lastPlayedAt, lastEnergyAt);

        var setSinceLastRunSeconds = _clockChangeDetector.DetectChangeSinceLastRun(Store.GetString(ClockStateKey));
        ExtendExpiryTimes();
        AdjustSaveToClockChange(setSinceLastRunSeconds);
        lastPlayedAt += (long)(setSinceLastRunSeconds * 1000);
        var setSinceSaveSeconds = _clockChangeDetector.DetectChangeSinceSave(lastPlayedAt);
        AdjustSaveToClockChange(setSinceSaveSeconds);
        // Also done here, because a clock that was put right while the computer was off looks like passed time.
        if (user.DaysHad != null && !_clockChangeDetector.IsClockSetBack)
            AdjustDailyTimes(user, save.BoardTask.TimeLimitedTaskEntity);

        var unverifiedMs = _clockChangeDetector.GetUnverifiedMilliseconds(lastPlayedAt);
        var clockAheadMs = (long)(_clockChangeDetector.ClockAheadSeconds * 1000);
        save.MarkTimeUnverifiedSince(lastPlayedAt, unverifiedMs, clockAheadMs);
        save.RestoreExpiredEntities();
        BackUpExpiringEntities();
        Store.SetString(ClockStateKey, _clockChangeDetector.SavedState);
    }

    private static long GetLastSaveTime(BoardEntity boardEntity) =>
        long.TryParse(boardEntity.LastSaveTimestamp, CultureInfo.InvariantCulture, out var time) ? time : 0;

    /// <summary>
    /// Replaces the play times stored on this computer, which belong to another save. The new save was last played when it was last saved.
    /// </summary>
    private void StoreLastPlayedTimes(BoardEntity boardEntity)
    {
        var lastPlayedAt = GetLastSaveTime(boardEntity);
        if (lastPlayedAt <= 0)
            return;
        Store.Delete(ClockStateKey);
        Store.SetInt(AbsenceTimes.KeyLastKnownGameTime, lastPlayedAt);
        foreach (var label in GetBoardLabels(boardEntity))
            Store.SetInt(AbsenceTimes.GetBoardTimeKey(label), lastPlayedAt);
    }

    private IEnumerable<string> GetBoardLabels(BoardEntity boardEntity) =>
        (boardEntity.BoardEventEntities ?? [])
            .Select(boardWeek => BoardWeekHandler.GetEventTag(boardWeek.Index))
            .Append(MainBoardLabel)
            .Distinct();
}

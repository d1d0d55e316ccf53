namespace RibbonRoom;

/// <summary>
/// Adapts the save when the system clock was changed. The end times of timers are moved by the same amount as the clock. If the clock was
/// set back to a day that the player has already played, this day does not start again.
/// </summary>
public sealed class ClockCorrection(SaveStore saveStore)
{
    private const string SavedClockStateKey = "clock_set_back";

    private readonly ClockChangeDetector _clockChangeDetector = new();
    private long _lastBackupOfOffersAndTasksAtSeconds;

    /// <returns>The milliseconds by which the clock was changed since the last check.</returns>
    public long CheckClockAndAdjustSave()
    {
        var setBySeconds = _clockChangeDetector.MeasureClockChangeSinceLastCheck();
        ExtendExpiryTimesAfterClockSetAhead();
        var clockChangeMs = (long)((setBySeconds + _clockChangeDetector.SecondsSetAheadAtLastCheck) * 1000);
        AdjustSaveToClockChange(setBySeconds);
        if (_lastBackupOfOffersAndTasksAtSeconds != DateUtils.GetCurrentUnixSeconds())
            BackUpExpiringEntities();
        return clockChangeMs;
    }

    /// <summary>Saves what the next run of the program needs to detect whether the clock was changed in between.</summary>
    public void SaveClockState() => KeyValueStore.SetString(SavedClockStateKey, _clockChangeDetector.ClockStateToSave);

    private void BackUpExpiringEntities()
    {
        _lastBackupOfOffersAndTasksAtSeconds = DateUtils.GetCurrentUnixSeconds();
        if (saveStore.PlayerSave is { } save)
            new SavedTimers(save).BackUpExpiringEntities();
    }

    /// <summary>
    /// Extends expiry times after the clock was set ahead, so that nothing expires too early. Timers that the player is waiting for are not
    /// extended.
    /// </summary>
    private void ExtendExpiryTimesAfterClockSetAhead()
    {
        if (_clockChangeDetector.SecondsSetAheadAtLastCheck <= 0)
            return;
        if (saveStore.PlayerSave is { } save)
            new SavedTimers(save).ShiftExpiryTimes((long)(_clockChangeDetector.SecondsSetAheadAtLastCheck * 1000));
        EventRaiser.RequestPlayerDataSave();
    }

    /// <param name="clockChangeSeconds">The seconds that <see cref="ClockChangeDetector"/> has detected.</param>
    private void AdjustSaveToClockChange(double clockChangeSeconds)
    {
        if (clockChangeSeconds == 0 || saveStore.PlayerSave is not { } save)
            return;
        LogManager.LogAlways($"The clock was set by {clockChangeSeconds:0} s");
        SaveClockState();
        var milliseconds = (long)(clockChangeSeconds * 1000);
        new SavedTimers(save).ShiftAllTimersByClockChange(milliseconds);
        new SavedTimers(save).RestoreExpiredEntities();
        ShiftLastPlayedTimes(save, milliseconds);
        AdjustDailyFeaturesToClockChange(save.User, save.BoardTask.TimeLimitedTaskEntity);
        CurrentGame.Features?.RequestEventScheduleUpdate();
        saveStore.QueueSaveToDisk(save);
        EventBus<BoardEvents.ExpiredTasksAndOffersRestored>.Raise(new());
    }

    private static void ShiftLastPlayedTimes(PlayerSave save, long milliseconds)
    {
        foreach (var label in GetBoardLabelsForSaveKeys(save))
            KeyValueStore.SetInt(
                LastSessionTimes.GetLastKnownBoardTimeKey(label),
                LastSessionTimes.GetLastKnownBoardTime(label) + milliseconds
            );
        KeyValueStore.SetInt(LastSessionTimes.LastKnownGameTimeKey, DateUtils.GetCurrentUnixMilliseconds());
    }

    /// <summary>
    /// Adjusts when the next day of the daily features starts. If the clock was set back by up to a day, the day that was already played
    /// does not start again. If it was set back further, the next day starts at the next midnight.
    /// </summary>
    private void AdjustDailyFeaturesToClockChange(UserEntity user, TimeLimitedTaskEntity? timedTask)
    {
        var checkIn = user.DailyReward;
        var latestTimes = user.DaysHad ?? new();
        UpdateLatestStartTimesOfDailyFeatures(latestTimes, user.MidnightLocal, checkIn, timedTask);

        var endOfTomorrow = NewDayStarter.NextLocalMidnightMs + DateUtils.MsPerDay;
        CorrectSavedTimesOfNextMidnight(user, latestTimes.Midnight, endOfTomorrow);
        if (checkIn != null)
            AdjustDailyCheckInTime(checkIn, latestTimes.CheckInSecond, endOfTomorrow);
        if (timedTask != null)
            AdjustTimedTaskStart(timedTask, latestTimes.TimedTask);
        // Keeps the latest times while the clock is set back, because they are needed again when it is corrected.
        var isCorrectionExpected = _clockChangeDetector.IsClockSetBack;
        user.DaysHad = isCorrectionExpected ? latestTimes : null;
    }

    private static void UpdateLatestStartTimesOfDailyFeatures(
        PlayedDaysEntity latestTimes,
        long nextMidnight,
        DailyRewardEntity? checkIn,
        TimeLimitedTaskEntity? timedTask
    )
    {
        latestTimes.Midnight = Math.Max(latestTimes.Midnight, nextMidnight);
        latestTimes.CheckInSecond = Math.Max(latestTimes.CheckInSecond, checkIn?.CurrentStartTimeSecond ?? 0);
        latestTimes.TimedTask = Math.Max(latestTimes.TimedTask, timedTask?.TaskStartTime ?? 0);
    }

    private static void CorrectSavedTimesOfNextMidnight(UserEntity user, long latestMidnight, long endOfTomorrow)
    {
        if (latestMidnight <= endOfTomorrow)
            user.MidnightLocal = latestMidnight;
        else
            user.MidnightLocal = Math.Min(user.MidnightLocal, NewDayStarter.NextLocalMidnightMs);
        user.MidnightUtc = NewDayStarter.NextUtcMidnightMs;
    }

    private static void AdjustDailyCheckInTime(DailyRewardEntity checkIn, long latestCheckInSecond, long endOfTomorrow)
    {
        var localNowSecond = DateUtils.ToUnixMilliseconds(DateUtils.GetLocalNow()) / 1000;
        if (latestCheckInSecond * 1000 < endOfTomorrow)
            checkIn.CurrentStartTimeSecond = latestCheckInSecond;
        else
            checkIn.CurrentStartTimeSecond = Math.Min(checkIn.CurrentStartTimeSecond, localNowSecond);
    }

    private static void AdjustTimedTaskStart(TimeLimitedTaskEntity timedTask, long latestStartTime)
    {
        var endOfTomorrowUtc = NewDayStarter.NextUtcMidnightMs + DateUtils.MsPerDay;
        if (latestStartTime <= endOfTomorrowUtc)
            timedTask.TaskStartTime = latestStartTime;
        else
            timedTask.TaskStartTime = Math.Min(timedTask.TaskStartTime, DateUtils.GetCurrentUnixMilliseconds());
    }

    /// <summary>Adapts a loaded save to the clock, which may have been set back while the game was closed.</summary>
    public void AdjustLoadedSaveToClock()
    {
        if (saveStore.PlayerSave is not { User: var user } save)
            return;
        var lastPlayedAt = GetLastPlayedTime(save);
        lastPlayedAt += AdjustSaveToClockChangeSinceLastSession();
        var setSinceSaveSeconds = _clockChangeDetector.MeasureClockChangeSinceSave(lastPlayedAt);
        AdjustSaveToClockChange(setSinceSaveSeconds);
        // Adjusts the times of the daily features if the clock was corrected while the computer was off. AdjustSaveToClockChange has not
        // done this, because it can't distinguish such a correction from passed time.
        var wasClockSetBackAtLastAdjustment = user.DaysHad != null;
        if (wasClockSetBackAtLastAdjustment && !_clockChangeDetector.IsClockSetBack)
            AdjustDailyFeaturesToClockChange(user, save.BoardTask.TimeLimitedTaskEntity);

        AddAbsenceMeasuredBySystemClockToSave(save, lastPlayedAt);
        new SavedTimers(save).RestoreExpiredEntities();
        BackUpExpiringEntities();
        SaveClockState();
    }

    /// <returns>The milliseconds by which the clock was set.</returns>
    private long AdjustSaveToClockChangeSinceLastSession()
    {
        var clockChangeSeconds = _clockChangeDetector.MeasureClockChangeSinceLastSession(KeyValueStore.GetString(SavedClockStateKey));
        ExtendExpiryTimesAfterClockSetAhead();
        AdjustSaveToClockChange(clockChangeSeconds);
        return (long)(clockChangeSeconds * 1000);
    }

    private void AddAbsenceMeasuredBySystemClockToSave(PlayerSave save, long lastPlayedAt)
    {
        var absenceMs = _clockChangeDetector.GetAbsenceMsMeasuredBySystemClock(lastPlayedAt);
        var clockAheadMs = (long)(_clockChangeDetector.ClockAheadSeconds * 1000);
        new SavedTimers(save).AddAbsenceMeasuredBySystemClock(lastPlayedAt, absenceMs, clockAheadMs);
    }

    private static long GetLastPlayedTime(PlayerSave save)
    {
        // Also estimates the time from the next unit of energy: the game was last played at most one refill interval before this unit is
        // due.
        var lastEnergyAt = save.User.NextEnergyUpdatesAt - CurrentGame.MainBoardData.GetEnergyRefillIntervalMs();
        var lastPlayedAt = Math.Max(LastSessionTimes.GetLastKnownGameTime(), SaveStore.GetLastSaveTime(save));
        return Math.Max(lastPlayedAt, lastEnergyAt);
    }

    /// <summary>Uses the last saving time of the new save, because the times on this computer belong to the replaced save.</summary>
    public static void SetLastPlayedTimesFromSave(PlayerSave playerSave)
    {
        var lastPlayedAt = SaveStore.GetLastSaveTime(playerSave);
        if (lastPlayedAt <= 0)
            return;
        KeyValueStore.Delete(SavedClockStateKey);
        KeyValueStore.SetInt(LastSessionTimes.LastKnownGameTimeKey, lastPlayedAt);
        foreach (var label in GetBoardLabelsForSaveKeys(playerSave))
            KeyValueStore.SetInt(LastSessionTimes.GetLastKnownBoardTimeKey(label), lastPlayedAt);
    }

    private static IEnumerable<string> GetBoardLabelsForSaveKeys(PlayerSave playerSave) =>
        (playerSave.BoardEventEntities ?? [])
            .Select(boardWeek => BoardWeekConfig.GetEventTag(boardWeek.Index))
            .Append(SaveKeys.Player)
            .Distinct();
}

namespace VevazAzovaz.Startup;

// What the passing of time does to the record while the game runs.
public sealed partial class MasterController
{
    private const float MAX_TIME_TO_SAVE_PREFS_SEC = 60;

    private float _timeElapsedForPlayerPrefsSave;
    private double _lastSessionDurationMs;
    private long _nextMidnightUtc;

    /// <summary>Local wall-clock milliseconds, counted as if they were UTC; 0 until the first board is built.</summary>
    public long NextMidnightLocal { get; private set; }

    public bool UnlimitedEnergyCountdownPaused { get; private set; }

    private static long ComingLocalMidnight => DateUtils.TotalMilliseconds(DateUtils.GetDayStartTime(useUTC: false).AddDays(1));

    private static long EndOfUtcDay => DateUtils.TotalMilliseconds(DateUtils.GetMidnight(useUTC: true));

    public long GetSessionDurationSeconds() => (long)_lastSessionDurationMs / 1000;

    public void SetUnlimitedEnergyCountDownPaused(bool isPause, bool checkAnimating)
    {
        if (checkAnimating && IsAnimating())
            return;
        UnlimitedEnergyCountdownPaused = isPause;
        LogManager.Log("UnlimitedEnergyCountdownPaused " + isPause);
    }

    public void ResetCurrentEnergyPriceIndexes()
    {
        _boardEntity?.User.CurrentEnergyPriceIndex = 0;
        MasterFeatureHandler.BoardEventHandler?.GetRunningEventEntity()?.CurrentEnergyPriceIndex = 0;
    }

    protected override void UpdateTick()
    {
        if (_boardEntity != null)
            ShortenWaits(_boardEntity);
        UpdateEnergies();
        _levelAnalyticsEntity?.UpdateTimeElapsed(Time.Delta);
        CheckLocalPrefsSave(Time.Delta);
        RollDayOver();
        InputChecker.Process();
        _dateAndTimeHandler.Process();
        _dateAndTimeHandler.ProcessUTC();
        _lastSessionDurationMs += Time.Delta * 1000;
    }

    private void CheckLocalPrefsSave(float elapsedTime)
    {
        _timeElapsedForPlayerPrefsSave += elapsedTime;
        if (_timeElapsedForPlayerPrefsSave < MAX_TIME_TO_SAVE_PREFS_SEC)
            return;
        _timeElapsedForPlayerPrefsSave = 0;
        DataSaveWrapper.SavePrefsInBackground().Forget();
        LogManager.Log("Player prefs save called in application update");
    }

    private void ReadMidnights(UserEntity user)
    {
        if (user.MidnightLocal < 1)
            user.MidnightLocal = ComingLocalMidnight;
        if (user.MidnightUtc < 1)
            user.MidnightUtc = EndOfUtcDay;
        (NextMidnightLocal, _nextMidnightUtc) = (user.MidnightLocal, user.MidnightUtc);
    }

    private void RollDayOver()
    {
        if (_boardEntity == null || NextMidnightLocal == 0)
            return;
        var localNow = DateUtils.TotalMilliseconds(DateUtils.GetDateTimeNow()) / 1000 * 1000;
        if (localNow > NextMidnightLocal)
        {
            var daysSince = DateUtils.ReturnDaysSince(NextMidnightLocal, localNow);
            _boardEntity.User.MidnightLocal = NextMidnightLocal = ComingLocalMidnight;
            ProcessMidnightLocal(_boardEntity, daysSince);
        }
        else if (DateUtils.CurrentMillisecond() / 1000 * 1000 > _nextMidnightUtc)
        {
            _boardEntity.User.MidnightUtc = _nextMidnightUtc = EndOfUtcDay;
            EventBusRaiser.SaveBoard(0);
        }
    }

    private void ProcessMidnightLocal(BoardEntity record, int daysSince)
    {
        var user = record.User;
        if (user.RewardedAdEntity == null || record.BoardTask == null)
            return;

        // The streak survives only a check-in on the day that has just ended.
        if (daysSince > 0 || !user.DailyReward.CheckedInToday)
            user.DailyReward.VolatileProgress = 0;
        user.ResetDailyJackpot();
        user.DailyReward.CheckedInToday = false;
        user.RewardedAdEntity.Reset();
        ResetCurrentEnergyPriceIndexes();
        record.BoardTask.DailyDynamicTaskCount = 0;
        record.GetShopEntity().OutOfEnergyPackEntity.Reset();
        EventBus<MetaEvent.ActivateDailyJackpot>.Raise(new());
        EventBusRaiser.SaveBoard(0);
    }
}

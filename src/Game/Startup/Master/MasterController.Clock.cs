namespace VevazAzovaz.Startup;

// A clock that once ran ahead leaves due times that lie far away when it is right again. None may be further off than its whole wait.
public sealed partial class MasterController
{
    // A clock that is corrected by some seconds just after midnight must not open the same day's gift twice.
    private const long CheckInToleranceSeconds = 3600;

    /// <summary>The player waits a day at most, yet a midnight that has already counted does not count again.</summary>
    public static long NoFurtherThanADay(long midnight, long now, long comingMidnight)
    {
        if (midnight - now <= DateUtils.OneDayInMilliSeconds)
            return midnight;
        return midnight - DateUtils.OneDayInMilliSeconds == comingMidnight ? now + DateUtils.OneDayInMilliSeconds : comingMidnight;
    }

    private void ShortenWaits(BoardEntity record)
    {
        var (user, now) = (record.User, DateUtils.CurrentMillisecond());
        user.NextEnergyUpdatesAt = Math.Min(user.NextEnergyUpdatesAt, now + MainBoardData.GetEnergyUpdateNextMs());
        if (SceneController.Instance?.BoardController?.EventEntity is { } shown && GetSpecialEnergyData(shown) is { } data)
            shown.NextEnergyUpdatesAt = Math.Min(shown.NextEnergyUpdatesAt, now + data.GetEnergyUpdateNextMs());

        var localNow = DateUtils.TotalMilliseconds(DateUtils.GetDateTimeNow());
        if (NextMidnightLocal > 0)
        {
            user.MidnightLocal = NextMidnightLocal = NoFurtherThanADay(NextMidnightLocal, localNow, ComingLocalMidnight);
            user.MidnightUtc = _nextMidnightUtc = NoFurtherThanADay(_nextMidnightUtc, now, EndOfUtcDay);
        }
        if (user.DailyReward is { } daily && daily.CurrentStartTimeSecond > localNow / 1000 + CheckInToleranceSeconds)
            daily.CurrentStartTimeSecond = localNow / 1000;
    }
}

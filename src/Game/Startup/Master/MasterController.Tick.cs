namespace RibbonRoom;

// What the passing of time does to the record while the game runs.
public sealed partial class MasterController
{
    public bool UnlimitedEnergyCountdownPaused =>
        _boardEntity?.User.UnlimitedEnergyEntity is { Active: true } unlimited && unlimited.IsHeld();

    private static long ComingLocalMidnight => DateUtils.TotalMilliseconds(DateUtils.GetDayStartTime(useUTC: false).AddDays(1));

    private static long EndOfUtcDay => DateUtils.TotalMilliseconds(DateUtils.GetMidnight(useUTC: true));

    public long GetSessionDurationSeconds() => (long)CurrentGame.Session.Milliseconds / 1000;

    /// <summary>Its clock stands still until it is resumed.</summary>
    public void HoldUnlimitedEnergy() => SetUnlimitedEnergyHeld(true);

    public void ResumeUnlimitedEnergy() => SetUnlimitedEnergyHeld(false);

    public void ResetCurrentEnergyPriceIndexes()
    {
        _boardEntity?.User.CurrentEnergyPriceIndex = 0;
        MasterFeatureHandler.BoardWeekHandler?.CurrentTurn?.CurrentEnergyPriceIndex = 0;
    }

    protected override void UpdateTick()
    {
        WatchClock();
        UpdateEnergies();
        _levelAnalyticsEntity?.UpdateTimeElapsed(Time.RealDelta);
        RollDayOver();
        InputChecker.Process();
        _dateAndTimeHandler.Process();
        CurrentGame.Session.Milliseconds += Time.RealDelta * 1000;
    }

    private void SetUnlimitedEnergyHeld(bool isHeld)
    {
        if (_boardEntity?.User.UnlimitedEnergyEntity.Hold(isHeld) == true)
            EventBusRaiser.SaveBoard();
        LogManager.Log("UnlimitedEnergyCountdownPaused " + isHeld);
    }

    private static void SetFirstMidnights(UserEntity user)
    {
        if (user.MidnightLocal < 1)
            user.MidnightLocal = ComingLocalMidnight;
        if (user.MidnightUtc < 1)
            user.MidnightUtc = EndOfUtcDay;
    }

    /// <summary>The one midnight of the game, on whichever board the player stands. The record says when it is due.</summary>
    private void RollDayOver()
    {
        // Before that a loaded record has no features that could hear of the day.
        if (_boardEntity is not { User: { MidnightLocal: > 0 } user } record || CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        var localNow = DateUtils.TotalMilliseconds(DateUtils.GetDateTimeNow());
        if (localNow >= user.MidnightLocal)
        {
            var daysMissed = DateUtils.ReturnDaysSince(user.MidnightLocal, localNow);
            user.MidnightLocal = ComingLocalMidnight;
            BeginDay(record, daysMissed);
        }
        else if (DateUtils.CurrentMillisecond() / 1000 * 1000 > user.MidnightUtc)
        {
            user.MidnightUtc = EndOfUtcDay;
            EventBusRaiser.SaveBoard();
        }
    }

    /// <summary>Clears what is nobody else's, and tells each feature to clear its own.</summary>
    private void BeginDay(BoardEntity record, int daysMissed)
    {
        record.User.RewardedAdEntity.Reset();
        record.User.DailyInterstitialCount = 0;
        ResetCurrentEnergyPriceIndexes();
        record.GetShopEntity().OutOfEnergyPackEntity.Reset();
        PopupManager.Manners.EndSitting();
        MasterFeatureHandler.OnNewDay(daysMissed);
        LogManager.LogToAll("Day changed and popups reset.");
        EventBusRaiser.SaveBoard();
    }
}

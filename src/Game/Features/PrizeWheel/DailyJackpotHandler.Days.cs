namespace VevazAzovaz.TimedFeatures;

// A new day brings the spins back.
public sealed partial class DailyJackpotHandler : IFeatureIconHandler
{
    private const int LastFreeSpinLevel = 2;

    private DateTime? _watchedDay;

    private bool HasLevel => User.Level >= BalanceJackpotConfig.Level;

    public override void OnInitializeBoard()
    {
        // A new player's record is not the game's until her first board stands, and there is nothing to mend in it.
        if (Live.Player == null)
            return;
        ResetAfterSetClock();
        SkipKnownLessons();
    }

    /// <summary>A new local day brings the wheel back; a clock set back does so only for a player who had spun it out.</summary>
    public override void Process()
    {
        var today = DateUtils.GetDateTimeNow().Date;
        _watchedDay ??= today;
        if (today == _watchedDay || !HasLevel)
            return;

        if (WasBoughtToday(true))
            User.AllDailyJackpotCompleted = true;
        else if (today > _watchedDay || User.DailyJackpotSpinLevel > LastFreeSpinLevel)
            User.ResetDailyJackpot();
        _watchedDay = today;
        SaveBoard();
    }

    public string? GetIconView(IconPlace place) => place == IconPlace.HomeRight && IsActive ? "DailyJackpotIcon" : null;

    /// <summary>A clock set back to before the last spin brings the day back, too.</summary>
    private void ResetAfterSetClock()
    {
        if (User.LastFreeSpinCompletedMs == 0 || DateUtils.ReturnDaysSince(User.LastFreeSpinCompletedMs) >= 0)
            return;
        if (WasBoughtToday(false))
            User.AllDailyJackpotCompleted = true;
        else
            User.ResetDailyJackpot();
    }

    /// <summary>A player who already knows the wheel needs no lesson on it.</summary>
    private static void SkipKnownLessons()
    {
        if (!User.SeenDailyJackpotBefore || !Lessons.IsPending(TutorialIndex.Tutorial_124))
            return;
        Lessons.Skip(TutorialIndex.Tutorial_124);
        Lessons.Skip(TutorialIndex.Tutorial_125);
    }

    private static bool WasBoughtToday(bool isTimeParallel) =>
        MasterController.Instance.IAPController.IsDailyJackpotTodayPurchased(isTimeParallel);
}

namespace VevazAzovaz.TimedFeatures;

// A new day brings the spins back.
public sealed partial class DailyJackpotHandler : IEventReceiver<MetaEvent.DisappearJackpotButton>
{
    private const int LastFreeSpinLevel = 2;

    private DateTime? _watchedDay;

    private bool HasLevel => User.Level >= BalanceJackpotConfig.Level;

    /// <summary>A new local day brings the wheel back; a clock set back does so only for a player who had spun it out.</summary>
    public override void Process()
    {
        var today = Device.LocalNow.Date;
        _watchedDay ??= today;
        if (today == _watchedDay || !HasLevel)
            return;

        if (WasBoughtToday(true))
            User.AllDailyJackpotCompleted = true;
        else if (today > _watchedDay || User.DailyJackpotSpinLevel > LastFreeSpinLevel)
            User.ResetDailyJackpot();
        _watchedDay = today;
        SaveBoard();
        EventBus<MetaEvent.ActivateDailyJackpot>.Raise(new());
    }

    /// <summary>Whether the icon belongs on the home screen. A clock set back to before the last spin brings the day back.</summary>
    public bool IsShownAtHome()
    {
        if (!HasLevel)
            return false;
        var days = User.LastFreeSpinCompletedMs == 0 ? 1 : DateUtils.ReturnDaysSince(User.LastFreeSpinCompletedMs);
        if (days < 0 && WasBoughtToday(false))
            return false;
        if (days < 0)
            User.ResetDailyJackpot();
        return GetOffer() != null;
    }

    public void OnEvent(MetaEvent.DisappearJackpotButton e)
    {
        User.AllDailyJackpotCompleted = true;
        SaveBoard();
        EventBus<MetaEvent.ActivateDailyJackpot>.Raise(new());
    }

    private static bool WasBoughtToday(bool isTimeParallel) =>
        MasterController.Instance.IAPController.IsDailyJackpotTodayPurchased(isTimeParallel);
}

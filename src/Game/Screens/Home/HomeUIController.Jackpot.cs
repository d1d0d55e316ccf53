/*
 * Shows and hides the daily jackpot's icon. ArrangeDailyJackpot decides from the last completed
 * free spin when the activation event arrives and a board entity exists, while WatchJackpotDay
 * reacts to a change of the local date between two of its calls. Both need the player to have
 * reached the jackpot level before they open the button.
 */
namespace VevazAzovaz.Screens;

public partial class HomeUIController : IEventReceiver<MetaEvent.ActivateDailyJackpot>, IEventReceiver<MetaEvent.DisappearJackpotButton>
{
    private const int LastFreeSpinLevel = 2;

    private DateTime? _watchedDay;

    private bool HasJackpotLevel => User.Level >= Balance.BalanceJackpotConfig.Level;

    public void OnEvent(MetaEvent.ActivateDailyJackpot e)
    {
        if (_boardEntity != null)
            ArrangeDailyJackpot();
    }

    public void OnEvent(MetaEvent.DisappearJackpotButton e) => DisappearJackpotButton();

    private static bool WasJackpotBoughtToday(bool isTimeParallel) =>
        MasterController.Instance.IAPController.IsDailyJackpotTodayPurchased(isTimeParallel);

    private void ArrangeDailyJackpot()
    {
        // A stamp of 0 counts as one day, so the button opens without a reset.
        var days = User.LastFreeSpinCompletedMs == 0 ? 1 : DateUtils.ReturnDaysSince(User.LastFreeSpinCompletedMs);
        // With 0 days and an unfinished jackpot, neither branch applies and the icon stays as it
        // is. A negative count resets the jackpot before opening, unless it was bought today.
        if (!HasJackpotLevel || (days == 0 && User.AllDailyJackpotCompleted) || (days < 0 && WasJackpotBoughtToday(false)))
        {
            DisableHomeIcon<DailyJackpotButtonController>();
        }
        else if (days != 0)
        {
            if (days < 0)
                User.ResetDailyJackpot();
            OpenJackpotButton();
        }
    }

    private void OpenJackpotButton()
    {
        ShowIcon<DailyJackpotButtonController>(true);
        ArrangeHomeIconPositions();
    }

    private void DisappearJackpotButton()
    {
        DisableHomeIcon<DailyJackpotButtonController>();
        // Set before the save is raised. It also makes ArrangeDailyJackpot hide the icon while the
        // day count is 0.
        User.AllDailyJackpotCompleted = true;
        ArrangeHomeIconPositions();
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A new local day brings the jackpot back; a clock set back does so only for a player who had spun it out.</summary>
    private void WatchJackpotDay()
    {
        var today = Device.LocalNow.Date;
        // The first call only records the date, so it never counts as a change.
        _watchedDay ??= today;
        // Below the jackpot level the old date is kept, so a change that was passed over is
        // handled once the level is reached.
        if (today == _watchedDay || !HasJackpotLevel)
            return;

        if (WasJackpotBoughtToday(true))
        {
            DisappearJackpotButton();
        }
        else
        {
            // This decides only about the reset; the button opens either way. After the clock goes
            // back, spin level 2 keeps its progress and 3 is reset.
            if (today > _watchedDay || User.DailyJackpotSpinLevel > LastFreeSpinLevel)
                User.ResetDailyJackpot();
            OpenJackpotButton();
            EventBusRaiser.SaveBoard();
        }

        _watchedDay = today;
    }
}

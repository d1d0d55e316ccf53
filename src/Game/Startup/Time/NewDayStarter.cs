/*
 * Keeps two deadlines in the player's save, the next local and the next UTC midnight, and starts a
 * new day once the local one is reached. The board's initialization fills in missing deadlines,
 * and StartNewDayIfMidnightPassed must be called repeatedly to compare them with the clock.
 * Passing the UTC deadline only moves it forward and requests a save; the daily resets depend on
 * the local one.
 */
namespace RibbonRoom;

/// <summary>Resets the daily limits at midnight, and notifies the features of the new day.</summary>
public sealed class NewDayStarter(FeatureManager featureManager) : IEventReceiver<BoardEvents.BoardInitialized>
{
    public static long NextLocalMidnightMs => DateUtils.ToUnixMilliseconds(DateUtils.GetStartOfToday(useUTC: false).AddDays(1));

    public static long NextUtcMidnightMs => DateUtils.ToUnixMilliseconds(DateUtils.GetEndOfToday(useUTC: true));

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        var user = CurrentGame.Player!.User;
        // Values below 1 mean that no deadline is set yet. An existing one is kept, even if it has
        // passed, so that a midnight during the player's absence still starts a new day.
        if (user.MidnightLocal < 1)
            user.MidnightLocal = NextLocalMidnightMs;
        if (user.MidnightUtc < 1)
            user.MidnightUtc = NextUtcMidnightMs;
    }

    public void StartNewDayIfMidnightPassed()
    {
        // The features that must handle the new day do not exist before a board is shown.
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        if (CurrentGame.Player is not { User: { MidnightLocal: > 0 } user } save)
            return;
        var localNow = DateUtils.ToUnixMilliseconds(DateUtils.GetLocalNow());
        var isNewDayDue = localNow >= user.MidnightLocal;
        if (!isNewDayDue)
        {
            UpdateNextUtcMidnightTime(user);
            return;
        }
        // Needs the old deadline, so it comes before the next line overwrites it. The new deadline
        // is counted from today, so several missed days cause one new day, with their number
        // passed on.
        var daysMissed = DateUtils.GetFullDaysSince(user.MidnightLocal, localNow);
        user.MidnightLocal = NextLocalMidnightMs;
        StartNewDay(save, daysMissed);
    }

    private static void UpdateNextUtcMidnightTime(UserEntity user)
    {
        // Cutting off the milliseconds delays the change: with a deadline of 86,400,000, the time
        // 86,400,999 counts as 86,400,000 and still waits, while 86,401,000 passes.
        var utcNowInWholeSeconds = DateUtils.GetCurrentUnixMilliseconds() / 1000 * 1000;
        if (utcNowInWholeSeconds <= user.MidnightUtc)
            return;
        user.MidnightUtc = NextUtcMidnightMs;
        EventRaiser.RequestPlayerDataSave();
    }

    private void StartNewDay(PlayerSave playerSave, int daysMissed)
    {
        playerSave.User.RewardedAdEntity.ResetAdCounts();
        playerSave.User.DailyInterstitialCount = 0;
        EnergyRefill.ResetEnergyPrices(playerSave.User);
        playerSave.GetShopEntity().OutOfEnergyPackEntity.ResetPurchasedPackCount();
        PopupManager.AutoPopupRules.ResetPopupLimitsOfPlaySession();
        // Features are notified after the limits above are reset, and the save is requested last
        // so that it covers their changes too.
        featureManager.OnNewDay(daysMissed);
        LogManager.LogAlways("Day changed and popups reset.");
        EventRaiser.RequestPlayerDataSave();
    }
}

/*
 * UpdateEveryFrame drives this code: it checks the clock, refills energy, and then compares the
 * current time with the midnights stored in the save. When the local midnight has passed,
 * StartNewDay resets the daily counters and informs the features. Otherwise only the stored UTC
 * midnight may move forward. Both paths store the next midnight before they request a save, so
 * that a day is handled once.
 */
namespace RibbonRoom;

// Updates the save while the game runs, for example at midnight.
public sealed partial class GameRoot
{
    public bool IsUnlimitedEnergyPaused => _playerSave?.User.UnlimitedEnergyEntity is { Active: true } unlimited && unlimited.IsPaused();

    private static long NextLocalMidnightMs => DateUtils.ToUnixMilliseconds(DateUtils.GetStartOfToday(useUTC: false).AddDays(1));

    private static long NextUtcMidnightMs => DateUtils.ToUnixMilliseconds(DateUtils.GetEndOfToday(useUTC: true));

    /// <summary>
    /// The cast applies before the division, so fractions are dropped twice: 1999.9 ms becomes 1999
    /// and then 1 second.
    /// </summary>
    public long GetSessionDurationSeconds() => (long)CurrentGame.ProgramSession.DurationMilliseconds / 1000;

    /// <summary>Stops the countdown of unlimited energy until it is resumed.</summary>
    public void PauseUnlimitedEnergy() => SetUnlimitedEnergyPaused(true);

    public void ResumeUnlimitedEnergy() => SetUnlimitedEnergyPaused(false);

    public void ResetEnergyPrices()
    {
        _playerSave?.User.CurrentEnergyPriceIndex = 0;
        FeatureManager.BoardWeekHandler?.ShownOrRunningEventRun?.CurrentEnergyPriceIndex = 0;
    }

    protected override void UpdateEveryFrame()
    {
        // Runs first, so that the steps below compare times after the clock check.
        CheckClockAndAdjustSave();
        RefillEnergyWhenDue();
        _levelAnalyticsEntity?.AddPlayTime(Time.RealDeltaSeconds);
        StartNewDayOrUpdateUtcMidnight();
        IdleDetector.UpdatePressTimes();
        _dayAndServerTimeTracker.UpdateDayAndServerTime();
        CurrentGame.ProgramSession.DurationMilliseconds += Time.RealDeltaSeconds * 1000;
    }

    private void SetUnlimitedEnergyPaused(bool isPaused)
    {
        // Without a save the result is null, which counts as unchanged, so no save is requested.
        var hasChanged = _playerSave?.User.UnlimitedEnergyEntity.TrySetPaused(isPaused) == true;
        if (hasChanged)
            EventBusRaiser.SavePlayerData();
        LogManager.Log("UnlimitedEnergyCountdownPaused " + isPaused);
    }

    /// <summary>
    /// Values below 1 mean that no midnight is stored yet. Existing values stay, because a midnight
    /// that passed while the game was closed must still start a new day.
    /// </summary>
    private static void InitializeNextMidnightTimes(UserEntity user)
    {
        if (user.MidnightLocal < 1)
            user.MidnightLocal = NextLocalMidnightMs;
        if (user.MidnightUtc < 1)
            user.MidnightUtc = NextUtcMidnightMs;
    }

    private void StartNewDayOrUpdateUtcMidnight()
    {
        // The features that must handle the new day do not exist before a board is shown.
        if (CurrentGame.ShownBoard is not { IsInitialized: true })
            return;
        // A local midnight of 0 is not yet initialized. Comparing with it would start a new day at
        // once.
        if (_playerSave is not { User: { MidnightLocal: > 0 } user } save)
            return;
        var localNow = DateUtils.ToUnixMilliseconds(DateUtils.GetLocalNow());
        var isNewDayDue = localNow >= user.MidnightLocal;
        if (!isNewDayDue)
        {
            UpdateNextUtcMidnightTime(user);
            return;
        }
        // Must be calculated before the next line overwrites the midnight that was missed.
        var daysMissed = DateUtils.GetFullDaysSince(user.MidnightLocal, localNow);
        // Moved forward before the handlers run. If one of them throws, the next frame does not
        // start the same day again.
        user.MidnightLocal = NextLocalMidnightMs;
        StartNewDay(save, daysMissed);
    }

    private static void UpdateNextUtcMidnightTime(UserEntity user)
    {
        // Rounds down to whole seconds, so with a stored midnight of 86,400,000 the update happens
        // at 86,401,000, not at 86,400,001.
        var utcNowInWholeSeconds = DateUtils.GetCurrentUnixMilliseconds() / 1000 * 1000;
        if (utcNowInWholeSeconds <= user.MidnightUtc)
            return;
        user.MidnightUtc = NextUtcMidnightMs;
        EventBusRaiser.SavePlayerData();
    }

    private void StartNewDay(PlayerSave playerSave, int daysMissed)
    {
        playerSave.User.RewardedAdEntity.ResetAdCounts();
        playerSave.User.DailyInterstitialCount = 0;
        ResetEnergyPrices();
        playerSave.GetShopEntity().OutOfEnergyPackEntity.ResetPurchasedPackCount();
        PopupManager.AutoPopupRules.ResetPlaySessionLimits();
        FeatureManager.OnNewDay(daysMissed);
        LogManager.LogAlways("Day changed and popups reset.");
        EventBusRaiser.SavePlayerData();
    }
}

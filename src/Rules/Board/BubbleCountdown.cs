namespace RibbonRoom;

/// <summary>The time until an item disappears with its bubble. Pauses extend it.</summary>
/// <remarks>
/// Pauses are measured by system uptime, because <see cref="SavedTimers.ShiftExpiryTimes"/> already corrects the bubble's end when the
/// system clock changes.
/// </remarks>
public sealed class BubbleCountdown(ItemEntity item)
{
    private long _boosterTargetingStartMs;

    public bool IsPaused { get; private set; }

    /// <summary>True while the player chooses the target of a booster.</summary>
    public bool IsPausedForBooster => _boosterTargetingStartMs > 0;

    public void Restart(int lifetimeSeconds) => item.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + lifetimeSeconds * 1000L;

    public void Pause() => IsPaused |= item.IsBubbled;

    /// <returns>True if the countdown was paused, and its end has changed.</returns>
    public bool TryResume(long pauseMs)
    {
        if (!IsPaused || !item.IsBubbled)
            return false;
        item.BubbleFinishAtTick += pauseMs;
        IsPaused = false;
        return true;
    }

    /// <summary>Pauses the countdown while the player chooses the target of a booster, and resumes it afterwards.</summary>
    /// <returns>True if the end of the countdown has changed.</returns>
    public bool PauseWhileBoosterTargeting(bool isTargeting)
    {
        if (!item.IsBubbled)
            return false;
        var now = (long)(Device.SystemUptimeSeconds * 1000);
        var hasPauseEnded = IsPausedForBooster;
        if (hasPauseEnded)
            item.BubbleFinishAtTick += now - _boosterTargetingStartMs;
        _boosterTargetingStartMs = isTargeting ? now : 0;
        return hasPauseEnded;
    }

    public bool HasExpired()
    {
        ExtendBySavedPause();
        return item.BubbleFinishAtTick <= DateUtils.GetCurrentUnixMilliseconds();
    }

    // Older versions saved the pause of a bubble's countdown, but did not extend the countdown by it.
    private void ExtendBySavedPause()
    {
        item.BubbleFinishAtTick += Math.Max(0, item.ShopRemainingChargingTick);
        item.ShopRemainingChargingTick = 0;
    }
}

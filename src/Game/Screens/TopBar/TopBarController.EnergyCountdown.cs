/*
 * Shows the time until the next energy, or until unlimited energy ends, and refreshes it while
 * playing, while paused and during tutorials. UpdateEnergyCountdown picks the source: an event
 * with its own energy, or else the player's save, where active unlimited energy takes precedence
 * over the refill. ShowEnergyCountdown then switches the nodes, and ShowCountdownTo writes the
 * text.
 */
namespace RibbonRoom;

public abstract partial class TopBarController : IEventReceiver<ScreenEvents.InterstitialAdClosed>
{
    public Label EnergyCountdownText = null!;
    public Node EnergyCountdownPanel = null!;
    public Node UnlimitedEnergyIcon = null!;

    /// <summary>
    /// The seconds that the label shows. GetSecondsUntil can't return -1, so the first countdown is
    /// written in any case.
    /// </summary>
    private long _shownCountdownSeconds = -1;

    public void OnEvent(ScreenEvents.InterstitialAdClosed e)
    {
        if (PlayerSave?.User.UnlimitedEnergyEntity.Active == true)
            CurrentGame.EnergyRefill.ResumeUnlimitedEnergy();
    }

    /// <summary>Returns the remaining seconds, rounded up and at least 1.</summary>
    public static long GetSecondsUntil(long endTimeMs) => Math.Max(1, (endTimeMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + 1);

    protected override void UpdateWhilePlaying() => UpdateEnergyCountdown();

    protected override void UpdateWhilePaused() => UpdateEnergyCountdown();

    protected override void UpdateDuringTutorial() => UpdateEnergyCountdown();

    private void UpdateEnergyCountdown()
    {
        if (PlayerSave?.User is not { } user || BoardData == null)
            return;
        if (BoardWeekEntity is { UseDefaultEnergy: false } eventWithOwnEnergy)
        {
            ShowEnergyCountdown(eventWithOwnEnergy.GetEventEnergy(), eventWithOwnEnergy.GetNextEnergyRefillTimeMs(), unlimitedUntil: null);
            return;
        }
        ShowEnergyCountdown(user.Energy, user.NextEnergyUpdatesAt, FindUnlimitedEnergyEndTimeMs(user));
    }

    private void ShowEnergyCountdown(int energy, long nextRefillTimeMs, long? unlimitedUntil)
    {
        var isFull = energy >= BoardData!.GetMaxEnergy();
        UnlimitedEnergyIcon.SetActive(unlimitedUntil != null);
        EnergyText.Node.SetActive(unlimitedUntil == null);
        // At or above the maximum there is no refill to wait for, so only unlimited energy keeps
        // the panel visible.
        var hasCountdown = unlimitedUntil != null || !isFull;
        EnergyCountdownPanel.SetActive(hasCountdown);
        if (hasCountdown)
            ShowCountdownTo(unlimitedUntil ?? nextRefillTimeMs);
    }

    private void ShowCountdownTo(long endTimeMs)
    {
        // 2,500 ms left give 3, and a time already past still gives 1.
        var seconds = GetSecondsUntil(endTimeMs);
        if (seconds == _shownCountdownSeconds)
            return;
        _shownCountdownSeconds = seconds;
        EnergyCountdownText.Text = TimeFormatter.GetDurationText(seconds);
    }

    private static long? FindUnlimitedEnergyEndTimeMs(UserEntity user)
    {
        if (user.UnlimitedEnergyEntity is not { Active: true } unlimited)
            return null;
        // While the unlimited energy runs, EndsAtMs is a point in time. While it is paused and
        // waiting for the board, the value is used as a remaining duration: 60,000 gives a time
        // 59,999 ms ahead, which shows as 60 seconds on each update, so the text stands still. In
        // any other pause, null makes the normal energy appear.
        if (!CurrentGame.EnergyRefill.IsUnlimitedEnergyPaused)
            return unlimited.EndsAtMs;
        // While the countdown is paused, its start is relative to now. One millisecond less, because the counter adds a second to full ones.
        return CurrentGame.EnergyRefill.IsUnlimitedEnergyWaitingForBoard
            ? DateUtils.GetCurrentUnixMilliseconds() + unlimited.EndsAtMs - 1
            : null;
    }
}

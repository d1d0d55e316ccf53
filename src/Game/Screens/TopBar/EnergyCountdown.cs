namespace RibbonRoom;

/// <summary>Shows when the next energy arrives, or when unlimited energy ends.</summary>
public sealed class EnergyCountdown : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public Label EnergyCountdownText = null!;
    public Node EnergyCountdownPanel = null!;
    public Node UnlimitedEnergyIcon = null!;

    /// <summary>The text with the amount of energy, which is hidden while the energy is unlimited.</summary>
    public Node EnergyAmount = null!;

    private BoardData? _boardData;
    private BoardWeekEntity? _eventWithOwnEnergy;
    private long _shownSeconds = -1;

    /// <summary>Returns the remaining seconds, rounded up and at least 1.</summary>
    public static long GetSecondsUntil(long endTimeMs) => Math.Max(1, (endTimeMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + 1);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _boardData = e.BoardData;
        _eventWithOwnEnergy = e.EventEntity is { UseDefaultEnergy: false } ? e.EventEntity : null;
        UpdateCountdown();
    }

    protected override void UpdateWhilePlaying() => UpdateCountdown();

    protected override void UpdateWhilePaused() => UpdateCountdown();

    protected override void UpdateDuringTutorial() => UpdateCountdown();

    private void UpdateCountdown()
    {
        if (_boardData == null)
            return;
        var user = CurrentGame.Player!.User;
        if (_eventWithOwnEnergy is { } boardWeek)
            ShowCountdown(boardWeek.GetEventEnergy(), boardWeek.GetNextEnergyRefillTimeMs(), unlimitedUntil: null);
        else
            ShowCountdown(user.Energy, user.NextEnergyUpdatesAt, FindUnlimitedEnergyEndTimeMs(user));
    }

    private void ShowCountdown(int energy, long nextRefillTimeMs, long? unlimitedUntil)
    {
        var isFull = energy >= _boardData!.GetMaxEnergy();
        UnlimitedEnergyIcon.SetActive(unlimitedUntil != null);
        EnergyAmount.SetActive(unlimitedUntil == null);
        var hasCountdown = unlimitedUntil != null || !isFull;
        EnergyCountdownPanel.SetActive(hasCountdown);
        if (hasCountdown)
            ShowCountdownTo(unlimitedUntil ?? nextRefillTimeMs);
    }

    private void ShowCountdownTo(long endTimeMs)
    {
        var seconds = GetSecondsUntil(endTimeMs);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        EnergyCountdownText.Text = TimeFormatter.GetDurationText(seconds);
    }

    private static long? FindUnlimitedEnergyEndTimeMs(UserEntity user)
    {
        if (user.UnlimitedEnergyEntity is not { Active: true } unlimited)
            return null;
        if (!CurrentGame.EnergyRefill.IsUnlimitedEnergyPaused)
            return unlimited.EndsAtMs;
        // While the countdown is paused, its start is relative to now. One millisecond less, because the counter adds a second to full ones.
        return CurrentGame.EnergyRefill.IsUnlimitedEnergyWaitingForBoard
            ? DateUtils.GetCurrentUnixMilliseconds() + unlimited.EndsAtMs - 1
            : null;
    }
}

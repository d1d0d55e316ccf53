/*
 * Runs the energy clock of the counter bar. The playing, paused and tutorial ticks all lead to
 * UpdateEnergyClock, which shows the time of unlimited energy, of an event's own energy or of the
 * user's energy. The same tick also ends unlimited energy that has run out.
 */
namespace RibbonRoom;

public abstract partial class BaseCollectableController : IEventReceiver<CanvasEvent.InterstitialHidden>
{
    public Label EnergyTimeText = null!;
    public Node EnergyClockParent = null!;
    public Node UnlimitedEnergyMark = null!;

    /// <summary>
    /// The value last written to the label. SecondsUntil returns at least 1, so -1 forces the first
    /// write.
    /// </summary>
    private long _shownSeconds = -1;

    public void OnEvent(CanvasEvent.InterstitialHidden e)
    {
        if (BoardEntity?.User.UnlimitedEnergyEntity.Active == true)
            MasterController.Instance.ResumeUnlimitedEnergy();
    }

    /// <summary>Rounds up, so that the clock never stands at zero.</summary>
    public static long SecondsUntil(long timeMs) => Math.Max(1, (timeMs - DateUtils.CurrentMillisecond()) / 1000 + 1);

    protected override void UpdatePlayingTick() => UpdateEnergyClock();

    protected override void UpdatePausedTick() => UpdateEnergyClock();

    protected override void UpdateTutorialTick() => UpdateEnergyClock();

    private void UpdateEnergyClock()
    {
        if (BoardEntity?.User is not { } user || BoardData == null)
            return;
        // Set only if the event has its own energy. Unlimited energy is then neither shown nor
        // ended by this tick.
        var ownEnergy = EventEntity is { UseDefaultEnergy: false } ? EventEntity : null;
        var unlimitedUntil = ownEnergy == null ? TickUnlimitedEnergy(user) : null;
        var isFull = (ownEnergy?.GetSpecialEnergy() ?? user.Energy) >= BoardData.GetMaxUserEnergy();

        UnlimitedEnergyMark.SetActive(unlimitedUntil != null);
        EnergyText.Node.SetActive(unlimitedUntil == null);
        EnergyClockParent.SetActive(unlimitedUntil != null || !isFull);
        if (!EnergyClockParent.Active)
            return;

        // With 4,500 ms left this gives 5, with 4,000 ms also 5, and for a time in the past 1.
        var seconds = SecondsUntil(unlimitedUntil ?? ownEnergy?.GetNextEnergyUpdatesAt() ?? user.NextEnergyUpdatesAt);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        EnergyTimeText.Text = DurationText.Of(seconds);
    }

    /// <summary>Answers when the running unlimited energy ends, and ends it when that time has come: nothing else does.</summary>
    private static long? TickUnlimitedEnergy(UserEntity user)
    {
        // While the countdown is paused, the bar shows normal energy, and unlimited energy isn't
        // ended even if its end time has passed.
        if (user.UnlimitedEnergyEntity is not { Active: true } unlimited || MasterController.Instance.UnlimitedEnergyCountdownPaused)
            return null;
        var end = unlimited.StartedTimeStampMs + unlimited.Duration;
        if (end > DateUtils.CurrentMillisecond())
            return end;
        // Replaced before the save is raised, so that the expired entity is no longer on the user
        // by then.
        user.UnlimitedEnergyEntity = new();
        EventBusRaiser.SaveBoard();
        return null;
    }
}

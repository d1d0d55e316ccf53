/*
 * Shows the seconds left of the entity given to InitTimer and tells the caller of UpdateTimer when
 * they have run out. Before InitTimer and after OnTaskCompleted there is no entity, and the time
 * never counts as up.
 */
namespace RibbonRoom;

/// <summary>The countdown on a timed task's card.</summary>
public class TimeLimitedTaskTimeController : Component
{
    public Label TimeText = null!;

    private TimeLimitedTaskEntity? _running;
    private long _shownSeconds = long.MinValue;

    public void InitTimer(TimeLimitedTaskEntity entity) => _running = entity;

    /// <returns>Whether the time is up.</returns>
    public bool UpdateTimer()
    {
        if (_running == null)
            return false;
        // Rounds up, so 1 ms still shows as one second and 0 is reached only when nothing is left.
        long seconds = (_running.GetRemainingTime() + 999) / 1000;
        if (seconds > 0 && seconds != _shownSeconds)
            TimeText.Text = TimeTexts.GetColonTimeText(_shownSeconds = seconds);
        return seconds <= 0;
    }

    public void OnTaskCompleted()
    {
        _running = null;
        AnimationLoop.PopAway(Node);
    }
}

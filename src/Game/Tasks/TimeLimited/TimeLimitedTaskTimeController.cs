namespace VevazAzovaz.Tasks;

/// <summary>The countdown on a timed task's card.</summary>
public class TimeLimitedTaskTimeController : Component
{
    public Label TimeText = null!;

    private TimeLimitedTaskEntity? _running;
    private long _shownSeconds = long.MinValue;

    public void InitTimer(TimeLimitedTaskEntity entity) => _running = entity;

    public void UpdateTimer()
    {
        if (_running == null)
            return;
        long seconds = (_running.GetRemainingTime() + 999) / 1000;
        if (seconds <= 0)
            EventBus<CanvasEvent.EndTimeLimitedTask>.Raise(new());
        else if (seconds != _shownSeconds)
            TimeText.Text = DateUtils.GetColonTimeText(_shownSeconds = seconds);
    }

    public void OnTaskCompleted()
    {
        _running = null;
        AnimationLoop.PopAway(Node);
    }
}

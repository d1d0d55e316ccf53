namespace RibbonRoom;

/// <summary>The countdown on a timed task's card.</summary>
public class TimeLimitedTaskCountdown : Component
{
    public Label CountdownText = null!;

    private TimeLimitedTaskEntity? _runningTask;
    private long _shownSeconds = long.MinValue;

    public void StartCountdown(TimeLimitedTaskEntity entity) => _runningTask = entity;

    /// <returns>True if the time is over.</returns>
    public bool UpdateCountdown()
    {
        if (_runningTask == null)
            return false;
        long seconds = (_runningTask.GetRemainingMs() + 999) / 1000;
        if (seconds <= 0)
            return true;
        if (seconds != _shownSeconds)
        {
            _shownSeconds = seconds;
            CountdownText.Text = TimeTexts.GetColonSeparatedTimeText(seconds);
        }
        return false;
    }

    public void OnTaskCompleted()
    {
        _runningTask = null;
        AnimationLoop.HideWithPop(Node);
    }
}

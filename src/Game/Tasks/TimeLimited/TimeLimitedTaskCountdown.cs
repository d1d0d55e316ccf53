/*
 * Shows a task's remaining time and reports when it is over; before StartCountdown and after
 * OnTaskCompleted, it reports false.
 */
namespace RibbonRoom;

public class TimeLimitedTaskCountdown : Component
{
    public Label CountdownText = null!;

    private TimeLimitedTaskEntity? _runningTask;
    /// <summary>
    /// Differs from any real value, so the first update writes the text.
    /// </summary>
    private long _shownSecondsLeft = long.MinValue;

    public void StartCountdown(TimeLimitedTaskEntity task) => _runningTask = task;

    /// <returns>True if the time is over.</returns>
    public bool UpdateAndCheckIfOver()
    {
        if (_runningTask == null)
            return false;
        // Rounds up: 1 ms gives 1000 / 1000 = 1, and 0 ms gives 999 / 1000 = 0.
        long secondsRoundedUp = (_runningTask.GetRemainingMs() + 999) / 1000;
        bool isTimeOver = secondsRoundedUp <= 0;
        if (!isTimeOver && secondsRoundedUp != _shownSecondsLeft)
        {
            _shownSecondsLeft = secondsRoundedUp;
            CountdownText.Text = TimeFormatter.GetColonSeparatedTimeText(secondsRoundedUp);
        }
        return isTimeOver;
    }

    public void OnTaskCompleted()
    {
        _runningTask = null;
        AnimationPreset.HideWithPop(Node);
    }
}

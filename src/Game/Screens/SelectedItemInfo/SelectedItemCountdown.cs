namespace RibbonRoom;

/// <summary>The countdown next to the selected item's level, for spawners, chests and bubbles.</summary>
public class SelectedItemCountdown : Component
{
    private const int ClockTiltDegrees = 8;
    public Label CountdownText = null!;
    public Node ClockIcon = null!;

    private (long Seconds, bool IsSecondsOnly)? _shownTimeAndFormat;

    public void ShowRemainingTime(long seconds, bool isRunning)
    {
        var hasChanged = TryUpdateShownTime(seconds, isSecondsOnly: false, isRunning);
        if (hasChanged)
            CountdownText.Text = DurationFormatter.FormatDuration(seconds);
    }

    public void ShowRemainingTimeInSeconds(long seconds)
    {
        var hasChanged = TryUpdateShownTime(seconds, isSecondsOnly: true, isRunning: true);
        if (hasChanged)
            CountdownText.Text = seconds + LocalizedTexts.Get("key_second_sec");
    }

    public void ShowFreeInsteadOfTime()
    {
        var hasChanged = TryUpdateShownTime(-1, isSecondsOnly: false, isRunning: false);
        if (hasChanged)
            CountdownText.Text = LocalizedTexts.Get("key_free");
    }

    public void Hide()
    {
        _shownTimeAndFormat = null;
        Node.SetActive(false);
    }

    private bool TryUpdateShownTime(long seconds, bool isSecondsOnly, bool isRunning)
    {
        Node.SetActive(true);
        ClockIcon.Rotation =
            !isRunning ? 0
            : seconds % 2 == 0 ? ClockTiltDegrees
            : -ClockTiltDegrees;
        if (_shownTimeAndFormat == (seconds, isSecondsOnly))
            return false;
        _shownTimeAndFormat = (seconds, isSecondsOnly);
        return true;
    }
}

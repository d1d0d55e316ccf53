/*
 * Displays a time, or the word for free, beside a clock icon that tilts from side to side while
 * time runs. The Show methods may be called every frame: the icon is set each time, but the text
 * is rebuilt only when the value or its format differs from the last one.
 */
namespace RibbonRoom;

/// <summary>The countdown next to the selected item's level, for spawners, chests and bubbles.</summary>
public class SelectedItemCountdown : Component
{
    private const int ClockTiltDegrees = 8;
    public Label CountdownText = null!;
    public Node ClockIcon = null!;

    /// <summary>
    /// Null while nothing is shown. The format is part of the key, because 45 seconds reads
    /// differently in the two formats.
    /// </summary>
    private (long Seconds, bool IsSecondsOnly)? _shownTimeAndFormat;

    public void ShowRemainingTime(long seconds, bool isRunning)
    {
        ShowClock(seconds, isRunning);
        if (TryChangeShownTime(seconds, isSecondsOnly: false))
            CountdownText.Text = TimeFormatter.GetDurationText(seconds);
    }

    public void ShowRemainingTimeInSeconds(long seconds)
    {
        ShowClock(seconds, isRunning: true);
        if (TryChangeShownTime(seconds, isSecondsOnly: true))
            CountdownText.Text = seconds + LocalizedTexts.Get("key_second_sec");
    }

    public void ShowFreeInsteadOfTime()
    {
        // -1 stands for the free text in the remembered value, so real times must not be negative.
        ShowClock(-1, isRunning: false);
        if (TryChangeShownTime(-1, isSecondsOnly: false))
            CountdownText.Text = LocalizedTexts.Get("key_free");
    }

    public void Hide()
    {
        // Forgets the value, so the next Show call writes its text even if the time is the same as
        // before.
        _shownTimeAndFormat = null;
        Node.SetActive(false);
    }

    private void ShowClock(long seconds, bool isRunning)
    {
        Node.SetActive(true);
        // The tilt follows the parity of the seconds: 10 gives 8 degrees, 9 gives -8, and a clock
        // that is not running stands upright.
        ClockIcon.Rotation =
            !isRunning ? 0
            : seconds % 2 == 0 ? ClockTiltDegrees
            : -ClockTiltDegrees;
    }

    private bool TryChangeShownTime(long seconds, bool isSecondsOnly)
    {
        if (_shownTimeAndFormat == (seconds, isSecondsOnly))
            return false;
        _shownTimeAndFormat = (seconds, isSecondsOnly);
        return true;
    }
}

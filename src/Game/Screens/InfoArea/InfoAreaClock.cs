/*
 * Shows a duration, a count of seconds or the word for free, and rocks its icon while time runs.
 * Each Show method passes through Changes, which activates the node and lets the text be rebuilt
 * only when the value or its format differs.
 */
namespace RibbonRoom;

/// <summary>The timer beside the selected item's level; spawners, chests and bubbles share it.</summary>
public class InfoAreaClock : Component
{
    public Label ClockText = null!;
    public Node Icon = null!;

    private (long Seconds, bool InSeconds)? _shown;

    public void Show(long seconds, bool isRunning)
    {
        if (Changes(seconds, inSeconds: false, isRunning))
            ClockText.Text = DurationText.Of(seconds);
    }

    public void ShowSeconds(long seconds)
    {
        if (Changes(seconds, inSeconds: true, isRunning: true))
            ClockText.Text = seconds + LocalizedTexts.Get("key_second_sec");
    }

    public void ShowFree()
    {
        // Here -1 is only a key that marks the free text as shown.
        if (Changes(-1, inSeconds: false, isRunning: false))
            ClockText.Text = LocalizedTexts.Get("key_free");
    }

    public void Hide()
    {
        _shown = null;
        Node.SetActive(false);
    }

    private bool Changes(long seconds, bool inSeconds, bool isRunning)
    {
        Node.SetActive(true);
        // Set before the comparison below, so it follows isRunning even if the text stays. Even
        // seconds tilt it to 8, odd ones to -8.
        Icon.Rotation =
            !isRunning ? 0
            : seconds % 2 == 0 ? 8
            : -8;
        if (_shown == (seconds, inSeconds))
            return false;
        _shown = (seconds, inSeconds);
        return true;
    }
}

namespace RibbonRoom;

/// <summary>Shows the remaining time. The time can be set in every frame, because the text only changes with the seconds.</summary>
public sealed class CountdownText : Component
{
    /// <summary>The key of a text with {0} for the time, or empty to show only the time.</summary>
    public string FormatTextKey = "";

    private long? _shownSeconds;

    public void ShowTimeLeft(long milliseconds)
    {
        if (_shownSeconds == milliseconds / 1000)
            return;
        _shownSeconds = milliseconds / 1000;
        string time = TimeFormatter.GetCountdownText(milliseconds);
        Node.GetComponent<Label>()!.Text = FormatTextKey == "" ? time : Localizer.GetText(FormatTextKey, time);
    }
}

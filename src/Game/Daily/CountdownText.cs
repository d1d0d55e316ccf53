namespace RibbonRoom;

/// <summary>A time left that may be set every frame: its text is made only when it changes.</summary>
public sealed class CountdownText : Component
{
    /// <summary>A text with {0} for the time; without one the time stands alone.</summary>
    public string FormatTextKey = "";

    private long? _shownSeconds;

    public void ShowTimeLeft(long milliseconds)
    {
        if (_shownSeconds == milliseconds / 1000)
            return;
        _shownSeconds = milliseconds / 1000;
        string time = TimeTexts.GetCountdownText(milliseconds);
        Node.GetComponent<Label>()!.Text = FormatTextKey == "" ? time : Localizer.GetText(FormatTextKey, time);
    }
}

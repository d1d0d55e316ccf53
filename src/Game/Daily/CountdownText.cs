namespace RibbonRoom;

/// <summary>
/// Shows the remaining time. The time can be set in every frame, because a new text is only created when the shown seconds change.
/// </summary>
public sealed class CountdownText : Component
{
    /// <summary>The key of a text with {0} for the time. If it is empty, only the time is shown.</summary>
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

namespace RibbonRoom;

/// <summary>A time left that may be set every frame: its text is made only when it changes.</summary>
public sealed class CountdownText : Component
{
    /// <summary>A text with {0} for the time; without one the time stands alone.</summary>
    public string Sentence = "";

    private long? _shown;

    public void Show(long milliseconds)
    {
        if (_shown == milliseconds / 1000)
            return;
        _shown = milliseconds / 1000;
        string time = TimeTexts.GetCountdownText(milliseconds);
        Node.Get<Label>()!.Text = Sentence == "" ? time : Localizer.Text(Sentence, time);
    }
}

namespace RibbonRoom;

/// <summary>A time left that may be set every frame: its text is made only when it changes.</summary>
public sealed class DailyCountdown : Component
{
    /// <summary>A text with {0} for the time; without one the time stands alone.</summary>
    public string Sentence = "";

    private (long Seconds, string Language)? _shown;

    public void Show(long milliseconds)
    {
        var now = (Seconds: milliseconds / 1000, Texts.Language);
        if (_shown == now)
            return;
        _shown = now;
        string time = TimeTexts.GetCountdownText(now.Seconds * 1000);
        Node.Get<Label>()!.Text = Sentence == "" ? time : Localizer.Text(Sentence, time);
    }
}

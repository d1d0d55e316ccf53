namespace RibbonRoom;

/// <summary>
/// The short texts about the game on the splash screen. They are shown in random order, but never the same text twice in a row.
/// </summary>
public sealed class SplashScreenTips
{
    private const int TextCount = 20;

    private readonly Queue<string> _texts = new();
    private string? _lastText;

    /// <summary>Reads the texts again, in the current language.</summary>
    public void ReloadTexts()
    {
        _texts.Clear();
        foreach (var number in Enumerable.Range(1, TextCount).OrderBy(_ => Rng.PickInRangeForVisualEffect(0, 1)))
            _texts.Enqueue(Localizer.GetText("key_makeovertext_" + number));
    }

    public string GetNextText()
    {
        if (_texts.Count == 0)
            ReloadTexts();
        var text = _texts.Dequeue();
        if (text == _lastText)
        {
            _texts.Enqueue(text);
            text = _texts.Dequeue();
        }
        _lastText = text;
        return text;
    }
}

namespace Engine;

public sealed partial class Label
{
    /// <summary>The font size after shrinking.</summary>
    public float FontSizeAfterShrinking
    {
        get
        {
            GetUpdatedLayout();
            return _fontSizeAfterShrinking;
        }
    }

    public bool IsTooLargeForNode => !DoesTextFitNode(GetUpdatedLayout(), _fontSizeAfterShrinking);

    /// <summary>Gives all labels the smallest of their font sizes.</summary>
    public static void EqualizeFontSizes(IReadOnlyCollection<Label> labels)
    {
        foreach (var label in labels)
            label._maxFontSize = float.PositiveInfinity;
        var size = labels.Min(label => label.FontSizeAfterShrinking);
        foreach (var label in labels)
            label._maxFontSize = size;
    }

    private void ShrinkFontUntilTextFits()
    {
        const float LowestFontScale = 0.1f,
            ShrinkFactor = 0.96f;
        var minFontSize = FontSize * MathF.Max(MinFontScale, LowestFontScale);
        _fontSizeAfterShrinking = MathF.Min(FontSize, _maxFontSize);
        while (true)
        {
            _layout.BreakTextIntoLines(Wrap ? SizeAvailableForText.X / _fontSizeAfterShrinking : float.PositiveInfinity);
            if (_fontSizeAfterShrinking <= minFontSize || DoesTextFitNode(_layout, _fontSizeAfterShrinking))
                return;
            _fontSizeAfterShrinking = MathF.Max(_fontSizeAfterShrinking * ShrinkFactor, minFontSize);
        }
    }

    // True if the text fits at a font size. The height of a single line is ignored, because its node is often as small as the characters.
    private bool DoesTextFitNode(TextLayout layout, float fontSize)
    {
        var mustKeepPhrases = fontSize > FontSize * MinFontScaleToKeepPhrasesUnsplit;
        if (layout.HasSplitWord || (layout.HasSplitJapanesePhrase && mustKeepPhrases))
            return false;
        if (layout.WidthOfWidestLine * fontSize > SizeAvailableForText.X * 1.001f)
            return false;
        return layout.LineWidthsAndScales.Count < 2 || layout.GetHeight(LineHeight) * fontSize <= SizeAvailableForText.Y * 1.02f;
    }
}

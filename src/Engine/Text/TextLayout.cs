using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A text that is broken into lines. All sizes are in ems, so one layout works for every font size.</summary>
internal sealed class TextLayout
{
    public List<Glyph> Glyphs { get; } = [];

    /// <summary>The width and largest font scale of each line.</summary>
    public List<(float Width, float Scale)> LineWidthsAndScales { get; } = [];

    public float WidthOfWidestLine { get; private set; }

    /// <summary>True if a word was wider than a line and had to be broken.</summary>
    public bool HasSplitWord { get; private set; }

    /// <summary>True if a Japanese phrase was wider than a line and had to be continued on the next one.</summary>
    public bool HasSplitJapanesePhrase { get; private set; }

    public float GetHeight(float lineHeight)
    {
        var height = 0f;
        foreach (var line in LineWidthsAndScales)
            height += line.Scale * lineHeight;
        return height;
    }

    /// <summary>
    /// Breaks the text into as few lines as the width allows. The lines of a paragraph get lengths that are as equal as possible.
    /// </summary>
    public void BreakTextIntoLines(float maxWidth)
    {
        LineWidthsAndScales.Clear();
        WidthOfWidestLine = 0;
        HasSplitWord = false;
        HasSplitJapanesePhrase = false;
        var start = 0;
        while (start < Glyphs.Count)
        {
            var newLine = Glyphs.FindIndex(start, static glyph => glyph.CodePoint == '\n');
            var end = newLine < 0 ? Glyphs.Count : newLine + 1;
            BreakRangeIntoLines(start, end, FindBalancedLineWidth(start, end, maxWidth));
            start = end;
        }
    }

    private float FindBalancedLineWidth(int start, int end, float maxWidth)
    {
        var (lineCount, hasSplits) = CountLinesAndCheckForSplitWords(start, end, maxWidth);
        if (lineCount < 2 || hasSplits)
            return maxWidth;
        var tooNarrow = 0f;
        var wideEnough = maxWidth;
        while (wideEnough - tooNarrow > 0.1f)
        {
            var width = (tooNarrow + wideEnough) / 2;
            var (narrowLineCount, hasNarrowSplits) = CountLinesAndCheckForSplitWords(start, end, width);
            if (narrowLineCount > lineCount || hasNarrowSplits)
                tooNarrow = width;
            else
                wideEnough = width;
        }
        return wideEnough;
    }

    /// <summary>Returns how many lines the text needs at a width, and whether a word or phrase is split.</summary>
    private (int Count, bool HasSplits) CountLinesAndCheckForSplitWords(int start, int end, float maxWidth)
    {
        var glyphs = CollectionsMarshal.AsSpan(Glyphs)[..end];
        var count = 0;
        var hasSplits = false;
        while (start < end)
        {
            var lineEnd = FindBestLineEnd(glyphs, start, maxWidth);
            hasSplits |= lineEnd.BreaksWord || lineEnd.BreaksPhrase;
            start = lineEnd.Index;
            count++;
        }
        return (count, hasSplits);
    }

    private void BreakRangeIntoLines(int start, int end, float maxWidth)
    {
        var glyphs = CollectionsMarshal.AsSpan(Glyphs)[..end];
        while (start < end)
        {
            var lineEnd = FindBestLineEnd(glyphs, start, maxWidth);
            HasSplitWord |= lineEnd.BreaksWord;
            HasSplitJapanesePhrase |= lineEnd.BreaksPhrase;
            AddLine(glyphs[start..lineEnd.Index]);
            start = lineEnd.Index;
        }
    }

    private void AddLine(Span<Glyph> glyphs)
    {
        var x = 0f;
        var widthWithoutSpaces = 0f;
        var scale = 0f;
        foreach (ref var glyph in glyphs)
        {
            glyph.XFromLineStart = x;
            glyph.LineIndex = LineWidthsAndScales.Count;
            x += glyph.Advance;
            scale = MathF.Max(scale, glyph.Style.Scale);
            if (glyph.CodePoint > ' ')
                widthWithoutSpaces = x;
        }
        LineWidthsAndScales.Add((widthWithoutSpaces, scale));
        WidthOfWidestLine = MathF.Max(WidthOfWidestLine, widthWithoutSpaces);
    }

    private static (int Index, bool BreaksWord, bool BreaksPhrase) FindBestLineEnd(ReadOnlySpan<Glyph> glyphs, int start, float maxWidth)
    {
        var x = 0f;
        var lastBreak = -1;
        var lastBreakInPhrase = -1;
        for (var i = start; i < glyphs.Length; i++)
        {
            if (glyphs[i].CodePoint == '\n')
                return (i + 1, BreaksWord: false, BreaksPhrase: false);
            if (i > start && LineBreakRules.CanBreakLineAt(glyphs, i))
                lastBreak = i;
            else if (i > start && LineBreakRules.CanSplitJapanesePhraseBetween(glyphs[i - 1], glyphs[i]))
                lastBreakInPhrase = i;
            x += glyphs[i].Advance;
            const float RoundingTolerance = 1e-3f;
            var isTooWide = x > maxWidth + RoundingTolerance;
            var mayStickOut = glyphs[i].CodePoint == ' ' || i == start;
            if (!isTooWide || mayStickOut)
                continue;
            return ChooseEndOfTooWideLine(i, lastBreak, lastBreakInPhrase);
        }
        return (glyphs.Length, BreaksWord: false, BreaksPhrase: false);
    }

    private static (int Index, bool BreaksWord, bool BreaksPhrase) ChooseEndOfTooWideLine(
        int tooWideIndex,
        int lastBreak,
        int lastBreakInPhrase
    )
    {
        if (lastBreak >= 0)
            return (lastBreak, BreaksWord: false, BreaksPhrase: false);
        if (lastBreakInPhrase >= 0)
            return (lastBreakInPhrase, BreaksWord: false, BreaksPhrase: true);
        return (tooWideIndex, BreaksWord: true, BreaksPhrase: false);
    }
}

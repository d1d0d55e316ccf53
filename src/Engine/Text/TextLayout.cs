using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Letters broken into lines, all in ems, so that one layout serves every size.</summary>
internal sealed class TextLayout
{
    public List<Glyph> Glyphs { get; } = [];

    /// <summary>For each line its width and the size of its largest letter.</summary>
    public List<(float Width, float Scale)> Lines { get; } = [];

    public float Width { get; private set; }

    /// <summary>A word was wider than a whole line.</summary>
    public bool HasBrokenWord { get; private set; }

    /// <summary>A Japanese phrase was, which may go on in the next line.</summary>
    public bool HasBrokenPhrase { get; private set; }

    public float GetHeight(float lineHeight)
    {
        var height = 0f;
        foreach (var line in Lines)
            height += line.Scale * lineHeight;
        return height;
    }

    /// <summary>As few lines as the width allows, and those of a paragraph as even as they can be, so that no word stands alone at its end.</summary>
    public void BreakLines(float maxWidth)
    {
        Lines.Clear();
        (Width, HasBrokenWord, HasBrokenPhrase) = (0, false, false);
        for (var start = 0; start < Glyphs.Count; )
        {
            var end = Glyphs.FindIndex(start, static letter => letter.CodePoint == '\n') + 1;
            if (end == 0)
                end = Glyphs.Count;
            SetLines(start, end, FindNarrowestWidth(start, end, maxWidth));
            start = end;
        }
    }

    private float FindNarrowestWidth(int start, int end, float maxWidth)
    {
        var broken = (HasBrokenWord, HasBrokenPhrase);
        (HasBrokenWord, HasBrokenPhrase) = (false, false);
        var count = CountLines(start, end, maxWidth);
        var (low, high) = (0f, maxWidth);
        if (HasBrokenWord || HasBrokenPhrase || count < 2)
            low = high;
        while (high - low > 0.1f)
        {
            var middle = (low + high) / 2;
            (HasBrokenWord, HasBrokenPhrase) = (false, false);
            if (CountLines(start, end, middle) > count || HasBrokenWord || HasBrokenPhrase)
                low = middle;
            else
                high = middle;
        }
        (HasBrokenWord, HasBrokenPhrase) = broken;
        return high;
    }

    private int CountLines(int start, int end, float maxWidth)
    {
        var letters = CollectionsMarshal.AsSpan(Glyphs)[..end];
        var count = 0;
        for (; start < end; count++)
            start = FindLineEnd(letters, start, maxWidth);
        return count;
    }

    private void SetLines(int start, int end, float maxWidth)
    {
        var letters = CollectionsMarshal.AsSpan(Glyphs)[..end];
        while (start < end)
        {
            var next = FindLineEnd(letters, start, maxWidth);
            float x = 0,
                width = 0,
                scale = 0;
            foreach (ref var letter in letters[start..next])
            {
                (letter.X, letter.LineIndex) = (x, Lines.Count);
                x += letter.Advance;
                scale = MathF.Max(scale, letter.Style.Scale);
                if (letter.CodePoint > ' ')
                    width = x;
            }
            Lines.Add((width, scale));
            Width = MathF.Max(Width, width);
            start = next;
        }
    }

    private int FindLineEnd(ReadOnlySpan<Glyph> letters, int start, float maxWidth)
    {
        var (x, phrase, tear) = (0f, -1, -1);
        for (var i = start; i < letters.Length; i++)
        {
            if (letters[i].CodePoint == '\n')
                return i + 1;
            if (i > start && LineBreaks.CanBreak(letters, i))
                phrase = i;
            else if (i > start && LineBreaks.CanBreakInsidePhrase(letters[i - 1].CodePoint, letters[i].CodePoint))
                tear = i;
            x += letters[i].Advance;
            if (x <= maxWidth + 1e-3f || letters[i].CodePoint == ' ' || i == start)
                continue;
            if (phrase >= 0)
                return phrase;
            if (tear < 0)
                HasBrokenWord = true;
            else
                HasBrokenPhrase = true;
            return tear >= 0 ? tear : i;
        }
        return letters.Length;
    }
}

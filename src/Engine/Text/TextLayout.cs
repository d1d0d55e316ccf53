using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Letters broken into lines, all in ems, so that one layout serves every size.</summary>
internal sealed class TextLayout
{
    public List<Letter> Letters { get; } = [];

    /// <summary>For each line its width and the size of its largest letter.</summary>
    public List<(float Width, float Scale)> Lines { get; } = [];

    public float Width { get; private set; }

    /// <summary>A word was wider than a whole line.</summary>
    public bool BrokeAWord { get; private set; }

    /// <summary>A Japanese phrase was, which may go on in the next line.</summary>
    public bool ToreAPhrase { get; private set; }

    public float Height(float lineHeight)
    {
        var height = 0f;
        foreach (var line in Lines)
            height += line.Scale * lineHeight;
        return height;
    }

    /// <summary>As few lines as the width allows, and those as even as they can be, so that no word stands alone at the end.</summary>
    public void Break(float widest)
    {
        BreakAt(widest);
        if (BrokeAWord || ToreAPhrase || Lines.Count < 2)
            return;
        var (count, low, high) = (Lines.Count, 0f, Width);
        while (high - low > 0.1f)
        {
            var middle = (low + high) / 2;
            BreakAt(middle);
            if (BrokeAWord || ToreAPhrase || Lines.Count > count)
                low = middle;
            else
                high = middle;
        }
        BreakAt(high);
    }

    private void BreakAt(float widest)
    {
        Lines.Clear();
        (Width, BrokeAWord, ToreAPhrase) = (0, false, false);
        var letters = CollectionsMarshal.AsSpan(Letters);
        for (var start = 0; start < letters.Length; )
        {
            var end = LineEnd(letters, start, widest);
            float x = 0,
                width = 0,
                scale = 0;
            foreach (ref var letter in letters[start..end])
            {
                (letter.X, letter.Line) = (x, Lines.Count);
                x += letter.Advance;
                scale = MathF.Max(scale, letter.Style.Scale);
                if (letter.Code > ' ')
                    width = x;
            }
            Lines.Add((width, scale));
            Width = MathF.Max(Width, width);
            start = end;
        }
    }

    private int LineEnd(ReadOnlySpan<Letter> letters, int start, float widest)
    {
        var (x, phrase, tear) = (0f, -1, -1);
        for (var i = start; i < letters.Length; i++)
        {
            if (letters[i].Code == '\n')
                return i + 1;
            if (i > start && LineBreaks.MayBreak(letters, i))
                phrase = i;
            else if (i > start && LineBreaks.MayTear(letters[i - 1].Code, letters[i].Code))
                tear = i;
            x += letters[i].Advance;
            if (x <= widest + 1e-3f || letters[i].Code == ' ' || i == start)
                continue;
            if (phrase >= 0)
                return phrase;
            if (tear < 0)
                BrokeAWord = true;
            else
                ToreAPhrase = true;
            return tear >= 0 ? tear : i;
        }
        return letters.Length;
    }
}

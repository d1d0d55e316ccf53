using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Letters broken into lines, all in ems, so that one layout serves every size.</summary>
internal sealed class TextLayout
{
    public List<Glyph> Letters { get; } = [];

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

    /// <summary>As few lines as the width allows, and those of a paragraph as even as they can be, so that no word stands alone at its end.</summary>
    public void Break(float widest)
    {
        Lines.Clear();
        (Width, BrokeAWord, ToreAPhrase) = (0, false, false);
        for (var start = 0; start < Letters.Count; )
        {
            var end = Letters.FindIndex(start, static letter => letter.Code == '\n') + 1;
            if (end == 0)
                end = Letters.Count;
            SetLines(start, end, Narrowest(start, end, widest));
            start = end;
        }
    }

    private float Narrowest(int start, int end, float widest)
    {
        var broken = (BrokeAWord, ToreAPhrase);
        (BrokeAWord, ToreAPhrase) = (false, false);
        var count = CountLines(start, end, widest);
        var (low, high) = (0f, widest);
        if (BrokeAWord || ToreAPhrase || count < 2)
            low = high;
        while (high - low > 0.1f)
        {
            var middle = (low + high) / 2;
            (BrokeAWord, ToreAPhrase) = (false, false);
            if (CountLines(start, end, middle) > count || BrokeAWord || ToreAPhrase)
                low = middle;
            else
                high = middle;
        }
        (BrokeAWord, ToreAPhrase) = broken;
        return high;
    }

    private int CountLines(int start, int end, float widest)
    {
        var letters = CollectionsMarshal.AsSpan(Letters)[..end];
        var count = 0;
        for (; start < end; count++)
            start = LineEnd(letters, start, widest);
        return count;
    }

    private void SetLines(int start, int end, float widest)
    {
        var letters = CollectionsMarshal.AsSpan(Letters)[..end];
        while (start < end)
        {
            var next = LineEnd(letters, start, widest);
            float x = 0,
                width = 0,
                scale = 0;
            foreach (ref var letter in letters[start..next])
            {
                (letter.X, letter.Line) = (x, Lines.Count);
                x += letter.Advance;
                scale = MathF.Max(scale, letter.Style.Scale);
                if (letter.Code > ' ')
                    width = x;
            }
            Lines.Add((width, scale));
            Width = MathF.Max(Width, width);
            start = next;
        }
    }

    private int LineEnd(ReadOnlySpan<Glyph> letters, int start, float widest)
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

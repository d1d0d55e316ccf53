using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Letters broken into lines, all in ems, so that one layout serves every size.</summary>
internal sealed class TextLayout
{
    private const string NeverFirst = "、。，．！？：；）」』】ー〜…っゃゅょぁぃぅぇぉッャュョァィゥェォ!?.,)";

    public List<Letter> Letters { get; } = [];

    /// <summary>For each line its width and the size of its largest letter.</summary>
    public List<(float Width, float Scale)> Lines { get; } = [];

    public float Width { get; private set; }

    /// <summary>A word was wider than a whole line.</summary>
    public bool BrokeAWord { get; private set; }

    public float Height(float lineHeight)
    {
        var height = 0f;
        foreach (var line in Lines)
            height += line.Scale * lineHeight;
        return height;
    }

    public void Break(float widest)
    {
        Lines.Clear();
        (Width, BrokeAWord) = (0, false);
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
        var (x, lastBreak) = (0f, -1);
        for (var i = start; i < letters.Length; i++)
        {
            if (letters[i].Code == '\n')
                return i + 1;
            if (i > start && MayBreak(letters[i - 1].Code, letters[i].Code))
                lastBreak = i;
            x += letters[i].Advance;
            if (x <= widest + 1e-3f || letters[i].Code == ' ' || i == start)
                continue;
            BrokeAWord |= lastBreak < 0;
            return lastBreak < 0 ? i : lastBreak;
        }
        return letters.Length;
    }

    // Japanese breaks between any two letters; Korean, like the others, at spaces.
    private static bool MayBreak(int before, int after) =>
        after != ' ' && !NeverFirst.Contains((char)after) && (before is ' ' or '-' || IsJapanese(before) || IsJapanese(after));

    private static bool IsJapanese(int code) => code is >= 0x3000 and <= 0x30FF or >= 0x4E00 and <= 0x9FFF or >= 0xFF00 and <= 0xFFEF;
}

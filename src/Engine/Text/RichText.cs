using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>How a letter is to be shown; <c>Scale</c> is a share of the label's font size.</summary>
internal record struct GlyphStyle(
    float Scale,
    int Weight,
    Color? Color = null,
    Color? LowerColor = null,
    bool Underline = false,
    string? LinkValue = null
);

/// <summary>A letter or an inline picture, and after layout its place in ems.</summary>
internal struct Glyph
{
    public int CodePoint;
    public Sprite? Sprite;
    public GlyphStyle Style;
    public Font Font;
    public float Advance,
        X;
    public int LineIndex;
}

/// <summary>Reads the tags b, i, u, color, gradient, size, sprite, link and br. Anything else in angle brackets is plain text.</summary>
internal static class RichText
{
    public static void ParseText(string text, bool readsTags, int weight, float fontSize, List<Glyph> letters)
    {
        letters.Clear();
        var style = new GlyphStyle(1, weight);
        Stack<GlyphStyle>? outer = null;
        for (var i = 0; i < text.Length; )
        {
            var end = readsTags && text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end > 0 && ReadTag(text[(i + 1)..end], ref style, outer ??= [], fontSize, letters))
            {
                i = end + 1;
                continue;
            }
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out var length);
            i += length;
            // Phones put a mark behind some signs that asks for their coloured picture.
            if (rune.Value is not ('\r' or 0xFE0F))
                AddGlyph(letters, rune.Value is 0xA0 or 0x202F ? 0xA0 : rune.Value, style);
        }
    }

    private static bool ReadTag(string tag, ref GlyphStyle style, Stack<GlyphStyle> outer, float fontSize, List<Glyph> letters)
    {
        var name = tag.Split('=', ' ')[0];
        var value = tag.Contains('=') ? tag[(tag.IndexOf('=') + 1)..].Trim('"', '\'') : "";
        var colors = name is "color" or "gradient"
            ? value.Split(',').Select(hex => Color.TryParse(hex, out var color) ? color : (Color?)null).ToArray()
            : [];
        var next = style;
        switch (name)
        {
            case "/b" or "/i" or "/u" or "/color" or "/gradient" or "/size" or "/link":
                if (outer.Count > 0)
                    style = outer.Pop();
                return true;
            case "br":
                AddGlyph(letters, '\n', style);
                return true;
            case "sprite":
                var sprite = Sprite.Get(
                    int.TryParse(value, out var number) ? Label.SpriteNamesByNumber.GetValueOrDefault(number, "star") : value
                );
                letters.Add(
                    new Glyph
                    {
                        CodePoint = 0xFFFC,
                        Sprite = sprite,
                        Style = style,
                        Font = Font.GetFont(' ', style.Weight),
                        Advance = 1.2f * style.Scale,
                    }
                );
                return true;
            case "b":
                next.Weight = 700;
                break;
            case "i":
                break;
            case "u":
                next.Underline = true;
                break;
            case "link":
                next.LinkValue = value;
                break;
            case "color":
                (next.Color, next.LowerColor) = (colors[0], null);
                break;
            case "gradient":
                (next.Color, next.LowerColor) = (colors[0], colors[^1]);
                break;
            case "size" when float.TryParse(value.TrimEnd('%'), CultureInfo.InvariantCulture, out var size):
                next.Scale = value.EndsWith('%') ? size / 100 : (value[0] is '+' or '-' ? 1 : 0) + size / fontSize;
                break;
            default:
                return false;
        }
        outer.Push(style);
        style = next;
        return true;
    }

    private static void AddGlyph(List<Glyph> letters, int code, GlyphStyle style)
    {
        var shown = code == 0xA0 ? ' ' : code;
        var font = Font.GetFont(shown, style.Weight);
        if (letters.Count > 0 && letters[^1] is var before && before.Font == font)
            letters[^1] = before with { Advance = before.Advance + font.GetKerning(before.CodePoint, shown) * style.Scale };
        letters.Add(
            new Glyph
            {
                CodePoint = code,
                Style = style,
                Font = font,
                Advance = code == '\n' ? 0 : font.GetGlyph(shown).Advance * style.Scale,
            }
        );
    }
}

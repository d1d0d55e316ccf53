/*
 * Turns a label's marked-up string into a flat list of styled, measured glyphs that TextLayout can
 * break into lines. ParseIntoGlyphs walks the string once, carrying the current style and a stack
 * of the styles around it. TryApplyTag changes that style or adds a newline or sprite, while
 * ordinary characters go through AddGlyph. Widths are in ems with the style's scale already
 * applied, so the font size matters here only for size tags given in absolute units.
 */
using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>The style of a character. <c>Scale</c> is a share of the label's font size.</summary>
internal record struct GlyphStyle(
    float Scale,
    int Weight,
    Color? Color = null,
    Color? GradientBottomColor = null,
    bool IsUnderlined = false,
    string? LinkId = null
);

/// <summary>A character or an inline sprite. Its position, in ems, is set by the layout.</summary>
internal struct Glyph
{
    public int CodePoint;
    public Sprite? Sprite;
    public GlyphStyle Style;
    public Font Font;
    /// <summary>
    /// Advance includes the style's scale and the kerning towards the next glyph. XFromLineStart
    /// and LineIndex hold nothing useful until TextLayout has broken the text, and are overwritten
    /// when it does so again.
    /// </summary>
    public float Advance,
        XFromLineStart;
    public int LineIndex;

    /// <summary>Whether a line may end after this character. Null if the usual rules decide.</summary>
    public bool? CanEndLine;
}

/// <summary>Parses the tags b, i, u, color, gradient, size, sprite, link and br. Anything else in angle brackets is plain text.</summary>
internal static class RichText
{
    /// <summary>
    /// Kept in the glyph under its own code, because LineBreaks and TextLayout treat only ' ' as a
    /// space where a line can end. It is measured as a normal space.
    /// </summary>
    public const int NoBreakSpace = 0xA0;
    private const int ZeroWidthSpace = 0x200B,
        WordJoiner = 0x2060,
        NarrowNoBreakSpace = 0x202F,
        EmojiVariationSelector = 0xFE0F,
        ObjectReplacementCharacter = 0xFFFC;

    public static void ParseIntoGlyphs(string text, bool readsTags, int weight, float fontSize, List<Glyph> glyphs)
    {
        glyphs.Clear();
        var style = new GlyphStyle(1, weight);
        Stack<GlyphStyle>? outerStyles = null;
        var i = 0;
        while (i < text.Length)
        {
            var tagEnd = readsTags && text[i] == '<' ? text.IndexOf('>', i) : -1;
            // If the tag is rejected, only the '<' becomes a glyph and scanning goes on right
            // behind it. In "1 < 2 <b>x", the first '<' is shown and <b> still works.
            var isTag = tagEnd > 0 && TryApplyTag(text[(i + 1)..tagEnd], ref style, outerStyles ??= [], fontSize, glyphs);
            if (isTag)
            {
                i = tagEnd + 1;
                continue;
            }
            // An unpaired surrogate decodes to the replacement character with length 1, so the
            // loop still advances.
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out var length);
            i += length;
            if (rune.Value is ZeroWidthSpace or WordJoiner)
                SetLineBreakAfterLastGlyph(glyphs, isAllowed: rune.Value == ZeroWidthSpace);
            // Phones add an invisible character after some symbols to request their colored version. It is ignored.
            else if (rune.Value is not ('\r' or EmojiVariationSelector))
                AddGlyph(glyphs, rune.Value is NarrowNoBreakSpace ? NoBreakSpace : rune.Value, style);
        }
    }

    private static void SetLineBreakAfterLastGlyph(List<Glyph> glyphs, bool isAllowed)
    {
        // Glyph is a struct, so the changed copy has to be stored back. At the start of the text
        // there is no glyph to mark, and the character has no effect.
        if (glyphs.Count > 0)
            glyphs[^1] = glyphs[^1] with { CanEndLine = isAllowed };
    }

    private static bool TryApplyTag(string tag, ref GlyphStyle style, Stack<GlyphStyle> outerStyles, float fontSize, List<Glyph> glyphs)
    {
        var name = tag.Split('=', ' ')[0];
        var value = tag.Contains('=') ? tag[(tag.IndexOf('=') + 1)..].Trim('"', '\'') : "";
        var next = style;
        switch (name)
        {
            // The name of a closing tag is not compared with the opening one: it restores the
            // style before the latest open tag. A surplus closing tag is swallowed.
            case "/b" or "/i" or "/u" or "/color" or "/gradient" or "/size" or "/link":
                if (outerStyles.Count > 0)
                    style = outerStyles.Pop();
                return true;
            case "br":
                AddGlyph(glyphs, '\n', style);
                return true;
            case "sprite":
                AddSprite(glyphs, value, style);
                return true;
            case "b":
                next.Weight = 700;
                break;
            // Changes nothing, but the style is still pushed below so that </i> has its own entry
            // to pop.
            case "i":
                break;
            case "u":
                next.IsUnderlined = true;
                break;
            case "link":
                next.LinkId = value;
                break;
            case "color":
                next.Color = ParseColor(value.Split(',')[0]);
                next.GradientBottomColor = null;
                break;
            case "gradient":
                var colors = value.Split(',');
                next.Color = ParseColor(colors[0]);
                next.GradientBottomColor = ParseColor(colors[^1]);
                break;
            // An unreadable number, including an empty value, fails this condition and leaves the
            // tag as plain text. This also makes value[0] valid below.
            case "size" when float.TryParse(value.TrimEnd('%'), CultureInfo.InvariantCulture, out var size):
                var isChange = value[0] is '+' or '-';
                // At font size 24, "150%" and "36" both give 1.5, and "+6" gives 1 + 6/24 = 1.25.
                // The result replaces the surrounding scale, so nested sizes do not multiply.
                if (value.EndsWith('%'))
                    next.Scale = size / 100;
                else
                    next.Scale = (isChange ? 1 : 0) + size / fontSize;
                break;
            default:
                return false;
        }
        outerStyles.Push(style);
        style = next;
        return true;
    }

    private static Color? ParseColor(string text) => Color.TryParse(text, out var color) ? color : null;

    private static void AddSprite(List<Glyph> glyphs, string nameOrNumber, GlyphStyle style)
    {
        var name = nameOrNumber;
        if (int.TryParse(nameOrNumber, out var number))
            name = Label.SpriteNamesByTagNumber.GetValueOrDefault(number, "star");
        glyphs.Add(
            new Glyph
            {
                CodePoint = ObjectReplacementCharacter,
                Sprite = Sprite.Get(name),
                Style = style,
                Font = Font.GetFontForLetter(' ', style.Weight),
                Advance = 1.2f * style.Scale,
            }
        );
    }

    private static void AddGlyph(List<Glyph> glyphs, int codePoint, GlyphStyle style)
    {
        var shownCode = codePoint == NoBreakSpace ? ' ' : codePoint;
        var font = Font.GetFontForLetter(shownCode, style.Weight);
        // Kerning depends on the following character, so it is added to the previous glyph once
        // this one is known, and only within one font.
        if (glyphs.Count > 0 && glyphs[^1].Font == font)
        {
            var previous = glyphs[^1];
            previous.Advance += font.GetKerning(previous.CodePoint, shownCode) * style.Scale;
            glyphs[^1] = previous;
        }
        glyphs.Add(
            new Glyph
            {
                CodePoint = codePoint,
                Style = style,
                Font = font,
                Advance = codePoint == '\n' ? 0 : font.GetGlyphAndAdvance(shownCode).Advance * style.Scale,
            }
        );
    }
}

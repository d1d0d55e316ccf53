using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>One typeface, measured in ems. Letters are set with pair distances; none of the game's languages needs more shaping.</summary>
internal sealed class Font
{
    /// <summary>The size at which all text is measured and set before it is scaled.</summary>
    public const float Em = 100;

    private const string LinuxFonts = "/usr/share/fonts";

    private static readonly Dictionary<string, Font> Loaded = [];
    private static readonly Dictionary<(int Letter, int Weight), Font> Chosen = [];
    private static bool _toldOfSystemFonts;

    private readonly Dictionary<int, (ushort Glyph, float Advance)> _letters = [];
    private readonly Dictionary<(int, int), float> _pairs = [];
    private SKShaper? _shaper;

    private Font(SKTypeface typeface) =>
        Skia = new SKFont(typeface, Em)
        {
            Hinting = SKFontHinting.None,
            Subpixel = true,
            LinearMetrics = true,
            Edging = SKFontEdging.Antialias,
        };

    public SKFont Skia { get; }

    /// <summary>The game's font if it has the letter, else the Korean, the Japanese or one of the system.</summary>
    public static Font For(int letter, int weight)
    {
        if (Chosen.TryGetValue((letter, weight), out var font))
            return font;
        font = weight switch
        {
            < 550 => Load("fredoka/500Medium/Fredoka_500Medium"),
            < 650 => Load("fredoka/600SemiBold/Fredoka_600SemiBold"),
            _ => Load("fredoka/700Bold/Fredoka_700Bold"),
        };
        if (letter > ' ' && font.Letter(letter).Glyph == 0)
        {
            var other = Load(
                letter is >= 0xAC00 and <= 0xD7AF or >= 0x3130 and <= 0x318F
                    ? "jua/400Regular/Jua_400Regular"
                    : "mochiy-pop-one/400Regular/MochiyPopOne_400Regular"
            );
            if (other.Letter(letter).Glyph != 0)
                font = other;
            else if (SKFontManager.Default.MatchCharacter(letter) is { } system)
                font = new Font(system);
        }
        return Chosen[(letter, weight)] = font;
    }

    /// <summary>Where the game's fonts were never fetched there is nothing to ask, and every letter passes.</summary>
    public static bool ComesWithTheGame(int letter)
    {
        var font = For(letter, 600);
        return _toldOfSystemFonts || (Loaded.ContainsValue(font) && font.Letter(letter).Glyph != 0);
    }

    public (ushort Glyph, float Advance) Letter(int letter)
    {
        if (_letters.TryGetValue(letter, out var known))
            return known;
        var glyph = Skia.GetGlyph(letter);
        return _letters[letter] = (glyph, Skia.MeasureText([glyph]) / Em);
    }

    /// <summary>How much closer or farther the second letter stands after the first.</summary>
    public float Kerning(int first, int second)
    {
        if (first >= 0x250 || second >= 0x250 || Skia.Typeface.GlyphCount == 0)
            return 0;
        if (_pairs.TryGetValue((first, second), out var known))
            return known;
        var pair = (_shaper ??= new SKShaper(Skia.Typeface)).Shape($"{(char)first}{(char)second}", Skia);
        return _pairs[(first, second)] = pair.Points.Length == 2 ? pair.Points[1].X / Em - Letter(first).Advance : 0;
    }

    private static Font Load(string file)
    {
        if (Loaded.TryGetValue(file, out var font))
            return font;
        var path = Path.Combine(Assets.ArtFolder, "node_modules", "@expo-google-fonts", file + ".ttf");
        var typeface = File.Exists(path) ? SKTypeface.FromFile(path) : null;
        if (typeface is null && !_toldOfSystemFonts)
        {
            _toldOfSystemFonts = true;
            Log.Warning("The game's fonts are missing, so the system's are used. With npm installed, the next build fetches them.");
        }
        return Loaded[file] = new Font(typeface ?? SystemTypeface());
    }

    // The Linux build of Skia needs no system library, and so knows none of the system's fonts: there they are found as files.
    private static SKTypeface SystemTypeface()
    {
        var known = SKTypeface.FromFamilyName(null, SKFontStyle.Bold);
        if (HasLatinLetters(known) || !Directory.Exists(LinuxFonts))
            return known ?? SKTypeface.Default;
        return Directory
            .EnumerateFiles(LinuxFonts, "*.?tf", new EnumerationOptions { RecurseSubdirectories = true })
            .OrderByDescending(path => path.EndsWith("Sans-Bold.ttf", StringComparison.Ordinal))
            .ThenBy(path => path, StringComparer.Ordinal)
            .Select(path => SKTypeface.FromFile(path))
            .FirstOrDefault(HasLatinLetters)
            ?? SKTypeface.Default;
    }

    private static bool HasLatinLetters(SKTypeface? typeface)
    {
        using var font = typeface is null ? null : new SKFont(typeface);
        return font?.GetGlyph('a') > 0;
    }
}

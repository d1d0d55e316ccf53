using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>One typeface, measured in ems. Letters are set with pair distances; none of the game's languages needs more shaping.</summary>
internal sealed class Font
{
    /// <summary>The size at which all text is measured and set before it is scaled.</summary>
    public const float EmSize = 100;

    private static readonly Dictionary<string, Font> FontsByFile = [];
    private static readonly Dictionary<(int Letter, int Weight), Font> FontsByGlyph = [];

    /// <summary>Shown as empty boxes until a font of the system is found for them.</summary>
    private static readonly List<(int Letter, int Weight)> MissingGlyphs = [];
    private static bool _isSearchingGlyphs;
    private static bool _usesSystemFonts;

    private readonly Dictionary<int, (ushort Glyph, float Advance)> _glyphsByCode = [];
    private readonly Dictionary<(int, int), float> _kerningByPair = [];
    private SKShaper? _shaper;

    private Font(SKTypeface typeface) =>
        SkiaFont = new SKFont(typeface, EmSize)
        {
            Hinting = SKFontHinting.None,
            Subpixel = true,
            LinearMetrics = true,
            Edging = SKFontEdging.Antialias,
        };

    /// <summary>How often boxes have become letters since the start.</summary>
    public static int FallbackFontRevision { get; private set; }

    /// <summary>Whether a build has brought the game's fonts here: npm writes this list last. A published game has them without it.</summary>
    public static bool AreGameFontsInstalled => File.Exists(Path.Combine(Assets.ArtFolder, "node_modules", ".package-lock.json"));

    /// <summary>Each system has others, and tests shall go alike everywhere.</summary>
    public static bool AllowsSystemFonts { get; set; } = true;

    public SKFont SkiaFont { get; }

    /// <summary>The game's font if it has the letter, else the Korean, the Japanese or one of the system.</summary>
    public static Font GetFont(int letter, int weight)
    {
        if (FontsByGlyph.TryGetValue((letter, weight), out var font))
            return font;
        font = weight switch
        {
            < 550 => Load("fredoka/500Medium/Fredoka_500Medium"),
            < 650 => Load("fredoka/600SemiBold/Fredoka_600SemiBold"),
            _ => Load("fredoka/700Bold/Fredoka_700Bold"),
        };
        if (letter > ' ' && font.GetGlyph(letter).Glyph == 0)
        {
            var other = Load(
                letter is >= 0xAC00 and <= 0xD7AF or >= 0x3130 and <= 0x318F
                    ? "jua/400Regular/Jua_400Regular"
                    : "mochiy-pop-one/400Regular/MochiyPopOne_400Regular"
            );
            if (other.GetGlyph(letter).Glyph != 0)
                font = other;
            else if (AllowsSystemFonts && SKFontManager.Default.MatchCharacter(letter) is { } system)
                font = new Font(system);
            else if (AllowsSystemFonts && OperatingSystem.IsLinux())
                MissingGlyphs.Add((letter, weight));
        }
        FontsByGlyph[(letter, weight)] = font;
        if (MissingGlyphs.Count > 0 && !_isSearchingGlyphs)
            FindMissingGlyphs().FireAndForget();
        return FontsByGlyph[(letter, weight)];
    }

    private static async Task FindMissingGlyphs()
    {
        _isSearchingGlyphs = true;
        while (MissingGlyphs.Count > 0)
        {
            var sought = MissingGlyphs.ToList();
            MissingGlyphs.Clear();
            var found = await BackgroundJobs.Run(() => SystemFonts.FindTypefaces(sought.Select(each => each.Letter)));
            var fonts = found.Values.Distinct().ToDictionary(typeface => typeface, typeface => new Font(typeface));
            foreach (var each in sought.Where(each => found.ContainsKey(each.Letter)))
                FontsByGlyph[each] = fonts[found[each.Letter]];
            FallbackFontRevision += Math.Min(1, found.Count);
        }
        _isSearchingGlyphs = false;
    }

    /// <summary>Where the game's fonts were never fetched there is nothing to ask, and every letter passes.</summary>
    public static bool IsInGameFonts(int letter)
    {
        var font = GetFont(letter, 600);
        return _usesSystemFonts || (FontsByFile.ContainsValue(font) && font.GetGlyph(letter).Glyph != 0);
    }

    public (ushort Glyph, float Advance) GetGlyph(int letter)
    {
        if (_glyphsByCode.TryGetValue(letter, out var known))
            return known;
        var glyph = SkiaFont.GetGlyph(letter);
        return _glyphsByCode[letter] = (glyph, SkiaFont.MeasureText([glyph]) / EmSize);
    }

    /// <summary>How much closer or farther the second letter stands after the first.</summary>
    public float GetKerning(int first, int second)
    {
        if (first >= 0x250 || second >= 0x250 || SkiaFont.Typeface.GlyphCount == 0)
            return 0;
        if (_kerningByPair.TryGetValue((first, second), out var known))
            return known;
        var pair = (_shaper ??= new SKShaper(SkiaFont.Typeface)).Shape($"{(char)first}{(char)second}", SkiaFont);
        return _kerningByPair[(first, second)] = pair.Points.Length == 2 ? pair.Points[1].X / EmSize - GetGlyph(first).Advance : 0;
    }

    private static Font Load(string file)
    {
        if (FontsByFile.TryGetValue(file, out var font))
            return font;
        var path = Path.Combine(Assets.ArtFolder, "node_modules", "@expo-google-fonts", file + ".ttf");
        var typeface = File.Exists(path) ? SKTypeface.FromFile(path) : null;
        if (typeface is null && !_usesSystemFonts)
        {
            _usesSystemFonts = true;
            Log.Warning(
                "The game's fonts are missing, so the fonts of the system are used. If npm is installed, the next build downloads them."
            );
        }
        return FontsByFile[file] = new Font(typeface ?? FindSystemTypeface());
    }

    private static SKTypeface FindSystemTypeface()
    {
        if (!AllowsSystemFonts)
            return SKTypeface.Empty;
        var known = SKTypeface.FromFamilyName(null, SKFontStyle.Bold);
        return SystemFonts.HasGlyph(known, 'a')
            ? known!
            : SystemFonts.FindTypefaces(['a']).GetValueOrDefault('a') ?? known ?? SKTypeface.Default;
    }
}

using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>
/// A typeface. Its sizes are in ems (multiples of the font size). Characters are placed with kerning only, because the game's languages
/// need no other text shaping.
/// </summary>
internal sealed class Font
{
    /// <summary>The font size at which text is measured and drawn before it is scaled.</summary>
    public const float UnscaledFontSize = 100;

    private const int FirstNonLatinCodePoint = 0x250;
    private static readonly Dictionary<string, Font> FontsByFile = [];
    private static readonly PerGame<FontSearch> CurrentSearch = new(static () => new());
    private static bool _areGameFontsMissing;

    private readonly Dictionary<int, (ushort Glyph, float Advance)> _glyphsByCodePoint = [];
    private readonly Dictionary<(int, int), float> _kerningByPair = [];
    private SKShaper? _shaper;

    private Font(SKTypeface typeface) =>
        SkiaFont = new SKFont(typeface, UnscaledFontSize)
        {
            Hinting = SKFontHinting.None,
            Subpixel = true,
            LinearMetrics = true,
            Edging = SKFontEdging.Antialias,
        };

    /// <summary>
    /// How often system fonts have been found for missing characters since the start. When this changes, texts must be laid out again.
    /// </summary>
    public static int FallbackFontRevision => CurrentSearch.Value.FallbackFontRevision;

    /// <summary>True if the game's fonts were installed by npm, which writes this file last.</summary>
    public static bool AreGameFontsInstalled => File.Exists(Path.Combine(Assets.ArtFolder, "node_modules", ".package-lock.json"));

    /// <summary>False in tests, because systems have different fonts and the results must be the same everywhere.</summary>
    public static bool AllowsSystemFonts { get; set; } = true;

    public SKFont SkiaFont { get; }

    /// <summary>
    /// Returns the game's main font if it has the character, otherwise the Korean or Japanese font, or a font of the system.
    /// </summary>
    public static Font GetFontForLetter(int codePoint, int weight)
    {
        var search = CurrentSearch.Value;
        if (search.FontsByLetterAndWeight.TryGetValue((codePoint, weight), out var cachedFont))
            return cachedFont;
        search.FontsByLetterAndWeight[(codePoint, weight)] = FindFontOrRequestSearch(codePoint, weight, search);
        if (search.LettersWithoutFont.Count > 0 && !search.IsSearchingSystemFonts)
            FindSystemFontsForMissingLetters(search).FireAndForget();
        // When tests control the time, the search runs synchronously, so it may already have found another font.
        return search.FontsByLetterAndWeight[(codePoint, weight)];
    }

    private static Font FindFontOrRequestSearch(int codePoint, int weight, FontSearch search)
    {
        var mainFont = LoadMainFont(weight);
        if (codePoint <= ' ' || mainFont.GetGlyphAndAdvance(codePoint).Glyph != 0)
            return mainFont;
        var asianFont = LoadAsianFont(codePoint);
        if (asianFont.GetGlyphAndAdvance(codePoint).Glyph != 0)
            return asianFont;
        if (!AllowsSystemFonts)
            return mainFont;

        var systemTypeface = SKFontManager.Default.MatchCharacter(codePoint);
        if (systemTypeface is not null)
            return new Font(systemTypeface);
        if (OperatingSystem.IsLinux())
            search.LettersWithoutFont.Add((codePoint, weight));
        return mainFont;
    }

    private static Font LoadMainFont(int weight) =>
        weight switch
        {
            < 550 => Load("fredoka/500Medium/Fredoka_500Medium"),
            < 650 => Load("fredoka/600SemiBold/Fredoka_600SemiBold"),
            _ => Load("fredoka/700Bold/Fredoka_700Bold"),
        };

    private static Font LoadAsianFont(int codePoint)
    {
        var isKorean = codePoint is >= 0xAC00 and <= 0xD7AF or >= 0x3130 and <= 0x318F;
        return Load(isKorean ? "jua/400Regular/Jua_400Regular" : "mochiy-pop-one/400Regular/MochiyPopOne_400Regular");
    }

    private static async Task FindSystemFontsForMissingLetters(FontSearch search)
    {
        search.IsSearchingSystemFonts = true;
        while (search.LettersWithoutFont.Count > 0)
        {
            var missingLetters = search.LettersWithoutFont.ToList();
            search.LettersWithoutFont.Clear();
            var typefacesByLetter = await BackgroundJobs.Run(() =>
                SystemFonts.FindTypefaces(missingLetters.Select(missing => missing.Letter))
            );
            AssignTypefacesToMissingLetters(missingLetters, typefacesByLetter, search);
        }
        search.IsSearchingSystemFonts = false;
    }

    private static void AssignTypefacesToMissingLetters(
        List<(int Letter, int Weight)> missingLetters,
        Dictionary<int, SKTypeface> typefacesByLetter,
        FontSearch search
    )
    {
        var fontsByTypeface = typefacesByLetter.Values.Distinct().ToDictionary(typeface => typeface, typeface => new Font(typeface));
        foreach (var missing in missingLetters)
            if (typefacesByLetter.TryGetValue(missing.Letter, out var typeface))
                search.FontsByLetterAndWeight[missing] = fontsByTypeface[typeface];
        if (typefacesByLetter.Count > 0)
            search.FallbackFontRevision++;
    }

    /// <summary>
    /// True if one of the game's fonts has the character. If these fonts are not installed, this cannot be checked, so the result is always
    /// true.
    /// </summary>
    public static bool CanGameFontsShowLetter(int codePoint)
    {
        var font = GetFontForLetter(codePoint, 600);
        return _areGameFontsMissing || (FontsByFile.ContainsValue(font) && font.GetGlyphAndAdvance(codePoint).Glyph != 0);
    }

    public (ushort Glyph, float Advance) GetGlyphAndAdvance(int codePoint)
    {
        if (_glyphsByCodePoint.TryGetValue(codePoint, out var cachedGlyph))
            return cachedGlyph;
        var glyph = SkiaFont.GetGlyph(codePoint);
        var advance = SkiaFont.MeasureText([glyph]) / UnscaledFontSize;
        _glyphsByCodePoint[codePoint] = (glyph, advance);
        return (glyph, advance);
    }

    public float GetKerning(int first, int second)
    {
        if (first >= FirstNonLatinCodePoint || second >= FirstNonLatinCodePoint || SkiaFont.Typeface.GlyphCount == 0)
            return 0;
        if (_kerningByPair.TryGetValue((first, second), out var cachedKerning))
            return cachedKerning;
        _shaper ??= new SKShaper(SkiaFont.Typeface);
        var pair = _shaper.Shape($"{(char)first}{(char)second}", SkiaFont);
        var kerning = pair.Points.Length == 2 ? pair.Points[1].X / UnscaledFontSize - GetGlyphAndAdvance(first).Advance : 0;
        _kerningByPair[(first, second)] = kerning;
        return kerning;
    }

    private static Font Load(string fileName)
    {
        if (FontsByFile.TryGetValue(fileName, out var cachedFont))
            return cachedFont;
        var path = Path.Combine(Assets.ArtFolder, "node_modules", "@expo-google-fonts", fileName + ".ttf");
        var typeface = File.Exists(path) ? SKTypeface.FromFile(path) : null;
        if (typeface is null)
            WarnOnceAboutMissingFonts();
        var font = new Font(typeface ?? FindSystemTypefaceForMissingFont());
        FontsByFile[fileName] = font;
        return font;
    }

    private static void WarnOnceAboutMissingFonts()
    {
        if (_areGameFontsMissing)
            return;
        _areGameFontsMissing = true;
        Log.Warning(
            "The game's fonts are missing, so the fonts of the system are used. If npm is installed, the next build downloads them."
        );
    }

    private static SKTypeface FindSystemTypefaceForMissingFont()
    {
        if (!AllowsSystemFonts)
            return SKTypeface.Empty;
        var defaultTypeface = SKTypeface.FromFamilyName(null, SKFontStyle.Bold);
        if (SystemFonts.HasGlyph(defaultTypeface, 'a'))
            return defaultTypeface!;
        return SystemFonts.FindTypefaces(['a']).GetValueOrDefault('a') ?? defaultTypeface ?? SKTypeface.Default;
    }

    /// <summary>
    /// The fonts of single characters. A restart of the game interrupts the search for fonts of the system, so the next game starts its own.
    /// </summary>
    private sealed class FontSearch
    {
        public readonly Dictionary<(int Letter, int Weight), Font> FontsByLetterAndWeight = [];

        /// <summary>Characters that are shown as empty boxes until a system font is found for them.</summary>
        public readonly List<(int Letter, int Weight)> LettersWithoutFont = [];
        public bool IsSearchingSystemFonts;
        public int FallbackFontRevision;
    }
}

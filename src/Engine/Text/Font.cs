using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>One typeface, measured in ems. Letters are set with pair distances; none of the game's languages needs more shaping.</summary>
internal sealed class Font
{
    /// <summary>The size at which all text is measured and set before it is scaled.</summary>
    public const float Em = 100;

    private static readonly Dictionary<string, Font> Loaded = [];
    private static readonly Dictionary<(int Letter, int Weight), Font> Chosen = [];

    /// <summary>Shown as empty boxes until a font of the system is found for them.</summary>
    private static readonly List<(int Letter, int Weight)> Sought = [];
    private static bool _isSeeking;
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

    /// <summary>How often boxes have become letters since the start.</summary>
    public static int Finds { get; private set; }

    /// <summary>Whether a build has brought the game's fonts here: npm writes this list last. A published game has them without it.</summary>
    public static bool AreFetched => File.Exists(Path.Combine(Assets.ArtFolder, "node_modules", ".package-lock.json"));

    /// <summary>Each system has others, and tests shall go alike everywhere.</summary>
    public static bool TakesSystemFonts { get; set; } = true;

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
            else if (TakesSystemFonts && SKFontManager.Default.MatchCharacter(letter) is { } system)
                font = new Font(system);
            else if (TakesSystemFonts && OperatingSystem.IsLinux())
                Sought.Add((letter, weight));
        }
        Chosen[(letter, weight)] = font;
        if (Sought.Count > 0 && !_isSeeking)
            Seek().Forget();
        return Chosen[(letter, weight)];
    }

    private static async Task Seek()
    {
        _isSeeking = true;
        while (Sought.Count > 0)
        {
            var sought = Sought.ToList();
            Sought.Clear();
            var found = await BackgroundJobs.Run(() => SystemFonts.Find(sought.Select(each => each.Letter)));
            var fonts = found.Values.Distinct().ToDictionary(typeface => typeface, typeface => new Font(typeface));
            foreach (var each in sought.Where(each => found.ContainsKey(each.Letter)))
                Chosen[each] = fonts[found[each.Letter]];
            Finds += Math.Min(1, found.Count);
        }
        _isSeeking = false;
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

    private static SKTypeface SystemTypeface()
    {
        if (!TakesSystemFonts)
            return SKTypeface.Empty;
        var known = SKTypeface.FromFamilyName(null, SKFontStyle.Bold);
        return SystemFonts.Has(known, 'a') ? known! : SystemFonts.Find(['a']).GetValueOrDefault('a') ?? known ?? SKTypeface.Default;
    }
}

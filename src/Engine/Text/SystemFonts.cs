using SkiaSharp;

namespace Engine;

/// <summary>Finds the installed fonts on Linux by searching the font folder, because Skia's build for Linux cannot list them.</summary>
internal static class SystemFonts
{
    private const string LinuxFontFolder = "/usr/share/fonts";

    private static readonly string[] FontFileExtensions = [".ttf", ".otf", ".ttc"];

    private static IEnumerable<string> FontFiles =>
        Directory.Exists(LinuxFontFolder)
            ? Directory
                .EnumerateFiles(LinuxFontFolder, "*.*", new EnumerationOptions { RecurseSubdirectories = true })
                .Where(path => FontFileExtensions.Contains(Path.GetExtension(path)))
                .OrderByDescending(path => path.EndsWith("Sans-Bold.ttf", StringComparison.Ordinal))
                .ThenBy(path => path, StringComparer.Ordinal)
            : [];

    /// <summary>
    /// Returns the first font found for each character. This may open thousands of files, so it should not run on the main thread.
    /// </summary>
    public static Dictionary<int, SKTypeface> FindTypefaces(IEnumerable<int> codePoints)
    {
        var missingLetters = codePoints.ToHashSet();
        var typefacesByLetter = new Dictionary<int, SKTypeface>();
        foreach (var path in FontFiles)
        {
            if (missingLetters.Count == 0)
                break;
            var typeface = SKTypeface.FromFile(path);
            var foundLetters = missingLetters.Where(letter => HasGlyph(typeface, letter)).ToList();
            if (foundLetters.Count == 0)
                typeface?.Dispose();
            foreach (var letter in foundLetters)
                typefacesByLetter[letter] = typeface!;
            missingLetters.ExceptWith(foundLetters);
        }
        return typefacesByLetter;
    }

    public static bool HasGlyph(SKTypeface? typeface, int codePoint)
    {
        using var font = typeface is null ? null : new SKFont(typeface);
        return font?.GetGlyph(codePoint) > 0;
    }
}

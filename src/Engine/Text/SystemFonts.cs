using SkiaSharp;

namespace Engine;

/// <summary>The fonts of a Linux system. Skia's build for it needs no system library, and so knows none of them: they are found as files.</summary>
internal static class SystemFonts
{
    private const string Folder = "/usr/share/fonts";

    private static readonly string[] FileExtensions = [".ttf", ".otf", ".ttc"];

    private static IEnumerable<string> FontFiles =>
        Directory.Exists(Folder)
            ? Directory
                .EnumerateFiles(Folder, "*.*", new EnumerationOptions { RecurseSubdirectories = true })
                .Where(path => FileExtensions.Contains(Path.GetExtension(path)))
                .OrderByDescending(path => path.EndsWith("Sans-Bold.ttf", StringComparison.Ordinal))
                .ThenBy(path => path, StringComparer.Ordinal)
            : [];

    /// <summary>For each of these letters the first font that has it. There may be thousands to open, so no frame should wait for it.</summary>
    public static Dictionary<int, SKTypeface> FindTypefaces(IEnumerable<int> letters)
    {
        var missingLetters = letters.ToHashSet();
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

    public static bool HasGlyph(SKTypeface? typeface, int letter)
    {
        using var font = typeface is null ? null : new SKFont(typeface);
        return font?.GetGlyph(letter) > 0;
    }
}

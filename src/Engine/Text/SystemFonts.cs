using SkiaSharp;

namespace Engine;

/// <summary>The fonts of a Linux system. Skia's build for it needs no system library, and so knows none of them: they are found as files.</summary>
internal static class SystemFonts
{
    private const string Folder = "/usr/share/fonts";

    private static readonly string[] Endings = [".ttf", ".otf", ".ttc"];

    private static IEnumerable<string> Files =>
        Directory.Exists(Folder)
            ? Directory
                .EnumerateFiles(Folder, "*.*", new EnumerationOptions { RecurseSubdirectories = true })
                .Where(path => Endings.Contains(Path.GetExtension(path)))
                .OrderByDescending(path => path.EndsWith("Sans-Bold.ttf", StringComparison.Ordinal))
                .ThenBy(path => path, StringComparer.Ordinal)
            : [];

    /// <summary>For each of these letters the first font that has it. There may be thousands to open, so no frame should wait for it.</summary>
    public static Dictionary<int, SKTypeface> Find(IEnumerable<int> letters)
    {
        var (missing, found) = (letters.ToHashSet(), new Dictionary<int, SKTypeface>());
        foreach (var path in Files)
        {
            if (missing.Count == 0)
                break;
            var typeface = SKTypeface.FromFile(path);
            var known = missing.Where(letter => Has(typeface, letter)).ToList();
            if (known.Count == 0)
                typeface?.Dispose();
            known.ForEach(letter => found[letter] = typeface!);
            missing.ExceptWith(known);
        }
        return found;
    }

    public static bool Has(SKTypeface? typeface, int letter)
    {
        using var font = typeface is null ? null : new SKFont(typeface);
        return font?.GetGlyph(letter) > 0;
    }
}

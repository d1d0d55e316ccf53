using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// A file of a content pack. Its path begins with <c>content/</c> or <c>art/</c>, but on the disk, the file is stored under its hash.
/// </summary>
public sealed record ContentPackFile(string Path, long Size, string Hash)
{
    private const int HashLength = 64;

    /// <summary>Parses the catalog of a download host, which lists the files of each pack. A pack is identified by its label.</summary>
    /// <exception cref="JsonException">The text is not a catalog.</exception>
    internal static Dictionary<string, List<ContentPackFile>> ParseCatalog(string text)
    {
        var labels = JsonConvert.DeserializeObject<Dictionary<string, List<ContentPackFile>>>(text);
        ThrowIfInvalid(labels);
        return labels!;
    }

    /// <exception cref="JsonException">An entry cannot be a valid file.</exception>
    internal static void ThrowIfInvalid(Dictionary<string, List<ContentPackFile>>? filesByPackLabel)
    {
        if (filesByPackLabel is null)
            throw new JsonException("The list of packs is empty");
        var areAllFilesValid = filesByPackLabel.Values.All(files => files is not null && files.TrueForAll(IsValid));
        if (!areAllFilesValid)
            throw new JsonException("The list of packs contains a file with an invalid path, size or hash");
    }

    private static bool IsValid(ContentPackFile? file) =>
        file is { HasValidPath: true, Size: >= 0 and <= int.MaxValue, HasValidHash: true };

    [JsonIgnore]
    private bool HasValidPath => Path?.Contains('\0') == false;

    [JsonIgnore]
    private bool HasValidHash => Hash?.Length == HashLength && Hash.All(char.IsAsciiHexDigitLower);
}

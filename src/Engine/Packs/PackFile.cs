using Newtonsoft.Json;

namespace Engine;

/// <summary>A file of a pack. Its path, below <c>content/</c> or <c>art/</c>, is only a name to look up: on disk it lies under its hash.</summary>
public sealed record PackFile(string Path, long Size, string Hash)
{
    private const int HashLength = 64;

    /// <summary>The files of each label, as a host's catalog lists them.</summary>
    /// <exception cref="JsonException">It is no catalog.</exception>
    internal static Dictionary<string, List<PackFile>> ReadCatalog(string text)
    {
        var labels = JsonConvert.DeserializeObject<Dictionary<string, List<PackFile>>>(text);
        ThrowIfInvalid(labels);
        return labels!;
    }

    /// <exception cref="JsonException">It lists what can be no file.</exception>
    internal static void ThrowIfInvalid(Dictionary<string, List<PackFile>>? labels)
    {
        if (labels is null)
            throw new JsonException("The list of packs is empty");
        if (
            labels.Values.Any(files =>
                files is null
                || files.Exists(file => file is not { HasValidPath: true, Size: >= 0 and <= int.MaxValue, HasValidHash: true })
            )
        )
            throw new JsonException("The list of packs contains a file with an invalid path, size or hash");
    }

    [JsonIgnore]
    private bool HasValidPath => Path?.Contains('\0') == false;

    [JsonIgnore]
    private bool HasValidHash => Hash?.Length == HashLength && Hash.All(char.IsAsciiHexDigitLower);
}

using Newtonsoft.Json;

namespace Engine;

public static partial class ContentPacks
{
    /// <summary>
    /// Returns the packs that the previous version of the game has downloaded. Packs whose files are now installed with the game are left
    /// out.
    /// </summary>
    private static PackIndex ReadIndexOfPreviousGameVersion()
    {
        var index = new PackIndex();
        var latestIndexName = FindLatestIndexFileName();
        var previousIndex = latestIndexName is null ? null : ReadIndex($"{DownloadedPacksFolder}/{latestIndexName}");
        if (previousIndex is null)
            return index;
        foreach (var (label, files) in previousIndex.Served)
        {
            var areAllBuiltIn = files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));
            if (!areAllBuiltIn)
                index.Served.Add(label, files);
        }
        return index;
    }

    private static string? FindLatestIndexFileName()
    {
        return PlayerDataFiles
            .ListFileNames(DownloadedPacksFolder)
            .Where(name => name.EndsWith(".json", StringComparison.Ordinal))
            .MaxBy(GetVersion);

        static Version GetVersion(string indexName) =>
            Version.TryParse(Path.GetFileNameWithoutExtension(indexName), out var version) ? version : new();
    }

    private static PackIndex? ReadIndex(string name)
    {
        try
        {
            var text = PlayerDataFiles.ReadText(name);
            var index = text is null ? null : JsonConvert.DeserializeObject<PackIndex>(text);
            if (index is null)
                return null;
            ContentPackFile.ThrowIfInvalid(index.Offered);
            ContentPackFile.ThrowIfInvalid(index.Served);
            return index;
        }
        catch (Exception failure) when (failure is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The list of packs cannot be read: {failure.Message}");
            return null;
        }
    }

    private static bool SaveIndex() =>
        PlayerDataFiles.TryFileActionOrLogError("The list of packs cannot be written", () =>
            PlayerDataFiles.WriteText(IndexFileName, JsonConvert.SerializeObject(State.PackIndex))
        );

    /// <summary>The saved list of packs. Each version of the game has its own list.</summary>
    private sealed class PackIndex
    {
        /// <summary>The last valid catalog.</summary>
        public Dictionary<string, List<ContentPackFile>> Offered = [];

        /// <summary>The files of each pack's newest version that was downloaded completely.</summary>
        public Dictionary<string, List<ContentPackFile>> Served = [];
    }
}

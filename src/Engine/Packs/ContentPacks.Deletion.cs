namespace Engine;

public static partial class ContentPacks
{
    /// <summary>Removes a pack and deletes its files, except those that other packs use.</summary>
    public static void RemovePack(string packLabel)
    {
        var isKnown = State.PackIndex.Served.Remove(packLabel, out var files) || State.PackIndex.Offered.TryGetValue(packLabel, out files);
        if (!isKnown)
            return;
        State.ActiveFilesByPackLabel.Remove(packLabel);
        SaveIndex();
        UpdateDiskPaths();
        DeleteFilesUnusedByOtherPacks(files!);
    }

    private static void DeleteFilesUnusedByOtherPacks(List<ContentPackFile> files)
    {
        var usedFiles = State.PackIndex.Served.Values.Concat(State.ActiveFilesByPackLabel.Values).SelectMany(labelFiles => labelFiles);
        var usedHashes = usedFiles.Select(file => file.Hash).ToHashSet();
        foreach (var file in files.Where(file => !usedHashes.Contains(file.Hash)))
            DeleteFile(GetDownloadedFileName(file));
    }

    /// <summary>Deletes downloaded files that no pack uses any more. Nothing is deleted before the first catalog has arrived.</summary>
    private static void DeleteUnusedFiles()
    {
        var hasReceivedCatalog = State.PackIndex.Offered.Count > 0;
        if (!hasReceivedCatalog)
            return;
        var usedFiles = State.PackIndex.Offered.Values.Concat(State.PackIndex.Served.Values).SelectMany(files => files);
        var usedNames = usedFiles.Select(GetDownloadedFileName).Append(IndexFileName).ToHashSet();
        foreach (var path in Directory.EnumerateFiles(PlayerDataFiles.GetPath(DownloadedPacksFolder)))
        {
            var name = $"{DownloadedPacksFolder}/{Path.GetFileName(path)}";
            if (!usedNames.Contains(name))
                DeleteFile(name);
        }
    }

    /// <summary>If deleting fails, the next start tries again.</summary>
    private static void DeleteFile(string name) =>
        PlayerDataFiles.TryFileActionOrLogError($"{name} cannot be deleted", () => PlayerDataFiles.Delete(name));
}

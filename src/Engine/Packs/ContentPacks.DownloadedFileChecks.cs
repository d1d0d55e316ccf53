namespace Engine;

// Checks whether the game can read downloaded files. A pack with such a file is never used.
public static partial class ContentPacks
{
    /// <summary>Returns why the game cannot read a file of a pack, or null if it can.</summary>
    public static string? FindReadError(string path, byte[] bytes)
    {
        using var reader = new StreamReader(new MemoryStream(bytes));
        try
        {
            var text = reader.ReadToEnd();
            if (path.StartsWith(ArtFolderPrefix, StringComparison.Ordinal))
                SvgCache.ThrowIfInvalid(text);
            else
                ThrowIfContentInvalid(path, text);
            return null;
        }
        catch (Exception failure)
        {
            // Every exception means that the file cannot be used.
            return failure.Message;
        }
    }

    private static void ThrowIfContentInvalid(string path, string text)
    {
        var folder = path.Split('/')[1];
        var readFile = _fileValidatorsByFolder[folder];
        readFile(path[ContentFolderPrefix.Length..], text);
    }

    private static bool ValidateFiles(string packLabel, List<ContentPackFile> files)
    {
        foreach (var file in files)
        {
            var isReadable = ValidateFile(file);
            if (isReadable)
                continue;
            Log.Warning($"The pack {packLabel} is not used, because {file.Path} cannot be read");
            return false;
        }
        return true;
    }

    private static bool ValidateFile(ContentPackFile file)
    {
        if (State.UnreadableFiles.Contains(file))
            return false;
        var isBuiltIn = !IsDownloaded(file);
        if (isBuiltIn)
            return true;
        try
        {
            var bytes = File.ReadAllBytes(PlayerDataFiles.GetPath(GetDownloadedFileName(file)));
            if (ComputeHash(bytes) != file.Hash)
            {
                // The file was damaged after its download. It is deleted, so that it can be downloaded again.
                DeleteFile(GetDownloadedFileName(file));
                return false;
            }
            return ValidateContent(file, bytes);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file.Path}: {failure.Message}");
            return false;
        }
    }

    private static bool ValidateContent(ContentPackFile file, byte[] bytes)
    {
        var error = FindReadError(file.Path, bytes);
        if (error is null)
            return true;
        Log.Error($"The file {file.Path} of a content pack is broken: {error}");
        State.UnreadableFiles.Add(file);
        return false;
    }

    /// <summary>
    /// True if packs may contain the file. Configs, texts and pictures are allowed, but no files that contain names of classes or set
    /// prices.
    /// </summary>
    public static bool CanPackContainFile(string path)
    {
        if (path.Contains(".."))
            return false;
        if (path.StartsWith(ArtFolderPrefix, StringComparison.Ordinal))
            return path.EndsWith(".svg", StringComparison.Ordinal);
        if (!path.EndsWith(".json", StringComparison.Ordinal))
            return false;
        return _fileValidatorsByFolder.Keys.Any(folder => path.StartsWith($"{ContentFolderPrefix}{folder}/", StringComparison.Ordinal));
    }
}

namespace Engine;

// What came as promised may still be of no use: a brace is missing, or a drawing has no frame. A label with such a file never plays.
public static partial class Packs
{
    /// <summary>As their makers have published them: fetching these again would not help.</summary>
    private static readonly HashSet<PackFile> UnreadableFiles = [];

    /// <summary>Why the game could not read a file of a pack, if so.</summary>
    /// <param name="path">Below <c>content/</c> or <c>art/</c>, with that folder.</param>
    public static string? FindError(string path, byte[] bytes)
    {
        using var reader = new StreamReader(new MemoryStream(bytes));
        try
        {
            var text = reader.ReadToEnd();
            if (path.StartsWith(ArtPrefix, StringComparison.Ordinal))
            {
                SvgCache.ThrowIfInvalid(text);
                return null;
            }
            var folder = path.Split('/')[1];
            var readFile = _readersByFolder[folder];
            readFile(path[ContentPrefix.Length..], text);
            return null;
        }
        catch (Exception failure)
        {
            // Whatever it is, the game would have met it in the middle of a start.
            return failure.Message;
        }
    }

    private static bool ValidateFiles(string label, List<PackFile> files)
    {
        foreach (var file in files)
        {
            var isReadable = ValidateFile(file);
            if (isReadable)
                continue;
            Log.Warning($"The pack {label} is left out: {file.Path} cannot be read");
            return false;
        }
        return true;
    }

    private static bool ValidateFile(PackFile file)
    {
        if (UnreadableFiles.Contains(file))
            return false;
        if (!IsDownloaded(file))
            return true; // It ships.
        try
        {
            var bytes = File.ReadAllBytes(DataFiles.GetPath(GetStoredName(file)));
            if (GetHash(bytes) != file.Hash)
            {
                // The disk has spoilt it. The host still has it.
                DeleteFile(GetStoredName(file));
                return false;
            }
            var error = FindError(file.Path, bytes);
            if (error is null)
                return true;
            Log.Warning($"{file.Path}: {error}");
            UnreadableFiles.Add(file);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file.Path}: {failure.Message}");
        }
        return false;
    }
}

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
            if (path.StartsWith(ArtPrefix, StringComparison.Ordinal))
                SvgCache.ThrowIfInvalid(reader.ReadToEnd());
            else
                _readersByFolder[path.Split('/')[1]](path[ContentPrefix.Length..], reader.ReadToEnd());
            return null;
        }
        catch (Exception failure)
        {
            // Whatever it is, the game would have met it in the middle of a start.
            return failure.Message;
        }
    }

    private static bool IsReadable(string label, List<PackFile> files)
    {
        if (files.Find(file => !IsReadable(file)) is not { } spoilt)
            return true;
        Log.Warning($"The pack {label} is not used, because {spoilt.Path} cannot be read");
        return false;
    }

    private static bool IsReadable(PackFile file)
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
            if (FindError(file.Path, bytes) is not { } fault)
                return true;
            Log.Warning($"{file.Path}: {fault}");
            UnreadableFiles.Add(file);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file.Path}: {failure.Message}");
        }
        return false;
    }
}

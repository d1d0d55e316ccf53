/*
 * Packs many small byte arrays into one file and reads them back by name. Write produces the file;
 * TryOpen loads only its list into a dictionary of positions and keeps a handle open until
 * Dispose. Read then fetches a single content from disk on each call.
 */
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>An archive of many small files: a list of names and lengths, followed by the contents in the same order.</summary>
internal sealed class CacheArchive : IDisposable
{
    private readonly SafeFileHandle _file;
    private readonly Dictionary<string, (long Start, int Length)> _filePositionsByName = [];

    private CacheArchive(string path)
    {
        using (var reader = new BinaryReader(File.OpenRead(path)))
        {
            var fileCount = reader.ReadInt32();
            // Lengths add up to offsets: files of 5 and 3 bytes get 0 and 5. If the list ends at
            // byte 40, they become 40 and 45 below.
            var offset = 0L;
            for (var i = 0; i < fileCount; i++)
            {
                var name = reader.ReadString();
                var length = reader.ReadInt32();
                _filePositionsByName[name] = (offset, length);
                offset += length;
            }
            var contentStart = reader.BaseStream.Position;
            foreach (var (name, position) in _filePositionsByName)
                _filePositionsByName[name] = (contentStart + position.Start, position.Length);
        }
        _file = File.OpenHandle(path, options: FileOptions.RandomAccess);
    }

    public static CacheArchive? TryOpen(string path)
    {
        // A list that is cut short also gives null, because EndOfStreamException is an
        // IOException.
        try
        {
            return File.Exists(path) ? new CacheArchive(path) : null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} cannot be read: {failure.Message}");
            return null;
        }
    }

    public static void Write(string path, IReadOnlyCollection<KeyValuePair<string, byte[]>> files)
    {
        using var writer = new BinaryWriter(File.Create(path));
        writer.Write(files.Count);
        foreach (var (name, bytes) in files)
        {
            writer.Write(name);
            writer.Write(bytes.Length);
        }
        // The second pass must run in the same order as the first, since positions follow from
        // lengths alone.
        foreach (var (_, bytes) in files)
            writer.Write(bytes);
    }

    public void Dispose() => _file.Dispose();

    /// <summary>Returns the content of a file. Any thread may call this.</summary>
    public byte[]? Read(string name)
    {
        if (!_filePositionsByName.TryGetValue(name, out var place))
            return null;
        var bytes = new byte[place.Length];
        // The offset is passed with each call, so threads share no file position.
        return RandomAccess.Read(_file, bytes, place.Start) == place.Length ? bytes : null;
    }
}

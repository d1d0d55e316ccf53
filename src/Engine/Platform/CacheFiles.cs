using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// What takes longer to make than to read, kept for the next time under a name that tells all it was made from. A published game
/// brings along what a first start needs.
/// </summary>
internal static class CacheFiles
{
    public const string BuiltInArchiveName = "drawn.bin";

    // What nobody has read for so long was made from the art of an earlier version.
    private static readonly TimeSpan MaxUnreadAge = TimeSpan.FromDays(30),
        TimestampUpdateInterval = TimeSpan.FromDays(1);

    /// <summary>The last room on the disk belongs to the player's progress.</summary>
    private const long MinFreeBytes = 50 << 20;

    private static int _hasDeletedOldFiles;

    private static readonly Lazy<CacheArchive?> BuiltInArchive = new(() =>
        CacheArchive.TryOpen(Path.Combine(Assets.ArtFolder, BuiltInArchiveName))
    );

    public static bool HasBuiltInArchive => BuiltInArchive.Value is not null;

    /// <summary>If set, takes down all that is read or written from now on.</summary>
    public static ConcurrentDictionary<string, byte[]>? RecordedFiles { get; set; }

    /// <summary>A test says how full the disk is.</summary>
    internal static Func<string, long> GetFreeBytes { get; set; } = folder => new DriveInfo(folder).AvailableFreeSpace;

    public static string GetHashName(string source) => Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(source)));

    /// <param name="name">A folder and a file.</param>
    public static byte[]? Read(string name)
    {
        try
        {
            var path = Path.Combine(UserFolders.Cache, name);
            var bytes = BuiltInArchive.Value?.Read(name);
            if (bytes is null && File.Exists(path))
                bytes = ReadAndUpdateTimestamp(path);
            if (bytes is not null)
                RecordedFiles?.TryAdd(name, bytes);
            return bytes;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static void Write(string name, byte[] bytes)
    {
        RecordedFiles?.TryAdd(name, bytes);
        // Only new drawings can have made old ones useless.
        var isFirstWrite = Interlocked.Exchange(ref _hasDeletedOldFiles, 1) == 0;
        if (isFirstWrite)
            BackgroundJobs.Run(() => DeleteOldFiles(UserFolders.Cache));
        var path = Path.Combine(UserFolders.Cache, name);
        var draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (!HasFreeSpace(UserFolders.Cache))
                return;
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Without a cache the next start is merely slower.
            TryDelete(draft);
        }
    }

    /// <summary>Gives the whole cache up if the disk is full; answers whether that was so.</summary>
    public static bool ClearIfDiskIsFull(string folder)
    {
        if (!Directory.Exists(folder) || HasFreeSpace(folder))
            return false;
        var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
        Array.ForEach(files, file => TryDelete(file.FullName));
        return files.Length > 0;
    }

    private static bool HasFreeSpace(string folder)
    {
        try
        {
            return GetFreeBytes(folder) > MinFreeBytes;
        }
        catch (ArgumentException)
        {
            // Windows names no drive for a folder on the network.
            return true;
        }
    }

    private static void TryDelete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // It goes when nobody has read it for a month.
        }
    }

    /// <summary>Deletes what has not been read for a month.</summary>
    internal static void DeleteOldFiles(string folder)
    {
        try
        {
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories))
                if (DateTime.UtcNow - file.LastWriteTimeUtc > MaxUnreadAge)
                    file.Delete();
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Another game sweeps, too, or nothing may be deleted: there is a next time.
        }
    }

    /// <summary>A file's time says when it was last of use. Not every system notes by itself when a file was read.</summary>
    internal static byte[] ReadAndUpdateTimestamp(string path)
    {
        var bytes = File.ReadAllBytes(path);
        try
        {
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > TimestampUpdateInterval)
                File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // A cache that may only be read is one, too.
        }
        return bytes;
    }
}

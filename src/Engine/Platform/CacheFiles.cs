using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Caches results that take longer to calculate than to read from the disk. Their file names contain a hash of all data from which they
/// were calculated. A published game contains the cached files that its first start needs.
/// </summary>
internal static class CacheFiles
{
    public const string BuiltInArchiveName = "drawn.bin";

    // Files that have not been read for this long are deleted.
    private static readonly TimeSpan MaxTimeSinceLastRead = TimeSpan.FromDays(30),
        LastReadTimeUpdateInterval = TimeSpan.FromDays(1);

    /// <summary>If less space than this is free on the disk, nothing is cached, so that the player's save can still be written.</summary>
    private const long MinFreeDiskBytes = 50 << 20;

    private static int _oldFileDeletionStartedFlag;

    private static readonly Lazy<CacheArchive?> BuiltInArchive = new(() =>
        CacheArchive.TryOpen(Path.Combine(Assets.ArtFolder, BuiltInArchiveName))
    );

    public static bool HasBuiltInArchive => BuiltInArchive.Value is not null;

    /// <summary>If set, the files that are read or written from now on are added to it.</summary>
    public static ConcurrentDictionary<string, byte[]>? FilesToAddToBuiltInArchive { get; set; }

    /// <summary>Returns the free space on the disk. Tests replace this.</summary>
    internal static Func<string, long> GetFreeDiskBytes { get; set; } = folder => new DriveInfo(folder).AvailableFreeSpace;

    public static string ComputeHash(string text) => Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(text)));

    /// <param name="name">The path of the file, relative to the cache folder.</param>
    public static byte[]? Read(string name)
    {
        try
        {
            var path = Path.Combine(UserFolders.CacheFolder, name);
            var bytes = BuiltInArchive.Value?.Read(name);
            if (bytes is null && File.Exists(path))
                bytes = ReadAndUpdateLastReadTime(path);
            if (bytes is not null)
                FilesToAddToBuiltInArchive?.TryAdd(name, bytes);
            return bytes;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static void Write(string name, byte[] bytes)
    {
        FilesToAddToBuiltInArchive?.TryAdd(name, bytes);
        DeleteOldFilesBeforeFirstWrite();
        var path = Path.Combine(UserFolders.CacheFolder, name);
        var draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (!HasFreeDiskSpace(UserFolders.CacheFolder))
                return;
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The error is ignored, because without the cached file, the next start is only slower.
            TryDeleteFile(draft);
        }
    }

    private static void DeleteOldFilesBeforeFirstWrite()
    {
        // Old files are deleted when the first new file is written.
        var isFirstWrite = Interlocked.Exchange(ref _oldFileDeletionStartedFlag, 1) == 0;
        if (isFirstWrite)
            BackgroundJobs.Run(() => DeleteOldFiles(UserFolders.CacheFolder));
    }

    /// <summary>Returns true if there were files to delete.</summary>
    public static bool DeleteCacheIfDiskIsFull(string folder)
    {
        if (!Directory.Exists(folder) || HasFreeDiskSpace(folder))
            return false;
        var files = new DirectoryInfo(folder).GetFiles("*", SearchOption.AllDirectories);
        Array.ForEach(files, file => TryDeleteFile(file.FullName));
        return files.Length > 0;
    }

    private static bool HasFreeDiskSpace(string folder)
    {
        try
        {
            return GetFreeDiskBytes(folder) > MinFreeDiskBytes;
        }
        catch (ArgumentException)
        {
            // On Windows, network folders have no drive, so their free space is assumed to be sufficient.
            return true;
        }
    }

    private static void TryDeleteFile(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The error is ignored, because the file will be deleted with other old files after a month.
        }
    }

    /// <summary>Deletes files that nobody has read for a month.</summary>
    internal static void DeleteOldFiles(string folder)
    {
        try
        {
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories))
            {
                // Reading a cached file also updates its write time.
                var lastReadTimeStoredAsWriteTime = file.LastWriteTimeUtc;
                if (DateTime.UtcNow - lastReadTimeStoredAsWriteTime > MaxTimeSinceLastRead)
                    file.Delete();
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // If deleting fails, the next start tries again.
        }
    }

    /// <summary>
    /// Reads a file and updates its timestamp, which shows when the file was last used. Not every system records when a file was read.
    /// </summary>
    internal static byte[] ReadAndUpdateLastReadTime(string path)
    {
        var bytes = File.ReadAllBytes(path);
        try
        {
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > LastReadTimeUpdateInterval)
                File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // In a read-only cache the timestamp cannot be updated, but the file can still be used.
        }
        return bytes;
    }
}

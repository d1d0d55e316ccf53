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
    public const string ShippedName = "drawn.bin";

    // What nobody has read for so long was made from the art of an earlier version.
    private static readonly TimeSpan KeptUnread = TimeSpan.FromDays(30),
        NotedAgainAfter = TimeSpan.FromDays(1);

    private static int _isSwept;

    private static readonly Lazy<CacheArchive?> Shipped = new(() => CacheArchive.TryOpen(Path.Combine(Assets.ArtFolder, ShippedName)));

    /// <summary>If set, takes down all that is read or written from now on.</summary>
    public static ConcurrentDictionary<string, byte[]>? Used { get; set; }

    public static string NameOf(string source) => Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(source)));

    /// <param name="name">A folder and a file.</param>
    public static byte[]? Read(string name)
    {
        try
        {
            var path = Path.Combine(UserFolders.Cache, name);
            var bytes = Shipped.Value?.Read(name) ?? (File.Exists(path) ? ReadAndNote(path) : null);
            if (bytes is not null)
                Used?.TryAdd(name, bytes);
            return bytes;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static void Write(string name, byte[] bytes)
    {
        Used?.TryAdd(name, bytes);
        // Only new drawings can have made old ones useless.
        if (Interlocked.Exchange(ref _isSwept, 1) == 0)
            Jobs.Run(() => Sweep(UserFolders.Cache));
        try
        {
            var path = Path.Combine(UserFolders.Cache, name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            var draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Without a cache the next start is merely slower.
        }
    }

    /// <summary>Deletes what has not been read for a month.</summary>
    internal static void Sweep(string folder)
    {
        try
        {
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories))
                if (DateTime.UtcNow - file.LastWriteTimeUtc > KeptUnread)
                    file.Delete();
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Another game sweeps, too, or nothing may be deleted: there is a next time.
        }
    }

    /// <summary>A file's time says when it was last of use. Not every system notes by itself when a file was read.</summary>
    internal static byte[] ReadAndNote(string path)
    {
        if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > NotedAgainAfter)
            File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
        return File.ReadAllBytes(path);
    }
}

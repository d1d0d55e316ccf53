using System.Runtime;

namespace Engine;

/// <summary>Where the game keeps things on this machine.</summary>
public static class UserFolders
{
    internal const string LockFileName = "in-use";
    private const int MaxLockTries = 10,
        MaxTriesWhileClosing = 80;

    private static FileStream? _lockFile;

    private static readonly string Root = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "RibbonRoom"
    );

    public static string Player => Path.Combine(Root, "player");

    /// <summary>Of a backend that runs here for development.</summary>
    public static string Server => Path.Combine(Root, "server");

    /// <summary>Only what can be made again.</summary>
    public static string Cache => Path.Combine(Root, "cache");

    /// <summary>Between two tries. A test says what happens meanwhile.</summary>
    internal static Action WaitBeforeRetry { get; set; } = () => Thread.Sleep(100);

    /// <summary>Holds a data folder until disposed or the process dies; none while somebody else holds it.</summary>
    /// <exception cref="IOException">Nothing can be written there.</exception>
    /// <exception cref="UnauthorizedAccessException">The user may not write there.</exception>
    public static IDisposable? TryLock(string folder)
    {
        var path = Path.Combine(Directory.CreateDirectory(folder).FullName, LockFileName);
        // The system's message for a held file differs, so a second one tells whether the folder is at fault.
        File.Create($"{path}.{Environment.ProcessId}", 1, FileOptions.DeleteOnClose).Dispose();
        // A game that was just closed may still be saving.
        for (var tries = 1; ; tries++)
        {
            try
            {
                return _lockFile = File.Open(path, FileMode.Create, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (tries < (IsClosing(path) ? MaxTriesWhileClosing : MaxLockTries))
            {
                WaitBeforeRetry();
            }
            catch (IOException)
            {
                return null;
            }
        }
    }

    /// <summary>Its window has gone, but it may still wait for servers. Whoever starts the next one gets that, and isn't told that it is open.</summary>
    internal static void MarkAsClosing()
    {
        if (_lockFile is { CanWrite: true })
            DataFiles.TryAndLogError("The lock file cannot be updated at the end of the program", () => _lockFile.SetLength(1));
    }

    // Others may not open the file, but see how long it is.
    private static bool IsClosing(string path) => new FileInfo(path).Length > 0;

    /// <summary>Has the runtime note which code this run needs, and compile that of the last run ahead on another core.</summary>
    public static void PrecompileInBackground(string profile)
    {
        ProfileOptimization.SetProfileRoot(Cache);
        ProfileOptimization.StartProfile(profile + ".profile");
    }
}

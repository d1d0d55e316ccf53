namespace Engine;

/// <summary>Prevents two programs from using the same data folder, because they would overwrite each other's saves.</summary>
public static class DataFolderLock
{
    internal const string LockFileName = "in-use";
    private const int MaxLockTries = 10,
        MaxLockTriesWhileOtherProcessCloses = 80;

    private static FileStream? _lockFile;

    /// <summary>Waits before the next attempt to lock a folder. Tests replace this.</summary>
    internal static Action WaitBeforeLockRetry { get; set; } = () => Thread.Sleep(100);

    /// <summary>
    /// Locks a data folder until the result is disposed or the process ends. Returns null if another process has locked it.
    /// </summary>
    /// <exception cref="IOException">The folder cannot be written.</exception>
    /// <exception cref="UnauthorizedAccessException">The user may not write to the folder.</exception>
    public static IDisposable? TryLock(string folder)
    {
        var path = Path.Combine(Directory.CreateDirectory(folder).FullName, LockFileName);
        ThrowIfFolderIsNotWritable();
        // A game that was just closed may still be saving, so locking is retried.
        for (var tries = 1; ; tries++)
        {
            try
            {
                _lockFile = File.Open(path, FileMode.Create, FileAccess.Write, FileShare.None);
                return _lockFile;
            }
            catch (IOException) when (tries < GetMaxTries())
            {
                WaitBeforeLockRetry();
            }
            catch (IOException)
            {
                return null;
            }
        }

        // Creates another file in the folder, which throws if the folder is not writable. If this works, a later IOException means that the
        // lock file is locked.
        void ThrowIfFolderIsNotWritable() =>
            File.Create($"{path}.{Environment.ProcessId}", bufferSize: 1, FileOptions.DeleteOnClose).Dispose();
        int GetMaxTries() => IsLockingProcessClosing(path) ? MaxLockTriesWhileOtherProcessCloses : MaxLockTries;
    }

    /// <summary>Marks this game as closing. A new game then waits for it instead of reporting that the game is already running.</summary>
    internal static void MarkThisProcessAsClosing()
    {
        if (_lockFile is { CanWrite: true })
            PlayerDataFiles.TryFileActionOrLogError("The lock file cannot be updated at the end of the program", () =>
                _lockFile.SetLength(1)
            );
    }

    // Other processes cannot open the lock file, but they can read its length.
    private static bool IsLockingProcessClosing(string lockFilePath) => new FileInfo(lockFilePath).Length > 0;
}

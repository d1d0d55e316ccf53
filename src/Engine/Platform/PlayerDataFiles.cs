using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Files in the player's data folder. A file is written completely or not at all.</summary>
public static class PlayerDataFiles
{
    public const string DamagedFilesFolder = "damaged";

    private const string TemporaryFileSuffix = ".new";
    private const double ReadAccessTimeoutSeconds = 8,
        MoveTimeoutSeconds = 2,
        SecondsBetweenRetries = 0.1;

    private static readonly Lock WriteLock = new();
    private static bool _isWritingAllowed;

    public static string Folder { get; private set; } = "";

    /// <summary>For tests in virtual time: returns true for files that another program has locked.</summary>
    public static Predicate<string>? IsFileLockSimulated { get; set; }

    /// <summary>Returns the path of a file. Names may come from outside the game, so a path outside the folder is an error.</summary>
    public static string GetPath(string name)
    {
        var path = Path.GetFullPath(name, Folder);
        if (!path.StartsWith(Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ArgumentException($"'{name}' is outside the data folder");
        return path;
    }

    public static bool Exists(string name) => File.Exists(GetPath(name));

    /// <summary>
    /// Returns the names of the files in a folder, except unfinished files that a crash has left. The folder need not exist.
    /// </summary>
    public static IEnumerable<string> ListFileNames(string folder)
    {
        var path = GetPath(folder);
        if (!Directory.Exists(path))
            return [];
        return Directory.GetFiles(path).Select(file => Path.GetFileName(file)).Where(name => !name.EndsWith(TemporaryFileSuffix));
    }

    public static byte[]? ReadBytes(string name) => Exists(name) ? File.ReadAllBytes(GetPathOrThrowIfLocked(name)) : null;

    public static string? ReadText(string name) => Exists(name) ? File.ReadAllText(GetPathOrThrowIfLocked(name)) : null;

    public static void WriteText(string name, string text) => WriteBytes(name, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Writes a text that only the user's account can read. Windows encrypts the text, and other systems protect it by file permissions.
    /// </summary>
    public static void WriteSecretText(string name, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        if (OperatingSystem.IsWindows())
            bytes = ProtectedData.Protect(bytes, null, DataProtectionScope.CurrentUser);
        WriteBytes(name, bytes, isSecret: true);
    }

    /// <summary>Returns null if the file does not exist or another account has written it.</summary>
    public static string? ReadSecretText(string name)
    {
        if (!OperatingSystem.IsWindows())
            return ReadText(name);
        var bytes = ReadBytes(name);
        if (bytes is null)
            return null;
        try
        {
            return Encoding.UTF8.GetString(ProtectedData.Unprotect(bytes, null, DataProtectionScope.CurrentUser));
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    /// <param name="name">The name, which may contain folders.</param>
    /// <param name="bytes">The whole content.</param>
    /// <param name="backupName">The name that the replaced file gets.</param>
    /// <param name="isSecret">See <see cref="WriteSecretText"/>.</param>
    public static void WriteBytes(string name, byte[] bytes, string? backupName = null, bool isSecret = false)
    {
        lock (WriteLock)
        {
            if (!_isWritingAllowed)
                return;
            var path = GetPath(name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            WriteTemporaryFile(path + TemporaryFileSuffix, bytes, isSecret);
            if (backupName is not null && File.Exists(path))
                MoveFile(name, backupName);
            MoveFile(name + TemporaryFileSuffix, name);
        }
    }

    /// <summary>Runs a file action that may fail without harm: errors such as a full disk or a locked file are only logged.</summary>
    /// <returns>True if there was no error.</returns>
    public static bool TryFileActionOrLogError(string errorText, Action fileAction)
    {
        try
        {
            fileAction();
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{errorText}: {failure.Message}");
            return false;
        }
    }

    /// <summary>True if a file could not be written because the disk is full or the user's quota is used up.</summary>
    public static bool IsDiskFullError(Exception failure)
    {
        // On Windows, the error code is in the lower half of HResult. On other systems, HResult is the error code itself.
        int[] codes = OperatingSystem.IsWindows() ? [39, 112, 1295] : [28, OperatingSystem.IsMacOS() ? 69 : 122];
        return failure is IOException && codes.Contains(failure.HResult & 0xFFFF);
    }

    /// <summary>Copies a damaged file to a folder where it is never overwritten.</summary>
    public static void BackUpDamagedFile(string name)
    {
        var bytes = ReadBytes(name);
        if (bytes is null || bytes.Length == 0)
            return;
        var contentHash = Convert.ToHexStringLower(SHA256.HashData(bytes))[..12];
        var backupName = $"{DamagedFilesFolder}/{contentHash}{Path.GetExtension(name)}";
        if (!Exists(backupName))
            WriteBytes(backupName, bytes);
    }

    public static void Delete(string name)
    {
        if (_isWritingAllowed && Exists(name))
            File.Delete(GetPathOrThrowIfLocked(name));
    }

    private static void WriteTemporaryFile(string path, byte[] bytes, bool isSecret)
    {
        try
        {
            var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
            // Windows needs no file permissions here, because other users cannot read the folder.
            if (isSecret && !OperatingSystem.IsWindows())
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            using var file = new FileStream(path, options);
            file.Write(bytes);
            file.Flush(flushToDisk: !App.UsesVirtualTime);
        }
        catch
        {
            // The incomplete file is deleted to free space on a full disk.
            if (File.Exists(path))
                File.Delete(path);
            throw;
        }
    }

    /// <summary>
    /// Renames a file, and retries for a while if this fails. Windows cannot rename a file that a virus scanner has open. The file is not
    /// written again, because that would start the scanner again.
    /// </summary>
    private static void MoveFile(string from, string to) =>
        RetryUntilTimeout(() => File.Move(GetPathOrThrowIfLocked(from), GetPathOrThrowIfLocked(to), overwrite: true), MoveTimeoutSeconds);

    internal static void SetFolderAndAllowWriting(string folder)
    {
        Folder = Path.TrimEndingDirectorySeparator(Directory.CreateDirectory(folder).FullName);
        _isWritingAllowed = true;
    }

    /// <summary>
    /// Waits until all files in the folder can be read. Otherwise the game would treat a locked file as missing or damaged, and overwrite
    /// it.
    /// </summary>
    /// <exception cref="UnreadableFileException">A file still cannot be read.</exception>
    internal static void WaitUntilFilesAreReadable() => RetryUntilTimeout(ThrowIfAnyFileIsUnreadable, ReadAccessTimeoutSeconds);

    /// <summary>True if all files can be read now.</summary>
    public static bool CanReadAllFiles => TryFileActionOrLogError("Another program is using a data file", ThrowIfAnyFileIsUnreadable);

    /// <summary>Retries until the timeout, and blocks the thread meanwhile.</summary>
    internal static void RetryUntilTimeout(Action attempt, double timeoutSeconds)
    {
        var end = Now() + timeoutSeconds;
        while (true)
        {
            try
            {
                attempt();
                return;
            }
            catch (Exception failure) when (Now() < end && (failure is IOException or UnauthorizedAccessException))
            {
                if (App.UsesVirtualTime)
                    Device.AdvanceVirtualTime(SecondsBetweenRetries);
                else
                    Thread.Sleep(TimeSpan.FromSeconds(SecondsBetweenRetries));
            }
        }

        // Returns a time that also advances while an attempt waits. Device.SystemUptimeSeconds cannot be used, because it stands still
        // inside Device.RunWithClockSetTo.
        static double Now() => App.UsesVirtualTime ? Device.VirtualSystemUptimeSeconds : Environment.TickCount64 / 1000.0;
    }

    private static void ThrowIfAnyFileIsUnreadable()
    {
        foreach (var name in Directory.GetFiles(Folder).Select(Path.GetFileName).OfType<string>())
        {
            if (name == DataFolderLock.LockFileName || name.EndsWith(TemporaryFileSuffix))
                continue;
            try
            {
                File.OpenRead(GetPathOrThrowIfLocked(name)).Dispose();
            }
            catch (FileNotFoundException)
            {
                // The file was deleted after the folder was listed.
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                throw new UnreadableFileException(GetPath(name), failure);
            }
        }
    }

    private static string GetPathOrThrowIfLocked(string name)
    {
        if (IsFileLockSimulated?.Invoke(name) == true)
            throw new IOException($"{name} is used by another program");
        return GetPath(name);
    }

    internal static void DisallowWriting()
    {
        lock (WriteLock)
            _isWritingAllowed = false;
    }
}

/// <summary>A file of the player that exists but cannot be opened.</summary>
public sealed class UnreadableFileException(string path, Exception reason) : IOException(reason.Message, reason)
{
    public string FilePath => path;
}

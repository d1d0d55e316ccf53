using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Files in the player's data folder. A write is whole or not at all.</summary>
public static class DataFiles
{
    public const string DamagedFolder = "damaged";

    private const string UnfinishedSuffix = ".new";
    private const double AccessTimeoutSeconds = 8,
        MoveTimeoutSeconds = 2,
        RetrySeconds = 0.1;

    private static readonly Lock WriteLock = new();
    private static bool _isOpen;

    public static string Folder { get; private set; } = "";

    /// <summary>In virtual time a test says which files another program holds.</summary>
    public static Predicate<string>? IsHeldByOtherProgram { get; set; }

    /// <summary>Names may come from outside, so none may lead out of the folder.</summary>
    public static string GetPath(string name)
    {
        var path = Path.GetFullPath(name, Folder);
        return path.StartsWith(Folder + Path.DirectorySeparatorChar, StringComparison.Ordinal)
            ? path
            : throw new ArgumentException($"'{name}' is outside the data folder");
    }

    public static bool Exists(string name) => File.Exists(GetPath(name));

    /// <summary>The files of a folder, which need not exist; without those that a crash left unfinished.</summary>
    public static IEnumerable<string> ListFileNames(string folder) =>
        Directory.Exists(GetPath(folder))
            ? Directory.GetFiles(GetPath(folder)).Select(path => Path.GetFileName(path)).Where(name => !name.EndsWith(UnfinishedSuffix))
            : [];

    public static byte[]? ReadBytes(string name) => Exists(name) ? File.ReadAllBytes(GetAccessiblePath(name)) : null;

    public static string? ReadText(string name) => Exists(name) ? File.ReadAllText(GetAccessiblePath(name)) : null;

    public static void WriteText(string name, string text) => WriteBytes(name, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// For what only the user's account may read. Windows seals it; elsewhere the file's rights protect it, for a keyring would ask to be
    /// unlocked.
    /// </summary>
    public static void WriteSecret(string name, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        if (OperatingSystem.IsWindows())
            bytes = ProtectedData.Protect(bytes, null, DataProtectionScope.CurrentUser);
        WriteBytes(name, bytes, isSecret: true);
    }

    /// <summary>Nothing, too, for a secret that another account has written.</summary>
    public static string? ReadSecret(string name)
    {
        if (!OperatingSystem.IsWindows() || ReadBytes(name) is not { } bytes)
            return ReadText(name);
        try
        {
            return Encoding.UTF8.GetString(ProtectedData.Unprotect(bytes, null, DataProtectionScope.CurrentUser));
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    /// <param name="name">May contain folders.</param>
    /// <param name="bytes">The whole content.</param>
    /// <param name="backupName">The name that the replaced file gets.</param>
    /// <param name="isSecret">See <see cref="WriteSecret"/>.</param>
    public static void WriteBytes(string name, byte[] bytes, string? backupName = null, bool isSecret = false)
    {
        lock (WriteLock)
        {
            if (!_isOpen)
                return;
            var path = GetPath(name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            WriteUnfinishedFile(path + UnfinishedSuffix, bytes, isSecret);
            if (backupName is not null && File.Exists(path))
                Move(name, backupName);
            Move(name + UnfinishedSuffix, name);
        }
    }

    /// <summary>For what the game can do without just now: a full disk, or a file that another program holds, is only logged.</summary>
    /// <param name="errorText">What the log says before the reason.</param>
    /// <param name="work">Reads or writes.</param>
    /// <returns>Whether it worked.</returns>
    public static bool TryAndLogError(string errorText, Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{errorText}: {failure.Message}");
            return false;
        }
    }

    /// <summary>Copies a damaged file to where nothing overwrites it. The same content is kept once.</summary>
    public static void BackUpDamagedFile(string name)
    {
        if (ReadBytes(name) is not { Length: > 0 } bytes)
            return;
        var copy = $"{DamagedFolder}/{Convert.ToHexStringLower(SHA256.HashData(bytes))[..12]}{Path.GetExtension(name)}";
        if (!Exists(copy))
            WriteBytes(copy, bytes);
    }

    public static void Delete(string name)
    {
        if (_isOpen && Exists(name))
            File.Delete(GetAccessiblePath(name));
    }

    private static void WriteUnfinishedFile(string path, byte[] bytes, bool isSecret)
    {
        try
        {
            var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
            // Elsewhere the folder is the user's own.
            if (isSecret && !OperatingSystem.IsWindows())
                options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            using var file = new FileStream(path, options);
            file.Write(bytes);
            file.Flush(flushToDisk: !App.UsesVirtualTime);
        }
        catch
        {
            // Half a file would keep a full disk full.
            if (File.Exists(path))
                File.Delete(path);
            throw;
        }
    }

    /// <summary>
    /// Windows renames no file that another program has open, and a scanner opens each new one at once. Who wrote it anew would only wake
    /// the scanner anew.
    /// </summary>
    private static void Move(string from, string to) =>
        RetryUntilTimeout(() => File.Move(GetAccessiblePath(from), GetAccessiblePath(to), overwrite: true), MoveTimeoutSeconds);

    internal static void Open(string folder)
    {
        Folder = Path.TrimEndingDirectorySeparator(Directory.CreateDirectory(folder).FullName);
        _isOpen = true;
    }

    /// <summary>
    /// A scanner or a backup may hold a file for some seconds. Who took that for a missing or damaged one would write over it, so a start
    /// first waits until each file of the folder can be read.
    /// </summary>
    /// <exception cref="UnreadableFileException">One still can't.</exception>
    internal static void WaitForAccess() => RetryUntilTimeout(OpenAllFiles, AccessTimeoutSeconds);

    /// <summary>Whether a start would not have to wait now.</summary>
    public static bool CanReadAllFiles => TryAndLogError("Another program is using a data file", OpenAllFiles);

    /// <summary>Tries for so long, and holds up whoever waits for a file meanwhile.</summary>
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
                    Device.AdvanceVirtualTime(RetrySeconds);
                else
                    Thread.Sleep(TimeSpan.FromSeconds(RetrySeconds));
            }
        }

        // An attempt may itself have waited. The device's own clocks stand while something is done late.
        static double Now() => App.UsesVirtualTime ? Device.VirtualSystemUptime : Environment.TickCount64 / 1000.0;
    }

    private static void OpenAllFiles()
    {
        foreach (var name in Directory.GetFiles(Folder).Select(Path.GetFileName).OfType<string>())
        {
            if (name == UserFolders.LockFileName || name.EndsWith(UnfinishedSuffix))
                continue;
            try
            {
                File.OpenRead(GetAccessiblePath(name)).Dispose();
            }
            catch (FileNotFoundException)
            {
                // Gone in the meantime.
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                throw new UnreadableFileException(GetPath(name), failure);
            }
        }
    }

    private static string GetAccessiblePath(string name) =>
        IsHeldByOtherProgram?.Invoke(name) == true ? throw new IOException($"{name} is used by another program") : GetPath(name);

    internal static void Close()
    {
        lock (WriteLock)
            _isOpen = false;
    }
}

/// <summary>A file of the player's that exists but can't be opened.</summary>
public sealed class UnreadableFileException(string path, Exception reason) : IOException(reason.Message, reason)
{
    public string FilePath => path;
}

using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// The log files of the current and the previous run. They are small enough to be mailed and contain no passwords or ids.
/// </summary>
public sealed partial class LogFile
{
    /// <summary>The log has its own folder, because the game does not start while a file directly in the data folder is locked.</summary>
    public const string LatestPath = "log/latest.txt",
        PreviousPath = "log/before.txt";

    private const int MaxBytes = 150_000,
        MinDigitsInIdOrPassword = 3;

    private static readonly string UserHomeFolder = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    private readonly Lock _lock = new();
    private readonly string _folder;
    private StreamWriter? _writer;
    private string _previousMessage = "";

    internal LogFile(string folder)
    {
        _folder = folder;
        Write(LogLevel.Info, $"{App.Name} {App.Version} on {Device.OperatingSystem}, {DateTime.Now:yyyy-MM-dd}");
    }

    /// <summary>
    /// Sends all log messages to a file from now on. Developers also see all messages on the console, players only warnings and errors.
    /// </summary>
    public static void Open(string folder, bool isDeveloperMode)
    {
        var file = new LogFile(folder);
        Log.LogWriter = (level, text) =>
        {
            file.Write(level, text);
            if (isDeveloperMode || level != LogLevel.Info)
                Log.WriteToConsole(level, text);
        };
        AppDomain.CurrentDomain.UnhandledException += (_, crash) => file.Write(LogLevel.Error, $"The game ends: {crash.ExceptionObject}");
    }

    /// <summary>Writes a line. If this fails, the game continues without a log.</summary>
    internal void Write(LogLevel level, string text)
    {
        try
        {
            lock (_lock)
            {
                // A repeated message is written only once, because an error that occurs in each frame would push everything else out of the
                // log.
                if (text == _previousMessage)
                    return;
                _previousMessage = text;
                if (_writer is null || _writer.BaseStream.Position > MaxBytes)
                    MoveFullFileAndOpenLatest();
                var levelPrefix = level == LogLevel.Info ? "" : level + ": ";
                _writer!.WriteLine($"{DateTime.Now:HH:mm:ss} {levelPrefix}{RemovePrivateData(text)}");
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or ObjectDisposedException) { }
    }

    internal void Close() => _writer?.Dispose();

    private void MoveFullFileAndOpenLatest()
    {
        var path = Path.Combine(_folder, LatestPath);
        _writer?.Dispose();
        _writer = null;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        if (File.Exists(path) && new FileInfo(path).Length > MaxBytes)
            File.Move(path, Path.Combine(_folder, PreviousPath), overwrite: true);
        _writer = new StreamWriter(File.Open(path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete))
        {
            AutoFlush = true,
        };
    }

    /// <summary>
    /// Removes ids and passwords, which are long words with digits, and the user's folder, which contains the name of the user.
    /// </summary>
    private static string RemovePrivateData(string text)
    {
        text = PossibleIdOrPasswordPattern()
            .Replace(text, word => word.Value.Count(char.IsAsciiDigit) < MinDigitsInIdOrPassword ? word.Value : "...");
        return UserHomeFolder.Length > 1 ? text.Replace(UserHomeFolder, "~") : text;
    }

    [GeneratedRegex("[A-Za-z0-9+_=-]{24,}")]
    private static partial Regex PossibleIdOrPasswordPattern();
}

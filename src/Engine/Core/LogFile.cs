using System.Text.RegularExpressions;

namespace Engine;

/// <summary>The log of the last runs, beside the save: small enough for a mail, and without anything that opens an account.</summary>
public sealed partial class LogFile
{
    /// <summary>In a folder of their own, so that a start does not wait for a program that shows them.</summary>
    public const string LatestPath = "log/latest.txt",
        PreviousPath = "log/before.txt";

    private const int MaxBytes = 150_000,
        MinDigitsOfId = 3;

    private static readonly string UserFolder = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    private readonly Lock _lock = new();
    private readonly string _folder;
    private StreamWriter? _writer;
    private string _lastText = "";

    internal LogFile(string folder)
    {
        _folder = folder;
        Write(LogLevel.Info, $"Ribbon Room {App.Version} on {Device.OperatingSystem}, {DateTime.Now:yyyy-MM-dd}");
    }

    /// <summary>From now on the log goes there. Developers read all of it on the console, too, players only what is wrong.</summary>
    public static void Open(string folder, bool developer)
    {
        var file = new LogFile(folder);
        Log.Writer = (level, text) =>
        {
            file.Write(level, text);
            if (developer || level != LogLevel.Info)
                Log.WriteToConsole(level, text);
        };
        AppDomain.CurrentDomain.UnhandledException += (_, crash) => file.Write(LogLevel.Error, $"The game ends: {crash.ExceptionObject}");
    }

    /// <summary>A log that can't be written must not stop the game.</summary>
    internal void Write(LogLevel level, string text)
    {
        try
        {
            lock (_lock)
            {
                // What fails in each frame would push all else out.
                if (text == _lastText)
                    return;
                _lastText = text;
                if (_writer is null || _writer.BaseStream.Position > MaxBytes)
                    OpenNewFile();
                var levelPrefix = level == LogLevel.Info ? "" : level + ": ";
                _writer!.WriteLine($"{DateTime.Now:HH:mm:ss} {levelPrefix}{HidePrivateData(text)}");
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or ObjectDisposedException) { }
    }

    internal void Close() => _writer?.Dispose();

    private void OpenNewFile()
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

    /// <summary>Ids and passwords are long and have digits. A path tells the name of the computer's user.</summary>
    private static string HidePrivateData(string text)
    {
        text = LongWordPattern().Replace(text, word => word.Value.Count(char.IsAsciiDigit) < MinDigitsOfId ? word.Value : "...");
        return UserFolder.Length > 1 ? text.Replace(UserFolder, "~") : text;
    }

    [GeneratedRegex("[A-Za-z0-9+_=-]{24,}")]
    private static partial Regex LongWordPattern();
}

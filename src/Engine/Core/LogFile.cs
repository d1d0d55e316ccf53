using System.Text.RegularExpressions;

namespace Engine;

/// <summary>The log of the last runs, beside the save: small enough for a mail, and without anything that opens an account.</summary>
public sealed partial class LogFile
{
    /// <summary>In a folder of their own, so that a start does not wait for a program that shows them.</summary>
    public const string Name = "log/latest.txt",
        PreviousName = "log/before.txt";

    private const int LargestSize = 150_000,
        DigitsOfAnId = 3;

    private static readonly string Home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    private readonly Lock _gate = new();
    private readonly string _folder;
    private StreamWriter? _file;
    private string _last = "";

    internal LogFile(string folder)
    {
        _folder = folder;
        Write(LogLevel.Info, $"Ribbon Room {App.Version} on {Device.OperatingSystem}, {DateTime.Now:yyyy-MM-dd}");
    }

    /// <summary>From now on the log goes there. Developers read all of it on the console, too, players only what is wrong.</summary>
    public static void Open(string folder, bool developer)
    {
        var file = new LogFile(folder);
        Log.Sink = (level, text) =>
        {
            file.Write(level, text);
            if (developer || level != LogLevel.Info)
                Log.ToConsole(level, text);
        };
        AppDomain.CurrentDomain.UnhandledException += (_, crash) => file.Write(LogLevel.Error, $"The game ends: {crash.ExceptionObject}");
    }

    /// <summary>A log that can't be written must not stop the game.</summary>
    internal void Write(LogLevel level, string text)
    {
        try
        {
            lock (_gate)
            {
                // What fails in each frame would push all else out.
                if (text == _last)
                    return;
                _last = text;
                if (_file is null || _file.BaseStream.Position > LargestSize)
                    Turn();
                _file!.WriteLine($"{DateTime.Now:HH:mm:ss} {(level == LogLevel.Info ? "" : level + ": ")}{Cover(text)}");
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or ObjectDisposedException) { }
    }

    internal void Close() => _file?.Dispose();

    private void Turn()
    {
        var path = Path.Combine(_folder, Name);
        _file?.Dispose();
        _file = null;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        if (File.Exists(path) && new FileInfo(path).Length > LargestSize)
            File.Move(path, Path.Combine(_folder, PreviousName), overwrite: true);
        _file = new StreamWriter(File.Open(path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete))
        {
            AutoFlush = true,
        };
    }

    /// <summary>Ids and passwords are long and have digits. A path tells the name of the computer's user.</summary>
    private static string Cover(string text)
    {
        text = LongWord().Replace(text, word => word.Value.Count(char.IsAsciiDigit) < DigitsOfAnId ? word.Value : "...");
        return Home.Length > 1 ? text.Replace(Home, "~") : text;
    }

    [GeneratedRegex("[A-Za-z0-9+_=-]{24,}")]
    private static partial Regex LongWord();
}

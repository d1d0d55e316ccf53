using System.Runtime.CompilerServices;

namespace Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>Writes log messages. An error means a bug in the program, so it makes tests and scripted runs fail.</summary>
public static class Log
{
    public static Action<LogLevel, string> LogWriter { get; set; } = WriteToConsole;

    private static readonly PerGame<int> LoggedErrorCount = new(static () => 0);
    private static readonly PerGame<Action<string>?> LineListeners = new(static () => null);

    /// <summary>Raised for each logged line, possibly on another thread.</summary>
    public static event Action<string>? LineWritten
    {
        add => LineListeners.Value += value;
        remove => LineListeners.Value -= value;
    }

    /// <summary>The number of errors that were logged since the game started.</summary>
    public static int ErrorCount => LoggedErrorCount.Value;

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    public static void Write(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            LoggedErrorCount.Value++;
        LogWriter(level, text);
        LineListeners.Value?.Invoke(text);
    }

    /// <summary>
    /// Logs an exception as an error, except for cancellations, which are the normal end of an asynchronous step whose owner was destroyed.
    /// </summary>
    public static void Exception(Exception failure)
    {
        if (failure is not OperationCanceledException)
            Error(failure.ToString());
    }

    /// <summary>
    /// Runs a step that must not interrupt the next ones. If it throws, the error is logged. Steps that follow a change of the save are run
    /// in this way, such as reports, animations and messages to features.
    /// </summary>
    public static void RunAndLogErrors(Action? step, [CallerMemberName] string caller = "")
    {
        try
        {
            step?.Invoke();
        }
        catch (Exception failure)
        {
            if (failure is not OperationCanceledException)
                Error($"A step of {caller} failed: {failure}");
        }
    }

    public static void WriteToConsole(LogLevel level, string text)
    {
        try
        {
            if (level == LogLevel.Info)
                Console.Out.WriteLine(text);
            else
                Console.Error.WriteLine($"{level}: {text}");
        }
        catch (IOException)
        {
            // After the terminal was closed, messages cannot be written. The exception is ignored, because the game must still end
            // normally.
        }
    }
}

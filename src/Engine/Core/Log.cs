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

    public static void Info(string text) => LogWriter(LogLevel.Info, text);

    public static void Warning(string text) => LogWriter(LogLevel.Warning, text);

    public static void Error(string text) => LogWriter(LogLevel.Error, text);

    /// <summary>
    /// Logs an exception as an error, except for cancellations, which are the normal end of an asynchronous step whose owner was destroyed.
    /// </summary>
    public static void Exception(Exception failure)
    {
        if (failure is not OperationCanceledException)
            Error(failure.ToString());
    }

    public static void RunAndLogErrors(Action? action)
    {
        try
        {
            action?.Invoke();
        }
        catch (Exception failure)
        {
            Exception(failure);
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

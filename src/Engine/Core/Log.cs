namespace Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>Where every message goes. An error is a fault of the program: it fails a test or a scripted play.</summary>
public static class Log
{
    public static Action<LogLevel, string> Writer { get; set; } = WriteToConsole;

    public static void Info(string text) => Writer(LogLevel.Info, text);

    public static void Warning(string text) => Writer(LogLevel.Warning, text);

    public static void Error(string text) => Writer(LogLevel.Error, text);

    /// <summary>Cancellation is how a step ends with its owner, so it is no failure.</summary>
    public static void Exception(Exception failure)
    {
        if (failure is not OperationCanceledException)
            Error(failure.ToString());
    }

    /// <summary>Runs a notice whose failure must not stop the one who gives it.</summary>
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
            // The terminal was closed, and the game still has to end in order.
        }
    }
}

namespace RibbonRoom;

/// <summary>Runs a task and logs its result with the call stack that started it.</summary>
public static class AsyncResultLogger
{
    public static async Task<T> RunAndLogResult<T>(Task<T> source)
    {
        await RunAndLogResult((Task)source);
        return source.Result;
    }

    public static async Task RunAndLogResult(Task source)
    {
        var origin = new AsyncCallerStackTrace(nameof(RunAndLogResult));
        try
        {
            await source;
        }
        catch (Exception error)
        {
            origin.LogErrorWithOriginalStack(error.Message);
            throw;
        }
        origin.LogSuccessWithOriginalStack("Async task success.");
    }
}

/// <summary>The call stack at the start of a task, which the stack trace of a later exception does not contain.</summary>
public sealed class AsyncCallerStackTrace(string methodName)
{
    private const int MaxReportedErrorLength = 90;
    private static readonly string[] IgnoredStackFrames = ["System.", nameof(AsyncCallerStackTrace), nameof(AsyncResultLogger) + "."];

    private readonly string _capturedStackTrace = Environment.StackTrace;

    public void LogSuccessWithOriginalStack(string message) =>
        LogManager.Log($"{message}\nOriginal stack trace for {methodName}:\n{_capturedStackTrace}");

    public void LogErrorWithOriginalStack(string message)
    {
        string text = $"Error at {GetCallerName()}:\n{message}";
        LogManager.LogError(text);
        EventBus<AnalyticsEvents.AsyncOperationFailed>.Raise(
            new(text.Length > MaxReportedErrorLength ? text[..MaxReportedErrorLength] : text)
        );
    }

    /// <summary>Returns only the class and method that started the task, because the report must be short.</summary>
    private string GetCallerName()
    {
        var methods = _capturedStackTrace.Split("at ").Skip(1).Select(frame => frame.Split('(')[0]);
        var caller = methods.FirstOrDefault(method => !IgnoredStackFrames.Any(method.Contains)) ?? "unknown";
        return string.Join('.', caller.Split('.').TakeLast(2));
    }
}

namespace RibbonRoom;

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

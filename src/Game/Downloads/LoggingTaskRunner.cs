namespace RibbonRoom;

/// <summary>Runs a task so that its outcome is logged with the stack of whoever started it.</summary>
public static class LoggingTaskRunner
{
    public static async Task<T> Run<T>(Task<T> source)
    {
        await Run((Task)source);
        return source.Result;
    }

    public static async Task Run(Task source)
    {
        var origin = new CapturedStackTrace(nameof(Run));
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

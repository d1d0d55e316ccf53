namespace RibbonRoom;

/// <summary>Runs a task and logs its result together with the call stack that started the task.</summary>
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

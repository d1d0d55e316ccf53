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

namespace RibbonRoom;

/// <summary>Runs a function later, for code that has no component of its own to wait on.</summary>
public static class DelayedFunctionRunner
{
    public static void RunFunctionWithDelay(float delay, Action function) =>
        RunAfter(delay > 0 ? Async.Delay(delay) : Task.CompletedTask, function).FireAndForget();

    private static async Task RunAfter(Task wait, Action function)
    {
        await wait;
        function();
    }
}

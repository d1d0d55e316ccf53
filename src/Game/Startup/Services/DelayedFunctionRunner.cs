namespace VevazAzovaz.Startup;

/// <summary>Runs a function later, for code that has no component of its own to wait on.</summary>
public static class DelayedFunctionRunner
{
    public static void RunFunctionWithDelay(float delay, Action function) =>
        RunAfter(delay > 0 ? Async.Delay(delay) : Task.CompletedTask, function).Forget();

    public static void RunFunctionAfterFrame(Action function) => RunFunctionWithMultiFrame(1, function);

    public static void RunFunctionWithMultiFrame(int frameCount, Action function) =>
        RunAfter(frameCount > 0 ? Async.Frames(frameCount) : Task.CompletedTask, function).Forget();

    private static async Task RunAfter(Task wait, Action function)
    {
        await wait;
        function();
    }
}

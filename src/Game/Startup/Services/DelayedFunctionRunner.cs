namespace RibbonRoom;

/// <summary>Runs a function later, for code that has no component of its own to wait on.</summary>
public static class DelayedFunctionRunner
{
    public static void RunFunctionWithDelay(float delay, Action function) => RunAfter(delay, function).FireAndForget();

    private static async Task RunAfter(float delay, Action function)
    {
        if (delay > 0)
            await Async.Delay(delay);
        function();
    }
}

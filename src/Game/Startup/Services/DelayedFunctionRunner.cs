namespace RibbonRoom;

/// <summary>Runs a function later, for code that has no component of its own to wait on.</summary>
public static class DelayedFunctionRunner
{
    public static void RunFunctionWithDelay(float delaySeconds, Action function) => RunAfterDelay(delaySeconds, function).FireAndForget();

    private static async Task RunAfterDelay(float delaySeconds, Action function)
    {
        if (delaySeconds > 0)
            await Async.Delay(delaySeconds);
        function();
    }
}

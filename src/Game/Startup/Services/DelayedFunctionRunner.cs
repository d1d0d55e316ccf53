namespace RibbonRoom;

/// <summary>
/// Runs a function after a delay. Used by code that does not belong to a component and so can't use the component's own timing.
/// </summary>
public static class DelayedFunctionRunner
{
    public static void RunFunctionWithDelay(float delaySeconds, Action function) => WaitAndRun(delaySeconds, function).FireAndForget();

    private static async Task WaitAndRun(float delaySeconds, Action function)
    {
        if (delaySeconds > 0)
            await Async.Delay(delaySeconds);
        function();
    }
}

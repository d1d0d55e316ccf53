namespace RibbonRoom;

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

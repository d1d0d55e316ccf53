namespace Engine;

/// <summary>
/// Lets asynchronous methods wait for a time or a condition, and continues them on the game's thread. If a wait is canceled, the method
/// that awaits it ends without an error.
/// </summary>
public static class Async
{
    private static readonly PerGame<List<Wait>> WaitsCheckedInUpdate = new(static () => []),
        WaitsCheckedAtEndOfFrame = new(static () => []);

    public static int PendingWaitCount => WaitsCheckedInUpdate.Value.Count + WaitsCheckedAtEndOfFrame.Value.Count;

    public static Task WaitForNextFrame(CancellationToken cancellationToken = default) => WaitForFrames(1, cancellationToken);

    public static Task WaitForFrames(int frameCount, CancellationToken cancellationToken = default)
    {
        var due = Time.FrameNumber + frameCount;
        return AddWait(WaitsCheckedInUpdate.Value, () => Time.FrameNumber >= due, cancellationToken);
    }

    /// <summary>Waits in game time, at least until the next frame.</summary>
    public static Task Delay(float seconds, CancellationToken cancellationToken = default)
    {
        var dueTime = Time.GameSeconds + seconds - 1e-5;
        var startFrame = Time.FrameNumber;
        return AddWait(WaitsCheckedInUpdate.Value, () => Time.FrameNumber > startFrame && Time.GameSeconds >= dueTime, cancellationToken);
    }

    /// <summary>Waits in real time, which also passes while the time scale is 0.</summary>
    public static Task DelayInRealTime(float seconds, CancellationToken cancellationToken = default)
    {
        var dueTime = Time.RealSeconds + seconds - 1e-5;
        var startFrame = Time.FrameNumber;
        return AddWait(WaitsCheckedInUpdate.Value, () => Time.FrameNumber > startFrame && Time.RealSeconds >= dueTime, cancellationToken);
    }

    /// <summary>Waits until the condition is true. It is checked immediately, and then once in each frame.</summary>
    public static Task WaitUntil(Func<bool> condition, CancellationToken cancellationToken = default)
    {
        if (!cancellationToken.IsCancellationRequested && condition())
            return Task.CompletedTask;
        return AddWait(WaitsCheckedInUpdate.Value, condition, cancellationToken);
    }

    /// <summary>
    /// Waits until the condition is true or the timeout has passed in real time. Returns true if the condition became true.
    /// </summary>
    public static async Task<bool> WaitUntil(Func<bool> condition, float timeoutSeconds, CancellationToken cancellationToken = default)
    {
        var dueTime = Time.RealSeconds + timeoutSeconds;
        var isMet = false;
        await WaitUntil(
            () =>
            {
                isMet = condition();
                return isMet || Time.RealSeconds >= dueTime;
            },
            cancellationToken
        );
        return isMet;
    }

    /// <summary>Waits until the layout of this frame is done, and continues before the frame is drawn.</summary>
    public static Task WaitForEndOfFrame(CancellationToken cancellationToken = default) =>
        AddWait(WaitsCheckedAtEndOfFrame.Value, static () => true, cancellationToken);

    /// <summary>Lets a task run without waiting for it, and logs its error.</summary>
    public static void FireAndForget(this Task task) =>
        task.ContinueWith(
            static failed => Log.Exception(failed.Exception!.InnerException ?? failed.Exception),
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default
        );

    /// <summary>
    /// Runs a step after which the caller continues even if the step fails. The error is logged. A cancellation still ends the caller.
    /// </summary>
    public static async Task RunAndLogErrors(Func<Task> step)
    {
        try
        {
            await step();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }
    }

    internal static void CompleteDueWaitsInUpdate() => CompleteDueWaits(WaitsCheckedInUpdate.Value);

    internal static void CompleteDueWaitsAtEndOfFrame() => CompleteDueWaits(WaitsCheckedAtEndOfFrame.Value);

    private static Task AddWait(List<Wait> waits, Func<bool> isDue, CancellationToken cancellationToken)
    {
        if (cancellationToken.IsCancellationRequested)
            return Task.FromCanceled(cancellationToken);
        App.RestoreSynchronizationContext();
        var wait = new Wait(isDue, cancellationToken);
        waits.Add(wait);
        return wait.Task;
    }

    private static void CompleteDueWaits(List<Wait> waits)
    {
        // Waits that are added during this loop are first checked in the next frame.
        var count = waits.Count;
        for (var i = 0; i < count; i++)
            waits[i].CompleteIfDue();
        waits.RemoveAll(static wait => wait.Task.IsCompleted);
    }

    private sealed class Wait(Func<bool> isOver, CancellationToken cancellationToken) : TaskCompletionSource
    {
        public void CompleteIfDue()
        {
            try
            {
                if (cancellationToken.IsCancellationRequested)
                    TrySetCanceled(cancellationToken);
                else if (isOver())
                    TrySetResult();
            }
            catch (Exception failure)
            {
                TrySetException(failure);
            }
        }
    }
}

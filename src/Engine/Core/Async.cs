namespace Engine;

/// <summary>Waiting on the game's thread. A wait whose token is cancelled ends its whole step silently.</summary>
public static class Async
{
    private static readonly List<Wait> UpdateWaits = [],
        FrameEndWaits = [];

    public static int WaitCount => UpdateWaits.Count + FrameEndWaits.Count;

    public static Task WaitForNextFrame(CancellationToken cancellationToken = default) => WaitForFrames(1, cancellationToken);

    public static Task WaitForFrames(int count, CancellationToken cancellationToken = default)
    {
        var due = Time.FrameNumber + count;
        return AddWait(UpdateWaits, () => Time.FrameNumber >= due, cancellationToken);
    }

    /// <summary>Game time; never over before the next frame.</summary>
    public static Task Delay(float seconds, CancellationToken cancellationToken = default)
    {
        var dueTime = Time.GameSeconds + seconds - 1e-5;
        var startFrame = Time.FrameNumber;
        return AddWait(UpdateWaits, () => Time.FrameNumber > startFrame && Time.GameSeconds >= dueTime, cancellationToken);
    }

    /// <summary>Goes on while the time scale is 0.</summary>
    public static Task DelayInRealTime(float seconds, CancellationToken cancellationToken = default)
    {
        var dueTime = Time.RealSeconds + seconds - 1e-5;
        var startFrame = Time.FrameNumber;
        return AddWait(UpdateWaits, () => Time.FrameNumber > startFrame && Time.RealSeconds >= dueTime, cancellationToken);
    }

    /// <summary>Asks now and then once a frame.</summary>
    public static Task WaitUntil(Func<bool> condition, CancellationToken cancellationToken = default)
    {
        if (!cancellationToken.IsCancellationRequested && condition())
            return Task.CompletedTask;
        return AddWait(UpdateWaits, condition, cancellationToken);
    }

    /// <summary>Gives up after so much real time; answers whether the condition came true.</summary>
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

    /// <summary>After layout, before drawing.</summary>
    public static Task WaitForEndOfFrame(CancellationToken cancellationToken = default) =>
        AddWait(FrameEndWaits, static () => true, cancellationToken);

    /// <summary>Lets a step run by itself; its failure is logged.</summary>
    public static void FireAndForget(this Task task) =>
        task.ContinueWith(
            static failed => Log.Exception(failed.Exception!.InnerException ?? failed.Exception),
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default
        );

    internal static void CheckUpdateWaits() => CheckWaits(UpdateWaits);

    internal static void CheckFrameEndWaits() => CheckWaits(FrameEndWaits);

    internal static void Reset()
    {
        UpdateWaits.Clear();
        FrameEndWaits.Clear();
    }

    private static Task AddWait(List<Wait> waits, Func<bool> isOver, CancellationToken cancellationToken)
    {
        if (cancellationToken.IsCancellationRequested)
            return Task.FromCanceled(cancellationToken);
        App.SetGameThreadContext();
        var wait = new Wait(isOver, cancellationToken);
        waits.Add(wait);
        return wait.Task;
    }

    private static void CheckWaits(List<Wait> waits)
    {
        // Waits that are added meanwhile are first checked in the next frame.
        var count = waits.Count;
        for (var i = 0; i < count; i++)
            waits[i].CheckIfOver();
        waits.RemoveAll(static wait => wait.Task.IsCompleted);
    }

    private sealed class Wait(Func<bool> isOver, CancellationToken life) : TaskCompletionSource
    {
        public void CheckIfOver()
        {
            try
            {
                if (life.IsCancellationRequested)
                    TrySetCanceled(life);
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

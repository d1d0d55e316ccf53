namespace Engine;

/// <summary>Waiting on the game's thread. A wait whose token is cancelled ends its whole step silently.</summary>
public static class Async
{
    private static readonly List<Wait> InUpdate = [],
        AtEndOfFrame = [];

    public static int WaitCount => InUpdate.Count + AtEndOfFrame.Count;

    public static Task NextFrame(CancellationToken life = default) => Frames(1, life);

    public static Task Frames(int count, CancellationToken life = default)
    {
        var due = Time.Frame + count;
        return Add(InUpdate, () => Time.Frame >= due, life);
    }

    /// <summary>Game time; never over before the next frame.</summary>
    public static Task Delay(float seconds, CancellationToken life = default)
    {
        var (due, frame) = (Time.Now + seconds - 1e-5, Time.Frame);
        return Add(InUpdate, () => Time.Frame > frame && Time.Now >= due, life);
    }

    /// <summary>Goes on while the time scale is 0.</summary>
    public static Task RealDelay(float seconds, CancellationToken life = default)
    {
        var (due, frame) = (Time.RealNow + seconds - 1e-5, Time.Frame);
        return Add(InUpdate, () => Time.Frame > frame && Time.RealNow >= due, life);
    }

    /// <summary>Asks now and then once a frame.</summary>
    public static Task Until(Func<bool> condition, CancellationToken life = default) =>
        !life.IsCancellationRequested && condition() ? Task.CompletedTask : Add(InUpdate, condition, life);

    /// <summary>Gives up after so much real time; answers whether the condition came true.</summary>
    public static async Task<bool> Until(Func<bool> condition, float timeout, CancellationToken life = default)
    {
        var (due, held) = (Time.RealNow + timeout, false);
        await Until(() => (held = condition()) || Time.RealNow >= due, life);
        return held;
    }

    /// <summary>After layout, before drawing.</summary>
    public static Task EndOfFrame(CancellationToken life = default) => Add(AtEndOfFrame, static () => true, life);

    /// <summary>Lets a step run by itself; its failure is logged.</summary>
    public static void Forget(this Task task) =>
        task.ContinueWith(
            static failed => Log.Exception(failed.Exception!.InnerException ?? failed.Exception),
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default
        );

    internal static void Update() => Run(InUpdate);

    internal static void EndFrame() => Run(AtEndOfFrame);

    internal static void Reset()
    {
        InUpdate.Clear();
        AtEndOfFrame.Clear();
    }

    private static Task Add(List<Wait> waits, Func<bool> isOver, CancellationToken life)
    {
        if (life.IsCancellationRequested)
            return Task.FromCanceled(life);
        App.ClaimThread();
        var wait = new Wait(isOver, life);
        waits.Add(wait);
        return wait.Task;
    }

    private static void Run(List<Wait> waits)
    {
        for (int i = 0, count = waits.Count; i < count; i++)
            waits[i].Poll();
        waits.RemoveAll(static wait => wait.Task.IsCompleted);
    }

    private sealed class Wait(Func<bool> isOver, CancellationToken life) : TaskCompletionSource
    {
        public void Poll()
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

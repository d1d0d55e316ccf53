/*
 * Queues callbacks posted from any thread until RunPostedWork runs them, in order, on the thread
 * that calls it.
 */
using System.Collections.Concurrent;

namespace Engine;

/// <summary>Brings every <c>await</c> back to the frame loop, whichever thread ended the wait.</summary>
internal sealed class GameThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Work, object? State)> _postedWork = new();

    public static bool IsCurrent => Current is GameThread;

    public override void Post(SendOrPostCallback work, object? state) => _postedWork.Enqueue((work, state));

    /// <summary>
    /// Returns the same object, so that all posted work stays in one queue.
    /// </summary>
    public override SynchronizationContext CreateCopy() => this;

    public void RunPostedWork()
    {
        // The count is taken once, so work posted by a callback waits for the next call instead of
        // prolonging this one.
        for (var left = _postedWork.Count; left > 0 && _postedWork.TryDequeue(out var posted); left--)
        {
            try
            {
                posted.Work(posted.State);
            }
            catch (Exception failure)
            {
                Log.Exception(failure);
            }
        }
    }
}

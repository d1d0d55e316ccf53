using System.Collections.Concurrent;

namespace Engine;

/// <summary>Continues asynchronous methods in the frame loop after each <c>await</c>, whichever thread completed the task.</summary>
internal sealed class GameThreadSynchronizationContext : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Work, object? State)> _postedCallbacks = new();

    public static bool IsCurrentThread => Current is GameThreadSynchronizationContext;

    public override void Post(SendOrPostCallback work, object? state) => _postedCallbacks.Enqueue((work, state));

    public override SynchronizationContext CreateCopy() => this;

    public void RunPostedCallbacks()
    {
        // Work that is posted during this loop runs in the next frame.
        var countWithoutNewWork = _postedCallbacks.Count;
        for (var i = 0; i < countWithoutNewWork; i++)
        {
            if (!_postedCallbacks.TryDequeue(out var posted))
                return;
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

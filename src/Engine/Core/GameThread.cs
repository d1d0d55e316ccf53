using System.Collections.Concurrent;

namespace Engine;

/// <summary>Brings every <c>await</c> back to the frame loop, whichever thread ended the wait.</summary>
internal sealed class GameThread : SynchronizationContext
{
    private readonly ConcurrentQueue<(SendOrPostCallback Work, object? State)> _posted = new();

    public static bool IsCurrent => Current is GameThread;

    public override void Post(SendOrPostCallback work, object? state) => _posted.Enqueue((work, state));

    public override SynchronizationContext CreateCopy() => this;

    public void RunPosted()
    {
        for (var left = _posted.Count; left > 0 && _posted.TryDequeue(out var posted); left--)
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

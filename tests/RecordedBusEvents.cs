namespace Tests;

public sealed class RecordedBusEvents<T> : List<T>
    where T : struct, IBusEvent
{
    private readonly Receiver _receiver;

    public RecordedBusEvents() => EventBus.Register(_receiver = new Receiver(this));

    public void StopRecording() => EventBus<T>.Unregister(_receiver);

    /// <summary>Stays registered until the game ends. The weak reference lets the garbage collector free the events.</summary>
    private sealed class Receiver(RecordedBusEvents<T> events) : IEventReceiver<T>
    {
        private readonly WeakReference<RecordedBusEvents<T>> _eventListReference = new(events);

        public void OnEvent(T e)
        {
            if (_eventListReference.TryGetTarget(out var events))
                events.Add(e);
        }
    }
}

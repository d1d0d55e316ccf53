namespace Tests;

/// <summary>The events of one type that were raised since it was made, for as long as its test knows it.</summary>
public sealed class Heard<T> : List<T>
    where T : struct, IEvent
{
    private readonly Ear _ear;

    public Heard() => EventBus.Register(_ear = new Ear(this));

    public void Stop() => EventBus<T>.UnRegister(_ear);

    /// <summary>Stays on the bus until the game ends, but holds none of the events, which hold the records of their games.</summary>
    private sealed class Ear(Heard<T> heard) : IEventReceiver<T>
    {
        private readonly WeakReference<Heard<T>> _heard = new(heard);

        public void OnEvent(T e)
        {
            if (_heard.TryGetTarget(out var heard))
                heard.Add(e);
        }
    }
}

namespace Tests;

/// <summary>The events of one type that were raised since it was made; the next start of the game forgets it.</summary>
public sealed class Heard<T> : List<T>, IEventReceiver<T>
    where T : struct, IEvent
{
    public Heard() => EventBus<T>.Register(this);

    public void OnEvent(T e) => Add(e);
}

namespace Groundwork;

/// <summary>The receivers of one event type, reached synchronously in registration order.</summary>
public static class EventBus<T>
    where T : struct, IEvent
{
    private static readonly IterationSafeSet<IEventReceiverBase> Receivers = EventBus.GetReceivers(typeof(T));

    /// <summary>Whether anybody would receive it. It spares the work for a record that nobody reads.</summary>
    public static bool HasReceivers => !Receivers.IsEmpty;

    public static void Register(IEventReceiver<T> receiver) => Receivers.Add(receiver);

    public static void UnRegister(IEventReceiver<T> receiver) => Receivers.Remove(receiver);

    /// <summary>Hands every receiver its own copy. One that fails is logged by its name, and stops neither the others nor the raiser.</summary>
    public static void Raise(T e)
    {
        foreach (var receiver in Receivers)
        {
            try
            {
                ((IEventReceiver<T>)receiver).OnEvent(e);
            }
            catch (Exception failure)
            {
                LogManager.LogFailure($"{receiver.GetType().Name} fails in {typeof(T).Name}", failure);
            }
        }
    }

    /// <summary>Nobody hears this event any more.</summary>
    public static void Clear() => Receivers.Clear();
}
